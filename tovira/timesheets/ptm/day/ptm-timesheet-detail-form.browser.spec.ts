/*
 * Opens the day page in a browser against a simulated server and checks what the entry form sends.
 * openMeeting brings each test to the same point, with the form of one stored entry open. The
 * tests then act as a user would and read the recorded requests. Where the order of answers
 * matters, they replace a handler of the server and hold its promise back until the moment they
 * need.
 */
import { openPage, type TestApp } from '@tovira/testing';
import { PtmPath, PtmTimesheetPath as Path, type PtmEntryRequest } from '@tovira/time/ptm';
import { page, userEvent } from 'vitest/browser';
import * as area from '../../timesheets.area';
import { entry, timesheet } from '../ptm-timesheets.testing';

/**
 * The code equals the description, while the id differs from both. The requests are expected to
 * hold ids, so sending a code by mistake would fail the tests.
 */
const option = (id: number, description: string) => ({ id, code: description, description });
const [bakery, shipping, baker, packer] = [
  option(3, 'Bakery'),
  option(4, 'Shipping'),
  option(7, 'Baker'),
  option(8, 'Packer'),
];
const DETAIL = { groupType: 'DETAIL' } as const;
/**
 * The linkage in openMeeting makes this the primary group of JOB: the choice here limits the jobs.
 */
const DEPARTMENT = {
  ...DETAIL,
  groupNumber: 2,
  groupName: 'Department',
  defaultGroup: bakery,
  options: [bakery, shipping],
};
const JOB = { ...DETAIL, groupNumber: 3, groupName: 'Job', defaultGroup: baker, options: [baker, packer] };

/**
 * Group 5 isn't among the employee's groups below. The tests expect its id 9 to be sent all the
 * same, so saving must not lose it.
 */
const groups = { 2: bakery, 3: baker, 5: option(9, 'Headquarters') };
const meeting = entry({ payCodeId: 3, payCodeDescription: 'MEETING', duration: 8, reasonCode: 'FORGOT', groups });

/**
 * Status 1 gives a form that can be edited, status 2 a submitted timesheet. It returns only when
 * the form is visible, because its code is loaded on demand.
 */
async function openMeeting(statusId: number) {
  const app = await openPage('ptm-timesheet-day?currentDate=2020-03-02', {
    area,
    flags: ['PTM_MYSELF_TIMESHEET_VIEW'],
    server: server =>
      server
        .on('GET', PtmPath.empIdByEeid, { empId: 1 })
        .on('GET', PtmPath.groupLinkage, {
          responses: { isGroupLinkageEnabled: true, links: [{ primaryGroupNumber: 2, groupNumber: 3 }] },
        })
        .on('GET', Path.timesheet, {
          responses: timesheet({
            statusId,
            days: [{ date: '2020-03-02', entries: [meeting] }],
            employeeGroups: [DEPARTMENT, JOB],
          }),
        })
        .on('POST', Path.saveEntry, { responses: null }),
  });
  await app.shows('Meeting');
  // The list item is a custom element that reports a click with an event of its own, so the test
  // sends that event.
  (await app.find('ptm-timesheet-day zuv-list-item')).dispatchEvent(new CustomEvent('zuvListItemClicked'));
  await app.shows('Duration in hours');
  return app;
}

test.each([
  ['-3', -3],
  ['8,00', 8],
  // The minus in Swedish.
  ['−3', -3],
])('a duration that is not a number of hours is not sent, but %s is', async (accepted, duration) => {
  const app = await openMeeting(1);
  // Save is pressed after each text. If one of the first four were sent, the list of requests
  // would be longer than the single one expected.
  for (const text of ['0', 'abc', '1a', '0.abc', accepted]) {
    await app.fill('[formControlName=duration]', text);
    await app.press('Save');
  }
  await expect
    .poll(() => app.server.requests<PtmEntryRequest>('POST', Path.saveEntry).map(({ body }) => body))
    .toMatchObject([{ id: 'e1', duration, reasonCode: 'FORGOT', groups: { 2: 3, 3: 7, 5: 9 } }]);
});

test('hours that somebody else has changed meanwhile are shown before they are replaced', async () => {
  const app = await openMeeting(1);
  // The server now has 6 hours, while the open form still works with the 8 it was given.
  const days = [{ date: '2020-03-02', entries: [{ ...meeting, duration: 6, dayRegHours: 6 }] }];
  app.server.on('GET', Path.timesheet, { responses: timesheet({ statusId: 1, days }) });
  await app.fill('[formControlName=duration]', '9');
  await app.press('Save');
  await app.shows('It’s now: Meeting, 6h');
  expect(app.server.requests('POST', Path.saveEntry)).toEqual([]);
  // The first press only showed the present state. The second one confirms, and the 9 hours
  // replace it.
  await app.press('Save');
  await expect
    .poll(() => app.server.requests<PtmEntryRequest>('POST', Path.saveEntry).map(({ body }) => body.duration))
    .toEqual([9]);
});

