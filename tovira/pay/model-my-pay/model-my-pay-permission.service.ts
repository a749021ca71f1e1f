/*
 * Tells as an observable whether the model may be viewed, which depends on one feature flag alone.
 */
import { inject, Injectable } from '@angular/core';
import { FeatureFlagsService } from '@frame/feature-flags';
import type { Observable } from 'rxjs';

@Injectable({ providedIn: 'root' })
export class ModelMyPayPermissionService {
  private readonly flags = inject(FeatureFlagsService);

  canViewModelMyPay(): Observable<boolean> {
    return this.flags.isOn('CORE_MYSELF_PAY_MODEL_MY_PAY_VIEW');
  }
}
