import { inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { selectMyCountryCode, selectMyCountryCodes } from '@tovira/core/people';
import { filter, map, type Observable } from 'rxjs';
import { familyOf, type FormFamily } from './tax-forms-api';

/** The country of the employee's company, once it is known. It decides which forms they have. */
export const injectCountryCode = (): Observable<string> =>
  inject(Store).select(selectMyCountryCode).pipe(filter(Boolean));

/** The forms of all countries in which the employee works, with those of their own company first. */
export const injectFormFamilies = (): Observable<FormFamily[]> =>
  inject(Store)
    .select(selectMyCountryCodes)
    .pipe(
      filter(Boolean),
      map(countries => [...new Set(countries.map(familyOf))]),
    );
