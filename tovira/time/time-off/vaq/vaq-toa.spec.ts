/*
 * Checks the time off rules of vaq at three depths: functions and pipes with tables of values, the
 * reducer with a few actions, and flows through a started app with a simulated server. The flows
 * dispatch actions or open an address and then poll for the outcome, because effects and responses
 * come later. Server answers are set up before the actions that need them, and one flow replaces
 * an answer midway to show what the next load finds.
 */
import { TestBed } from '@angular/core/testing';
import { TranslationService } from '@frame/language';
import { openPage, refusal, startApp } from '@tovira/testing';
import { FormOpener } from '@tovira/ui';
import { PlaNumberPipe } from '@tovira/ui/formats/number.pipe';
import { LoadVaqComponentCompanies } from '../../vaq/companies/vaq-component-companies.slice';
import { SelectVaqPersona } from '../../vaq/personas/vaq-personas.slice';
import { VaqPath, type VaqPersona } from '../../vaq/vaq-api';
import * as area from '../../time.area';
import { VaqTimeOffAmountPipe, VaqTimeOffDurationDisplayPreferencePipe } from './vaq-amounts';
import { mergeFilters } from './vaq-balance-transaction.effects';
import { formValuesOf } from './vaq-manual-transaction-form.component';
import { accrualDurationFilter, durationOf } from './vaq-request-rules';
import { VaqToaPath, type VaqBalanceTransaction, type VaqPolicy } from './vaq-toa-api';
import * as Toa from './vaq-toa.actions';
import { selectVaqTransactions } from './vaq-toa.selectors';
import { vaqToaReducer } from './vaq-toa.slice';

describe('amounts', () => {
  // The pipes are provided so that they can be injected and called without a template. The
  // language decides the separators in the expected texts.
  beforeEach(() =>
    TestBed.configureTestingModule({
      providers: [
        VaqTimeOffAmountPipe,
        VaqTimeOffDurationDisplayPreferencePipe,
        { provide: TranslationService, useValue: { currentLang: 'en-US' } },
      ],
    }),
  );

  // A precision of 0 still gives two decimals. -1234.005 is rounded away from zero, and null gives
  // an empty text instead of a zero.
  test.each([
    [1.5, 3, '1.500'],
    [1.5, 0, '1.50'],
    [-1234.005, 2, '-1,234.01'],
    [null, 2, ''],
  ])('%s with precision %s reads "%s"', (value, decimalPrecision, text) => {
    expect(TestBed.inject(VaqTimeOffAmountPipe).transform(value, { decimalPrecision })).toBe(text);
  });

  // The sign stands once, before the hours. 1.999 hours are 119.94 minutes, which have to be
  // rounded before they are split: 120 minutes give 2h 0m, while rounding afterwards would give 1h
  // 60m.
  test.each([
    [-1.25, '-1h 15m'],
    [0.5, '0h 30m'],
    [1.999, '2h 0m'],
  ])('%s hours read "%s"', (value, text) => {
    expect(
      TestBed.inject(VaqTimeOffDurationDisplayPreferencePipe).transform(value, '{{numHours}}h {{numMinutes}}m'),
    ).toBe(text);
  });
});

// The difference of 16:20 and 8:20 comes out slightly below 8 in floating point and must not read
// as 7 hours and 60 minutes. Its text ends with a space, which the exact comparison includes. Null
// counts as 0 days, and -1 and 0.25 take the singular.
test.each([
  [-1, 'DAYS', '-1 day'],
  [0.1234, 'DAYS', '0.123 days'],
  [null, 'DAYS', '0 days'],
  [7.5, 'HOURS', '7 h 30 m'],
  [16 + 20 / 60 - (8 + 20 / 60), 'HOURS', '8 h '],
  [0.25, 'HOURS', '15 m'],
  [0, 'HOURS', '0 h'],
  [0.25, 'DAYS', '0,25 day', 'fr-CA'],
] as const)('a request of %s %s lasts "%s"', (value, unit, text, language: string | undefined = 'en-US') => {
  TestBed.configureTestingModule({ providers: [{ provide: TranslationService, useValue: { currentLang: language } }] });
  // Returns the last part of the key, so the expected text shows which key was chosen, such as
  // `day` or `days`.
  const translate = (key: string) => key.split('.').at(-1)!;
  expect(accrualDurationFilter(value, unit, translate, TestBed.inject(PlaNumberPipe))).toBe(text);
});