test('an entry of a submitted timesheet can only be read', async () => {
  const app = await openMeeting(2);
  expect(app.text()).not.toMatch(/Save|Delete/i);
  await expect.poll(() => app.page.querySelector('input:enabled')).toBeNull();
});

async function choose(app: TestApp, field: string, name: string) {
  (await app.find(`[data-automation=${field}] pla-select`)).click();
  await page.getByRole('radio', { name }).click();
  // Waits until the selector has gone, so that the next step doesn't hit the one that is closing.
  await expect.element(page.getByRole('radio', { name })).not.toBeInTheDocument();
}

test('after a change of the department, an entry can’t be saved before its job has been checked', async () => {
  const app = await openMeeting(1);
  let loadJobs!: (answer: object) => void;
  // The promise stays open until loadJobs is called, which leaves time to see the disabled button.
  app.server.on('POST', PtmPath.employeeGroups, () => new Promise(resolve => (loadJobs = resolve)));
  await choose(app, 'detail-group2', 'Shipping');
  const save = page.getByRole('button', { name: 'Save' });
  await expect.element(save).toBeDisabled();
  // Shipping has only packers, so the stored job Baker is cleared. A job is still required there,
  // and saving asks for one instead of sending the entry.
  loadJobs({ responses: [{ groupId: 3, options: [packer] }] });
  await expect.element(save).toBeEnabled();
  await app.press('Save');
  await app.shows('Choose');
  expect(app.server.requests('POST', Path.saveEntry)).toEqual([]);
});

test.each([
  ['is chosen', 'detail-group2', 'Shipping', shipping],
  ['was stored with a job', 'detail-group3', 'None', bakery],
])(
  'if a department without jobs %s, the entry is saved without one, and only once',
  async (_, field, name, department) => {
    const app = await openMeeting(1);
    // Group 3 comes without options, which stands for a department that has no jobs. In the first
    // case the job is cleared by the check; in the second, None has to be offered in the job's own
    // selector.
    app.server.on('POST', PtmPath.employeeGroups, { responses: [{ groupId: 3 }] });
    await choose(app, field, name);
    const save = page.getByRole('button', { name: 'Save' });
    await expect.element(save).toBeEnabled();
    // The second click comes while the first may still be saving; one request is expected.
    await save.dblClick();
    await expect
      .poll(() => app.server.requests<PtmEntryRequest>('POST', Path.saveEntry).map(({ body }) => body.groups))
      .toEqual([{ 2: department.id, 5: 9 }]);
  },
);

test('if the old department is chosen again while the jobs of another one are loading, the entry keeps its job', async () => {
  const app = await openMeeting(1);
  const loadJobs: ((answer: object) => void)[] = [];
  app.server.on('POST', PtmPath.employeeGroups, () => new Promise(resolve => loadJobs.push(resolve)));
  await choose(app, 'detail-group2', 'Shipping');
  await choose(app, 'detail-group2', 'Bakery');
  // Both requests must have arrived before either is answered, otherwise the second function
  // wouldn't exist yet.
  await expect.poll(() => loadJobs).toHaveLength(2);
  // This late answer for Shipping lacks Baker. It would clear the job if it were still applied,
  // although Bakery is chosen again.
  loadJobs[0]({ responses: [{ groupId: 3, options: [packer] }] });
  loadJobs[1]({ responses: [{ groupId: 3, options: [baker] }] });
  await app.press('Save');
  await expect
    .poll(() => app.server.requests<PtmEntryRequest>('POST', Path.saveEntry).map(({ body }) => body.groups))
    .toMatchObject([{ 2: bakery.id, 3: baker.id }]);
});

test('the overtime stays if the same pay code is chosen again', async () => {
  const app = await openMeeting(1);
  await page.getByLabelText('Overtime').fill('2');
  await choose(app, 'pay-code', 'Meeting');
  await app.press('Save');
  await expect
    .poll(() => app.server.requests<PtmEntryRequest>('POST', Path.saveEntry).map(({ body }) => body.overtime))
    .toEqual([[2]]);
});

test('an entry with an incomplete time is not sent', async () => {
  const app = await openMeeting(1);
  await choose(app, 'pay-code', 'Work');
  const end = page.getByLabelText('End time');
  await end.fill('17:00');
  await end.click();
  // Deleting one part leaves the field incomplete. Its value then reads as empty, so the form has
  // to tell this apart from a time that was never entered.
  await userEvent.keyboard('{Backspace}');
  await app.press('Save');
  await app.shows('Enter the complete time.');
  expect(app.server.requests('POST', Path.saveEntry)).toEqual([]);
});
