/*
 * Shows the name of the file being downloaded with a bar that gives no percentage. It holds no
 * state: the parent passes the download in, and cancelling only dispatches an action.
 */
import { Component, inject, input } from '@angular/core';
import { ZuvProgressLinear } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';
import { Store } from '@ngrx/store';
import type { NewsDownload } from './news-model';
import { NewsActions } from './news.slice';

/** A running download; nothing while there is none. */
@Component({
  selector: 'news-info-download-dialog',
  imports: [TranslatePipe, ZuvProgressLinear],
  template: `
    @if (download(); as download) {
      <zuv-progress-linear
        indeterminate
        [header]="'mobile.common.downloading' | translate"
        [status]="download.filename"
        (zuvCancel)="cancel(download)" />
    }
  `,
  styles: 'zuv-progress-linear { display: block; padding: var(--pla-gap); }',
})
export class NewsInfoDownloadDialogComponent {
  private readonly store = inject(Store);

  readonly download = input<NewsDownload | null>();

  /**
   * The bar doesn't hide itself; it goes when the parent passes null or undefined.
   */
  protected cancel({ itemId }: NewsDownload): void {
    this.store.dispatch(NewsActions.cancelDownload({ itemId }));
  }
}