// From 22:00 on the first day to 02:00 on the second are 2 + 2 = 4 hours, so an end before the
// start is no mistake if the days differ. Zero hours per day can't be meant literally, and 8 are
// taken: 2 × 8 = 16.
test.each([
  [{ hoursPerDay: 8 }, { startTime: '22:00', endTime: '02:00' }, 4],
  [{ hoursPerDay: 0 }, undefined, 16],
])('with %j, two days with the times %j are %i hours', (config, partial, hours) => {
  // Has just the fields that matter for the duration, hence the cast.
  const policy = { accrualUnit: 'HOURS', config } as VaqPolicy;
  expect(durationOf(policy, '2031-03-05', '2031-03-06', partial)).toBe(hours);
});

test('the requests of a team that the manager no longer has aren’t filtered by it', async () => {
  const companies = [{ coId: 'A', name: 'A' }];
  const app = await startApp({
    providers: [area.provideArea()],
    // The server knows only the team `bakery`, so `gone` stands for a team that was in the filter
    // earlier.
    server: server =>
      server
        .on('GET', VaqPath.componentCompanies, { toa: companies, ta: companies, sched: companies })
        .on('GET', VaqPath.myPersonas, [])
        .on('GET', VaqPath.timeOffTeams, [{ id: 'bakery' }])
        .on('GET', VaqToaPath.approvals, { requests: [] }),
  });
  // Set before the page opens, when the teams aren't loaded yet, so the ids can't be checked at
  // this point.
  app.store.dispatch(Toa.SetVaqTeamRequestsFilter({ filter: { teamIds: ['bakery', 'gone'] } }));
  app.store.dispatch(Toa.VaqTeamTimeOffPageOpened());
  // Looks at the latest request, and `?.` covers the time before the first one. A list with one id
  // arrives in the query as a plain text.
  await expect.poll(() => app.server.requests('GET', VaqToaPath.approvals).at(-1)?.query['teamIds']).toEqual('bakery');
});

test.each([
  [2.5, 'HOURS', { recordType: 'ADDITION', valueHours: 2, valueMinutes: 30 }],
  [-0.25, 'HOURS', { recordType: 'SUBTRACTION', valueHours: 0, valueMinutes: 15 }],
  [7.995, 'HOURS', { valueHours: 8, valueMinutes: 0 }],
  [-3, 'DAYS', { recordType: 'SUBTRACTION', value: 3 }],
])('a manual change of %s %s opens with its sign and amount in separate fields', (value, accrualUnit, fields) => {
  expect(formValuesOf({ value, policy: { accrualUnit } } as VaqBalanceTransaction)).toMatchObject(fields);
});

// Only keys that the current filter has are taken over: `policyIds` is dropped in the first row
// and replaces the empty list in the second. A null clears the year but leaves its key, so it can
// be set again.
test.each([
  [{ year: 2023 }, { policyIds: ['7'] }, { year: 2023 }],
  [{ year: 2023, policyIds: [] }, { policyIds: ['7'] }, { year: 2023, policyIds: ['7'] }],
  [{ year: 2023 }, { year: null }, { year: null }],
])('the filter %j changed by %j', (current, given, merged) => {
  expect(mergeFilters(current, given)).toEqual(merged);
});

test('further pages add each transaction once', () => {
  // With 2 per page, a page with one id is a short one and so the last.
  const page = (page: number, ...ids: string[]) =>
    Toa.LoadVaqBalanceTransactionsSuccess({
      personaId: 'p',
      page,
      per_page: 2,
      balanceTransactions: ids.map(id => ({ id }) as VaqBalanceTransaction),
    });
  // Page 2 repeats `b`, as happens when a new row moves the others down between two loads. The
  // undefined state makes the reducer start from its initial one.
  const state = [page(2, 'b', 'c'), page(3, 'd')].reduce(vaqToaReducer, vaqToaReducer(undefined, page(1, 'a', 'b')));
  expect(state.transactions['p']).toMatchObject({ value: [...'abcd'].map(id => ({ id })), next: null });
});

