/*
 * Tests text, number, text area and select elements together with the form controls bound to them,
 * in a browser. Each test renders a host component, acts on one side, either the control or the
 * field, and checks the other. Two concerns return throughout: a value written by the form must
 * not come back as an edit, which would make the control dirty, and elements render
 * asynchronously, so their state is awaited rather than read at once.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, ReactiveFormsModule, Validators } from '@angular/forms';
import {
  ZuvAssistiveMessage,
  ZuvInput,
  ZuvInputContainer,
  ZuvLabel,
  ZuvSelect,
  ZuvSelectOption,
  ZuvTextarea,
} from '@bindings/generated/elements';
import { defineCustomElements } from 'tembra/loader';
import { page, userEvent } from 'vitest/browser';
import { ZuvFormControls } from '.';

/**
 * The message signal feeds both the error flag of the input and the error text in the slot, so the
 * two appear and vanish together. The hints fill the same slot, without the error type.
 */
@Component({
  imports: [
    ReactiveFormsModule,
    ZuvFormControls,
    ZuvAssistiveMessage,
    ZuvInput,
    ZuvInputContainer,
    ZuvLabel,
    ZuvTextarea,
  ],
  template: `
    <zuv-input-container>
      <zuv-label>Access code</zuv-label>
      <zuv-input required [formControl]="code" [error]="!!message()" />
      @if (message(); as text) {
        <zuv-assistive-message slot="message" type="error">{{ text }}</zuv-assistive-message>
      }
      @for (hint of hints(); track hint) {
        <zuv-assistive-message slot="message">{{ hint }}</zuv-assistive-message>
      }
    </zuv-input-container>
    <zuv-input-container><zuv-input aria-label="Hours" type="number" [formControl]="hours" /></zuv-input-container>
    <zuv-input-container><zuv-textarea aria-label="Note" [formControl]="note" /></zuv-input-container>
  `,
})
class TestForm {
  readonly code = new FormControl('ACME', { nonNullable: true, validators: Validators.required });
  readonly hours = new FormControl<number | null>(5);
  readonly note = new FormControl('');
  readonly message = signal('');
  readonly hints = signal<string[]>([]);
}

/**
 * Locators search the page anew at each use, so they can be made here, before a form exists, and
 * serve all the tests.
 */
const code = page.getByRole('textbox', { name: 'Access code' });
const hours = page.getByRole('spinbutton', { name: 'Hours' });
const note = page.getByRole('textbox', { name: 'Note' });

async function open() {
  await defineCustomElements();
  const fixture = TestBed.createComponent(TestForm);
  document.body.append(fixture.nativeElement);
  await expect.element(code).toHaveValue('ACME');
  return { fixture, form: fixture.componentInstance };
}

test('a message comes and goes in the frame, and describes the field while it is there', async () => {
  const { form, fixture } = await open();
  const frame = fixture.nativeElement.querySelector('zuv-input-container') as HTMLElement;
  // Reads the region afresh at each poll and counts only messages that are its direct children, in
  // document order.
  const inRegion = () =>
    [...frame.querySelectorAll('[aria-live=assertive] > zuv-assistive-message')].map(m => m.textContent);

  // The second round shows that the frame still works after its messages have been removed once.
  for (let round = 0; round < 2; round++) {
    form.message.set('Wrong code');
    await expect.element(code).toHaveAccessibleDescription('Wrong code');
    await expect.element(page.getByRole('alert')).toHaveTextContent('Wrong code');
    form.hints.set(['Ask your employer']);
    await expect.poll(inRegion).toEqual(['Wrong code', 'Ask your employer']);
    await expect.poll(() => frame.querySelector('zuv-item')?.classList.contains('item-zuv-invalid')).toBe(true);
    form.message.set('');
    form.hints.set([]);
    await expect.poll(inRegion).toEqual([]);
    await expect.element(code).toHaveAccessibleDescription('');
  }
});

test('value, touched and disabled state run both ways', async () => {
  const { form } = await open();
  expect(form.code.pristine).toBe(true);
  await userEvent.fill(code, 'ACME2');
  expect(form.code.value).toBe('ACME2');
  // Typing changes the value at once, but the control becomes touched only when the focus leaves
  // the field.
  expect(form.code.touched).toBe(false);
  await userEvent.tab();
  expect(form.code.touched).toBe(true);

  form.code.reset('NEXT');
  await expect.element(code).toHaveValue('NEXT');
  // The element may answer a written value with a change event; if that counted as an edit, the
  // control would be dirty here.
  expect(form.code.dirty).toBe(false);
  form.code.disable();
  await expect.element(code).toBeDisabled();
  form.code.enable();
  await expect.element(code).toBeEnabled();
});

