import { Injectable, inject } from '@angular/core';
import { LoggerService } from '@frame/contracts';
import { EMPTY, type Observable } from 'rxjs';

/** The employee data that headers show. */
interface HeaderEmployee {
  /** "<eeid>|<coid>" or "myself" */
  id: string;
  preferredName?: string | null;
  firstName?: string | null;
  lastName?: string | null;
  initials?: string;
  photoUrl?: string | null;
  terminationInfo?: { terminationDate?: unknown } | null;
}

export const warnOfDefaultProvider = (name: string) =>
  inject(LoggerService).warn(`Using ${name} in shared-ui library. Some component behavior will be missing.`);

/** Provides the employee records for headers. */
@Injectable({ providedIn: 'root', useFactory: () => new DefaultMyselfProvider() })
export abstract class MyselfProvider {
  abstract getById(id: string): Observable<HeaderEmployee | null | undefined>;
}

/** The default if an app doesn't provide any: there are no employees. */
export class DefaultMyselfProvider extends MyselfProvider {
  constructor() {
    super();
    warnOfDefaultProvider('DefaultMyselfProvider');
  }

  getById(): Observable<never> {
    return EMPTY;
  }
}
