import { Injectable, inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { brandingFeature } from './branding.slice';

/** Gives screens the company's colours and logo. */
@Injectable({ providedIn: 'root' })
export class CustomBrandingFacade {
  private readonly store = inject(Store);

  readonly getCustomBrandingColors = this.store.select(brandingFeature.selectColors);
  readonly getCustomBrandingLogo = this.store.select(brandingFeature.selectLogo);

  // For screens that show whether the colours and the logo have loaded.
  readonly getCustomBrandingLoading = this.store.select(brandingFeature.selectLoading);
  readonly getCustomBrandingError = this.store.select(brandingFeature.selectError);
}
