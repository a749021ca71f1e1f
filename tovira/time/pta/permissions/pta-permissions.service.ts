import { Injectable, inject } from '@angular/core';
import { Store, createSelector } from '@ngrx/store';
import type { Observable } from 'rxjs';
import type { PtaFormName } from '../pta-api';
import { selectPtaAccessibleElements } from '../user-context/pta-user-context.slice';

export const PtaPermissionCheck = { IS_ACT: 'IS_ACT', IS_ACT_OR_VIEW: 'IS_ACT_OR_VIEW', IS_VIEW: 'IS_VIEW' } as const;
export type PtaPermissionCheck = keyof typeof PtaPermissionCheck;

const GRANTED_BY: Record<PtaPermissionCheck, readonly (string | undefined)[]> = {
  IS_ACT: ['ACT'],
  IS_ACT_OR_VIEW: ['ACT', 'VIEW'],
  IS_VIEW: ['VIEW'],
};

export const selectPtaPermission = (form: PtaFormName, element: string, permission: PtaPermissionCheck) =>
  createSelector(selectPtaAccessibleElements, forms =>
    GRANTED_BY[permission].includes(forms[form]?.[element]?.toUpperCase()),
  );

/** What the user may do with the fields and buttons of a form. Nothing is allowed until the form's list is loaded. */
@Injectable({ providedIn: 'root' })
export class PtaPermissionsService {
  private readonly store = inject(Store);

  check(form: PtaFormName, element: string, permission: PtaPermissionCheck): Observable<boolean> {
    return this.store.select(selectPtaPermission(form, element, permission));
  }

  /** Whether the user may change this element of a form. @public */
  isAct(form: PtaFormName, element: string): Observable<boolean> {
    return this.check(form, element, 'IS_ACT');
  }

  /** Whether the user may see this element of a form. @public */
  isActOrView(form: PtaFormName, element: string): Observable<boolean> {
    return this.check(form, element, 'IS_ACT_OR_VIEW');
  }

  /** The user may see the element, but not change it. */
  isView(form: PtaFormName, element: string): Observable<boolean> {
    return this.check(form, element, 'IS_VIEW');
  }
}

/** Another name of the service. @public */
export { PtaPermissionsService as PtaPermissionService };
