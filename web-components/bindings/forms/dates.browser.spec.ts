/*
 * Binds date, range, mask and time elements to form controls in one host component, runs them in a
 * browser and compares what the fields show with what the controls hold. A test begins with
 * open(), which registers the elements, attaches the form to the page and hands back the
 * component. The test then drives the fields by role and name, and polls a control where its value
 * may arrive a little later.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import {
  ZuvDateRangePicker,
  ZuvDateRangeSelector,
  ZuvInput,
  ZuvInputMask,
  ZuvTimePicker,
} from '@bindings/generated/elements';
import { defineCustomElements } from 'tembra/loader';
import { page, userEvent } from 'vitest/browser';
import { DateRange, ZuvFormControls } from '.';

const MARCH = { startDate: '2026-03-01', endDate: '2026-03-31' };

@Component({
  imports: [
    ReactiveFormsModule,
    ZuvFormControls,
    ZuvDateRangePicker,
    ZuvDateRangeSelector,
    ZuvInput,
    ZuvInputMask,
    ZuvTimePicker,
  ],
  template: `
    <zuv-input type="date" aria-label="Hired" [formControl]="hired" />
    <zuv-date-range-picker [formControl]="leave" />
    <zuv-input-mask maskType="currency" zuvInputMaskNgFormValue="typed" [formControl]="amount">
      <zuv-input aria-label="Amount" />
    </zuv-input-mask>
    <zuv-time-picker aria-label="Begin" [formControl]="begin" />
    <zuv-date-range-selector aria-label="Period" [rangeItems]="periods" [formControl]="period" />
  `,
})
class DatesForm {
  readonly hired = new FormControl<string | null>('2026-03-05');
  /**
   * The end lies nine days before the start, so this control begins with the error that the test
   * of the reversed range expects.
   */
  readonly leave = new FormControl<DateRange>({ start: '2026-03-10', end: '2026-03-01' });
  readonly amount = new FormControl<number | null>(-1234.5);
  readonly begin = new FormControl('09:00');
  readonly period = new FormControl<unknown>(null);
  readonly periods = [{ id: 'march', label: 'March', value: MARCH }];
}

/**
 * A date field is a group of separate text boxes, so the group is found first and the part within
 * it, such as "day" in "Hired".
 */
const part = (field: string, name: string) => page.getByRole('group', { name: field }).getByRole('textbox', { name });

async function open() {
  await defineCustomElements();
  const fixture = TestBed.createComponent(DatesForm);
  document.body.append(fixture.nativeElement);
  // Waits for the rendered day of 2026-03-05, because typing before that would miss the field.
  await expect.element(part('Hired', 'day')).toHaveValue('05');
  return fixture.componentInstance;
}

test('an impossible date leaves the form without one, and a reset takes its text away', async () => {
  const { hired } = await open();
  expect(hired.dirty).toBe(false);
  await userEvent.click(part('Hired', 'month'));
  // The digits run on from part to part: month 02, day 30, year 2026. February has no 30th, so the
  // control loses its date, and Tab leaves the field, which makes it touched.
  await userEvent.keyboard('02302026{Tab}');
  await expect.poll(() => [hired.value, hired.touched]).toEqual(['', true]);
  hired.reset();
  await expect.element(part('Hired', 'day')).toHaveValue('');
});

test('a reversed range is an error of the form, from the start and until it is corrected', async () => {
  const { leave } = await open();
  // The key joins the part of the range and its error code with a colon.
  await expect.poll(() => leave.errors).toEqual({ 'end:end_date_before_start_date': true });
  await userEvent.click(part('End date', 'day'));
  // Typing the day alone turns 2026-03-01 into 2026-03-29, which is after the start on the 10th.
  await userEvent.keyboard('29');
  await expect.poll(() => [leave.valid, leave.value?.end]).toEqual([true, '2026-03-29']);
});

test('a masked amount runs both ways', async () => {
  const { amount } = await open();
  const field = page.getByRole('textbox', { name: 'Amount' });
  await expect.element(field).toHaveValue('-$1,234.50');
  // The mask was told to report its "typed" form, so the control keeps a number while the field
  // shows a formatted text.
  expect(amount.value).toBe(-1234.5);
  await userEvent.fill(field, '2500');
  await expect.poll(() => amount.value).toBe(2500);
  amount.disable();
  await expect.element(field).toBeDisabled();
});

test('the form gets the time and the range, not the texts that show them', async () => {
  const { begin, period } = await open();
  await userEvent.fill(page.getByRole('combobox', { name: 'Begin' }), '5:45 pm');
  // Text that is merely typed is not reported. Enter commits it, and 5:45 pm then arrives as
  // 17:45.
  expect([begin.value, begin.dirty]).toEqual(['09:00', false]);
  await userEvent.keyboard('{Enter}');
  expect(begin.value).toBe('17:45');

  await userEvent.click(page.getByRole('button', { name: 'Period' }));
  await userEvent.click(page.getByRole('menuitem', { name: /March/ }));
  await expect.poll(() => period.value).toEqual(MARCH);
  // The click on the Period button took the focus out of the time field, and that made it touched.
  expect(begin.touched).toBe(true);
});
