import { InjectionToken } from '@angular/core';
import { BehaviorSubject } from 'rxjs';

/** One signal per app, so that effects can wait for it wherever they are made. */
export const appNavIsReady = new BehaviorSubject(false);

/** Whether the app's first screen can be navigated. It follows the store; false until then. */
export const navIsReady$ = new InjectionToken<BehaviorSubject<boolean>>('navIsReady$', {
  providedIn: 'root',
  factory: () => appNavIsReady,
});
