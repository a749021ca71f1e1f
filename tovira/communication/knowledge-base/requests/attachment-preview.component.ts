/*
 * Shows an attachment's pages below each other as they arrive. `load` subscribes to the previews
 * service and appends each page to `pages`, while `state` tells whether to show a spinner, a retry
 * or, after a load without pages, the note that there is no preview. Retrying runs the same `load`
 * again from the first page.
 */
import { Component, DestroyRef, Input, inject, signal, type OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ZuvBanner } from '@bindings/generated/elements';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import type { Attachment, DocumentType } from '../knowledge-base-api';
import { AttachmentPreviewsService } from './attachment-previews.service';

/** All pages of an attachment. */
@Component({
  selector: 'hrsd-attachment-preview',
  imports: [PlaForms, PlaSharedModule, ZuvBanner],
  template: `
    <pla-form hideSubmitButton [displayFormActions]="false" [title]="attachment.name">
      @for (page of pages(); track $index) {
        <img [src]="page" [alt]="'hrsd.file.page' | translate: { number: $index + 1, name: attachment.name }" />
      }
      @if (state() === 'loading') {
        <pla-list-spinner />
      } @else if (state() === 'failed') {
        <pla-list-placeholder failed showRetry (retry)="load()">
          <p>{{ 'mobile.common.error.somethingWentWrong' | translate }}</p>
        </pla-list-placeholder>
      } @else if (!pages().length) {
        <zuv-banner
          ><p>{{ 'hrsd.file.notPreviewable' | translate }}</p></zuv-banner
        >
      }
    </pla-form>
  `,
  styles: `
    img {
      display: block;
      max-width: 100%;
      margin: 0 auto var(--zuv_ref_spacing_16);
    }
  `,
})
export class HrsdAttachmentPreviewComponent implements OnInit {
  private readonly previews = inject(AttachmentPreviewsService);
  private readonly destroyRef = inject(DestroyRef);

  @Input() requestId = '';
  @Input() attachment!: Attachment;
  @Input() docType!: DocumentType;
  @Input() commentId?: string;

  protected readonly pages = signal<readonly string[]>([]);
  protected readonly state = signal<'loading' | 'loaded' | 'failed'>('loading');

  /**
   * Waits for this hook because the inputs aren't set yet when the constructor runs.
   */
  ngOnInit(): void {
    this.load();
  }

  protected load(): void {
    // Without this, a retry would show pages twice. If page 3 of 5 fails, pages 1 and 2 stay
    // visible above the retry button, and the new attempt delivers them again.
    this.pages.set([]);
    this.state.set('loading');
    this.previews
      .pagesOf(this)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe({
        next: page => this.pages.update(pages => [...pages, page]),
        complete: () => this.state.set('loaded'),
        error: () => this.state.set('failed'),
      });
  }
}
