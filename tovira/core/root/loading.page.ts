import { Component } from '@angular/core';
import { TranslatePipe } from '@frame/language';

/** Covers the page area until the first page is ready. Looks like the start of `index.html`, which has the styles. */
@Component({
  selector: 'pla-loading-page',
  host: { class: 'pla-start', role: 'status' },
  imports: [TranslatePipe],
  template: `
    <div class="pla-start-bar"></div>
    <div class="pla-start-spinner" role="img" [attr.aria-label]="'mobile.app.loading' | translate"></div>
  `,
})
export class LoadingPage {}
