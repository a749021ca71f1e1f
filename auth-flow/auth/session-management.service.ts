import { DOCUMENT, DestroyRef, Injectable, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { AuthActions, runningInLumeno } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { AccessibilityTimeoutComponent } from '@frame/ui';
import { AlertController, ModalController } from '@frame/ui/overlays';
import { ShellDialogService } from '@frame/ui/shell-dialog.service';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { EventBusService } from '@shell/common/client';
import { FireEvents } from '@shell/common/constants';
import {
  EMPTY,
  Subject,
  distinctUntilChanged,
  filter,
  fromEvent,
  map,
  merge,
  startWith,
  switchMap,
  take,
  throttleTime,
  timer,
  type Observable,
} from 'rxjs';
import { SessionTiming } from './auth-constants';
import { authFeature } from './auth.reducer';

const { IDLE_SESSION, IDLE_WARNING, ACTIVITY_STEP } = SessionTiming;
const ACTIVITY_EVENTS = ['pointerdown', 'keydown', 'wheel', 'touchmove', 'scroll'];

/** Notices when a signed-in user has left the app alone, and tells him of the end of his session. */
@Injectable({ providedIn: 'root' })
export class SessionManagementService {
  private readonly store = inject(Store);
  private readonly actions = inject(Actions);
  private readonly modalController = inject(ModalController);
  private readonly alertController = inject(AlertController);
  private readonly shellDialog = inject(ShellDialogService);
  private readonly translation = inject(TranslationService);
  private readonly eventBusService = inject(EventBusService);
  private readonly runningInLumeno = inject(runningInLumeno);
  private readonly document = inject(DOCUMENT);
  private readonly isLoggedIn$ = this.store.select(authFeature.selectIsLoggedIn);
  private readonly isLoggedIn = this.store.selectSignal(authFeature.selectIsLoggedIn);

  private readonly embeddedPageInView = new Subject<void>();
  private lastActivity = 0;
  private timedOutAlert?: Promise<HTMLIonAlertElement>;
  private isShellTelling = false;

  constructor() {
    this.isLoggedIn$
      .pipe(
        distinctUntilChanged(),
        switchMap(isLoggedIn => {
          if (!isLoggedIn) return EMPTY;
          return this.runningInLumeno ? this.watchShell() : this.watchUser();
        }),
        takeUntilDestroyed(inject(DestroyRef)),
      )
      .subscribe(action => this.store.dispatch(action));
  }

  /** The user can still stay; the dialog counts down to the end of the session. */
  async presentSessionCloseToTimeOutDialog(): Promise<void> {
    const timeOutTime = this.lastActivity + IDLE_SESSION;
    // The device has slept through the warning.
    if (Date.now() >= timeOutTime) return this.store.dispatch(AuthActions.SessionTimedOut());
    const modal = await this.modalController.create({
      component: AccessibilityTimeoutComponent,
      componentProps: { timeOutTime },
      cssClass: 'session-timeout-alert',
      htmlAttributes: { role: 'alertdialog' },
      backdropDismiss: false,
    });
    await modal.present();
    // A sign-out closes only what is open by then.
    if (!this.isLoggedIn()) await modal.dismiss();
  }

  /** Tells that the session has ended. One dialog, however many requests were refused. */
  async presentSessionTimedOutDialog(): Promise<void> {
    if (this.timedOutAlert || this.isShellTelling) return;
    const message = this.translation.instant('mobile.session.formNotSent', {
      message: this.translation.instant('mobile.session.timedOutMessage'),
    });
    if (this.runningInLumeno) {
      this.isShellTelling = true;
      await this.shellDialog.ask(message, this.translation.instant('pellora.OK'));
      this.isShellTelling = false;
      return;
    }
    this.timedOutAlert = this.alertController.create({
      header: this.translation.instant('mobile.session.timedOutHeader'),
      message,
      // The way to the login page, which has just begun, closes all other alerts.
      cssClass: 'logout-alert',
      buttons: [{ text: this.translation.instant('pellora.OK'), role: 'cancel' }],
    });
    const alert = await this.timedOutAlert;
    void alert.onDidDismiss().then(() => (this.timedOutAlert = undefined));
    await alert.present();
  }

  hideSessionTimedOutAlert(): void {
    void this.timedOutAlert?.then(alert => alert.dismiss());
  }

  /** What the user does in an embedded page of another product cannot be seen from here: its being in view counts. */
  iframePageInView(): void {
    if (!this.document.hidden) this.embeddedPageInView.next();
  }

  /** The shell knows by itself when nobody uses any of its web views. */
  private watchShell(): Observable<ReturnType<typeof AuthActions.SessionTimedOut>> {
    return this.eventBusService
      .fromMessage(FireEvents.ON_SESSION_TIMEOUT)
      .pipe(map(() => AuthActions.SessionTimedOut()));
  }

  private watchUser(): Observable<ReturnType<typeof AuthActions.SessionTimeoutWarning>> {
    const activity$ = merge(
      this.embeddedPageInView,
      ...ACTIVITY_EVENTS.map(name => fromEvent(this.document, name, { capture: true, passive: true })),
    ).pipe(
      throttleTime(ACTIVITY_STEP),
      // The first touch after a night's sleep does not revive the session.
      filter(() => Date.now() < this.warningTime()),
    );
    const comesBack$ = fromEvent(this.document, 'visibilitychange');
    return this.actions.pipe(
      ofType(AuthActions.StaySignedIn),
      map(({ payload }) => payload),
      startWith(Date.now()),
      switchMap(startedAt => {
        this.lastActivity = startedAt;
        return activity$.pipe(
          map(() => Date.now()),
          startWith(startedAt),
          switchMap(time => {
            this.lastActivity = time;
            // By the clock: a phone in the pocket stops the timers, but not the session.
            return merge(timer(new Date(this.warningTime())), comesBack$).pipe(
              filter(() => Date.now() >= this.warningTime()),
            );
          }),
          take(1),
        );
      }),
      map(() => AuthActions.SessionTimeoutWarning()),
    );
  }

  private warningTime(): number {
    return this.lastActivity + IDLE_SESSION - IDLE_WARNING;
  }
}
