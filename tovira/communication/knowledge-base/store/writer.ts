import { inject, signal } from '@angular/core';
import { Actions, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { filter, firstValueFrom } from 'rxjs';
import { WriteFailed, WriteSucceeded } from './knowledge-base.actions';

/** One write at a time for a screen. Make it in a field. */
export class Writer {
  private readonly store = inject(Store);
  private readonly outcomes$ = inject(Actions).pipe(ofType(WriteSucceeded, WriteFailed));
  readonly isSaving = signal(false);

  /** True once the server has taken it. The effects tell the user of a failure. */
  async send(write: Action): Promise<boolean> {
    if (this.isSaving()) return false;
    this.isSaving.set(true);
    const outcome = firstValueFrom(this.outcomes$.pipe(filter(({ payload }) => payload.write === write.type)));
    this.store.dispatch(write);
    const { type } = await outcome;
    this.isSaving.set(false);
    return type === WriteSucceeded.type;
  }
}
