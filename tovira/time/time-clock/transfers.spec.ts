/*
 * Checks for ptm and vaq that repeating a transfer whose response was lost doesn't send it twice,
 * while a later transfer to the same job is still sent. The POST is refused with 504 throughout,
 * so the list of punches is what tells the app whether a transfer arrived. While the list is
 * empty, the first try ends in the failure action. Once the list has a punch at the first time,
 * the repetition ends in a toast without another POST.
 */
import type { Action } from '@ngrx/store';
import type { FeatureFlagId } from '@frame/feature-flags';
import { openPage, refusal, type FakeGateway } from '@tovira/testing';
import * as area from '../time.area';
import { VaqPath } from '../vaq';
import { PtmTimeClockPath } from './ptm/ptm-time-clock-api';
import { SendPtmPunch, SendPtmPunchFail } from './ptm/ptm-time-clock.slice';
import { VaqTimeClockPath, type VaqNewPunch } from './vaq/vaq-time-clock-api';
import { CreateVaqPunch, CreateVaqPunchFail } from './vaq/vaq-time-clock.slice';

const companies = [{ coId: 'A', name: 'A' }];
const baker = { JOB: { id: '8', code: 'BAKER', description: 'Baker' } };
/**
 * The first is the time of the lost transfer and of its repetition, the second that of the later
 * one.
 */
const times = ['2024-02-20T09:00:00.000Z', '2024-02-20T15:00:00.000Z'];

test.each<{
  product: string;
  flags: FeatureFlagId[];
  server: (server: FakeGateway) => unknown;
  list: string;
  listOf: (times: string[]) => object;
  punch: string;
  transfer: (time: string) => Action;
  failure: string;
}>([
  {
    product: 'ptm',
    flags: ['PTM_MYSELF_PUNCH_VIEW'],
    server: server =>
      server
        .on('GET', PtmTimeClockPath.activeEmployee, { responses: { isPunchEnabled: true, utcOffset: 0 } })
        .on('GET', PtmTimeClockPath.setupSummary, { responses: { isDevicePunchAllowed: true, timePattern: 'HH:mm' } })
        .on('GET', PtmTimeClockPath.schedule, { responses: null }),
    list: PtmTimeClockPath.recentActivity,
    // Punches that are being processed have no id.
    listOf: times => ({ responses: times.map(punchTime => ({ punchTime, isTransfer: true, laborMetrics: [] })) }),
    punch: PtmTimeClockPath.punch,
    // The booked job is the same in each call, so `madeAt` is what tells a new transfer from a
    // repetition.
    transfer: madeAt => SendPtmPunch({ transfer: { 3: 8 }, madeAt }),
    failure: SendPtmPunchFail.type,
  },
  {
    product: 'vaq',
    flags: ['VAQ_MYSELF_MOBILE_CLOCK_VIEW', 'VAQ_MYSELF_MOBILE_CLOCK_EDIT'],
    server: server =>
      server
        .on('GET', VaqPath.componentCompanies, { toa: companies, ta: companies, sched: companies })
        .on('GET', VaqPath.myPersonas, [{ id: 'me', employee: {}, componentCompany: companies[0], timeZone: 'UTC' }])
        .on('GET', VaqTimeClockPath.timeClock, {
          timeClockConfigGroup: { punchButtons: [] },
        }),
    list: VaqTimeClockPath.punches,
    // The timestamp doubles as the id, and `lmMap` is the one that the transfer sends, so the
    // entry looks as if the transfer had arrived.
    listOf: times => times.map(timestamp => ({ id: timestamp, timestamp, type: 'TRANSFER', lmMap: baker })),
    punch: VaqTimeClockPath.punches,
    transfer: timestamp =>
      CreateVaqPunch({
        personaId: 'me',
        punch: { type: 'TRANSFER', timestamp, lmMap: baker } as unknown as VaqNewPunch,
      }),
    failure: CreateVaqPunchFail.type,
  },
])('a $product transfer whose response was lost is made once, and one to the same job later on, too', async of => {
  const app = await openPage('/time-clock', {
    area,
    flags: of.flags,
    server: server => of.server(server.on('GET', of.list, of.listOf([])).on('POST', of.punch, refusal(504))),
  });
  await app.shows('No punches found');
  app.store.dispatch(of.transfer(times[0]));
  await expect.poll(() => app.actions.map(({ type }) => type)).toContain(of.failure);
  app.server.on('GET', of.list, of.listOf([times[0]]));
  app.store.dispatch(of.transfer(times[0]));
  await expect.poll(() => app.toasts).toHaveLength(1);
  expect(app.server.requests('POST', of.punch)).toHaveLength(1);

  // This one is refused, too, but it must reach the server: the count goes from 1 to 2 although
  // the list already has a transfer to the same job.
  app.store.dispatch(of.transfer(times[1]));
  await expect.poll(() => app.server.requests('POST', of.punch)).toHaveLength(2);
});
