import { inject } from '@angular/core';
import { MyselfDataService } from '@tovira/core/people/myself-data.service';
import { distinctUntilChanged, filter, map, type Observable } from 'rxjs';

/** The country of the employee's company, once it is known. It decides which forms they have. */
export const injectCountryCode = (): Observable<string> =>
  inject(MyselfDataService)
    .getMyProfile()
    .pipe(
      map(profile => profile?.companyCountryCode),
      filter(Boolean),
      distinctUntilChanged(),
    );
