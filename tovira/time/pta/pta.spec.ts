/*
 * Runs the pta area in a test app with a fake server and checks it through the rendered text, the
 * dispatched actions and the requests. `setup` only prepares the answers and the screen; a test
 * starts the loading by dispatching an action, so it can replace an answer before that. Answers
 * arrive asynchronously, hence the polling before plain assertions. The tests of weeks, dates and
 * text pipes need no app.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { refusal, startApp } from '@tovira/testing';
import * as area from '../time.area';
import * as Pta from '.';
import { ptaWeekOf } from './formats/pta-week';
import { PtaCommonModule, PtaSharedModule } from './pta.modules';

const { PtaPath, PtaFormName } = Pta;

/**
 * `NOTE` is only `VIEW` in `setup`, so of its two lines just "read" may appear. `MOB_SCHEDULE` has
 * no list there at all, so "always" depends on `alwaysIf` alone.
 */
@Component({
  imports: [PtaCommonModule, PtaSharedModule],
  template: `
    <pta-error-detection disableHeader>
      <b *ptaIf="['MOB_HOME_CLOCKS', 'CLOCK', 'IS_ACT']; else refused">clock</b>
      <ng-template #refused>refused</ng-template>
      <b *ptaIf="['MOB_HOME_CLOCKS', 'NOTE', 'IS_ACT']">write</b>
      <b *ptaIf="['MOB_HOME_CLOCKS', 'NOTE', 'IS_ACT_OR_VIEW']">read</b>
      <b *ptaIf="{ form: 'MOB_SCHEDULE', element: 'ANY', permission: 'IS_ACT', alwaysIf: true }">always</b>
      <b>{{ { date: '2031-03-05T13:05:00Z' } | ptaTime }}</b>
    </pta-error-detection>
  `,
})
class Screen {}

async function setup() {
  const app = await startApp({ area });
  app.server
    .on('GET', PtaPath.currentUser, { name: 'ida', employee: { id: 1, name: 'E1', fullname: 'Ida Berg' } })
    .on('GET', PtaPath.userLocale, { time12h: false, firstDayOfTheWeekName: 'Monday' })
    .on('GET', PtaPath.accessibleElements, {
      mapOfAccessibleFormElements: { [PtaFormName.HOME_CLOCKS]: { CLOCK: 'ACT', NOTE: 'VIEW' } },
    });
  const screen = TestBed.createComponent(Screen);
  // Runs change detection on each call, so polling it sees the newest state. Whitespace is
  // removed, so expected texts are written without spaces.
  const text = () => (screen.detectChanges(), (screen.nativeElement as HTMLElement).textContent!.replace(/\s/g, ''));
  return { app, text };
}

test('a page loads user, locale and permissions once, and shows what they allow', async () => {
  const { app, text } = await setup();
  // Nothing is loaded yet: no permission is granted, and 13:05 appears by the 12 hour clock,
  // without a meridiem because `withMeridiem` isn't given.
  expect(text()).toBe('refusedalways1:05');
  app.store.dispatch(Pta.PtaTimeClockPageEntered());
  await expect.poll(text).toBe('clockreadalways13:05');

  const before = app.actions.length;
  app.store.dispatch(Pta.PtaTimeClockPageEntered());
  // The one new action is the visit itself; a second load would add more.
  expect(app.actions).toHaveLength(before + 1);
});

test('a user whom the product refuses sees the error, until a later visit succeeds', async () => {
  const { app, text } = await setup();
  app.server.on('GET', PtaPath.currentUser, refusal(403));
  app.store.dispatch(Pta.PtaTimeClockPageEntered());
  await expect.poll(text).toContain('supportcode');
  // Even the `alwaysIf` content goes away, as the error replaces all that the component wraps.
  expect(text()).not.toContain('always');

  app.server.on('GET', PtaPath.currentUser, { name: 'ida', employee: { id: 1, name: 'E1' } });
  app.store.dispatch(Pta.PtaTimeClockPageEntered());
  await expect.poll(text).toContain('always');
});

test('without a network, nobody is told that the product refuses them, and the page goes on by itself', async () => {
  const { app, text } = await setup();
  app.server.on('GET', PtaPath.currentUser, refusal(0));
  app.store.dispatch(Pta.PtaTimeClockPageEntered());
  await expect.poll(text).toContain('Tryagain');
  expect(text()).not.toContain('supportcode');

  app.server.on('GET', PtaPath.currentUser, { name: 'ida', employee: { id: 1, name: 'E1' } });
  // No page is entered again: the browser's `online` event alone has to start the reload.
  window.dispatchEvent(new Event('online'));
  await expect.poll(text).toContain('always');
});

// March 5, 2031 is a Wednesday, day 3. For "Sat", day 6, (3 - 6 + 7) % 7 gives 4 days back, March
// 1. "dimanche" and "Sábado" match no English beginning and are found by the weekday names of the
// supported languages.
test.each([
  ['Sunday', '2031-03-02'],
  ['MONDAY', '2031-03-03'],
  ['Sat', '2031-03-01'],
  ['dimanche', '2031-03-02'],
  ['Sábado', '2031-03-01'],
  [null, '2031-03-03'],
])('if the week begins on "%s", that of March 5 begins on %s', (firstDay, startDate) => {
  expect(ptaWeekOf('2031-03-05', firstDay)).toMatchObject({ startDate });
});