test('transactions are never shown under another filter, even if its own fail to load', async () => {
  const companies = [{ coId: 'A', name: 'A' }];
  // Holds back the answer to the first request until the test calls it, so that the answer arrives
  // after the filter has changed.
  let answerVacation!: (transactions: object[]) => void;
  const app = await startApp({
    providers: [area.provideArea()],
    server: server =>
      server
        .on('GET', VaqPath.componentCompanies, { toa: companies, ta: companies, sched: companies })
        .on('GET', VaqPath.myPersonas, [])
        .on('GET', VaqToaPath.transactions, ({ query }) =>
          query['policyIds'] === 'vacation' ? new Promise(resolve => (answerVacation = resolve)) : refusal(503),
        ),
  });
  const list = app.store.selectSignal(selectVaqTransactions);
  app.store.dispatch(LoadVaqComponentCompanies({ sourceProduct: 'toa' }));
  // The list is read through the selected persona, so without this it would stay undefined.
  app.store.dispatch(SelectVaqPersona({ persona: { id: 'p' } as VaqPersona }));
  app.store.dispatch(Toa.SetVaqBalanceTransactionsFilter({ personaId: 'p', filter: { policyIds: ['vacation'] } }));
  // The first request must have reached the server before the filter changes, or there would be no
  // late answer to ignore.
  await vi.waitUntil(() => answerVacation);
  app.store.dispatch(Toa.SetVaqBalanceTransactionsFilter({ personaId: 'p', filter: { policyIds: ['sick leave'] } }));
  // Arrives when the filter is already another one, whose own request is refused with a 503.
  answerVacation([{ id: 'a day at the sea' }]);
  await expect.poll(() => list()?.error).toBeTruthy();
  // Checked after the error has shown up. An empty list means that neither the late rows nor older
  // ones are kept beside it.
  expect(list()?.value).toEqual([]);
});

// Changing or deleting a transaction needs its id in the path, so one without an id can only be
// looked at.
test.each([
  ['x', true],
  [undefined, false],
])('a manual balance change with the id %s can be changed: %s', async (id, canEdit) => {
  const companies = [{ coId: 'A', name: 'A' }];
  const policy = { id: '7', name: 'Vacation', accrualUnit: 'HOURS' };
  const app = await openPage('time-off-balance-transactions?eeid=baker&coid=A', {
    area,
    flags: ['VAQ_MYSELF_TIME_OFF_VIEW', 'VAQ_TEAM_EMPLOYEE_TIME_OFF_EDIT'],
    server: server =>
      server
        .on('GET', VaqPath.componentCompanies, { toa: companies, ta: companies, sched: companies })
        .on('GET', VaqPath.myPersonas, [])
        .on('GET', VaqPath.employeePersona, { id: 'baker', employee: { firstName: 'Ida' } })
        .on('GET', VaqToaPath.balances, [])
        .on('GET', VaqToaPath.transactions, [{ id, type: 'MANUAL', value: 5, effectiveDate: '2031-03-04', policy }]),
  });
  // Keeps the real form from opening. What matters is the data it would have been given, the
  // second argument of the call.
  const form = vi.spyOn(app.get(FormOpener), 'open').mockResolvedValue(undefined);
  await app.shows('Vacation');
  const row = await app.find('vaq-time-off-balance-transactions-list-item zuv-list-item');
  row.dispatchEvent(new CustomEvent('zuvListItemClicked'));
  expect(form.mock.lastCall?.[1]).toMatchObject({ canEdit });
});

test('a balance change whose response was lost is not made twice', async () => {
  const companies = [{ coId: 'A', name: 'A' }];
  const change = {
    policyId: '7',
    effectiveDate: '2031-03-04',
    recordType: 'SUBTRACTION',
    value: 2.5,
    notes: '',
  } as const;
  // As the server lists it: the sign is in the value, and there are no notes. The change has a
  // record type and empty notes, and the two still have to count as equal.
  const stored = (id: string) => ({ id, value: -2.5, effectiveDate: change.effectiveDate, policy: { id: '7' } });
  const app = await startApp({
    providers: [area.provideArea()],
    server: server =>
      server
        .on('GET', VaqPath.componentCompanies, { toa: companies, ta: companies, sched: companies })
        .on('GET', VaqPath.myPersonas, [])
        .on('GET', VaqToaPath.transactions, [stored('an equal one')])
        .on('POST', VaqToaPath.transactions, refusal(504)),
  });
  app.store.dispatch(LoadVaqComponentCompanies({ sourceProduct: 'toa' }));
  app.store.dispatch(Toa.AddVaqManualChange({ personaId: 'p', change }));
  // The first try has to end before the list changes, because the second is judged by what was
  // there at the first.
  await expect.poll(() => app.actions.map(({ type }) => type)).toContain(Toa.VaqManualChangeFail.type);
  // The 504 hid that the change was stored. One equal change existed before and doesn't count, so
  // only the additional one proves that the first try worked.
  app.server.on('GET', VaqToaPath.transactions, [stored('an equal one'), stored('this one')]);
  app.store.dispatch(Toa.AddVaqManualChange({ personaId: 'p', change }));
  await expect.poll(() => app.actions.map(({ type }) => type)).toContain(Toa.AddVaqManualChangeSuccess.type);
  // Success without a second POST: the second try found the change in the list instead of sending
  // it again.
  expect(app.server.requests('POST', VaqToaPath.transactions)).toHaveLength(1);
});

