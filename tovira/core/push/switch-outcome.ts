/*
 * Lets a caller wait for the one action that settles a request to switch notifications, for
 * everything at once or for a single code. A success, a failure and a skipped request all count as
 * settled, so the wait also ends when nothing was changed. The action stream replays nothing:
 * subscribe before dispatching the request, or a quick outcome is missed.
 */
import { Injectable, inject } from '@angular/core';
import { Actions, ofType } from '@ngrx/effects';
import { filter, take, type Observable } from 'rxjs';
import type { Action } from '@ngrx/store';
import * as Push from './push.actions';

const ALL = [
  Push.SubscribeToNotificationsSuccess,
  Push.SubscribeToNotificationsFail,
  Push.SubscribeToNotificationsSkipped,
  Push.UnsubscribeFromNotificationsSuccess,
  Push.UnsubscribeFromNotificationsFail,
  Push.UnsubscribeFromNotificationsSkipped,
] as const;
const ONE = [
  Push.SubscribeToChannelSuccess,
  Push.SubscribeToChannelFail,
  Push.SubscribeToChannelSkipped,
  Push.UnsubscribeFromChannelSuccess,
  Push.UnsubscribeFromChannelFail,
  Push.UnsubscribeFromChannelSkipped,
] as const;

/** Tells a screen when what its user has switched is decided: a refusal changes nothing in the store, so he sees none. */
@Injectable({ providedIn: 'root' })
export class SwitchOutcome {
  private readonly actions = inject(Actions);

  ofAll(): Observable<Action> {
    return this.actions.pipe(ofType(...ALL), take(1));
  }

  ofChannel(channelCode: string): Observable<Action> {
    // Requests for several codes can overlap, so outcomes for other codes are passed over.
    return this.actions.pipe(
      ofType(...ONE),
      filter(({ payload }) => payload.channelCode === channelCode),
      take(1),
    );
  }
}
