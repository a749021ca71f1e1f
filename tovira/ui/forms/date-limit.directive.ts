import { Directive, ElementRef, inject } from '@angular/core';

/** The latest date that forms accept, unless a field has its own limit. */
export const LAST_DAY = '2099-12-31';

/** The design system's date fields don't accept dates after 2030 by default. */
@Directive({ selector: 'zuv-input[type=date]:not([maxDate])' })
export class DateLimitDirective {
  constructor() {
    inject<ElementRef<HTMLZuvInputElement>>(ElementRef).nativeElement.maxDate = LAST_DAY;
  }
}
