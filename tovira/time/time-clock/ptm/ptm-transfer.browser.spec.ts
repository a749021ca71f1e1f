/*
 * Checks in a browser that the transfer form keeps its submit button disabled while the groups for
 * a newly chosen department are being fetched. The fake server first answers that POST at once, so
 * the form starts out enabled. Then the handler is replaced by one that the test resolves by hand,
 * which keeps the request open for as long as the disabled state is being checked.
 */
import { openPage } from '@tovira/testing';
import { page } from 'vitest/browser';
import { PtmPath } from '../../ptm/ptm-api';
import * as area from '../../time.area';
import { PtmTimeClockPath } from './ptm-time-clock-api';

const option = (id: number, description: string) => ({ id, code: description, description });
const departments = {
  groupId: 2,
  groupName: 'Department',
  defaultOptionId: 3,
  options: [option(3, 'Bakery'), option(5, 'Shipping')],
};
const jobs = (id: number, description: string) => ({
  groupId: 3,
  groupName: 'Job',
  defaultOptionId: id,
  options: [option(id, description)],
});

test('a transfer can’t be sent before the jobs of the chosen department have loaded', async () => {
  const app = await openPage('/time-clock', {
    area,
    flags: ['PTM_MYSELF_PUNCH_VIEW'],
    server: server =>
      server
        .on('GET', PtmTimeClockPath.activeEmployee, { responses: { isPunchEnabled: true, utcOffset: 660 } })
        .on('GET', PtmTimeClockPath.setupSummary, {
          responses: { isDevicePunchAllowed: true, isTransferAllowed: true, timePattern: 'HH:mm' },
        })
        .on('GET', PtmTimeClockPath.schedule, { responses: null })
        .on('GET', PtmTimeClockPath.recentActivity, { responses: [] })
        .on('POST', PtmPath.employeeGroups, { responses: [departments, jobs(8, 'Baker')] })
        .on('POST', PtmTimeClockPath.punch, { responses: {} }),
  });
  await app.pressForModal('Transfer');
  // The button that opened the form has the same name, so the last match is taken.
  const submit = page.getByRole('button', { name: 'Transfer', exact: true }).last();
  await expect.element(submit).toBeEnabled();

  // Resolves the pending request. It is assigned only when the form asks for groups again, so it
  // can't be called before Shipping has been chosen.
  let loadJobs!: (answer: object) => void;
  app.server.on('POST', PtmPath.employeeGroups, () => new Promise(resolve => (loadJobs = resolve)));
  (await app.find('pla-select')).click();
  await page.getByRole('radio', { name: 'Shipping' }).click();
  await expect.element(submit).toBeDisabled();
  loadJobs({ responses: [departments, jobs(15, 'Packer')] });
  await expect.element(submit).toBeEnabled();
});
