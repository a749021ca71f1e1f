/*
 * Opens the retirement plans page with a server that answers null for `plans`, and expects the
 * text for no plans instead of an error.
 */
import { openPage } from '@tovira/testing';
import * as area from '../pay.area';
import { RetirementPath } from './retirement-api';

test('without plans, whose lists may then be missing or null, the page says so', async () => {
  const app = await openPage('retirement-plans', {
    area,
    flags: ['CORE_MYSELF_PAY_RETIREMENT_VIEW'],
    server: server => server.on('GET', RetirementPath.all, { plans: null }),
  });
  await app.shows('You aren’t enrolled in a retirement plan.');
});
