import { inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { makeUniqueId, selectMyCoid, type EmployeeId } from '@tovira/core/people';

/**
 * Makes the complete ids of people in the inbox and in insights. Their records don't name a company, so this takes the
 * user's own. Null until that is known.
 */
export function injectPersonId(): (eeid: string) => EmployeeId | null {
  const myCoid = inject(Store).selectSignal(selectMyCoid);
  return eeid => {
    const coid = myCoid();
    return coid ? makeUniqueId(eeid, coid) : null;
  };
}
