import { inject, Injectable } from '@angular/core';
import { FeatureFlagsService } from '@frame/feature-flags';
import type { Observable } from 'rxjs';

@Injectable({ providedIn: 'root' })
export class ThirdPartyPayFeatureFlagsService {
  private readonly flags = inject(FeatureFlagsService);

  /** For screens that link to the list. Its own page has the flag in its route. */
  getCanViewThirdPartyList(): Observable<boolean> {
    return this.flags.isOn('CORE_MYSELF_PAY_THIRD_PARTY_PAY_VIEW');
  }

  getCanViewThirdPartyDetail(): Observable<boolean> {
    return this.flags.hasAny(['CORE_MYSELF_PAY_THIRD_PARTY_PAY_DETAIL', 'CORE_MYSELF_PAY_THIRD_PARTY_PAY_DETAIL_YTD']);
  }

  getCanViewYtd(): Observable<boolean> {
    return this.flags.isOn('CORE_MYSELF_PAY_THIRD_PARTY_PAY_DETAIL_YTD');
  }
}
