import { Component, input } from '@angular/core';
import { TranslatePipe } from '@frame/language';
import { PlaDatePipe } from '@tovira/ui';

/** For a period that isn't over yet: its last day, beside the button to approve it. */
@Component({
  selector: 'timesheet-open-period',
  imports: [PlaDatePipe, TranslatePipe],
  template: `{{ 'mobile.dateRange.until' | translate: { date: end() | plaDate: 'MMM d' } }}`,
  styles: `
    :host {
      align-self: center;
      color: var(--pla-quiet);
      text-align: end;
    }
  `,
})
export class OpenPeriodComponent {
  readonly end = input.required<string>();
}
