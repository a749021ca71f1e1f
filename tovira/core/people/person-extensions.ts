import { InjectionToken, type Injector, type Provider } from '@angular/core';
import type { LocalizedString, NavigationOptions } from '@frame/contracts';
import type { PageId } from '@frame/navigation';
import type { Observable } from 'rxjs';
import type { AppBarAction } from '../../ui/app-bar/app-bar-action';
import type { EmployeeId } from './employee-id';
import type { EmployeeProfile } from './employee-records';
import type { PersonHubViewMode } from './people-constants';

// Other areas add these to the person hub and the team page, from their root providers. Each function is called when
// the page opens, so it can load its area's code with `import()`.

/** A row in the hub's list of options. It is shown only while its page is enabled, too. */
export interface HubLink {
  icon: string;
  label: LocalizedString;
  /** Translated text for a second line. */
  subLabel?: Observable<string>;
  enabled$: Observable<boolean>;
  destination: { page: PageId } & Pick<NavigationOptions, 'params' | 'queryParams'>;
}

export interface HubPerson {
  profile: EmployeeProfile;
  isMyself: boolean;
  viewMode: PersonHubViewMode;
}

type HubLinkSource = (injector: Injector, person: HubPerson) => HubLink[];
type PersonActionSource = (injector: Injector, id: EmployeeId) => Observable<AppBarAction[]>;

export const personHubLinks = new InjectionToken<readonly HubLinkSource[]>('personHubLinks');
export const personActions = new InjectionToken<readonly PersonActionSource[]>('personActions');

export const providePersonHubLinks = (source: HubLinkSource): Provider => ({
  provide: personHubLinks,
  multi: true,
  useValue: source,
});

/** Actions in the app bar of a person's hub. */
export const providePersonActions = (source: PersonActionSource): Provider => ({
  provide: personActions,
  multi: true,
  useValue: source,
});
