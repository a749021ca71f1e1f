/*
 * Checks the date and time fields in a real browser, from key presses to the form's value, errors
 * and messages. Each test mounts a fresh form, types or clicks as a user would, and then compares
 * the controls with what the page shows. Results that arrive asynchronously are polled; a plain
 * `expect` demands that the state is right at once. Most tests share one form, whose initial
 * values are part of what they check.
 */
import { Component, signal } from '@angular/core';
import { FormControl, FormGroup } from '@angular/forms';
import { page, userEvent } from 'vitest/browser';
import { mountKit } from '../testing/mount-kit';
import { PlaForms, requiresStartAndEndDate, type DayRange } from './index';

@Component({
  imports: [PlaForms],
  template: `
    <pla-form title="Time off">
      <form [formGroup]="form">
        <pla-form-row>
          <pla-form-col>
            <pla-form-item
              ><pla-date-input formControlName="day" label="Day" [pickableStartDate]="firstDay()"
            /></pla-form-item>
          </pla-form-col>
          <pla-form-col>
            <pla-form-item>
              <pla-datetime-picker
                formControlName="time"
                label="Start"
                displayFormat="h:mm a"
                displayTimezone="Pacific/Auckland" />
            </pla-form-item>
          </pla-form-col>
        </pla-form-row>
        <pla-form-item><pla-date-range-input formControlName="range" required /></pla-form-item>
        <pla-date-picker controlName="paid" label="Paid through" [parentForm]="form" [canBackwardsSelected]="false" />
      </form>
    </pla-form>
  `,
})
class TimeOffForm {
  /**
   * A signal, so that a test can move the limit while the form is open.
   */
  readonly firstDay = signal('2025-01-01');
  /**
   * The values cover special cases: `day` has a time part that the field doesn't show, `time` is
   * 13:05 in Auckland (UTC+13 in March), and `paid` is in the past although its field doesn't let
   * users select past days.
   */
  readonly form = new FormGroup({
    day: new FormControl<string | null>('2025-03-03T00:00:00'),
    time: new FormControl('2025-03-03T00:05:00Z'),
    range: new FormControl<DayRange | null>(
      { startDate: '2025-03-10', endDate: '2025-03-14' },
      requiresStartAndEndDate,
    ),
    paid: new FormControl<string | null>('2020-01-31'),
  });
}

/**
 * The digits are typed in one go, since the focus moves on from month to day to year by itself.
 * The click on the heading then takes the focus out of the field. It needs the title "Time off",
 * so it works only with `TimeOffForm`.
 */
async function typeMonthDayYear(label: string, digits: string) {
  await page.getByRole('group', { name: label }).getByRole('textbox', { name: 'month' }).click();
  await userEvent.keyboard(digits);
  await page.getByRole('heading', { name: 'Time off' }).click();
}

test('dates can be typed; if they are out of range or in the wrong order, their controls have errors', async () => {
  const { form } = await mountKit(TimeOffForm);
  // One day before `firstDay`, so the message names January 1 as the limit.
  await typeMonthDayYear('Day', '12312024');
  await expect.element(page.getByText('Choose Jan 1, 2025 or a later date.')).toBeVisible();
  // The elements also emit changes when the form sets their values. Those must not make a control
  // dirty, and the past date in `paid` must stay valid because the form set it, not the user.
  expect([form.controls.range.pristine, form.controls.paid.pristine, form.controls.paid.valid]).toEqual([
    true,
    true,
    true,
  ]);
  // March 1 is a real date within the limits, but the range starts on March 10.
  await typeMonthDayYear('End date', '03012025');
  await expect.element(page.getByText('The end cannot come before the start.')).toBeVisible();
  await typeMonthDayYear('Day', '02032025');
  await typeMonthDayYear('End date', '03212025');
  // `paid` is the last field in the template, so the last button of this name opens its calendar.
  await page.getByRole('button', { name: 'Choose a date' }).last().click();
  await page.getByRole('button', { name: 'Clear' }).click();
  await expect
    .poll(() => form.value)
    .toMatchObject({ day: '2025-02-03', range: { startDate: '2025-03-10', endDate: '2025-03-21' }, paid: null });
  // `paid` isn't required, so the cleared field is valid, and the corrected dates have left no
  // errors behind.
  expect(form.valid).toBe(true);
});

test('a range without an end is wrong only when the user has left it', async () => {
  const { form } = await mountKit(TimeOffForm);
  form.controls.range.reset(null);
  // Reads what assistive technology gets for the two halves of the range: null or "true".
  const isWrong = () =>
    ['Start date', 'End date'].map(label => page.getByRole('group', { name: label }).element().ariaInvalid);
  await page.getByRole('group', { name: 'Start date' }).getByRole('textbox', { name: 'month' }).click();
  // February 30 doesn't exist, so this is an error even while the user is still typing.
  await userEvent.keyboard('02302025');
  await expect.element(page.getByRole('alert')).toHaveTextContent('Enter a valid date.');
  await page.getByRole('group', { name: 'Start date' }).getByRole('textbox', { name: 'month' }).click();
  await userEvent.keyboard('03102025');
  await expect.poll(() => form.value.range?.startDate).toBe('2025-03-10');
  // The focus moves on within the range field, so the missing end isn't reported yet.
  await userEvent.tab();
  expect(page.getByRole('alert').elements()).toEqual([]);
  await page.getByRole('heading', { name: 'Time off' }).click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('Required');
  // Only the half without a date is marked; the start is filled in and stays unmarked.
  await expect.poll(isWrong).toEqual([null, 'true']);
});

