/*
 * Shows the messages of job mapping as inline banners for errors, warnings and information. The
 * caller projects the translated text, so the banners only fix the look and the spacing below. The
 * error banner also takes part in loading: it asks its parent to try again and leaves the request
 * itself to the parent.
 */
import { Component, EventEmitter, Output } from '@angular/core';
import { ZuvBanner, ZuvButton } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';
import { keepCurrent } from '@frame/state/shown-data';

const STYLES = ':host { display: block; margin-block-end: var(--zuv_ref_spacing_16); }';

/** Has a button to try again if `retry` has a listener, and does so by itself when the server may answer. */
@Component({
  selector: 'bss-error-banner',
  imports: [TranslatePipe, ZuvBanner, ZuvButton],
  template: `
    <zuv-banner type="important" icon="warning" inline noMaxWidth wrapping>
      <span><ng-content /></span>
      @if (retry.observed) {
        <zuv-button slot="right" emphasis="low" (zuvMenuTrigger)="retry.emit()">
          {{ 'cxhr.common.error.jobsBannerTryAgain' | translate }}
        </zuv-button>
      }
    </zuv-banner>
  `,
  styles: STYLES,
})
export class JobErrorBannerComponent {
  @Output() readonly retry = new EventEmitter<void>();

  constructor() {
    // `retry.observed` must be read inside this function, because Angular attaches the parent's
    // listener after the constructor has run. Without a listener no error is reported here.
    keepCurrent(
      () => ({ loaded: false, loading: false, error: this.retry.observed }),
      () => this.retry.emit(),
      { sharesFailures: true },
    );
  }
}

@Component({
  selector: 'bss-warning-banner',
  imports: [ZuvBanner],
  template: '<zuv-banner type="warning" inline noMaxWidth><span><ng-content /></span></zuv-banner>',
  styles: STYLES,
})
export class JobWarningBannerComponent {}

@Component({
  selector: 'bss-info-banner',
  imports: [ZuvBanner],
  template: '<zuv-banner type="info" inline noMaxWidth><span><ng-content /></span></zuv-banner>',
  styles: STYLES,
})
export class JobInfoBannerComponent {}
