/*
 * Checks what is sent to the analytics object on `window`, which is replaced here by a mock. Most
 * tests call the tracker directly on parsed markup through `report`; the last one mounts elements
 * and lets them report themselves. Because the mock is global, it is cleared before use and
 * deleted at the end.
 */
import { mount } from '../testing';
import { trackComponentUsage } from './usage';

const track = vi.fn();
const page = window as { pendo?: unknown };

function report(markup: string, isReady = true): Record<string, string> | undefined {
  page.pendo = { isReady: () => isReady, track };
  track.mockClear();
  // The div is never attached to the document, so its elements do not render and the first
  // recorded call is the explicit one. The result is undefined if nothing was tracked.
  const place = document.createElement('div');
  place.innerHTML = markup;
  trackComponentUsage(place.firstElementChild);
  return track.mock.calls[0]?.[1];
}

afterAll(() => delete page.pendo);

test('reports the first ten attributes, less those of the screen framework', () => {
  const attributes = Array.from({ length: 12 }, (_, index) => (index === 2 ? '_nghost-abc' : `data-a${index + 1}="x"`));
  const { version, selector, hostname, pathname, ...rest } = report(
    `<zuv-button ${attributes.join(' ')}></zuv-button>`,
  )!;
  expect([version, selector, hostname, pathname]).toEqual([
    '5.6.4',
    'zuv-button',
    location.hostname,
    location.pathname,
  ]);
  // The framework attribute is dropped but still uses up one of the ten places, so nine remain and
  // `data-a11` is already too late.
  expect(Object.keys(rest)).toEqual([1, 2, 4, 5, 6, 7, 8, 9, 10].map(index => `dataA${index}`));
});

test('never reports what a user typed or chose', () => {
  const input = report('<zuv-input value="DE89 3704" data-date-value="1980-02-01" aria-label="IBAN"></zuv-input>')!;
  expect([input['value'], input['dataDateValue'], input['ariaLabel']]).toEqual([undefined, undefined, 'IBAN']);
  // On an input the label names the field and is kept; here it would reveal the choice.
  expect(report('<zuv-select aria-label="Salary, 3000"></zuv-select>')).not.toHaveProperty('ariaLabel');
  expect(report('<zuv-list-item aria-label="Ann Lee, 3000"></zuv-list-item>')).not.toHaveProperty('ariaLabel');
  const option = report('<zuv-select-option label="Single" value="S" selected></zuv-select-option>')!;
  expect(option).toEqual(expect.not.objectContaining({ label: 'Single', value: 'S' }));
  const day = report('<zuv-calendar-day date="1980-02-01" selected class="zuv-selected"></zuv-calendar-day>')!;
  // For a calendar day even `class` is left out, since it marks the chosen date.
  expect(Object.keys(day)).toEqual(['version', 'selector', 'hostname', 'pathname']);
});

test('stays silent without an analytics service that is ready', () => {
  expect(report('<zuv-button></zuv-button>', false)).toBeUndefined();
  delete page.pendo;
  expect(() => trackComponentUsage(document.body)).not.toThrow();
});

test('some elements do not report their use', async () => {
  // Set before mounting, because the elements look for the service when they render.
  page.pendo = { isReady: () => true, track };
  track.mockClear();
  await mount(`
    <div>
      <zuv-critical-banner></zuv-critical-banner>
      <zuv-date-picker-controller></zuv-date-picker-controller>
      <zuv-accordion><zuv-accordion-panel></zuv-accordion-panel></zuv-accordion>
      <zuv-illustrative-message></zuv-illustrative-message>
    </div>`);
  const reported = track.mock.calls.map(([selector]) => selector);
  // The markup holds no `zuv-banner`, so one of the elements rendered it. Its report proves that
  // tracking ran, without which the absence below would mean nothing.
  expect(reported).toContain('zuv-banner');
  expect(reported).not.toEqual(
    expect.arrayContaining([expect.stringMatching(/critical|controller|accordion|illustrative/)]),
  );
});
