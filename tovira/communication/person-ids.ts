import { inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { selectIdLookup, type EmployeeId } from '@tovira/core/people';

/**
 * Makes the complete ids of people in the inbox and in insights, whose records don't name a company. Null for groups and
 * systems, which have no id, and until the user's own company is known.
 */
export function injectPersonIdOf(): (eeid: string | undefined) => EmployeeId | null {
  const lookup = inject(Store).selectSignal(selectIdLookup);
  return eeid => lookup()(eeid);
}
