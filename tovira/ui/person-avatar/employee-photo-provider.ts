import type { Observable } from 'rxjs';

/** Where avatars get the pictures of employees. */
export abstract class EmployeePhotoProvider {
  /** The address of the picture, or nothing for those without one. @param id "<eeid>|<coid>" */
  abstract getEmployeePhoto(id: string): Observable<string | null>;
}
