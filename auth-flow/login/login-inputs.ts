import { InjectionToken, type Type } from '@angular/core';
import type { CustomBrandingLogo } from '@frame/contracts';
import type { Observable } from 'rxjs';

/** What each app adds to the login page. */

/** Whether users name their company by its access code. */
export const useAccessCode = new InjectionToken<boolean>('useAccessCode', { providedIn: 'root', factory: () => true });

/** Shown below the sign-in. */
export const loginPageDynamicContent = new InjectionToken<Type<unknown>>('loginPageDynamicContent');

/** Opens the app's support view; without it the page has no support button. */
export const showSupportModal = new InjectionToken<() => void>('showSupportModal');

/** Whether the company has a logo of its own for the page's header. */
export const customBrandingLogoAvailable = new InjectionToken<Observable<boolean>>('customBrandingLogoAvailable');

export const customBrandingLogo = new InjectionToken<Observable<CustomBrandingLogo | null>>('customBrandingLogo');
