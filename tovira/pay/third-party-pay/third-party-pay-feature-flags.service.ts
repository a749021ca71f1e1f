/*
 * Answers which parts of third-party pay the user may see, by mapping each question to feature
 * flags.
 */
import { inject, Injectable } from '@angular/core';
import { FeatureFlagsService } from '@frame/feature-flags';
import type { Observable } from 'rxjs';

@Injectable({ providedIn: 'root' })
export class ThirdPartyPayFeatureFlagsService {
  private readonly flags = inject(FeatureFlagsService);

  /** Whether the user may see the list. @public */
  getCanViewThirdPartyList(): Observable<boolean> {
    return this.flags.isOn('CORE_MYSELF_PAY_THIRD_PARTY_PAY_VIEW');
  }

  /**
   * Either flag will do, so a user who has only the YTD one can still open a payment from the pay
   * hub.
   */
  getCanViewThirdPartyDetail(): Observable<boolean> {
    return this.flags.hasAny(['CORE_MYSELF_PAY_THIRD_PARTY_PAY_DETAIL', 'CORE_MYSELF_PAY_THIRD_PARTY_PAY_DETAIL_YTD']);
  }

  getCanViewYtd(): Observable<boolean> {
    return this.flags.isOn('CORE_MYSELF_PAY_THIRD_PARTY_PAY_DETAIL_YTD');
  }
}
