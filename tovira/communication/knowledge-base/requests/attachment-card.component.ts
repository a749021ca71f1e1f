/*
 * Shows one attachment as a small card and opens the full preview when it is tapped. The four
 * inputs are gathered in `place`, which feeds both the thumbnail stream and the preview form. The
 * thumbnail asks the previews service for one page only, and the result ends up in `img`, whose
 * value decides what the card's box shows.
 */
import { Component, computed, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { ZuvCard, ZuvCardHeader } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';
import { FormOpener } from '@tovira/ui';
import { catchError, defaultIfEmpty, distinctUntilChanged, of, switchMap } from 'rxjs';
import type { Attachment, DocumentType } from '../knowledge-base-api';
import { AttachmentPreviewsService } from './attachment-previews.service';

/**
 * Marks an attachment without pages. It is a non-empty string, so the template must compare with
 * it before it treats `img()` as an image source. Otherwise `img()` is a data URL, `undefined`
 * while the first page is awaited, or `null` after a failure; the last two leave the box blank.
 */
const NO_IMAGE = 'no image';

/** An attachment's name and first page; a tap shows all its pages. */
@Component({
  selector: 'hrsd-attachment-card',
  imports: [TranslatePipe, ZuvCard, ZuvCardHeader],
  template: `
    <zuv-card
      hasBorder
      hasSmallRadius
      role="button"
      tabindex="0"
      (click)="preview()"
      (keydown.enter)="preview()"
      (keydown.space)="preview(); $event.preventDefault()">
      <div class="preview">
        @if (img() === noImage) {
          <p class="pla-note">{{ 'hrsd.file.notPreviewable' | translate }}</p>
        } @else if (img()) {
          <img alt="" [src]="img()" />
        }
      </div>
      <zuv-card-header [subtitle]="attachment().name" />
    </zuv-card>
  `,
  styles: `
    :host {
      display: inline-block;
      width: 9.5rem;
      margin: 0 var(--zuv_ref_spacing_08) var(--zuv_ref_spacing_08) 0;
      vertical-align: top;
      overflow-wrap: anywhere;
    }

    .preview {
      display: grid;
      align-items: center;
      min-height: 6rem;
    }

    img {
      display: block;
      width: 100%;
      height: 6rem;
      object-fit: cover;
      object-position: top;
    }
  `,
})
export class HrsdAttachmentCardComponent {
  private readonly previews = inject(AttachmentPreviewsService);
  private readonly forms = inject(FormOpener);

  readonly requestId = input.required<string>();
  readonly attachment = input.required<Attachment>();
  readonly docType = input.required<DocumentType>();
  readonly commentId = input<string>();

  protected readonly noImage = NO_IMAGE;
  /**
   * A new object arises whenever one of the inputs changes, even for the same file. That is why
   * `img` compares attachment ids: a fresh copy of attachment 7 doesn't fetch its page again, but
   * attachment 8 does. `preview` reads the current value at the time of the tap.
   */
  private readonly place = computed(() => ({
    requestId: this.requestId(),
    attachment: this.attachment(),
    docType: this.docType(),
    commentId: this.commentId(),
  }));
  /** After a failure the name stays, and a tap tries again. */
  protected readonly img = toSignal(
    toObservable(this.place).pipe(
      distinctUntilChanged((before, now) => before.attachment.id === now.attachment.id),
      switchMap(place =>
        this.previews.pagesOf(place, 1).pipe(
          defaultIfEmpty(NO_IMAGE),
          catchError(() => of(null)),
        ),
      ),
    ),
  );

  protected preview(): void {
    // The import runs only when the form opener calls `load`, so the preview's code isn't fetched
    // just to show a card.
    const load = () => import('./attachment-preview.component').then(file => file.HrsdAttachmentPreviewComponent);
    void this.forms.open(load, this.place());
  }
}
