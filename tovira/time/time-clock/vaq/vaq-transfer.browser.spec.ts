import { openPage } from '@tovira/testing';
import { page } from 'vitest/browser';
import * as area from '../../time.area';
import { VAQ_LABOR_METRICS_PATH, VaqPath } from '../../vaq';
import { VaqTimeClockPath } from './vaq-time-clock-api';

const choice = (code: string) => ({ id: code, code, description: code });
const metric = (code: string) => ({
  laborMetric: { code, nameKey: code, valueTypeNameKey: 'domain.laborMetric.valueType.choice' },
  required: code === 'JOB',
});
const companies = [{ coId: 'A', name: 'A' }];

test('a transfer can’t be sent before its choices have loaded, and those that aren’t required can be emptied', async () => {
  let loadChoices!: (data: object) => void;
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
          timeClockConfigGroup: { punchButtons: [], allowTransfer: true },
          timesheetConfigGroup: {
            laborMetricSettings: [metric('JOB'), metric('PROJECT')],
            laborMetricDisplayType: 'DESCRIPTION',
          },
          geofence: null,
          lmMap: { JOB: choice('Cook'), PROJECT: choice('Fair') },
        })
        .on('GET', VAQ_LABOR_METRICS_PATH, () => new Promise(resolve => (loadChoices = resolve)))
        .on('POST', VaqTimeClockPath.punches, {}),
  });
  await app.pressForModal('Transfer');
  const submit = page.getByRole('button', { name: 'Submit' });
  await expect.element(submit).toBeDisabled();
  const choices = { JOB: [choice('Cook')], PROJECT: [choice('Fair')] };
  loadChoices({ choices, cascades: [], cascadeData: {} });
  await expect.element(submit).toBeEnabled();
  (await app.find('vaq-labor-metric:last-of-type pla-select')).click();
  await page.getByRole('radio', { name: 'None' }).click();
  await expect.element(page.getByRole('radio', { name: 'None' })).not.toBeInTheDocument();
  await submit.click();
  await expect
    .poll(() => app.server.requests('POST', VaqTimeClockPath.punches).map(({ body }) => body))
    .toMatchObject([{ type: 'TRANSFER', lmMap: { JOB: choice('Cook') } }]);
  expect(app.server.requests<{ lmMap: object }>('POST', VaqTimeClockPath.punches)[0].body.lmMap).not.toHaveProperty(
    'PROJECT',
  );
});