test('a number field gives the form numbers, and null when nothing valid is in it', async () => {
  const { form } = await open();
  await expect.element(hours).toHaveValue(5);
  expect(form.hours.dirty).toBe(false);
  await userEvent.fill(hours, '2.50');
  // The text "2.50" goes through parseFloat, so the trailing zero is lost and the form gets 2.5.
  expect(form.hours.value).toBe(2.5);
  await userEvent.clear(hours);
  expect(form.hours.value).toBeNull();
  // A browser reports no value for "12e" although the text stays visible, and the control holds
  // null already. The reset therefore has to erase the text itself, which happens asynchronously,
  // hence the poll on badInput.
  await userEvent.type(hours, '12e');
  form.hours.reset();
  await expect.poll(() => (hours.element() as HTMLInputElement).validity.badInput).toBe(false);
});

test('a text area follows the form', async () => {
  const { form } = await open();
  await userEvent.type(note, 'One{Enter}Two');
  expect(form.note.value).toBe('One\nTwo');
  // The accessor turns null into an empty text before it reaches the element.
  form.note.setValue(null);
  await expect.element(note).toHaveValue('');
});

interface Leave {
  id: number;
  name: string;
}

/**
 * Three selects cover different cases: options that come after the value and are matched by id,
 * several choices at once, and an option that is preselected while the control is null.
 */
@Component({
  imports: [ReactiveFormsModule, ZuvFormControls, ZuvInputContainer, ZuvLabel, ZuvSelect, ZuvSelectOption],
  template: `
    <zuv-input-container>
      <zuv-label>Leave</zuv-label>
      <zuv-select compareWith="id" [formControl]="leave">
        @for (kind of kinds(); track kind.id) {
          <zuv-select-option [label]="kind.name" [value]="kind" />
        }
      </zuv-select>
    </zuv-input-container>
    <zuv-input-container>
      <zuv-label>Days</zuv-label>
      <zuv-select multiple [formControl]="days">
        @for (day of [1, 2, 3]; track day) {
          <zuv-select-option [label]="'Day ' + day" [value]="day" />
        }
      </zuv-select>
    </zuv-input-container>
    <zuv-input-container>
      <zuv-label>Unit</zuv-label>
      <zuv-select [formControl]="unit">
        <zuv-select-option label="Hours" value="h" />
        <zuv-select-option label="Days" value="d" selected />
      </zuv-select>
    </zuv-input-container>
  `,
})
class SelectForm {
  readonly kinds = signal<Leave[]>([]);
  /**
   * With compareWith="id" the id alone decides which option matches, so this name may differ from
   * the option's.
   */
  readonly leave = new FormControl<Leave | null>({ id: 2, name: 'from the server' });
  readonly days = new FormControl([2, 3]);
  readonly unit = new FormControl<string | null>(null);
}

test('a select shows the value of the form: with late options, a choice, a reset, a preselected option', async () => {
  await defineCustomElements();
  const fixture = TestBed.createComponent(SelectForm);
  document.body.append(fixture.nativeElement);
  const { leave, days, unit, kinds } = fixture.componentInstance;
  // The accessible name of a select joins its label and its chosen texts, as in "Days: Day 2, Day
  // 3".
  const field = (name: string | RegExp) => page.getByRole('button', { name });
  await expect.element(field('Days: Day 2, Day 3')).toBeVisible();
  await expect.element(field('Unit: Days')).toBeVisible();
  // Here the value travels the other way: the control began with null and takes "d" from the
  // preselected option.
  await expect.poll(() => unit.value).toBe('d');

  const sick = { id: 1, name: 'Sick' };
  kinds.set([sick, { id: 2, name: 'Holiday' }]);
  await expect.element(field('Leave: Holiday')).toBeVisible();
  // Showing the option "Holiday" must not replace the object in the control, which still has its
  // own name, nor make it dirty.
  expect([leave.dirty, days.dirty, leave.value?.name]).toEqual([false, false, 'from the server']);

  await userEvent.click(field(/^Leave/));
  await expect.element(page.getByRole('option', { name: 'Sick' })).toBeVisible();
  // Opening the list moves the focus away from the field, yet that does not count as leaving the
  // control.
  expect(leave.touched).toBe(false);
  await userEvent.click(page.getByRole('option', { name: 'Sick' }));
  // The control receives the very object that was bound to the option, not a copy.
  await expect.poll(() => leave.value).toBe(sick);
  // The focus has to be back on the field before Tab can leave it and make the control touched.
  await expect.element(field('Leave: Sick')).toHaveFocus();
  await userEvent.tab();
  expect([leave.touched, leave.dirty]).toEqual([true, true]);

  leave.reset();
  days.setValue([1]);
  // Without exact, "Leave" would also match "Leave: Sick", and the check would pass before the
  // reset shows.
  await expect.element(page.getByRole('button', { name: 'Leave', exact: true })).toBeVisible();
  await expect.element(field('Days: Day 1')).toBeVisible();
  expect(leave.dirty).toBe(false);
  leave.disable();
  await expect.element(field(/^Leave/)).toHaveAttribute('aria-disabled', 'true');
});
