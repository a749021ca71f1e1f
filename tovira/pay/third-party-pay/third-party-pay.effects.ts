/*
 * Turns each load action into a service call and its outcome into a success or failure action. The
 * request travels with both, since the reducer needs it to find the entry.
 */
import { inject, Injectable } from '@angular/core';
import { injectLoadOn } from '@frame/state/settle';
import { createEffect } from '@ngrx/effects';
import { map, mergeMap } from 'rxjs';
import { injectHubLoads } from '../store/hub-loads';
import { ThirdPartyPayService } from './third-party-pay.service';
import { LoadThirdPartyPay, LoadThirdPartyPayFail, LoadThirdPartyPaySuccess } from './third-party-pay.slice';

@Injectable()
export class ThirdPartyPayEffects {
  private readonly service = inject(ThirdPartyPayService);
  /**
   * Requests run side by side. If a new one cancelled the last, the entry of the cancelled one
   * would stay loading.
   */
  private readonly loadEachOn = injectLoadOn(run => mergeMap(run));
  private readonly hubLoads$ = injectHubLoads('CORE_MYSELF_PAY_THIRD_PARTY_PAY_VIEW');

  readonly loadOnPayHub$ = createEffect(() =>
    this.hubLoads$.pipe(map(() => LoadThirdPartyPay({ request: { kind: 'recent' } }))),
  );

  readonly load$ = this.loadEachOn(
    LoadThirdPartyPay,
    ({ request }) => this.service.get(request),
    (answer, { request }) => LoadThirdPartyPaySuccess({ request, answer }),
    (error, { request }) => LoadThirdPartyPayFail({ request, error }),
  );
}
