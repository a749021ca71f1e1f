/*
 * Takes the selector through one whole session at both screen sizes: a preset chosen by key, a
 * menu left with Escape, then two custom ranges. The recorded events are compared at the end, so
 * an extra event fails the test as well.
 */
import { inner, nextEvent, page, recordEvents, userEvent } from '../../testing';
import { DESK, PHONE, closePicker, mountIn, openPicker, typeDate } from '../../testing/dates';

const MARCH = { startDate: '2026-03-01', endDate: '2026-03-31' };

test.each([DESK, PHONE])(
  'at %i px it gives a preset, keeps it on Escape, and gives each custom range',
  async (...screen) => {
    const frame = await mountIn(
      'en-US',
      '<zuv-input-container><zuv-label>Period</zuv-label><zuv-date-range-selector></zuv-date-range-selector></zuv-input-container>',
      screen,
    );
    const selector = inner<HTMLZuvDateRangeSelectorElement>(frame, 'zuv-date-range-selector');
    selector.rangeItems = [{ id: 'march', label: 'March', value: MARCH }];
    const changes = recordEvents(selector, 'zuvChange');
    const inMenu = async (action: () => Promise<unknown>) => {
      // Listening starts before the menu opens. The poll waits until an item has the focus, since
      // a key pressed earlier would go to the selector.
      const dismissed = nextEvent(selector, 'zuvDismissed');
      await userEvent.click(selector);
      await expect.poll(() => document.activeElement?.localName).toBe('zuv-select-item');
      await action();
      await dismissed;
    };

    await inMenu(() => userEvent.keyboard('{Enter}'));
    await inMenu(() => userEvent.keyboard('{Escape}'));
    expect(await selector.getValue()).toEqual({ id: 'march', value: MARCH });

    // Both ranges get the id "custom-date", so the second shows that a new range is reported
    // although the id stays the same.
    for (const end of ['04052026', '04062026']) {
      const picker = await openPicker(() => inMenu(() => userEvent.click(page.getByText('Custom Date...'))));
      await typeDate(inner(picker, 'zuv-input'), `04012026{Tab}${end}`);
      await closePicker(() => userEvent.click(inner(picker, '.date-picker-done')));
    }
    expect(changes.map(({ detail }) => detail)).toEqual([
      { id: 'march', value: MARCH },
      { id: 'custom-date', value: { startDate: '2026-04-01', endDate: '2026-04-05' } },
      { id: 'custom-date', value: { startDate: '2026-04-01', endDate: '2026-04-06' } },
    ]);
    expect([selector.ariaLabel, document.activeElement]).toEqual(['Period 04/01/2026 – 04/06/2026', selector]);
  },
);
