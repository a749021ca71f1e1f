/*
 * Follows the employee number from the request to the store in a started app, then sends a
 * malformed id.
 */
import { startApp } from '@tovira/testing';
import { LoadMyEmpId, PtmPath, providePtm, selectMyEmpId, selectPtmSettings } from '..';

test('the employee number is found by the signed-in employee’s id; a broken id fails without a request', async () => {
  const app = await startApp({
    flags: ['PTM_MYSELF_PUNCH_VIEW'],
    providers: [providePtm()],
    server: server => server.on('GET', PtmPath.empIdByEeid, { empId: 42 }),
  });
  await expect.poll(app.store.selectSignal(selectMyEmpId)).toBe(42);

  // Three parts fail synchronously, so the state can be read at once, without polling. The request
  // list below still holds only the one from the start.
  app.store.dispatch(LoadMyEmpId({ employeeId: 'a|b|c' }));
  expect(app.store.selectSignal(selectPtmSettings)()).toMatchObject({
    empIdLoading: false,
    empIdError: expect.any(Error),
  });
  expect(app.server.requests('GET', PtmPath.empIdByEeid).map(({ query }) => query)).toEqual([
    { eeid: 'E100', coid: 'C1' },
  ]);
});
