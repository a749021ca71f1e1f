/*
 * Gives other code access to the signed-in employee without knowing the store. Reads are live
 * selections from the state, and loads only dispatch an action, so their result arrives through
 * the observables.
 */
import { Injectable, inject } from '@angular/core';
import { Store } from '@ngrx/store';
import type { Observable } from 'rxjs';
import { LoadMyself, PostLoginLoadMyself, myselfFeature, type Myself } from './myself.feature';

/** The signed-in employee. */
@Injectable({ providedIn: 'root' })
export class MyselfDataService {
  private readonly store = inject(Store);

  /** Empty until the employee is loaded. */
  getMyDefaultId(): Observable<string> {
    return this.store.select(myselfFeature.selectDefaultId);
  }

  getMyEeid(): Observable<string> {
    return this.store.select(myselfFeature.selectEeid);
  }

  /**
   * Null until a load has succeeded.
   */
  getMyself(): Observable<Myself | null> {
    return this.store.select(myselfFeature.selectEmployee);
  }

  load(): void {
    this.store.dispatch(LoadMyself());
  }

  postLoginLoadMyself(): void {
    this.store.dispatch(PostLoginLoadMyself());
  }
}
