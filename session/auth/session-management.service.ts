import { DOCUMENT, DestroyRef, Injectable, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { AuthActions, runningInLumeno } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { AlertController, ModalController } from '@frame/ui/overlays';
import { ShellDialogService } from '@frame/ui/shell-dialog.service';
import { importTimeoutDialog } from '@frame/ui/timeout-dialog';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { EventBusService } from '@shell/common/client';
import { FireEvents } from '@shell/common/constants';
import {
  EMPTY,
  Subject,
  delay,
  distinctUntilChanged,
  filter,
  fromEvent,
  map,
  merge,
  share,
  startWith,
  switchMap,
  take,
  throttleTime,
  timer,
  type Observable,
} from 'rxjs';
import { SessionTiming } from './auth-constants';
import { authFeature } from './auth.slice';

const { IDLE_SESSION, IDLE_WARNING, ACTIVITY_STEP } = SessionTiming;
/** `input` comes from the frame of a tax form, whose keys and touches can't be observed. */
const ACTIVITY_EVENTS = ['input', 'pointerdown', 'keydown', 'wheel', 'touchmove', 'scroll'];

const HANDLER_HEAD_START_MS = 1000;

/** Ends the session of idle users, and tells them before and after. */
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

  /** Warns the user with a countdown to the end of the session. They can choose to stay. */
  async presentSessionCloseToTimeOutDialog(): Promise<void> {
    const timeOutTime = this.lastActivity + IDLE_SESSION;
    // The device was asleep when the warning was due.
    if (Date.now() >= timeOutTime) return this.store.dispatch(AuthActions.SessionTimedOut());
    const { AccessibilityTimeoutComponent } = await importTimeoutDialog();
    const modal = await this.modalController.create({
      component: AccessibilityTimeoutComponent,
      componentProps: { timeOutTime },
      cssClass: 'session-timeout-alert',
      htmlAttributes: { role: 'alertdialog' },
      backdropDismiss: false,
    });
    await modal.present();
    // A sign-out may have closed the overlays before this one was open.
    if (!this.isLoggedIn()) await modal.dismiss();
  }

  /** Tells the user that the session has ended, in one dialog for all refused requests. */
  async presentSessionTimedOutDialog(): Promise<void> {
    if (this.timedOutAlert || this.isShellTelling) return;
    const message = this.translation.instant('mobile.session.checkForm', {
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
      // Alerts without this class are closed on the way to the login page.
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

  /** A visible page of another product counts as activity, because events inside its frame can't be observed. */
  iframePageInView(): void {
    if (!this.document.hidden) this.embeddedPageInView.next();
  }

  /**
   * The shell notices by itself if the user is idle in all its web views. Usually, the drawer's handler then signs them out
   * everywhere. If it isn't running, this app does.
   */
  private watchShell(): Observable<ReturnType<typeof AuthActions.SessionTimedOut>> {
    return this.eventBusService.fromMessage(FireEvents.ON_SESSION_TIMEOUT).pipe(
      delay(HANDLER_HEAD_START_MS),
      map(() => AuthActions.SessionTimedOut()),
    );
  }

  private watchUser(): Observable<ReturnType<typeof AuthActions.SessionTimeoutWarning>> {
    const isTimeOver = () => Date.now() >= this.warningTime();
    const events$ = merge(
      this.embeddedPageInView,
      ...ACTIVITY_EVENTS.map(name => fromEvent(this.document, name, { capture: true, passive: true })),
    ).pipe(share());
    const activity$ = events$.pipe(throttleTime(ACTIVITY_STEP));
    const comesBack$ = fromEvent(this.document, 'visibilitychange');
    return this.actions.pipe(
      ofType(AuthActions.StaySignedIn),
      map(({ payload }) => payload),
      startWith(Date.now()),
      switchMap(startedAt => {
        this.lastActivity = startedAt;
        return activity$.pipe(
          filter(() => !isTimeOver()),
          map(() => Date.now()),
          startWith(startedAt),
          switchMap(time => {
            this.lastActivity = time;
            // Timers stop while the device sleeps, so also check the time when the page is visible again, and at each
            // event. Not after the timer, which may fire just before its time.
            return merge(timer(new Date(this.warningTime())), merge(comesBack$, events$).pipe(filter(isTimeOver)));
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
