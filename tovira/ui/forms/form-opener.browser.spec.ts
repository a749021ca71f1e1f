/*
 * Opens a form from a page through `FormOpener` and checks which record the form gets: the one on
 * the page, or one loaded again first. The page's `request` only sets the loading state, so each
 * test decides when and how the load ends by setting `pay`. Age is simulated by shifting
 * `Date.now`, while timers run in real time unless a test fakes them.
 */
import { Component, Input, effect, inject, signal } from '@angular/core';
import { Writes } from '@frame/http/writes';
import { failed, loaded, loading } from '@frame/state/loadable';
import { keepCurrent } from '@frame/state/shown-data';
import { page } from 'vitest/browser';
import { mountKit } from '../testing/mount-kit';
import { FormOpener, PlaForms } from './index';

@Component({
  imports: [PlaForms],
  template: `<pla-form title="Raise"
    ><form>Raise from {{ pay }}</form></pla-form
  >`,
})
class RaiseForm {
  /**
   * Set by the opener. If it weren't passed, the form would show "Raise from 0".
   */
  @Input() pay = 0;
}

@Component({ template: `<p>Pay: {{ pay().value }}</p>` })
class PayPage {
  private readonly forms = inject(FormOpener);
  readonly writes = inject(Writes);
  readonly request = vi.fn(() => this.pay.update(loading));
  readonly pay = signal(loaded(20));
  readonly isAskedFor = signal(false);

  constructor() {
    keepCurrent(this.pay, this.request);
    effect(() => this.isAskedFor() && void this.raise());
  }

  /**
   * The inputs are a function, so `pay` is read after the refresh. A plain object would hold the
   * value from the moment of the tap.
   */
  readonly raise = () =>
    this.forms.open(
      async () => RaiseForm,
      () => ({ pay: this.pay().value }),
    );
}

const shows = (text: string) => expect.element(page.getByText(text)).toBeVisible();

/** Lets time pass without waiting. */
let skip: (seconds: number) => void;
// `now` is bound before the spy is installed, otherwise the mock would call itself. Each test
// starts with no time skipped.
beforeEach(() => {
  const now = Date.now.bind(Date);
  let skipped = 0;
  skip = seconds => (skipped += seconds * 1000);
  vi.spyOn(Date, 'now').mockImplementation(() => now() + skipped);
  onTestFinished(() => void vi.restoreAllMocks());
});

test('a form opens with the latest record if the page has shown it for more than a minute', async () => {
  const pay = await mountKit(PayPage);
  skip(50);
  // Not awaited, because the promise resolves only when the form has closed.
  void pay.raise();
  await shows('Raise from 20');
  expect(pay.request).not.toHaveBeenCalled();
  await page.getByRole('button', { name: 'Close' }).click();
  // The first form must be gone from the DOM, as the test later checks that there is no `pla-form`
  // while loading.
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();

  // 50 + 20 seconds is more than a minute, so this time the record is requested.
  skip(20);
  // Rendering the page within an effect would be an error.
  pay.isAskedFor.set(true);
  await expect.element(page.getByRole('dialog', { name: 'Loading' })).toBeVisible();
  expect(document.querySelector('pla-form')).toBeNull();
  pay.pay.set(loaded(23));
  await shows('Raise from 23');
  expect(pay.request).toHaveBeenCalledTimes(1);
});

test('after a change, the next form waits until the record has loaded again', async () => {
  const pay = await mountKit(PayPage);
  // Loading alone doesn't hold up a form: without a change sent, it opens with 20.
  pay.pay.update(loading);
  void pay.raise();
  await shows('Raise from 20');
  await page.getByRole('button', { name: 'Close' }).click();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();

  skip(1);
  // The skipped second makes the change later than everything before it. The load that is already
  // running is waited for, so `request` isn't called.
  pay.writes.sentAt = Date.now();
  void pay.raise();
  await expect.element(page.getByRole('dialog', { name: 'Loading' })).toBeVisible();
  pay.pay.set(loaded(23));
  await shows('Raise from 23');
  expect(pay.request).not.toHaveBeenCalled();
});

test.each([
  ['takes long', () => skip(3)],
  ['fails', (pay: PayPage) => pay.pay.update(state => failed(state, new Error()))],
])('a form opens with what is known if the latest record %s', async (_, goOn) => {
  const pay = await mountKit(PayPage);
  skip(61);
  void pay.raise();
  // The load must have started before it is delayed or fails.
  await expect.poll(() => pay.request.mock.calls.length).toBe(1);
  goOn(pay);
  await shows('Raise from 20');
});

test('back after more than a minute, the page loads again, but not under an open form', async () => {
  const pay = await mountKit(PayPage);
  const leaveFor = (seconds: number) => {
    document.dispatchEvent(new Event('pause'));
    skip(seconds);
    document.dispatchEvent(new Event('resume'));
  };
  // The absence is short, but the record is 102 seconds old when the form is opened, so it is
  // requested.
  skip(100);
  leaveFor(2);
  void pay.raise();
  await expect.poll(() => pay.request.mock.calls.length).toBe(1);
  pay.pay.set(loaded(21));
  await shows('Raise from 21');

  // Must precede the return, so that the interval started then is a fake one. Other timers stay
  // real.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  onTestFinished(() => void vi.useRealTimers());
  leaveFor(61);
  await expect.poll(() => vi.getTimerCount()).toBe(1);
  // A tick under the open form requests nothing. The first tick after it has closed makes the
  // second request.
  vi.advanceTimersByTime(1000);
  expect(pay.request).toHaveBeenCalledTimes(1);
  await page.getByRole('button', { name: 'Close' }).click();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  vi.advanceTimersByTime(1000);
  expect(pay.request).toHaveBeenCalledTimes(2);
});
