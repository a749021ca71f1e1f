/*
 * Puts `pla-infinite-list` in a page 400 px high and plays the part of the data source: a test
 * sets `state`, and the list's three outputs call `load`, which only marks the state as loading.
 * Where a test hasn't set `loading` itself, true therefore means that the list has asked for data,
 * and undefined that it hasn't. The next state that the test sets is the response.
 * `TestBed.tick()` makes the list take in a state before the next event or timer.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { overlayOpened } from '@bindings/open-overlays';
import { ToastType } from '@frame/contracts';
import { Writes } from '@frame/http/writes';
import { IonContent } from '@ionic/angular/ion-content';
import { page as browser } from 'vitest/browser';
import { ToastService } from '../overlays/toast.service';
import { mountKit } from '../testing/mount-kit';
import { InfiniteListComponent } from './infinite-list.component';

@Component({
  imports: [InfiniteListComponent, IonContent],
  template: `
    <ion-content>
      <pla-infinite-list
        lblEmptyToken="Nothing yet"
        lblErrorToken="Not loaded"
        lines="full"
        [searched]="searched()"
        [items]="state().items"
        [loading]="state().loading"
        [error]="state().error"
        [hasMore]="true"
        [keepsPages]="keepsPages()"
        (loadMore)="load()"
        (refreshData)="load()"
        (reload)="load()">
        <div [style.min-height.px]="state().height">Rows</div>
      </pla-infinite-list>
    </ion-content>
  `,
  styles: ':host { display: block; height: 400px; }',
})
class ListPage {
  readonly searched = signal<string | undefined>(undefined);
  readonly keepsPages = signal(false);
  readonly state = signal<{ items?: unknown; loading?: boolean; error?: boolean; height?: number }>({ loading: true });

  /**
   * Keeps the items but drops `error` and `height`, so the box of rows shrinks until a later state
   * gives a height again.
   */
  load(): void {
    this.state.update(({ items }) => ({ items, loading: true }));
  }
}

const shown = () => document.querySelector('pla-infinite-list')!.textContent;

// An error replaces the rows only if there are none, and a single record, which isn't an array,
// shows even while loading.
test.each([
  [{ items: [] }, 'Nothing yet'],
  [{ items: [], error: true }, 'Not loaded'],
  [{ items: [1], error: true }, 'Rows'],
  [{ items: { id: 1 }, loading: true }, 'Rows'],
])('after the spinner, %j shows "%s"', async (state, text) => {
  const page = await mountKit(ListPage);
  expect(document.querySelector('pla-list-spinner')).not.toBeNull();
  page.state.set(state);
  await expect.poll(shown).toContain(text);
  expect(document.querySelector('pla-list-spinner')).toBeNull();
});

test('rows are a list to screen readers, one record is none', async () => {
  const page = await mountKit(ListPage);
  page.state.set({ items: [1] });
  await expect.poll(() => document.querySelector('[role=list]')?.textContent.trim()).toBe('Rows');
  page.state.set({ items: { id: 1 } });
  await expect.poll(() => document.querySelector('[role=list]')).toBeNull();
  expect(shown()).toContain('Rows');
});

test('the number of search results is announced once it is known', async () => {
  const page = await mountKit(ListPage);
  // The rows don't fill the page, so the list could ask for a further page, and `load` would
  // change the state under test.
  vi.spyOn(page, 'load').mockReturnValue();
  const told = () => document.querySelector('pla-result-count')!.textContent.trim();
  page.searched.set('');
  page.state.set({ items: [1, 2] });
  await expect.poll(told).toBe('');
  page.searched.set('Ida');
  // `hasMore` is fixed to true here, so the two loaded items are announced as two or more.
  await expect.poll(told).toBe('Results: 2+');
  page.state.set({ items: [], loading: true });
  await expect.poll(told).toBe('');
  page.state.set({ items: [] });
  await expect.poll(told).toBe('Nothing yet');
  // Exactly one status element may carry the text, or screen readers could announce it twice.
  await expect.poll(() => browser.getByRole('status').filter({ hasText: 'Nothing yet' }).elements()).toHaveLength(1);
});

