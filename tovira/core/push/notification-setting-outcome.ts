/*
 * Turns the actions that end a request into a single boolean. Past actions aren't repeated, so a
 * caller must subscribe before it dispatches the request.
 */
import { Injectable, inject } from '@angular/core';
import { Actions, ofType } from '@ngrx/effects';
import { filter, map, take, type Observable } from 'rxjs';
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

/** Tells a screen whether a switch was saved: after a failure, nothing changes in the store. */
@Injectable({ providedIn: 'root' })
export class NotificationSettingOutcome {
  private readonly actions = inject(Actions);

  ofAll(): Observable<boolean> {
    return this.actions.pipe(ofType(...ALL), take(1), map(isSuccess));
  }

  /**
   * Ignores the outcomes of other channels, whose requests may be running at the same time.
   */
  ofChannel(channelCode: string): Observable<boolean> {
    return this.actions.pipe(
      ofType(...ONE),
      filter(({ payload }) => payload.channelCode === channelCode),
      take(1),
      map(isSuccess),
    );
  }
}

/**
 * Depends on the ending of the action's type, so a new success action must keep it. A skipped
 * request counts as not saved.
 */
const isSuccess = ({ type }: { type: string }) => type.endsWith('Success');
