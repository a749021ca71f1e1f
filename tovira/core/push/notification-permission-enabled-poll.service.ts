import { Injectable, inject } from '@angular/core';
import { pageWindow } from '@frame/contracts';
import { Store } from '@ngrx/store';
import type { PhoneWindow } from '@plugins/phone-plugins';
import { Subject, distinctUntilChanged, filter, map, share, switchMap, takeUntil, timer, type Observable } from 'rxjs';
import { NotificationPermissionChecked } from './push.actions';

/** Milliseconds between two questions: the user decides in the phone's own prompt or settings. */
const INTERVAL = 1000;

/** Keeps the store's answer to "may the app notify?" as it is in the phone. */
@Injectable({ providedIn: 'root' })
export class NotificationPermissionEnabledPollService {
  private readonly store = inject(Store);
  private readonly page = inject<Window & PhoneWindow>(pageWindow);
  private readonly stop$ = new Subject<void>();

  /** Asks again and again until `stop`. The stream tells when the permission is there. */
  start(): Observable<true> {
    this.stop();
    const polled$ = timer(0, INTERVAL).pipe(
      switchMap(() => this.check()),
      distinctUntilChanged(),
      takeUntil(this.stop$),
      share(),
    );
    // Also for those who only want the store to be right.
    polled$.subscribe();
    return polled$.pipe(
      filter(Boolean),
      map(() => true as const),
    );
  }

  stop(): void {
    this.stop$.next();
  }

  /** Asks once. */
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
