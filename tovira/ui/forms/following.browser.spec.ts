/*
 * Runs `following` on a rendered form with date fields and a select, then on bare controls without
 * a component. In both tests, a change to one control makes the group emit, and the dependent
 * controls are either recalculated or left alone. The steps build on each other: in the first
 * test, a field that the user has changed must keep its value through all later steps.
 */
import { Component } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { page, userEvent } from 'vitest/browser';
import { SelectorMode } from '../option-selector';
import { mountKit } from '../testing/mount-kit';
import { PlaForms, following } from './index';

const text = (value = '') => new FormControl(value, { nonNullable: true });

@Component({
  imports: [PlaForms],
  template: `
    <pla-form title="Leaving">
      <form [formGroup]="form">
        <pla-form-item><pla-date-input formControlName="end" label="Ends" /></pla-form-item>
        <pla-form-item><pla-date-input formControlName="lastDay" label="Last day" /></pla-form-item>
        <pla-form-item><pla-date-input formControlName="paidThrough" label="Paid through" /></pla-form-item>
        <pla-form-item><pla-select formControlName="year" label="Year" [config]="years" /></pla-form-item>
        <pla-form-item><zuv-label>Note</zuv-label><zuv-input formControlName="note" /></pla-form-item>
      </form>
    </pla-form>
  `,
})
class LeavingForm {
  readonly years = {
    mode: SelectorMode.SINGLE_SELECT,
    options: ['2026', '2027'].map(value => ({ value, label: { value } })),
  };
  /**
   * `paidThrough` is one day after `end`, so the test would notice if the stored value were
   * replaced.
   */
  readonly form = new FormGroup({
    end: text('2026-12-30'),
    lastDay: text(),
    paidThrough: text('2026-12-31'),
    year: text(),
    note: text(),
  });

  constructor() {
    const { end, lastDay, paidThrough, year, note } = this.form.controls;
    // `note` comes before its sources on purpose. It first becomes ", ", then ", 2026" and finally
    // "2026-12-30, 2026", because each later `setValue` makes the group emit again.
    following(note, () => `${lastDay.value}, ${year.value}`);
    following(year, () => end.value.slice(0, 4));
    following(lastDay, () => end.value);
    following(paidThrough, () => end.value);
  }
}

/**
 * Digits are month, day and year without separators: "09112027" is 2027-09-11. The click on the
 * heading leaves the field.
 */
async function typeDate(label: string, digits: string) {
  await page.getByRole('group', { name: label }).getByRole('textbox', { name: 'month' }).click();
  await userEvent.keyboard(digits);
  await page.getByRole('heading', { name: 'Leaving' }).click();
}

test('fields follow others until the user changes them, even to the same value; a stored value stays', async () => {
  const { form } = await mountKit(LeavingForm);
  const paidThrough = '2026-12-31';
  const shows = (values: object) => expect.poll(() => form.value).toEqual({ paidThrough, ...values });
  await shows({ end: '2026-12-30', lastDay: '2026-12-30', year: '2026', note: '2026-12-30, 2026' });
  expect(form.pristine).toBe(true);
  // After "09", the field reports 2026-09-30.
  await typeDate('Ends', '09112027');
  await shows({ end: '2027-09-11', lastDay: '2027-09-11', year: '2027', note: '2027-09-11, 2027' });

  await page.getByRole('button', { name: 'Select' }).click();
  await page.getByRole('radio', { name: '2027' }).click();
  // Choosing the same value changes nothing but `dirty`. If `end` changed before that, `following`
  // would still replace 2027 with 2026.
  await expect.poll(() => form.controls.year.dirty).toBe(true);
  await typeDate('Ends', '10122026');
  await shows({ end: '2026-10-12', lastDay: '2026-10-12', year: '2027', note: '2026-10-12, 2027' });

  // `lastDay` now belongs to the user and no longer follows `end`, but `note` still follows
  // `lastDay`.
  await typeDate('Last day', '10092026');
  await typeDate('Ends', '11022026');
  await shows({ end: '2026-11-02', lastDay: '2026-10-09', year: '2027', note: '2026-10-09, 2027' });
});

test('a required field that the user has emptied follows again, but only once the others change', () => {
  const [required, optional] = [Validators.required, []].map(rules => new FormControl<number | null>(null, rules));
  const days = new FormControl(1, { nonNullable: true });
  // The group must exist before `following` is called, which subscribes to the control's parent.
  const form = new FormGroup({ days, required, optional });
  const enter = (value: number | null) => {
    for (const hours of [required, optional]) {
      hours.markAsDirty();
      hours.setValue(value);
    }
  };
  for (const hours of [required, optional]) following(hours, () => days.value * 8);
  // Replaces the derived 8. When `days` becomes 2, the derived 16 isn't written either, since both
  // controls are dirty and neither is empty.
  enter(4);
  days.setValue(2);
  // The user may be about to type another number.
  enter(null);
  expect(form.value).toEqual({ days: 2, required: null, optional: null });
  // The derived value goes from 16 to 24, and only the first control has the `required` error, so
  // only that one is filled.
  days.setValue(3);
  expect(form.value).toEqual({ days: 3, required: 24, optional: null });
});
