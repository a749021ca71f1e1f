import { inject, Injectable } from '@angular/core';
import { injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { map, mergeMap } from 'rxjs';
import { injectHubLoads } from '../store/hub-loads';
import { ThirdPartyPayService } from './third-party-pay.service';
import { LoadThirdPartyPay, LoadThirdPartyPayFail, LoadThirdPartyPaySuccess } from './third-party-pay.slice';

@Injectable()
export class ThirdPartyPayEffects {
  private readonly actions = inject(Actions);
  private readonly service = inject(ThirdPartyPayService);
  private readonly settle = injectSettle();
  private readonly hubLoads$ = injectHubLoads('CORE_MYSELF_PAY_THIRD_PARTY_PAY_VIEW');

  readonly loadOnPayHub$ = createEffect(() =>
    this.hubLoads$.pipe(map(() => LoadThirdPartyPay({ request: { kind: 'recent' } }))),
  );

  readonly load$ = createEffect(() =>
    this.actions.pipe(
      ofType(LoadThirdPartyPay),
      mergeMap(({ request }) =>
        this.settle(
          this.service.get(request),
          answer => LoadThirdPartyPaySuccess({ request, answer }),
          error => LoadThirdPartyPayFail({ request, error }),
        ),
      ),
    ),
  );
}
