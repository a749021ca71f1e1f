import { Directive, ElementRef, inject } from '@angular/core';

/** The last day that a form takes where its field names none. */
export const LAST_DAY = '2099-12-31';

/** Without a limit of its own a plain date field would take no day after 2030. */
@Directive({ selector: 'zuv-input[type=date]:not([maxDate])' })
export class DateLimitDirective {
  constructor() {
    inject<ElementRef<HTMLZuvInputElement>>(ElementRef).nativeElement.maxDate = LAST_DAY;
  }
}