test('an employee unknown to the server is requested only once', async () => {
  const { app } = await setup();
  app.server.on('GET', PtaPath.employeeIdentities, { 7: { eeid: 'E7', coid: 'C1' } });
  // The first lookup requests [7], the second only [8], as 7 is already asked for or known. The
  // list of ids then stays [7, 8], so 8, which the answer lacks, isn't requested again.
  for (const id of [7, 8])
    app.store.dispatch(Pta.AddPtaEmployeeLookup({ employeeLookup: { id, name: `N${id}`, fullname: 'Some One' } }));
  await expect.poll(() => app.actions.filter(({ type }) => type === Pta.LoadPtaEmployeeIdsSuccess.type).length).toBe(2);
  expect(app.store.selectSignal(Pta.selectPtaEmployeeIdentity({ empName: 'N7' }))()).toEqual({
    eeid: 'E7',
    coid: 'C1',
  });
  expect(app.actions.filter(({ type }) => type === Pta.LoadPtaEmployeeIds.type)).toHaveLength(2);
});

test('the employees of a list are requested once', async () => {
  const { app } = await setup();
  app.server.on('GET', PtaPath.employeeIdentities, { 7: { eeid: 'E7', coid: 'C1' } });
  const employees = [7, 8].map(id => ({ id, name: `N${id}`, fullname: 'Some One' }));
  app.store.dispatch(Pta.AddPtaEmployees({ employees }));
  await expect.poll(() => app.actions.some(({ type }) => type === Pta.LoadPtaEmployeeIdsSuccess.type)).toBe(true);
  // `AddPtaEmployees` changes the ids of both the table and the lookups, each watched by an
  // effect. The first to run marks 7 and 8 as asked for, which leaves nothing for the other.
  expect(app.actions.filter(({ type }) => type === Pta.LoadPtaEmployeeIds.type)).toHaveLength(1);
});

test('transaction types are labelled and loaded once; a transfer list loads all its pages', async () => {
  const { app } = await setup();
  // Each answer is cut out of 101 jobs, J0 to J100, and has no `hasMore`. With a `max` of 50, for
  // example, `index` 100 would give J100 alone, a page that isn't full.
  app.server
    .on('GET', PtaPath.transactionTypes, [
      { id: 1, name: 'ON', locName: 'On' },
      { id: 2, name: 'TEAM', locName: 'Team' },
    ])
    .on('GET', Pta.ptaPath('timesheet', Pta.PtaLookupPath.jobs), ({ query }: { query: Record<string, string> }) => ({
      entities: Array.from({ length: 101 }, (_, index) => ({ name: `J${index}`, locName: 'Job' })).slice(
        Number(query['index']),
        Number(query['index']) + Number(query['max']),
      ),
    }));
  app.store.dispatch(Pta.LoadPtaTransactionTypes());
  await expect
    .poll(() =>
      app.store
        .selectSignal(Pta.selectPtaTransactionTypes)()
        .map(({ label }) => label),
    )
    .toEqual(['pta.mob_clock_on', 'Team']);
  // Dispatched again after the types have arrived; the count of requests at the end must still be
  // 1.
  app.store.dispatch(Pta.LoadPtaTransactionTypes());
  app.store.dispatch(Pta.LoadPtaTransferJobs());
  await expect.poll(() => app.store.selectSignal(Pta.selectPtaTransferRecords('jobs'))().at(-1)?.name).toBe('J100');
  expect(app.server.requests('GET', PtaPath.transactionTypes)).toHaveLength(1);
});

test('the server’s day and time stay the same in the device’s zone, also after a night in which the clocks change', () => {
  vi.stubEnv('TZ', 'America/Toronto');
  onTestFinished(() => void vi.unstubAllEnvs());
  // Toronto's clocks change at 2:00 on March 9 and November 2. 06:00Z on March 9 is still 1:00
  // there, before the change, while 6:00 on the wall comes after it, so the two have different
  // offsets.
  const shown = ['2031-03-05T00:00:00Z', '2031-03-09T06:00:00Z', '2031-11-02T04:00:00Z'].map(time =>
    new Pta.DateHelper().toLocalZoneFromUtc(time).toDate(),
  );
  expect(shown).toEqual([new Date(2031, 2, 5), new Date(2031, 2, 9, 6), new Date(2031, 10, 2, 4)]);
});

test('the text pipes return other values unchanged', () => {
  const [name, normal] = [new Pta.PtaLocalizationNamePipe(), new Pta.PtaNormalizeCasePipe()];
  expect([{ locName: 'Work' }, {}, null, 0].map(code => name.transform({ day: { code } }, 'day.code'))).toEqual([
    'Work',
    '',
    '',
    0,
  ]);
  // 5 stays a number because its text has just one character.
  expect(['PENDING', 'a', 5].map(value => normal.transform(value))).toEqual(['Pending', 'a', 5]);
});
