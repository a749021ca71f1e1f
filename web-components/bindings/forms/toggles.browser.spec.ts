/*
 * Tests checkboxes, a switch, radio buttons, a checkbox group and a search bar that share one form
 * group. The first test goes from the form to the elements, the second from the user to the form,
 * and the last checks touched and disabled state for each control in turn. All of them start with
 * open(), which waits until a value of the form has reached the page.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import {
  ZuvCheckbox,
  ZuvCheckboxGroup,
  ZuvRadioButton,
  ZuvRadioGroup,
  ZuvSearchbar,
  ZuvSwitch,
} from '@bindings/generated/elements';
import { defineCustomElements } from 'tembra/loader';
import { page, userEvent } from 'vitest/browser';
import { ZuvFormControls } from '.';

@Component({
  imports: [
    ReactiveFormsModule,
    ZuvFormControls,
    ZuvCheckbox,
    ZuvCheckboxGroup,
    ZuvRadioButton,
    ZuvRadioGroup,
    ZuvSearchbar,
    ZuvSwitch,
  ],
  template: `
    <form [formGroup]="form">
      <zuv-checkbox formControlName="terms">Terms</zuv-checkbox>
      <span id="alerts">Alerts</span><zuv-switch labelledBy="alerts" formControlName="alerts" />
      <zuv-radio-group label="Day" formControlName="day">
        @for (day of days(); track day) {
          <zuv-radio-button [value]="day">Day {{ day }}</zuv-radio-button>
        }
      </zuv-radio-group>
      <zuv-checkbox-group label="Topics" formControlName="topics">
        @for (topic of topics; track topic) {
          <zuv-checkbox [value]="topic">{{ topic }}</zuv-checkbox>
        }
      </zuv-checkbox-group>
      <zuv-searchbar inputAriaLabel="People" [debounce]="0" formControlName="search" />
    </form>
  `,
})
class TestForm {
  /**
   * There is no row for day 3 yet, although the control already holds 3. The first test adds it
   * later and expects it to be checked.
   */
  readonly days = signal([1, 2]);
  readonly topics = ['Pay', 'Time'];
  /**
   * The value of the topics is a list of entries with their own checked flag, and it may leave out
   * rows: "Pay" is not in it and is shown unchecked.
   */
  readonly form = new FormGroup({
    terms: new FormControl<boolean | null>(true),
    alerts: new FormControl<boolean | null>(true),
    day: new FormControl<number | null>(3),
    topics: new FormControl<{ value: string; checked: boolean }[] | null>([{ value: 'Time', checked: true }]),
    search: new FormControl<string | null>('Ada'),
  });
}

/**
 * The keys are the names of the form's controls, because the last test uses each key to look up
 * the control that belongs to the locator. For the two groups the locator points at one row
 * inside.
 */
const controls = {
  terms: page.getByRole('checkbox', { name: 'Terms' }),
  alerts: page.getByRole('switch', { name: 'Alerts' }),
  day: page.getByRole('radio', { name: 'Day 1' }),
  topics: page.getByRole('checkbox', { name: 'Pay' }),
  search: page.getByRole('searchbox', { name: 'People' }),
};

async function open() {
  await defineCustomElements();
  const fixture = TestBed.createComponent(TestForm);
  document.body.append(fixture.nativeElement);
  // The checkbox is checked only after the elements have loaded and taken over the form's value,
  // so the tests do not act on an unfinished page.
  await expect.element(controls.terms).toBeChecked();
  return fixture.componentInstance;
}

test('the elements show the values of the form, even if their rows are added later', async () => {
  const { form, days } = await open();
  await expect.element(controls.alerts).toBeChecked();
  await expect.element(controls.search).toHaveValue('Ada');
  await expect.element(page.getByRole('checkbox', { name: 'Time' })).toBeChecked();
  await expect.element(controls.topics).not.toBeChecked();
  days.set([1, 2, 3]);
  await expect.element(page.getByRole('radio', { name: 'Day 3' })).toBeChecked();
  // Neither the first values nor the late row may be reported back as if a user had made a choice.
  expect([form.dirty, form.touched]).toEqual([false, false]);

  // A reset sets each control to null, which the elements must show as unchecked or empty.
  form.reset();
  for (const control of [controls.terms, controls.alerts, page.getByRole('radio', { name: 'Day 3' })]) {
    await expect.element(control).not.toBeChecked();
  }
  await expect.element(page.getByRole('checkbox', { name: 'Time' })).not.toBeChecked();
  await expect.element(controls.search).toHaveValue('');
  expect(form.dirty).toBe(false);
});

test('the form follows the user', async () => {
  const { form } = await open();
  // The radio button is chosen by a click on its text, the two checkboxes directly.
  for (const control of [controls.terms, page.getByText('Day 1'), controls.topics]) await userEvent.click(control);
  await userEvent.click(controls.alerts);
  await userEvent.fill(controls.search, 'Ben');
  // The day arrives as the number 1 and not as text. The topics come in the order of the rows,
  // "Pay" before "Time", although "Time" was checked first.
  await expect
    .poll(() => form.value)
    .toEqual({
      terms: false,
      alerts: false,
      day: 1,
      topics: [
        { value: 'Pay', checked: true },
        { value: 'Time', checked: true },
      ],
      search: 'Ben',
    });
});

test('a control is touched when the user leaves it, and cannot be used when the form disables it', async () => {
  const { form } = await open();
  for (const [name, element] of Object.entries(controls)) {
    const control = form.get(name)!;
    expect(control.touched).toBe(false);
    // Focus and blur are called directly, since a click would also change the value. The control
    // is touched by the time blur() returns, so no wait is needed.
    (element.element() as HTMLElement).focus();
    (element.element() as HTMLElement).blur();
    expect(control.touched, name).toBe(true);
    control.disable();
    // The message puts the control's name into a failure, which otherwise would not tell which
    // pass of the loop it came from.
    await expect.element(element, { message: name }).toBeDisabled();
    control.enable();
    await expect.element(element, { message: name }).toBeEnabled();
  }
});
