import { Injectable } from '@angular/core';
import { EMPTY, type Observable } from 'rxjs';
import { warnOfDefaultProvider } from '../providers/myself-provider';

/** Provides the employees' pictures for avatars. */
@Injectable({ providedIn: 'root', useFactory: () => new DefaultEmployeePhotoProvider() })
export abstract class EmployeePhotoProvider {
  /** The picture's URL, or null if there is none. @param id "<eeid>|<coid>" */
  abstract getEmployeePhoto(id: string): Observable<string | null>;

  /** The same without a request: null if the employee has no picture, undefined if that isn't known yet. */
  getKnownPhoto?(id: string): string | null | undefined;
}

/** The default if an app doesn't provide any: no employee has a picture. */
export class DefaultEmployeePhotoProvider extends EmployeePhotoProvider {
  constructor() {
    super();
    warnOfDefaultProvider('DefaultEmployeePhotoProvider');
  }

  getEmployeePhoto(): Observable<never> {
    return EMPTY;
  }
}
