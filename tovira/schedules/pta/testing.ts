/*
 * Builds shifts for tests and opens a schedule page on a fake server that already knows the user,
 * the locale and the permissions.
 */
import { openPage, type FakeGateway, type Situation } from '@tovira/testing';
import { PtaFormName, PtaPath, PtaScheduleElement, type PtaScheduleShift } from '@tovira/time/pta';
import * as area from '../schedules.area';

/**
 * A shift over midnight needs `endDay`: with '22:00' and '06:00' alone, the end would fall on the
 * start's own day and so before the start.
 */
export const shiftOn = (day: string, from = '07:00', to = '15:30', endDay = day): PtaScheduleShift => ({
  workDate: `${day}T00:00:00Z`,
  startTime: `${day}T${from}:00Z`,
  endTime: `${endDay}T${to}:00Z`,
  details: [{ job: { locName: 'Joiner' } }],
});

interface Options {
  flags?: Situation['flags'];
  /** Elements of the form for which the user has no permission. */
  without?: string[];
  firstDayOfTheWeekName?: string;
}

/** Opens a schedule page for Ida Berg ("E1"), who uses a 24-hour clock. */
export function openPtaPage(
  route: string,
  answers: (server: FakeGateway) => unknown,
  { flags = ['PTA_MYSELF_SCHEDULE_VIEW'], without = [], firstDayOfTheWeekName = 'Monday' }: Options = {},
) {
  // An element in `without` is left out of the answer altogether, while each of the others is sent
  // as 'ACT'.
  const elements = Object.values(PtaScheduleElement).filter(element => !without.includes(element));
  return openPage(route, {
    area,
    flags,
    // The common answers are registered first, and the test's `answers` then gets the result to
    // add its own.
    server: server =>
      answers(
        server
          .on('GET', PtaPath.currentUser, { name: 'ida', employee: { id: 1, name: 'E1', fullname: 'Ida Berg' } })
          .on('GET', PtaPath.userLocale, { time12h: false, firstDayOfTheWeekName })
          .on('GET', PtaPath.accessibleElements, {
            mapOfAccessibleFormElements: {
              [PtaFormName.SCHEDULE]: Object.fromEntries(elements.map(element => [element, 'ACT'])),
            },
          }),
      ),
  });
}
