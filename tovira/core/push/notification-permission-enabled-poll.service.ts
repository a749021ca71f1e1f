import { Injectable, inject } from '@angular/core';
import { pageWindow } from '@frame/contracts';
import { Store } from '@ngrx/store';
import type { PhoneWindow } from '@plugins/phone-plugins';
import { Subject, distinctUntilChanged, filter, map, share, switchMap, takeUntil, timer, type Observable } from 'rxjs';
import { NotificationPermissionChecked } from './push.actions';

/** Polling interval in ms. The user decides in the phone's own prompt or settings, which send no event. */
const INTERVAL = 1000;

/** Keeps the notification permission in the store up to date. */
@Injectable({ providedIn: 'root' })
export class NotificationPermissionEnabledPollService {
  private readonly store = inject(Store);
  private readonly page = inject<Window & PhoneWindow>(pageWindow);
  private readonly stop$ = new Subject<void>();

  /** Polls until `stop` is called. Emits when the permission has been granted. */
  start(): Observable<true> {
    this.stop();
    const polled$ = timer(0, INTERVAL).pipe(
      switchMap(() => this.check()),
      distinctUntilChanged(),
      takeUntil(this.stop$),
      share(),
    );
    // Polls even if the caller doesn't subscribe, to keep the store up to date.
    polled$.subscribe();
    return polled$.pipe(
      filter(Boolean),
      map(() => true as const),
    );
  }

  stop(): void {
    this.stop$.next();
  }

  /** Checks once. */
  async check(): Promise<boolean> {
    const plugin = this.page.PushNotification;
    const isEnabled = await new Promise<boolean>(resolve => {
      if (!plugin) return resolve(false);
      plugin.hasPermission(
        answer => resolve(answer.isEnabled),
        () => resolve(false),
      );
    });
    this.store.dispatch(NotificationPermissionChecked({ isEnabled }));
    return isEnabled;
  }
}
