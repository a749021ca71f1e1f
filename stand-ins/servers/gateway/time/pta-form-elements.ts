/*
 * Works out, for each pta form, which elements a user may see (VIEW) or use (ACT). The
 * accessible-elements route sends the result to the app, and the clock route consults the
 * HOME_CLOCKS entry again before it accepts a clock, so a change there affects both.
 */
import type { User } from '@stand-ins/records';
import { clockStatuses } from '@tovira/time/pta/clock-statuses';
import { type PtaAccessibleElements, PtaFormName } from '@tovira/time/pta/pta-api';
import { PtaScheduleElement } from '@tovira/time/pta/scheduling/pta-scheduling-api';
import { PtaTimeOffElement } from '@tovira/time/time-off/pta/pta-time-off-api';
import { ptaTimesheetElements } from '../timesheets/pta-elements';

/** A user's permissions for each form. Elements that aren't listed are hidden on the screen. */
export const PTA_FORM_ELEMENTS: Record<PtaFormName, (user: User) => PtaAccessibleElements> = {
  // A clock status that has a changeLabel is left out unless the user is paid hourly; those
  // without one are open to everybody.
  [PtaFormName.HOME_CLOCKS]: ({ payBasis }) =>
    Object.fromEntries(
      clockStatuses
        .filter(({ changeLabel }) => !changeLabel || payBasis === 'hourly')
        .map(({ permission }) => [permission, 'ACT']),
    ),

  // Spreading false adds nothing, so a plain employee gets no DECIDE key at all.
  [PtaFormName.TIME_OFF_CALENDAR]: ({ account }) => ({
    [PtaTimeOffElement.BALANCES]: 'VIEW',
    [PtaTimeOffElement.CANCEL]: 'ACT',
    ...(account.role !== 'employee' && { [PtaTimeOffElement.DECIDE]: 'ACT' }),
  }),

  [PtaFormName.TIMESHEET]: ptaTimesheetElements,

  // Depends on the element's value, not the user: those that begin with 'ACTION_' can be used, the
  // rest only seen.
  [PtaFormName.SCHEDULE]: () =>
    Object.fromEntries(
      Object.values(PtaScheduleElement).map(element => [element, element.startsWith('ACTION_') ? 'ACT' : 'VIEW']),
    ),
};
