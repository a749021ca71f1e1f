import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, ReactiveFormsModule, Validators } from '@angular/forms';
import { ZuvAssistiveMessage, ZuvInput, ZuvInputContainer, ZuvLabel, ZuvTextarea } from '@bindings/generated/elements';
import { defineCustomElements } from 'tembra/loader';
import { page, userEvent } from 'vitest/browser';
import { ZuvFormControls } from '.';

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
  const inRegion = () =>
    [...frame.querySelectorAll('[aria-live=assertive] > zuv-assistive-message')].map(m => m.textContent);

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
  expect(form.code.touched).toBe(false);
  await userEvent.tab();
  expect(form.code.touched).toBe(true);

  form.code.reset('NEXT');
  await expect.element(code).toHaveValue('NEXT');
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
  expect(form.hours.value).toBe(2.5);
  await userEvent.clear(hours);
  expect(form.hours.value).toBeNull();
  await userEvent.type(hours, '12e');
  form.hours.reset();
  await expect.poll(() => (hours.element() as HTMLInputElement).validity.badInput).toBe(false);
});

test('a text area follows the form', async () => {
  const { form } = await open();
  await userEvent.type(note, 'One{Enter}Two');
  expect(form.note.value).toBe('One\nTwo');
  form.note.setValue(null);
  await expect.element(note).toHaveValue('');
});
