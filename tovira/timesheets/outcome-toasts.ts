import { Location } from '@angular/common';
import { inject } from '@angular/core';
import type { ShowToast, ShowToastLocalized } from '@frame/contracts';
import type { Action } from '@ngrx/store';
import { withHeader } from '@tovira/time';
import { titleLine } from '@tovira/ui/app-bar/title-line';
import { DateRangePipe } from '@tovira/ui/formats/date.pipe';

/** What a change belongs to. */
interface ChangedTimesheet {
  /** The employee or the team; left out for the user's own timesheet. */
  name?: string | null;
  startDate?: string;
  endDate?: string;
}

type Toast = ReturnType<typeof ShowToast | typeof ShowToastLocalized>;

/** The address without the parameter that analytics adds a moment after a page has opened. */
function placeOf(location: Location): string {
  const [page, query] = location.path().split('?');
  const parameters = new URLSearchParams(query);
  parameters.delete('timeProduct');
  return `${page}?${parameters}`;
}

/** Where the user was when they made a change. */
const origins = new WeakMap<Action, { path: string; header: string }>();

/**
 * For effects that change timesheets: adds the employee and the period to the toast with the outcome if the user has
 * gone to another page, employee or period by then.
 *
 *     ofType(Approve),
 *     tap(write => this.toasts.remember(write)), // before the write queue
 *     this.queueWrites(...)
 *     // ...
 *     map(({ payload }) => this.toasts.about(payload.write, successToast('approved')))
 *
 * @param changed returns what a write belongs to; called when it is dispatched
 */
export function injectOutcomeToasts(changed: (write: Action) => ChangedTimesheet | null) {
  const location = inject(Location);
  const ranges = inject(DateRangePipe);
  return {
    remember: (write: Action): void => {
      const timesheet = changed(write);
      const header = titleLine(timesheet?.name, ranges.transform(timesheet));
      origins.set(write, { path: placeOf(location), header });
    },
    about: <Shown extends Toast>(write: Action, toast: Shown): Shown => {
      const origin = origins.get(write);
      if (!origin?.header || origin.path === placeOf(location)) return toast;
      return withHeader(origin.header, toast);
    },
  };
}