// Both elements go on spinning until `complete` is called. A failed refresh is reported by a
// toast; a failed further page causes none.
test.each([
  ['ion-refresher', 'ionRefresh', [ToastType.Danger]],
  ['ion-infinite-scroll', 'ionInfinite', []],
] as const)('%s ends after a failure, and the rows stay', async (tag, eventName, toastTypes) => {
  const page = await mountKit(ListPage);
  const toasts = vi.spyOn(TestBed.inject(ToastService), 'showToastLocalized');
  page.state.set({ items: [1] });
  TestBed.tick();
  const element = document.querySelector(tag)!;
  const complete = vi.spyOn(element, 'complete');

  element.dispatchEvent(new CustomEvent(eventName));
  TestBed.tick();
  expect(page.state().loading).toBe(true);
  expect(complete).not.toHaveBeenCalled();

  page.state.set({ items: [1], error: true });
  TestBed.tick();
  expect(complete).toHaveBeenCalledOnce();
  expect(toasts.mock.calls.map(([{ type }]) => type)).toEqual(toastTypes);
  expect(shown()).toContain('Rows');
});

test.each([[[]], [[1]]])('after a failure, a list of %j loads again when the network is back', async items => {
  const page = await mountKit(ListPage);
  page.state.set({ items, error: true });
  TestBed.tick();
  window.dispatchEvent(new Event('online'));
  await expect.poll(() => page.state().loading).toBe(true);
});

test('a list that can’t be loaded tries again by itself, each time after a longer wait', async () => {
  // Only the date and intervals wait for the test to advance them; `setTimeout` and animation
  // frames stay real.
  vi.useFakeTimers({ toFake: ['Date', 'setInterval', 'clearInterval'] });
  onTestFinished(() => void vi.useRealTimers());
  const page = await mountKit(ListPage);
  // The wait doubles after each failure. In the first round nothing may happen by 4.9 s; at 5 s
  // the time is up, and the request must have come by 5.5 s.
  for (const seconds of [5, 10, 20]) {
    page.state.set({ items: [], error: true });
    TestBed.tick();
    vi.advanceTimersByTime(seconds * 1000 - 100);
    TestBed.tick();
    expect(page.state().loading).toBeUndefined();
    vi.advanceTimersByTime(100);
    TestBed.tick();
    vi.advanceTimersByTime(500);
    expect(page.state().loading).toBe(true);
    // Without this tick, the list could get the next failure without having seen the request
    // before it.
    TestBed.tick();
  }
});

test('after a change whose response was lost, the list loads again, but no further page', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  onTestFinished(() => void vi.useRealTimers());
  const page = await mountKit(ListPage);
  TestBed.inject(Writes).reloads.set(1);
  page.state.set({ items: [] });
  TestBed.tick();
  vi.advanceTimersByTime(1000);
  expect(page.state().loading).toBe(true);
  TestBed.tick();

  // At 2000 px the rows are higher than the 400 px page, so the end is out of sight and gives no
  // reason to ask for a further page.
  page.state.set({ items: [1], height: 2000 });
  TestBed.tick();
  vi.advanceTimersByTime(1000);
  expect(page.state().loading).toBeUndefined();
});

test.each([
  ['details loads again', '', true],
  ['a form waits until it has closed', '<form></form>', false],
  ['a choice waits until it has closed', '<div role="radiogroup"></div>', false],
])('after a change whose response was lost, a list under a modal with %s', async (_, content, loads) => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  onTestFinished(() => void vi.useRealTimers());
  const page = await mountKit(ListPage);
  page.state.set({ items: [1], height: 2000 });
  TestBed.tick();
  const modal = document.createElement('ion-modal');
  modal.innerHTML = content;
  document.body.append(modal);
  overlayOpened(modal, () => undefined);
  TestBed.inject(Writes).reloads.set(1);
  TestBed.tick();
  vi.advanceTimersByTime(1000);
  expect(!!page.state().loading).toBe(loads);
  // In the first case `loading` is already true here; in the others, removing the form or choice
  // lets the reload that was held back run.
  modal.remove();
  vi.advanceTimersByTime(1000);
  expect(page.state().loading).toBe(true);
});

test('rows that don’t fill the screen load the next page, but stop after an empty page', async () => {
  const page = await mountKit(ListPage);
  // Without a height the rows leave the end in view, so the list asks without any scrolling.
  page.state.set({ items: [1] });
  await expect.poll(() => page.state().loading).toBe(true);
  TestBed.tick();

  // With the same state, the end has the same `offsetTop` as when the list last asked, so it
  // doesn't ask again.
  page.state.set({ items: [1] });
  TestBed.tick();
  // Runs after the list's own observer.
  await new Promise(resolve => new IntersectionObserver(resolve).observe(document.body));
  expect(page.state().loading).toBeUndefined();
});

