import { InjectionToken } from '@angular/core';
import { BehaviorSubject } from 'rxjs';

/** Whether the app's first screen can be navigated. It follows the store; false until then. */
export const navIsReady$ = new InjectionToken<BehaviorSubject<boolean>>('navIsReady$', {
  providedIn: 'root',
  factory: () => new BehaviorSubject(false),
});
