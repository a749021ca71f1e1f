import { InjectionToken } from '@angular/core';
import configuration from './workforce-configuration.json';

/** How to open the workforce product's own phone app. Built into the app. */
interface WorkforceConfiguration {
  /** The app's address scheme on iOS. */
  iosScheme: string;
  /** The app's package id on Android. */
  androidPackageId: string;
  /** Starts a single sign-on into a demonstration, for testers whose company has none. */
  demoSsoUrl: string;
}

export const workforceConfiguration = new InjectionToken<WorkforceConfiguration>('workforceConfiguration', {
  providedIn: 'root',
  factory: () => configuration,
});
