import { Injectable, inject } from '@angular/core';
import { FeatureFlagsService } from '@frame/feature-flags';
import { NavigationDataService } from '@frame/navigation';
import { injectRememberPage } from '@frame/navigation/inject-page';
import { filter, take, withLatestFrom, type Observable } from 'rxjs';
import type { EmployeeId } from './employee-id';
import { MyselfDataService } from './myself-data.service';
import { MYSELF_PROFILE_FLAGS } from './people-constants';

@Injectable({ providedIn: 'root' })
export class MyselfNavigationService {
  private readonly myself = inject(MyselfDataService);
  private readonly flags = inject(FeatureFlagsService);
  private readonly navigation = inject(NavigationDataService);
  private readonly rememberPage = injectRememberPage();

  /**
   * Opens the user's own hub, if they may see it. If their record hasn't loaded yet, this waits while they stay on the
   * page.
   * @param searchKeyword the search word that found it
   */
  gotoMyself(searchKeyword?: string | null, onOpened?: () => void): void {
    const isPageShown = this.rememberPage();
    this.myself
      .getMyself()
      .pipe(filter(Boolean), withLatestFrom(this.flags.hasAny(MYSELF_PROFILE_FLAGS)), take(1))
      .subscribe(([{ id }, isPermitted]) => {
        if (!isPermitted || !isPageShown()) return;
        this.navigation.forward('PersonHubPage', {
          params: { id },
          queryParams: searchKeyword ? { searchKeyword } : null,
        });
        onOpened?.();
      });
  }
}

/** Every link to a person's profile uses this. */
@Injectable({ providedIn: 'root' })
export class ProfileAccessHelper {
  private readonly flags = inject(FeatureFlagsService);
  private readonly navigation = inject(NavigationDataService);

  mayOpenProfile(viewerId: EmployeeId, id: EmployeeId): Observable<boolean> {
    return this.flags.hasAny(id === viewerId ? MYSELF_PROFILE_FLAGS : 'CORE_CROSSLINK_TO_PROFILE');
  }

  navigateToProfileIfPermitted(viewerId: EmployeeId, id: EmployeeId): void {
    this.mayOpenProfile(viewerId, id)
      .pipe(take(1), filter(Boolean))
      .subscribe(() => this.navigation.forward('PersonHubPage', { params: { id } }));
  }
}
