/*
 * Shows a note as a row with a short plain-text excerpt, the progress it set, its type, its author
 * and a hint if its visibility is restricted, and opens the note on a tap. The content is HTML, so
 * it first gets spaces where lines end and is then reduced to text by the pipe. Parts that the
 * note lacks are left out.
 */
import { Component, computed, inject, input } from '@angular/core';
import { NavigationDataService } from '@frame/navigation';
import { PlaSharedModule, SanitizeHtmlPipe } from '@tovira/ui';
import { NoteVisibility, getCreatedByName, type Note } from '../talent-api';
import { LINK_KEYS, visibilityKey } from './note-labels';

/**
 * Progress is compared with null, so a note that set it to 0 still says so. In a note without
 * text, the progress line moves up to be the primary line.
 */
@Component({
  selector: 'pla-note-list-item',
  imports: [PlaSharedModule, SanitizeHtmlPipe],
  template: `
    @let percent = note().percentComplete ?? null;
    @let author = note().createdBy;
    <zuv-list-item (zuvListItemClicked)="open()">
      @if (note().content) {
        <p class="zuv-line-primary">
          <span class="excerpt">{{ spacedContent() | plaSanitizeHtml: 'NO_HTML' }}</span>
        </p>
      }
      @if (percent !== null) {
        <p [class]="note().content ? 'zuv-line-secondary' : 'zuv-line-primary'">
          {{ 'mobile.notes.progressSet' | translate: { percent } }}
        </p>
      }
      @if (showType()) {
        <p class="zuv-line-secondary">{{ LINK_KEYS[note().type] | translate }}</p>
      }
      @if (author) {
        <p class="zuv-line-tertiary">{{ getCreatedByName(author) }}</p>
      }
      @if (restriction(); as key) {
        <p class="zuv-line-tertiary">{{ key | translate }}</p>
      }
      <zuv-icon slot="right" name="menu-caret-right" flipRtl />
    </zuv-list-item>
  `,
  styles: `
    :host {
      display: block;
    }

    .excerpt {
      display: -webkit-box;
      overflow: hidden;
      -webkit-box-orient: vertical;
      -webkit-line-clamp: 2;
    }
  `,
})
export class NoteListItemComponent {
  private readonly nav = inject(NavigationDataService);

  readonly note = input.required<Note>();
  /** Whether the note is about a goal, a competency or neither. */
  readonly showType = input(true);

  protected readonly LINK_KEYS = LINK_KEYS;
  protected readonly getCreatedByName = getCreatedByName;
  /** Without their tags, the lines would run into each other. */
  protected readonly spacedContent = computed(() => this.note().content.replace(/<(br|\/p|\/li|\/div)\b/gi, ' $&'));
  /**
   * Public notes get no hint, as null hides the line. The true passed on makes no difference for
   * the other visibilities, whose keys don't depend on it.
   */
  protected readonly restriction = computed(() => {
    const { visibility } = this.note();
    return visibility === NoteVisibility.PUBLIC ? null : visibilityKey(visibility, true);
  });

  protected open(): void {
    // The note names its own employee, so the row works without knowing whose list it is in.
    const { employeeId, id: noteId } = this.note();
    this.nav.forward('ViewNotePage', { params: { employeeId, noteId } });
  }
}
