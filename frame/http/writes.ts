import { DestroyRef, Injectable, computed, inject, signal } from '@angular/core';
import { Subject } from 'rxjs';
import { LostChange } from './explained-error';

/**
 * When shown data loads again after a change whose response was lost, in milliseconds: the server may still be working
 * on it.
 */
const RELOADS = [0, 5000, 15_000, 35_000];
/** Most lost changes are found at once. Only after this time, in milliseconds, do users read about them. */
const TELL_AFTER = 1000;

/** The changes that are on their way to the servers, and those whose response was lost. */
@Injectable({ providedIn: 'root' })
export class Writes {
  private readonly running = signal(0);
  private readonly timers = new Set<ReturnType<typeof setTimeout>>();

  /** When the last change was sent. */
  sentAt = 0;
  /** Whether something is being sent, or its outcome hasn't been read yet. An update of the app waits for that. */
  readonly areRunning = computed(() => this.running() > 0);
  /** Changes that the server may have made, or may still make. */
  readonly unconfirmed = signal<readonly LostChange[]>([]);
  readonly lost$ = new Subject<LostChange>();
  /** Grows each time that loaded data may have become outdated: see `keepCurrent`. */
  readonly reloads = signal(0);

  constructor() {
    inject(DestroyRef).onDestroy(() => this.timers.forEach(timer => clearTimeout(timer)));
  }

  /** Returns a function to call when the change has ended. */
  begin(): () => void {
    let isRunning = true;
    this.running.update(count => count + 1);
    return () => {
      if (isRunning) this.running.update(count => count - 1);
      isRunning = false;
    };
  }

  /** Loads shown data again, and marks it as outdated until it is known what has become of the change. */
  lose(status?: number): LostChange {
    const timers = [
      this.after(TELL_AFTER, () => this.unconfirmed.update(changes => [...changes, lost])),
      ...RELOADS.slice(1, -1).map(time => this.after(time, () => this.reload())),
      this.after(RELOADS.at(-1)!, () => end()),
    ];
    let hasEnded = false;
    const end = () => {
      if (hasEnded) return;
      hasEnded = true;
      timers.forEach(timer => clearTimeout(timer));
      this.unconfirmed.update(changes => changes.filter(other => other !== lost));
      this.reload();
    };
    const lost = new LostChange(status, end);
    this.reload();
    this.lost$.next(lost);
    return lost;
  }

  /** Loads shown data again. */
  reload(): void {
    this.reloads.update(count => count + 1);
  }

  private after(time: number, act: () => void): ReturnType<typeof setTimeout> {
    const timer = setTimeout(() => {
      this.timers.delete(timer);
      act();
    }, time);
    this.timers.add(timer);
    return timer;
  }
}
