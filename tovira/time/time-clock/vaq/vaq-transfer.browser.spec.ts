/*
 * Uses the transfer form in a real browser and checks the labor metrics that reach the server. The
 * `lmMap` given to `openTransfer` decides both which metrics the form has and what is chosen at
 * first. Each test answers the request for the choices in its own way, changes the form, submits
 * it and reads the body of the POST.
 */
import { openPage } from '@tovira/testing';
import { page } from 'vitest/browser';
import * as area from '../../time.area';
import { VAQ_LABOR_METRICS_PATH, VaqPath } from '../../vaq';
import { VaqTimeClockPath } from './vaq-time-clock-api';

const choice = (code: string) => ({ id: code, code, description: code });
/**
 * The code decides the behavior: JOB and TOOLS are required, and TOOLS takes several choices.
 * Other codes, such as PROJECT and SITE, are optional single choices.
 */
const metric = (code: string) => ({
  laborMetric: {
    code,
    nameKey: code,
    valueTypeNameKey: `domain.laborMetric.valueType.${code === 'TOOLS' ? 'multiChoice' : 'choice'}`,
  },
  required: ['JOB', 'TOOLS'].includes(code),
});
const companies = [{ coId: 'A', name: 'A' }];

/**
 * `metrics` is a function so that a test can delay the choices. `button` picks one of two ways
 * into the same form: the action in the title, or the punch button named "Under the clock".
 */
async function openTransfer(lmMap: Record<string, object>, metrics: () => unknown, button = 'Transfer') {
  const app = await openPage('/time-clock', {
    area,
    flags: ['VAQ_MYSELF_MOBILE_CLOCK_VIEW', 'VAQ_MYSELF_MOBILE_CLOCK_EDIT'],
    server: server =>
      server
        .on('GET', VaqPath.componentCompanies, { toa: companies, ta: companies, sched: companies })
        .on('GET', VaqPath.myPersonas, [
          { id: 'me', employee: {}, componentCompany: companies[0], timeZone: 'America/New_York' },
        ])
        .on('GET', VaqTimeClockPath.punches, { punches: [], hasMore: false })
        .on('GET', VaqTimeClockPath.timeClock, {
          timeClockConfigGroup: {
            punchButtons: [{ code: 'TRANSFER', nameKey: 'Under the clock' }],
            allowTransfer: true,
          },
          timesheetConfigGroup: {
            laborMetricSettings: Object.keys(lmMap).map(metric),
            laborMetricDisplayType: 'DESCRIPTION',
          },
          geofence: null,
          lmMap,
        })
        .on('GET', VAQ_LABOR_METRICS_PATH, metrics)
        .on('POST', VaqTimeClockPath.punches, {}),
  });
  await app.pressForModal(button);
  return app;
}

test('a transfer can’t be sent before its choices have loaded, and those that aren’t required can be emptied', async () => {
  // Assigned only when the form requests its choices, hence the `!`. Until it is called, the
  // request stays open.
  let loadChoices!: (data: object) => void;
  const app = await openTransfer(
    { JOB: choice('Cook'), PROJECT: choice('Fair') },
    () => new Promise(resolve => (loadChoices = resolve)),
  );
  const submit = page.getByRole('button', { name: 'Submit' });
  await expect.element(submit).toBeDisabled();
  const choices = { JOB: [choice('Cook')], PROJECT: [choice('Fair')] };
  loadChoices({ choices, cascades: [], cascadeData: {} });
  await expect.element(submit).toBeEnabled();
  // The metrics follow the order of the keys in `lmMap`, so the last one is PROJECT, which may be
  // emptied.
  (await app.find('vaq-labor-metric:last-of-type pla-select')).click();
  await page.getByRole('radio', { name: 'None' }).click();
  // Waits until the list of choices has closed, so that it can't cover the submit button.
  await expect.element(page.getByRole('radio', { name: 'None' })).not.toBeInTheDocument();
  await submit.click();
  await expect
    .poll(() => app.server.requests('POST', VaqTimeClockPath.punches).map(({ body }) => body))
    .toMatchObject([{ type: 'TRANSFER', lmMap: { JOB: choice('Cook') } }]);
  // `toMatchObject` tolerates additional properties, so the check above would pass even if the
  // emptied project were still sent.
  expect(app.server.requests<{ lmMap: object }>('POST', VaqTimeClockPath.punches)[0].body.lmMap).not.toHaveProperty(
    'PROJECT',
  );
});

test('a transfer can’t be sent after all of several required choices were taken back', async () => {
  const choices = { TOOLS: [choice('Saw'), choice('Drill')] };
  const metrics = () => ({ choices, cascades: [], cascadeData: {} });
  const app = await openTransfer({ TOOLS: [choice('Saw')] }, metrics, 'Under the clock');
  // Without `exact`, a name would also match buttons that merely contain it.
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
  // Toggles one checkbox: a choice that is already made is taken back.
  const select = async (name: string) => {
    (await app.find('vaq-labor-metric pla-select')).click();
    await page.getByRole('checkbox', { name }).click();
    await press('Done');
    await expect.element(page.getByRole('checkbox', { name })).not.toBeInTheDocument();
  };
  // Saw was chosen from the start, so this leaves an empty list, which a required metric must
  // refuse just like a missing value.
  await select('Saw');
  await press('Submit');
  await app.shows('Required');
  await select('Drill');
  // Not with the mouse: the app would ignore a second click on the same spot.
  await app.press('Submit');
  // Compares the whole list of requests, so it also proves that the refused submit sent nothing.
  await expect
    .poll(() => app.server.requests<{ lmMap: object }>('POST', VaqTimeClockPath.punches).map(({ body }) => body.lmMap))
    .toEqual([{ TOOLS: [choice('Drill')] }]);
});

// "Closed" is the current project but not among the choices. Confirming Mill must not lose it,
// whereas a move to Port must, because the project belonged to the other site.
test.each([
  ['stays after the same site', 'Mill', { PROJECT: choice('Closed') }],
  ['is cleared after another site', 'Port', {}],
])('a project that is no longer offered %s was chosen', async (_, site, kept) => {
  // One row of the cascade: a site and the single project offered under it.
  const at = (name: string, project: string) => ({
    lmCode: 'SITE',
    laborMetricChoice: choice(name),
    cascadeDetails: [{ lmCode: 'PROJECT', laborMetricChoice: choice(project) }],
  });
  // Mill offers only Fair and Port only Gala, so "Closed" fits neither and can come only from the
  // clock's current metrics.
  const app = await openTransfer({ SITE: choice('Mill'), PROJECT: choice('Closed') }, () => ({
    choices: { SITE: [choice('Mill'), choice('Port')], PROJECT: [choice('Fair'), choice('Gala')] },
    cascades: [{ id: 'c', levels: ['SITE', 'PROJECT'] }],
    cascadeData: { c: [at('Mill', 'Fair'), at('Port', 'Gala')] },
  }));
  (await app.find('vaq-labor-metric pla-select')).click();
  await page.getByRole('radio', { name: site }).click();
  await expect.element(page.getByRole('radio', { name: site })).not.toBeInTheDocument();
  await page.getByRole('button', { name: 'Submit' }).click();
  // For Port the map must consist of SITE alone; Gala must not be filled in for the user, though
  // it is the only project there.
  await expect
    .poll(() => app.server.requests<{ lmMap: object }>('POST', VaqTimeClockPath.punches).map(({ body }) => body.lmMap))
    .toEqual([{ SITE: choice(site), ...kept }]);
});
