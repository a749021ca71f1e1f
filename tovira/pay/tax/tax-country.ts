import { inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { selectMyCountryCode } from '@tovira/core/people';
import { filter, type Observable } from 'rxjs';

/** The country of the employee's company, once it is known. It decides which forms they have. */
export const injectCountryCode = (): Observable<string> =>
  inject(Store).select(selectMyCountryCode).pipe(filter(Boolean));
