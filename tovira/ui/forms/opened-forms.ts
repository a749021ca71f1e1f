import { Injectable } from '@angular/core';

/** Tells whether the user sends a form once more, or has opened another one and entered the same again. */
@Injectable({ providedIn: 'root' })
export class OpenedForms {
  count = 0;
}
