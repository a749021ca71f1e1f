import { Component } from '@angular/core';
import { TranslatePipe } from '@frame/language';
import { IonSpinner } from '@ionic/angular/ion-spinner';

/** Covers the app until its first page is ready. */
@Component({
  selector: 'pla-loading-page',
  host: { role: 'status' },
  imports: [IonSpinner, TranslatePipe],
  template: '<ion-spinner color="primary" [attr.aria-label]="\'mobile.app.loading\' | translate" />',
  styles: `
    :host {
      position: absolute;
      inset: 0;
      z-index: 1000;
      display: grid;
      place-items: center;
      background: var(--zuv_sys_color_surface_light);
    }

    /* Delayed, so that a fast start shows no spinner. */
    ion-spinner {
      animation: appear 0s 400ms both;
    }

    @keyframes appear {
      from {
        visibility: hidden;
      }
    }
  `,
})
export class LoadingPage {}
