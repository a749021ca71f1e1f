/*
 * Checks how a company is chosen and loaded, how values are formatted and how answers are read.
 * The company tests run a started app against a test server: they dispatch store actions, then
 * poll selectors, because the loading is asynchronous. The format tests share a helper that is
 * created anew before each test. The last test calls `readAnswer` directly and needs no app.
 */
import { DEFAULT_LANGUAGE, TranslationService } from '@frame/language';
import { refusal, startApp } from '@tovira/testing';
import { ActionMenuService } from '@tovira/ui/option-selector/action-menu.service';
import { firstValueFrom } from 'rxjs';
import * as area from '../time.area';
import * as Vaq from '.';
import { readAnswer } from './vaq-answers';

const { VaqPath } = Vaq;

/**
 * Gives all three products the same companies and each company a persona, such as "in-A" for "A".
 * Without arguments, all lists are empty. A test can register another answer for a path later.
 */
async function withCompanies(...coIds: string[]) {
  const companies = coIds.map(coId => ({ coId, name: coId }));
  // Always picks "B", which is never the first company, so a result of "B" shows that the menu's
  // answer was used.
  const menus = { show: vi.fn(async () => 'B') };
  const app = await startApp({ providers: [Vaq.provideVaq(), { provide: ActionMenuService, useValue: menus }] });
  app.server
    .on('GET', VaqPath.componentCompanies, { toa: companies, ta: companies, sched: companies })
    .on(
      'GET',
      VaqPath.myPersonas,
      companies.map(company => ({ id: `in-${company.coId}`, componentCompany: company })),
    )
    .on('GET', VaqPath.timeOffTeams, []);
  return { app, menus };
}

// The last column is how often the menu is shown: a single company is taken without asking.
test.each([
  [['A'], 'A', 0],
  [['A', 'B'], 'B', 1],
])('with the companies %j, a request waits and is sent for %s', async (coIds, current, questions) => {
  const { app, menus } = await withCompanies(...coIds);
  // Not awaited yet, because the request is held back until a company is known. Awaiting it here
  // would block the dispatch that loads the companies.
  const teams = firstValueFrom(app.get(Vaq.TeamService).getTeams('2031-03-05'));
  app.store.dispatch(Vaq.LoadVaqComponentCompanies({ sourceProduct: 'toa' }));
  await teams;
  const [{ headers, query }] = app.server.requests('GET', VaqPath.timeOffTeams);
  expect(headers.get('COID')).toBe(current);
  // The server sees query values as texts. The page size comes from the environment's default.
  expect(query).toEqual({ date: '2031-03-05', page: '1', per_page: '30', include_delegate_team: 'true' });
  await expect.poll(() => app.store.selectSignal(Vaq.selectCurrentToaPersona)()?.id).toBe(`in-${current}`);
  expect(menus.show).toHaveBeenCalledTimes(questions);
});

test('a failed load is kept for the screen, and the next one drops a company that the user has left', async () => {
  const { app } = await withCompanies();
  // Chooses a company that isn't in the list that the server returns later.
  app.store.dispatch(Vaq.VaqCompanySelected({ product: 'ta', coId: 'LEFT' }));
  app.server.on('GET', VaqPath.componentCompanies, refusal(403));
  app.store.dispatch(Vaq.VaqTimeClockPageEntered());
  await expect.poll(app.store.selectSignal(Vaq.selectVaqContextError)).toBeTruthy();

  // Replaces the refusal. "LEFT" is missing from this list and two companies remain, so the menu
  // is asked and picks "B".
  app.server.on('GET', VaqPath.componentCompanies, { toa: [], ta: [{ coId: 'A' }, { coId: 'B' }], sched: [] });
  app.store.dispatch(Vaq.VaqTimeClockPageEntered());
  await expect.poll(app.store.selectSignal(Vaq.selectCurrentTaCompanyId)).toBe('B');
  // A load that succeeds has to clear the error of the one before.
  expect(app.store.selectSignal(Vaq.selectVaqContextError)()).toBeNull();
});

test('after a restart on the page of a day, the companies load again, but not for each further day', async () => {
  const { app } = await withCompanies('A');
  const routes = { components: [], primaryRoute: null, splitViewRoute: null };
  const arrival = { pageId: '', params: {}, queryParams: {}, url: '', navigationId: 1, ...routes };
  const persona = app.store.selectSignal(Vaq.selectCurrentTaPersonaId);
  // The choice is all that is restored.
  app.store.dispatch(Vaq.VaqCompanySelected({ product: 'ta', coId: 'A' }));
  // The company is already chosen, but its persona isn't loaded, so this first arrival must start
  // a load.
  app.store.dispatch(Vaq.navigatedToVaqEmployeeTimesheetDay(arrival));
  await expect.poll(persona).toBe('in-A');
  app.store.dispatch(Vaq.navigatedToVaqEmployeeTimesheetDay(arrival));
  // Checked at once and not polled, because the persona must stay available during the second
  // navigation.
  expect(persona()).toBe('in-A');
  // Covers both arrivals: a second request would mean that each further day loads the companies
  // again.
  expect(app.server.requests('GET', VaqPath.componentCompanies)).toHaveLength(1);
});

