import {
  CUSTOM_ELEMENTS_SCHEMA,
  Component,
  DestroyRef,
  Input,
  ViewEncapsulation,
  inject,
  signal,
  type OnInit,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { AuthActions } from '@frame/contracts';
import { TranslatePipe, TranslationService } from '@frame/language';
import { Store } from '@ngrx/store';
import { filter, map, merge, take, takeWhile, timer } from 'rxjs';
import { ModalController } from './overlays';

const SECOND = 1000;
/** Screen readers announce the time when this many seconds are left, then after each step. */
const FIRST_ANNOUNCEMENT = 30;
const ANNOUNCEMENT_STEP = 15;

/** Asks an idle user whether they are still there, and counts down to the end of the session. */
@Component({
  selector: 'pla-accessibility-timeout',
  imports: [TranslatePipe],
  schemas: [CUSTOM_ELEMENTS_SCHEMA],
  // Its styles also set the size of the modal around it.
  encapsulation: ViewEncapsulation.None,
  templateUrl: './accessibility-timeout.component.html',
  styleUrl: './accessibility-timeout.component.css',
})
export class AccessibilityTimeoutComponent implements OnInit {
  private readonly store = inject(Store);
  private readonly modalController = inject(ModalController);
  private readonly translation = inject(TranslationService);
  private readonly destroyRef = inject(DestroyRef);

  /** When the session ends, in milliseconds since the epoch. */
  @Input({ required: true }) timeOutTime!: number;

  protected readonly countdown = signal('');
  protected readonly accessibleCountdown = signal('');
  private minutesLocalized = '';
  private secondsLocalized = '';
  private remainingTime = 0;
  private isStaying = false;

  ngOnInit(): void {
    this.minutesLocalized = this.translation.instant('pellora.Validate_Lowercase_Minutes');
    this.secondsLocalized = this.translation.instant('pellora.Validate_Lowercase_Seconds');
    const openedAt = Date.now();
    this.remainingTime = this.timeOutTime - openedAt;

    // Calculate the seconds from the time, because timers stop while the phone is asleep.
    const seconds$ = timer(0, SECOND).pipe(map(() => Math.round((Date.now() - openedAt) / SECOND)));
    seconds$
      .pipe(
        map(seconds => this.remainingTime - seconds * SECOND),
        takeWhile(remaining => remaining >= 0),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe(remaining => this.countdown.set(minutesAndSeconds(remaining)));

    timer(Math.max(this.remainingTime - FIRST_ANNOUNCEMENT * SECOND, 0), ANNOUNCEMENT_STEP * SECOND)
      .pipe(
        map(count => FIRST_ANNOUNCEMENT - ANNOUNCEMENT_STEP * count),
        takeWhile(left => left >= 0 && Date.now() <= this.timeOutTime),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe(left => this.accessibleCountdown.set(this.formatTime(minutesAndSeconds(left * SECOND))));

    merge(timer(Math.max(this.remainingTime, 0)), seconds$.pipe(filter(() => Date.now() >= this.timeOutTime)))
      .pipe(
        take(1),
        // The user may have chosen to stay at the last moment, while the dialog is closing.
        filter(() => !this.isStaying),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe(() => this.sessionTimeOut());
  }

  /** The announced countdown, or the whole remaining time before the first announcement. */
  protected displayTime(countdown: string): string {
    return this.formatTime(countdown || minutesAndSeconds(this.remainingTime));
  }

  logOut(): void {
    this.store.dispatch(AuthActions.Logout());
  }

  async stayLoggedIn(): Promise<void> {
    if (this.isStaying) return;
    this.isStaying = true;
    const now = Date.now();
    await this.modalController.dismiss();
    this.store.dispatch(AuthActions.StaySignedIn(now));
  }

  sessionTimeOut(): void {
    this.store.dispatch(AuthActions.SessionTimedOut());
  }

  private formatTime(countdown: string): string {
    const [minutes, seconds] = countdown.split(':');
    return [minutes, this.minutesLocalized, seconds, this.secondsLocalized].join(' ');
  }
}

function minutesAndSeconds(milliseconds: number): string {
  const seconds = Math.floor(Math.max(milliseconds, 0) / SECOND);
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
}
