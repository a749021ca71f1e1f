import { openPage } from '@tovira/testing';
import * as area from '../pay.area';
import { RetirementPath } from './retirement-api';

test('an answer without the plans is a failure, not an endless spinner', async () => {
  const app = await openPage('retirement-plans', {
    area,
    flags: ['CORE_MYSELF_PAY_RETIREMENT_VIEW'],
    server: server => server.on('GET', RetirementPath.all, {}),
  });
  await app.shows('Try again');
});