describe('formats', () => {
  let helper: Vaq.VaqTimeHelperService;
  beforeEach(async () => {
    const app = await startApp({ area });
    // The second text has both kinds of placeholder: `instant` fills "{{unit}}", and
    // `vaqErrorText` itself fills the one with "| number".
    app.get(TranslationService).setLocale(DEFAULT_LANGUAGE, {
      issue: '{{breakType}} short by {{duration}}',
      'vaq.toa.error.timeOffRequest.belowMinimum': 'At least {{minimum | number}} {{unit}}',
    });
    helper = app.get(Vaq.VaqTimeHelperService);
  });

  test('durations and amounts', () => {
    expect([0, 59, 60, 135].map(minutes => helper.getHourMinutesForTotalMinutes(minutes))).toEqual([
      '0h 0m',
      '0h 59m',
      '1h 0m',
      '2h 15m',
    ]);
    // Null isn't replaced by the default option, so this gives decimal hours: 135 / 60 = 2.25.
    expect(helper.getHourMinutesForTotalMinutes(135, null)).toBe('2.25 Hours');
    // JP has no decimals and rounds 1234.5 up. "DE" isn't in the table and gives null.
    expect(['US', 'CAEN', 'CAFR', 'JP', 'DE'].map(locale => helper.currencyFormat(1234.5, locale))).toEqual([
      '$ 1,234.50',
      '$ 1 234.50',
      '1 234,50 $',
      '¥ 1,235',
      null,
    ]);
    // The minus sign stays next to the digits, and 1.005 shows that amounts are rounded before
    // `toFixed`.
    expect([-1234.5, 1.005].map(amount => helper.currencyFormat(amount, 'US'))).toEqual(['$ -1,234.50', '$ 1.01']);
  });

  test('a range is marked where it crosses midnight in its own zone', () => {
    // Chicago is six hours behind UTC on this date, so the range starts there on the evening of
    // March 4. In UTC both ends are on March 5.
    const range = ['2031-03-05T03:00:00Z', '2031-03-05T11:30:00Z'] as const;
    expect(helper.formatTime(...range, 'America/Chicago')).toBe('9:00 pm - 5:30 am (+1d)');
    expect(helper.formatTime(...range, 'UTC')).toBe('3:00 am - 11:30 am');
  });

  // In New York, five hours behind, 14:00Z is 9:00 am and 22:00Z is 5:00 pm. In the last row the
  // start is neither today nor yesterday, so it gets the later marker, and the end follows it.
  test.each([
    [4, 4, '9:00 am (-1d) - 5:00 pm (-1d)'],
    [4, 5, '9:00 am (-1d) - 5:00 pm'],
    [4, 6, '9:00 am (-1d) - 5:00 pm (+1d)'],
    [5, 5, '9:00 am - 5:00 pm'],
    [5, 6, '9:00 am - 5:00 pm (+1d)'],
    [3, 5, '9:00 am (+1d) - 5:00 pm (+1d)'],
  ])('seen from the 5th, a range from day %i to day %i', (from, to, text) => {
    expect(
      helper.formatTimeBasedOffCurrentDate(
        `2031-03-0${from}T14:00Z`,
        `2031-03-0${to}T22:00Z`,
        '2031-03-05',
        'America/New_York',
      ),
    ).toBe(text);
  });

  test('issues, statuses and refusals in words', () => {
    // A duration of 0 has to be written out and not left blank.
    expect(helper.getIssueLabel({ type: 'M', breakType: 'Meal', duration: 0 }, [{ code: 'M', nameKey: 'issue' }])).toBe(
      'Meal short by 0h 0m',
    );
    expect(helper.getIssueText({ endTime: '2031-03-05T17:00Z', timeZone: 'UTC' }).map(({ key }) => key)).toEqual([
      'time',
      'missingPunch',
    ]);

    // The suspension starts on the second day: the first day is still active, hence empty, and
    // March 6 is outside the timesheet, hence undefined.
    const days = ['2031-03-04', '2031-03-05'];
    const statusOn = (date: string) =>
      helper.getEmployeeStatusObj(
        [{ startDate: days[1], status: 'SUSPENDED' }],
        { days: days.map(date => ({ date })) },
        date,
      )?.status;
    expect([...days, '2031-03-06'].map(statusOn)).toEqual(['', 'Suspended', undefined]);

    const error = { translationKey: 'error.timeOffRequest.belowMinimum', arguments: { minimum: 2, unit: 'hours' } };
    expect(helper.getErrorMessageTranslated({ error }, 'toa')).toBe('At least 2 hours');
    expect(helper.getErrorMessageTranslated({ error: {} }, 'toa')).toBeUndefined();
    // A reason without a text must give undefined, so that no raw key reaches the screen.
    const withoutText = { translationKey: 'domain.employee.error.unauthorized' };
    expect(helper.getErrorMessageTranslated({ error: withoutText }, 'ta')).toBeUndefined();
  });
});

test('in an answer, empty values are missing, ids are texts and enumerations are in capitals', () => {
  // Includes values that must survive: the 0 isn't empty, and "Closed by Ida" and "Late_in" keep
  // their spelling although their fields can hold enumerations. The null in the list disappears
  // without leaving a gap.
  const answer = {
    id: 7,
    note: null,
    status: 'Approved',
    punchTypes: ['Check_in'],
    items: [null, { teamId: 3, status: 'Closed by Ida', hours: 0 }, { type: 'Transfer' }, { type: 'Late_in' }],
  };
  expect(readAnswer<object>(answer)).toEqual({
    id: '7',
    status: 'APPROVED',
    punchTypes: ['CHECK_IN'],
    items: [{ teamId: '3', status: 'Closed by Ida', hours: 0 }, { type: 'TRANSFER' }, { type: 'Late_in' }],
  });
});