test('rows that don’t fill the screen after a refresh load the next page again', async () => {
  const page = await mountKit(ListPage);
  const observed = () => new Promise(resolve => new IntersectionObserver(resolve).observe(document.body));
  // Both rounds ask at the same height. The second can do so because the 2000 px list between them
  // moves the end out of view, which clears the remembered place.
  for (const attempt of ['first', 'after the refresh']) {
    page.state.set({ items: [1] });
    await expect.poll(() => page.state().loading, { message: attempt }).toBe(true);
    page.state.set({ items: [1, 2], height: 2000 });
    TestBed.tick();
    await observed();
    expect(page.state().loading).toBeUndefined();
    page.state.update(state => ({ ...state, loading: true }));
    TestBed.tick();
    await observed();
  }
});

test('a further page that comes before the list is redrawn ends the spinner, and a reload keeps the height', async () => {
  const page = await mountKit(ListPage);
  page.state.set({ items: [1], height: 2000 });
  TestBed.tick();
  const end = document.querySelector('ion-infinite-scroll')!;
  const complete = vi.spyOn(end, 'complete');
  end.dispatchEvent(new CustomEvent('ionInfinite'));
  expect(page.state().loading).toBe(true);
  // There was no tick between the event and this response: the list hasn't been redrawn with
  // `loading` true and must still end the spinner.
  page.state.set({ items: [1, 2], height: 2000 });
  TestBed.tick();
  expect(complete).toHaveBeenCalledOnce();

  const height = () => document.querySelector('pla-infinite-list')!.getBoundingClientRect().height;
  const before = height();
  page.state.update(state => ({ ...state, loading: true }));
  TestBed.tick();
  // The rows are half as high after the reload, yet the list itself must not shrink, or the scroll
  // position could jump.
  page.state.set({ items: [1], height: 1000 });
  TestBed.tick();
  expect(height()).toBe(before);
});

test('when the user comes back, a list with further pages loads again only after an hour', async () => {
  vi.useFakeTimers({ toFake: ['Date', 'setInterval', 'clearInterval'] });
  onTestFinished(() => void vi.useRealTimers());
  const page = await mountKit(ListPage);
  const show = () => {
    page.state.set({ items: [1], height: 2000 });
    TestBed.tick();
  };
  // Leaves the app for the given minutes and one second, comes back and gives the list's timers
  // another second. True means that the list has asked to load.
  const loadsAfter = (minutes: number) => {
    document.dispatchEvent(new Event('pause'));
    vi.setSystemTime(Date.now() + minutes * 60_000 + 1000);
    document.dispatchEvent(new Event('resume'));
    TestBed.tick();
    vi.advanceTimersByTime(1000);
    return !!page.state().loading;
  };
  const showFurtherPage = () => {
    show();
    document.querySelector('ion-infinite-scroll')!.dispatchEvent(new CustomEvent('ionInfinite'));
    TestBed.tick();
    show();
  };
  show();
  expect(loadsAfter(1)).toBe(true);
  showFurtherPage();
  // A further page raises the limit from at most about a minute to an hour: 59 minutes and a
  // second are too short, 60 and a second are enough.
  expect(loadsAfter(59)).toBe(false);
  expect(loadsAfter(60)).toBe(true);
  showFurtherPage();
  page.keepsPages.set(true);
  TestBed.tick();
  expect(loadsAfter(1)).toBe(true);
});

test('if a further page fails, the rows stay, and the user can try again', async () => {
  const page = await mountKit(ListPage);
  page.state.set({ items: [1] });
  await expect.poll(() => page.state().loading).toBe(true);
  TestBed.tick();
  page.state.set({ items: [1], error: true });
  await expect.element(browser.getByText('Couldn’t load more.')).toBeVisible();
  expect(shown()).toContain('Rows');
  // While the failure is shown, `ion-infinite-scroll` is disabled, so scrolling doesn't repeat the
  // request; the button does.
  expect(document.querySelector('ion-infinite-scroll')!.disabled).toBe(true);

  await browser.getByRole('button', { name: 'Try again' }).click();
  expect(page.state()).toEqual({ items: [1], loading: true });
  await expect.element(browser.getByText('Couldn’t load more.')).not.toBeInTheDocument();
});
