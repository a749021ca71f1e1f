/*
 * Answers whether the user holds given rights, from one slice that all questions share. Asking
 * starts the load itself, so callers needn't fetch first, and the answers follow the slice as its
 * value changes.
 */
import { Injectable, inject } from '@angular/core';
import { distinctUntilChanged, map, type Observable } from 'rxjs';
import { PositionsPermission } from '../structure-api';
import { Requests } from '../store/requests';
import * as slices from '../store/requests.slice';

const { canViewBusinessStructure, canViewPositions, canAddBusinessStructure, canEditBusinessStructure } =
  PositionsPermission;
/** The rights to see the feature's pages, and those to change structures. */
export const VIEW_RIGHTS = [canViewBusinessStructure, canViewPositions];
export const EDIT_STRUCTURE_RIGHTS = [canViewBusinessStructure, canAddBusinessStructure, canEditBusinessStructure];

/** The user's access rights. */
@Injectable({ providedIn: 'root' })
export class BsPaFeatureFlagsService {
  private readonly requests = inject(Requests);

  /** False until the rights are known, also after a failed load. */
  isOn(key: PositionsPermission): Observable<boolean> {
    return this.areOn(key);
  }

  /**
   * Every key must be granted: if the first of two is true and the second is missing, the result
   * is false. Without keys the result is true, even before the rights have loaded.
   */
  areOn(...keys: PositionsPermission[]): Observable<boolean> {
    // Runs on the call, before anyone subscribes.
    this.requests.loadOnce(slices.rights);
    return this.requests.state$(slices.rights).pipe(
      map(({ value }) => keys.every(key => value?.[key] === true)),
      distinctUntilChanged(),
    );
  }

  hasErrorGettingSecurityRights(): Observable<boolean> {
    return this.requests.failed$(slices.rights);
  }

  getLoadingFeatureFlags$(): Observable<boolean> {
    return this.requests.loading$(slices.rights);
  }

  fetchPaFlagServiceInstance(): void {
    this.requests.send(slices.rights, {});
  }
}
