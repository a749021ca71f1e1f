/*
 * Mounts the linear bar, changes its properties or clicks its button, and reads the shadow DOM
 * once `settled` has resolved. The tests cover the texts and the accessible name, cancelling,
 * dismissal and the completion event. Each test mounts its own bar, while the faked timeouts are
 * set up and undone around every test.
 */
import { inner, mount, recordEvents, settled } from '../../testing';

// Only the timeout functions are faked: the delay before removal waits for `advanceTimersByTime`,
// while promises go on as usual.
beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] }));
afterEach(() => void vi.useRealTimers());

const DOWNLOAD = 'header="Downloading" status="pay.pdf"';
const part = (bar: Element, name: string) => bar.shadowRoot?.querySelector(`[data-automation="zuv-${name}"]`);
const width = (bar: Element) => inner(bar, '.progress-linear-filled').style.width;

test('a download shows its file, its share and a name made of both texts', async () => {
  const bar = await mount<HTMLZuvProgressLinearElement>(
    `<zuv-progress-linear ${DOWNLOAD} value="0.4"></zuv-progress-linear>`,
  );
  expect(part(bar, 'status-row')?.textContent).toBe('pay.pdf40%');
  expect(inner(bar, '[role=progressbar]').getAttribute('aria-label')).toBe('Downloading pay.pdf');
  expect(inner(inner(bar, 'zuv-button'), 'button').getAttribute('aria-label')).toBe('Cancel');
  bar.value = 1;
  await settled();
  expect(bar.shadowRoot?.querySelector('zuv-button')).toBeNull();
  inner(bar, '.header-row zuv-icon');
});

test('cancelling sends one event, stops the animation and removes the bar', async () => {
  const bar = await mount<HTMLZuvProgressLinearElement>(`<zuv-progress-linear ${DOWNLOAD}></zuv-progress-linear>`);
  const cancellations = recordEvents(bar, 'zuvCancel');
  inner(bar, 'zuv-button').click();
  await settled();
  expect(cancellations).toHaveLength(1);
  // The classes are set at once, but the bar stays connected until the delay has passed.
  expect([...bar.classList]).toEqual(expect.arrayContaining(['zuv-progress-paused', 'zuv-animate-leave']));
  expect(bar.isConnected).toBe(true);
  vi.advanceTimersByTime(300);
  expect(bar.isConnected).toBe(false);
});

test('a bar that cannot be dismissed has no cancel button and stays', async () => {
  const bar = await mount<HTMLZuvProgressLinearElement>(
    `<zuv-progress-linear ${DOWNLOAD} non-dismissable></zuv-progress-linear>`,
  );
  expect(bar.shadowRoot?.querySelector('zuv-button')).toBeNull();
  // Called directly, as the missing button alone would not show that the method refuses too.
  await bar.dismiss();
  expect(bar.isConnected).toBe(true);
});

test('lowering `max` can complete the work', async () => {
  const bar = await mount<HTMLZuvProgressLinearElement>(
    '<zuv-progress-linear value="0.3" max="0.5"></zuv-progress-linear>',
  );
  const completions = recordEvents(bar, 'zuvComplete');
  // 0.3 of 0.5 is 60%.
  expect([width(bar), part(bar, 'percentage-label')?.textContent]).toEqual(['60%', '60%']);
  // Now 0.3 lies beyond `max`: the width stops at 100%, and the watcher of `max` sends the event.
  bar.max = 0.2;
  await settled();
  expect(width(bar)).toBe('100%');
  expect(completions).toHaveLength(1);
});

test('values set before the first render do not complete the work', async () => {
  const page = await mount('<div><zuv-progress-linear></zuv-progress-linear></div>');
  const completions = recordEvents(page, 'zuvComplete');
  const bar = document.createElement('zuv-progress-linear');
  page.append(bar);
  // `max` is still 1 here, so 42 would pass for finished work.
  bar.value = 42;
  bar.max = 100;
  await settled();
  expect([part(bar, 'percentage-label')?.textContent, completions.length]).toEqual(['42%', 0]);
});
