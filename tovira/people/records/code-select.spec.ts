/*
 * Renders the select with a stored code that its list lacks, once beside another code and once
 * alone.
 */
import { TestBed } from '@angular/core/testing';
import { FormControl } from '@angular/forms';
import { startApp } from '@tovira/testing';
import { CodeSelectComponent } from './code-select.component';

test.each([
  ['has other codes', [{ code: 'FL', description: 'Forklift' }]],
  ['is empty', []],
])('a stored code is shown by its name if the list %s', async (_, codes) => {
  await startApp();
  const fixture = TestBed.createComponent(CodeSelectComponent);
  const inputs = {
    control: new FormControl('AID'),
    label: 'License',
    codes,
    stored: { code: 'AID', description: 'CPR' },
  };
  // The inputs are set before the first rendering, because reading a required input without a
  // value throws.
  for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
  await fixture.whenStable();
  const field = (fixture.nativeElement as HTMLElement).querySelector<HTMLTextAreaElement>('zuv-textarea');
  // The field must show the description "CPR", neither the bare code "AID" nor nothing.
  expect(field?.value).toBe('CPR');
});