test('an incomplete date counts as wrong even if the button that submits the form doesn’t take the focus', async () => {
  const { form } = await mountKit(TimeOffForm);
  await page.getByRole('group', { name: 'Day' }).getByRole('textbox', { name: 'year' }).click();
  // Removes the year, but the focus stays in the field, so the control still has its old value.
  await userEvent.keyboard('{Backspace}');
  expect(form.value.day).toBe('2025-03-03T00:00:00');
  // Dispatched directly, so the field gets no blur event that could report the incomplete date
  // first.
  document.querySelector('form')!.dispatchEvent(new Event('submit', { cancelable: true }));
  expect(form.controls.day.valid).toBe(false);
});

test('a date is checked again when its limits change', async () => {
  const { form, firstDay } = await mountKit(TimeOffForm);
  await typeMonthDayYear('Day', '02032025');
  await expect.poll(() => form.value.day).toBe('2025-02-03');
  firstDay.set('2025-02-10');
  await expect.element(page.getByText('Choose Feb 10, 2025 or a later date.')).toBeVisible();
  // The date was too early before and still is, so the element's error code stays the same. The
  // message is renewed only because the field validates again when a limit changes.
  firstDay.set('2025-02-20');
  await expect.element(page.getByText('Choose Feb 20, 2025 or a later date.')).toBeVisible();
  expect(form.controls.day.valid).toBe(false);
  // The value was kept while it was wrong, so it becomes valid again without new input.
  firstDay.set('2025-02-01');
  await expect.poll(() => [form.value.day, form.controls.day.valid]).toEqual(['2025-02-03', true]);
});

test('a stored date outside the limits stays until the user changes it', async () => {
  const { form } = await mountKit(TimeOffForm);
  // One day before `firstDay`, but set by the form.
  form.controls.day.reset('2024-12-31');
  // The month that is there already.
  await typeMonthDayYear('Day', '12');
  expect([form.value.day, form.valid]).toEqual(['2024-12-31', true]);
  // Makes it 2024-10-31, a real date, so the limit is the only thing wrong with it.
  await typeMonthDayYear('Day', '10');
  await expect.element(page.getByText('Choose Jan 1, 2025 or a later date.')).toBeVisible();
});

test('an incomplete time is an error, and doesn’t count as empty', async () => {
  const { form } = await mountKit(TimeOffForm);
  form.controls.time.reset('');
  // Without `exact`, "Start" would also match "Start date" in the range field.
  const field = page.getByLabelText('Start', { exact: true });
  await field.click();
  // Only the hour. The browser reports no value for this, so the error must come from the key
  // events.
  await userEvent.keyboard('07');
  expect(form.controls.time.errors).toEqual({ time: true });
  await userEvent.keyboard('00AM');
  // The reset removed the earlier date, so the time gets today's, and the test can't name the day
  // or its offset.
  expect([form.value.time, form.valid]).toEqual([expect.stringContaining('T07:00:00'), true]);
  await userEvent.keyboard('{Delete}');
  expect(form.controls.time.errors).toEqual({ time: true });
  // The native input's value is empty already, so the half-typed parts go away only if the field
  // clears them explicitly.
  form.controls.time.setValue('');
  await expect.poll(() => (field.element() as HTMLInputElement).validity.badInput).toBe(false);
});

test('a time is shown and edited in its time zone, and keeps its date', async () => {
  const { form } = await mountKit(TimeOffForm);
  const field = page.getByLabelText('Start', { exact: true });
  // The formatted time is drawn by a pseudo-element over the transparent native input, so it can
  // only be read from the computed style.
  const shown = () => getComputedStyle(field.element().closest('zuv-input')!, '::after').content;
  await expect.poll(shown).toContain('1:05 PM');
  await field.fill('');
  expect(form.value.time).toBe('');
  await field.fill('01:05');
  // Clearing the field didn't lose the date: March 3 in Auckland, now with that zone's offset.
  expect(form.value.time).toBe('2025-03-03T01:05:00+13:00');
  // The formatted text is shown only while the field doesn't have the focus.
  await page.getByRole('heading', { name: 'Time off' }).click();
  await expect.poll(shown).toContain('1:05 AM');
});

test('a plain date field accepts dates in the next decades, too', async () => {
  // A form of its own, because the design system's input is used here directly, without
  // `pla-date-input` and its limits.
  @Component({
    imports: [PlaForms],
    template: `
      <pla-form title="Renewal">
        <form [formGroup]="form">
          <pla-form-item><zuv-input type="date" formControlName="day" aria-label="Renewal date" /></pla-form-item>
        </form>
      </pla-form>
    `,
  })
  class RenewalForm {
    readonly form = new FormGroup({ day: new FormControl('') });
  }
  const { form } = await mountKit(RenewalForm);
  await page.getByRole('textbox', { name: 'month' }).click();
  // Later than 2030, where the design system's own default ends.
  await userEvent.keyboard('06302041');
  await page.getByRole('heading', { name: 'Renewal' }).click();
  await expect.poll(() => form.value).toEqual({ day: '2041-06-30' });
});
