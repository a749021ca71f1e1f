import { Injectable } from '@angular/core';
import { EMPTY, type Observable } from 'rxjs';
import { warnOfDefaultProvider } from '../providers/myself-provider';

/** Where avatars get the pictures of employees. */
@Injectable({ providedIn: 'root', useFactory: () => new DefaultEmployeePhotoProvider() })
export abstract class EmployeePhotoProvider {
  /** The address of the picture, or nothing for those without one. @param id "<eeid>|<coid>" */
  abstract getEmployeePhoto(id: string): Observable<string | null>;

  /** The same without a request: null for those without a picture, undefined while that is unknown. */
  getKnownPhoto?(id: string): string | null | undefined;
}

/** For an app that has bound no provider: nobody has a picture. */
export class DefaultEmployeePhotoProvider extends EmployeePhotoProvider {
  constructor() {
    super();
    warnOfDefaultProvider('DefaultEmployeePhotoProvider');
  }

  getEmployeePhoto(): Observable<never> {
    return EMPTY;
  }
}
