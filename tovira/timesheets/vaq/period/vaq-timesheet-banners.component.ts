/*
 * Shows warnings above the timesheet for a rejection and for days outside employment. Two
 * selectors reduce the timesheet to what each banner needs or to null, and the template leaves out
 * a banner whose value is null.
 */
import { Component, inject } from '@angular/core';
import { ZuvBanner } from '@bindings/generated/elements';
import { Store, createSelector } from '@ngrx/store';
import { PlaSharedModule } from '@tovira/ui';
import { selectTimesheet } from '../core/vaq-timesheet.selectors';

/**
 * The whole object also serves as the translation's parameters, so its property name reason must
 * match the placeholder in the text. A missing reason becomes an empty text.
 */
const selectRejection = createSelector(selectTimesheet, sheet =>
  sheet?.status === 'REJECTED'
    ? { key: 'vaq.ta.page.employee.timesheet.info.rejected', reason: sheet.rejectionReason ?? '' }
    : null,
);
/**
 * Gives the translation key itself, as this text needs no parameters.
 */
const selectDaysOutside = createSelector(selectTimesheet, sheet =>
  sheet?.hasDaysOutsideEmployment ? 'vaq.ta.page.employee.timesheet.info.daysOutside' : null,
);

@Component({
  selector: 'vaq-timesheet-banners',
  imports: [PlaSharedModule, ZuvBanner],
  template: `
    @if (rejectionBanner$ | async; as rejection) {
      <zuv-banner inline type="warning">{{ rejection.key | translate: rejection }}</zuv-banner>
    }
    @if (daysOutsideWarningBanner$ | async; as key) {
      <zuv-banner inline type="warning">{{ key | translate }}</zuv-banner>
    }
  `,
  styleUrl: '../core/banners.css',
})
export class VaqTimesheetBannersComponent {
  protected readonly rejectionBanner$ = inject(Store).select(selectRejection);
  protected readonly daysOutsideWarningBanner$ = inject(Store).select(selectDaysOutside);
}
