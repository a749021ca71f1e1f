import { Injectable, inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { brandingFeature } from './branding.slice';

/** Gives screens the company's colours and logo. */
@Injectable({ providedIn: 'root' })
export class CustomBrandingFacade {
  private readonly store = inject(Store);

  readonly getCustomBrandingColors = this.store.select(brandingFeature.selectColors);
  readonly getCustomBrandingLogo = this.store.select(brandingFeature.selectLogo);

  /** Whether the company's colours and logo are loading. @public */
  readonly getCustomBrandingLoading = this.store.select(brandingFeature.selectLoading);
  /** Why the company's colours and logo couldn't be loaded. @public */
  readonly getCustomBrandingError = this.store.select(brandingFeature.selectError);
}
