/*
 * Checks how the container page goes back, leaves, sends its heartbeat and refuses requests. The
 * connection's origin never arrives, so the page doesn't load a frame by itself; tests hand it a
 * fake window and an origin instead. That window answers through real message events, and leaving
 * shows up as a call to the spied navigateBack. Time is faked, so timeouts pass at once.
 */
import { TestBed } from '@angular/core/testing';
import { NavController } from '@ionic/angular/nav-controller';
import { SessionManagementService } from '@session/auth/session-management.service';
import { startApp } from '@tovira/testing';
import { NEVER } from 'rxjs';
import { PzrConnectionService } from '../frame/pzr-connection.service';
import { LAYER_WITHOUT_URL } from '../workforce-frame-api';
import { PzrAppContainerPage } from './pzr-app-container.page';

const ORIGIN = 'https://acme.velquist.example';

async function setup(asksBeforeLeaving = true) {
  const iframePageInView = vi.fn();
  const app = await startApp({
    flags: asksBeforeLeaving ? ['PZR_ON_UNLOAD_POST_MESSAGE_SUPPORTED'] : [],
    providers: [
      { provide: PzrConnectionService, useValue: { origin$: NEVER } },
      { provide: SessionManagementService, useValue: { iframePageInView } },
    ],
  });
  // This must come before the component is created, because its constructor starts the heartbeat's
  // interval, which has to run on the fake clock.
  vi.useFakeTimers();
  const leave = vi.spyOn(app.get(NavController), 'navigateBack').mockResolvedValue(true);
  const fixture = TestBed.createComponent(PzrAppContainerPage);
  fixture.detectChanges();
  /** A frame that replies to everything with this result, or doesn't reply if there is none. */
  const frameThatSays = (result?: object) =>
    ({
      // The reply repeats the request's id and comes from ORIGIN, so that the messaging service
      // can match it. Without a result, nothing is sent and the request runs into its timeout.
      postMessage: ({ requestId }: { requestId: number }) =>
        result && window.dispatchEvent(new MessageEvent('message', { data: { requestId, result }, origin: ORIGIN })),
    }) as unknown as Window;
  return { page: fixture.componentInstance, leave, frameThatSays, iframePageInView };
}

afterEach(() => vi.useRealTimers());

// A closed layer stays in the history when the frame tracks layers itself, so the third row keeps
// 2 entries; the next step drops it. A cancelled step keeps both entries too.
test.each([
  ['/b', false, false, 1],
  ['/b', true, false, 2],
  [LAYER_WITHOUT_URL, false, true, 2],
  [LAYER_WITHOUT_URL, false, false, 1],
])('back from %s, cancelled: %s, full back navigation: %s, leaves %i entries', async (last, cancel, isFull, length) => {
  const { page, frameThatSays } = await setup();
  page.historyStack$.next(['/a', last]);
  page.pzrEmbeddedApp.supportFullBackNavigation.next(isFull);
  page.doOnBackFlow(frameThatSays({ cancel }), ORIGIN);
  vi.advanceTimersByTime(0);
  expect(page.historyStack$.value).toHaveLength(length);
});

test('back closes the layers of a frame one after the other, and then leaves it', async () => {
  const { page, leave, frameThatSays } = await setup(false);
  page.pzrWindow$.next(frameThatSays({ cancel: false }));
  page.targetOrigin$.next(ORIGIN);
  page.pzrEmbeddedApp.isLoading.next(false);
  page.pzrEmbeddedApp.supportFullBackNavigation.next(true);
  // The first click closes a layer but keeps 2 entries, the second drops to 1 and closes that one,
  // and the third finds 0 and leaves.
  page.historyStack$.next([LAYER_WITHOUT_URL, LAYER_WITHOUT_URL]);
  for (const hasLeft of [false, false, true]) {
    page.backButtonClicked();
    vi.advanceTimersByTime(0);
    expect(leave.mock.calls.length > 0).toBe(hasLeft);
  }
});

// Silence counts as consent after 60 seconds, but not yet after 59. In the last row the flag is
// off, so the frame's objection is never asked for.
test.each([
  ['the frame agrees', true, {}, 0, true],
  ['the frame objects', true, { cancel: true }, 60_000, false],
  ['the frame is silent so far', true, undefined, 59_000, false],
  ['the frame is silent for a minute', true, undefined, 60_000, true],
  ['the frame is not asked', false, { cancel: true }, 0, true],
])('leaving when %s', async (_when, isAsked, result, wait, leaves) => {
  const { page, leave, frameThatSays } = await setup(isAsked);
  page.doOnUnloadFlow(frameThatSays(result), ORIGIN).subscribe();
  vi.advanceTimersByTime(wait);
  expect(leave.mock.calls).toEqual(leaves ? [['/home', { replaceUrl: true }]] : []);
});

test('the heartbeat pauses while the page is covered, and comes at once when it is back', async () => {
  const { page, iframePageInView } = await setup();
  page.ionViewDidEnter();
  vi.advanceTimersByTime(2000);
  page.ionViewWillLeave();
  vi.advanceTimersByTime(5000);
  page.ionViewDidEnter();
  // Two beats come from the first 2 seconds, none from the 5 covered ones, and the third from the
  // return itself, without waiting for a tick.
  expect(iframePageInView).toHaveBeenCalledTimes(3);
});

test('without the plug-ins, requests for wifi and scans are refused', async () => {
  const { page } = await setup();
  const reply = vi.fn();
  await page.provideWifiInformation(reply);
  page.doScan(reply);
  expect(reply.mock.calls).toEqual([
    [false, null, null],
    [null, 'Barcode scanner plugin not available'],
  ]);
});
