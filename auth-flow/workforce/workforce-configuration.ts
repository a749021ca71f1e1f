import { InjectionToken, inject } from '@angular/core';
import { pageWindow } from '@frame/contracts';
import type { PhoneWindow } from '@plugins/phone-plugins';
import configuration from './workforce-configuration.json';

/** How the workforce product's own phone app is reached. Fixed when an app is built. */
export interface WorkforceConfiguration {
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

/** Opens an address in the phone's browser. An app with a service for this provides that. */
export const openInSystemBrowser = new InjectionToken<(address: string) => void>('openInSystemBrowser', {
  providedIn: 'root',
  factory: () => {
    const page = inject<Window & PhoneWindow>(pageWindow);
    return address => void page.open(address, '_system');
  },
});