test('a corrected balance change keeps what another manager has changed in it meanwhile', async () => {
  const companies = [{ coId: 'A', name: 'A' }];
  const app = await startApp({
    providers: [area.provideArea()],
    server: server =>
      server
        .on('GET', VaqPath.componentCompanies, { toa: companies, ta: companies, sched: companies })
        .on('GET', VaqPath.myPersonas, [])
        .on('GET', VaqToaPath.transactions, [
          { id: 'x', value: -4, effectiveDate: '2031-03-04', policy: { id: '7' }, notes: 'Agreed' },
        ])
        .on('PUT', VaqToaPath.transaction, {}),
  });
  app.store.dispatch(LoadVaqComponentCompanies({ sourceProduct: 'toa' }));
  // What the form opened with. The server has -4 and the note `Agreed` by now, so amount,
  // direction and notes differ.
  const shown = { policyId: '7', effectiveDate: '2031-03-04', recordType: 'ADDITION', value: 8, notes: '' } as const;
  // Only the date is edited, so only the date may overwrite what is stored.
  const change = { ...shown, effectiveDate: '2031-03-05' };
  app.store.dispatch(Toa.UpdateVaqManualChange({ personaId: 'p', id: 'x', change, shown }));
  // The date comes from the form, and the rest from the server: -4 goes out as a SUBTRACTION of 4
  // with its note.
  await expect
    .poll(() => app.server.requests('PUT', VaqToaPath.transaction).map(({ body }) => body))
    .toEqual([{ policyId: '7', effectiveDate: '2031-03-05', recordType: 'SUBTRACTION', value: 4, notes: 'Agreed' }]);
});

test('a manager who goes from their own time off to an employee’s sees and requests the employee’s', async () => {
  const companies = [{ coId: 'A', name: 'A' }];
  // Uses the employee's id as the persona's id too, so one name can be followed from the address
  // to the form.
  const personaOf = (eeId: string) => ({ id: eeId, employee: { eeId, coId: 'A' }, componentCompany: companies[0] });
  const app = await openPage('time-off', {
    area,
    flags: ['VAQ_MYSELF_TIME_OFF_VIEW', 'VAQ_MYSELF_TIME_OFF_EDIT', 'VAQ_TEAM_EMPLOYEE_TIME_OFF_EDIT'],
    server: server =>
      server
        .on('GET', VaqPath.componentCompanies, { toa: companies, ta: companies, sched: companies })
        .on('GET', VaqPath.myPersonas, [personaOf('boss')])
        .on('GET', VaqPath.employeePersona, ({ query }) => personaOf(query['eeid']))
        .on('GET', VaqToaPath.policies, [{ id: '1', name: 'Vacation' }])
        .on('GET', VaqToaPath.transactions, [])
        .on('GET', VaqToaPath.requests, [])
        .on('GET', VaqToaPath.balances, ({ params }) => [
          { policy: { id: '1', name: `Vacation of ${params['personaId']}` }, balanceTypes: [] },
        ]),
  });
  const form = vi.spyOn(app.get(FormOpener), 'open').mockResolvedValue(undefined);
  // All in one running app, so that what is left of one person could show up for the next. The
  // address without an employee comes last, to prove that the way back to one's own time off works
  // too.
  for (const [address, eeId] of [
    ['time-off?eeid=baker&coid=A', 'baker'],
    ['time-off?eeid=cook&coid=A', 'cook'],
    ['time-off', 'boss'],
  ]) {
    await app.open(address);
    // The server puts the requested persona's id into the policy name, so this text shows whose
    // balances were loaded.
    await app.shows(`Vacation of ${eeId}`);
    const button = await app.find<HTMLZuvButtonElement>('pla-time-off-head .pla-buttons zuv-button');
    // A disabled button must not be used, and it may become enabled later than the balances
    // appear.
    await expect.poll(() => button.disabled).toBe(false);
    button.dispatchEvent(new CustomEvent('zuvMenuTrigger'));
    // `lastCall` is the one from this round, as the button is used once in each.
    expect(form.mock.lastCall?.[1]).toMatchObject({ personaId: eeId });
  }
});
