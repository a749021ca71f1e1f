import { InjectionToken } from '@angular/core';
import { BehaviorSubject } from 'rxjs';

/** One subject for the whole app, for effects that are created outside its injector. */
export const appNavIsReady = new BehaviorSubject(false);

/** Whether the app is ready to navigate. */
export const navIsReady$ = new InjectionToken<BehaviorSubject<boolean>>('navIsReady$', {
  providedIn: 'root',
  factory: () => appNavIsReady,
});
