/*
 * Tests the value accessors without loading the elements: the tags stay plain, and the tests
 * themselves send the events and supply the methods that an element would have. The first part
 * runs one table of events through all the simple controls. The rest covers the date range picker
 * and the input mask, whose methods return promises, so those tests put the methods on the tags
 * before the first change detection and then wait for the results.
 */
import { CUSTOM_ELEMENTS_SCHEMA, Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { ZuvFormControls } from '.';

/** Events as the elements send them, and what the form then holds. */
const CONTROLS: Record<string, { event: string; detail?: unknown; value?: unknown; held: unknown }> = {
  'zuv-checkbox': { event: 'zuvCheckboxChanged', detail: { checked: true }, held: true },
  'zuv-switch': { event: 'zuvChange', detail: { checked: true, name: 'a', value: 'on' }, held: true },
  'zuv-checkbox-group': {
    event: 'zuvOnChecked',
    detail: [{ value: 'a', checked: true }],
    held: [{ value: 'a', checked: true }],
  },
  'zuv-select': { event: 'zuvChange', detail: { value: ['a', 'b'] }, held: ['a', 'b'] },
  'zuv-radio-group': { event: 'zuvChange', detail: { value: 7 }, held: 7 },
  'zuv-date-range-selector': { event: 'zuvChange', detail: { value: 'last-week' }, held: 'last-week' },
  'zuv-searchbar': { event: 'zuvChange', value: 'Ada', held: 'Ada' },
  'zuv-time-picker': { event: 'zuvChange', value: '08:30', held: '08:30' },
};

/**
 * The schema lets the template use tags that Angular does not know. Each control is named after
 * its tag, so one name finds both the control and the element.
 */
@Component({
  imports: [ReactiveFormsModule, ZuvFormControls],
  schemas: [CUSTOM_ELEMENTS_SCHEMA],
  template: `
    <form [formGroup]="form">
      <zuv-checkbox formControlName="zuv-checkbox" />
      <zuv-switch formControlName="zuv-switch" />
      <zuv-checkbox-group formControlName="zuv-checkbox-group" />
      <zuv-select formControlName="zuv-select" />
      <zuv-radio-group formControlName="zuv-radio-group" />
      <zuv-date-range-selector formControlName="zuv-date-range-selector" />
      <zuv-searchbar formControlName="zuv-searchbar" />
      <zuv-time-picker formControlName="zuv-time-picker" />
    </form>
  `,
})
class AllControls {
  /**
   * The controls come from the keys of CONTROLS, but the tags in the template are written by hand.
   * A new row in the table needs a tag there too, or the test finds no element for it.
   */
  readonly form = new FormGroup(
    Object.fromEntries(Object.keys(CONTROLS).map(name => [name, new FormControl<unknown>(null)])),
  );
}

test.each(Object.entries(CONTROLS))(
  '%s and its form control follow each other',
  (name, { event, detail, value, held }) => {
    const fixture = TestBed.createComponent(AllControls);
    // The first change detection connects the controls and writes their null into the elements,
    // which the next checks rely on.
    fixture.detectChanges();
    const control = fixture.componentInstance.form.controls[name];
    const element = fixture.nativeElement.querySelector(name) as HTMLElement & Record<string, unknown>;
    // A plain tag has neither property by itself, so whichever exists now was written by the
    // accessor: "checked" for the checkbox and the switch, "value" for the others.
    const property = 'checked' in element ? 'checked' : 'value';
    expect(element[property]).toBe(property === 'checked' ? false : '');

    const reported: unknown[] = [];
    control.valueChanges.subscribe(value => reported.push(value));
    // The text accessor reads the value from the element and not from the event, so it has to be
    // there before the event is sent.
    if (value !== undefined) element['value'] = value;
    // The second event carries the same value as the first. The accessor compares it with the last
    // one and drops it, so one report is expected, not two. For the lists this works because both
    // events share one array, as the comparison is by identity.
    for (let times = 0; times < 2; times++) element.dispatchEvent(new CustomEvent(event, { detail }));
    expect(reported).toEqual([held]);

    expect(control.touched).toBe(false);
    // A switch is left with focusout, which its accessor listens to in place of zuvBlur.
    element.dispatchEvent(new Event(name === 'zuv-switch' ? 'focusout' : 'zuvBlur'));
    expect(control.touched).toBe(true);
    control.disable();
    expect(element['disabled']).toBe(true);
  },
);

@Component({
  imports: [ReactiveFormsModule, ZuvFormControls],
  schemas: [CUSTOM_ELEMENTS_SCHEMA],
  template: `<zuv-date-range-picker [formControl]="range" />`,
})
class RangeForm {
  readonly range = new FormControl<unknown>(null);
}

test('an error in a date range picker is an error of the form, until the picker clears it', async () => {
  const fixture = TestBed.createComponent(RangeForm);
  const { range } = fixture.componentInstance;
  const picker = fixture.nativeElement.querySelector('zuv-date-range-picker');
  const dates: unknown[] = [];
  // The picker hands out this same object at each call, so changing a code below changes what the
  // next validation sees.
  const codes = { start: 'invalid', end: '' };
  const store = async (date: unknown) => void dates.push(date);
  // The form talks to the picker as soon as it is connected, so these methods must exist before
  // detectChanges.
  Object.assign(picker, { getErrorDetail: async () => codes, setStartDate: store, setEndDate: store });
  fixture.detectChanges();
  range.setValue({ start: '2026-03-01', end: '2026-03-14' });
  await fixture.whenStable();
  expect(dates).toEqual(['2026-03-01', '2026-03-14']);
  // The key is made of the part and its code, "start" and "invalid"; the end has no code and adds
  // no key.
  expect(range.errors).toEqual({ 'start:invalid': true });

  codes.start = '';
  // A changed code alone does nothing; this event makes the form validate again.
  picker.dispatchEvent(new Event('zuvErrorChange'));
  await fixture.whenStable();
  expect(range.valid).toBe(true);
});

@Component({
  imports: [ReactiveFormsModule, ZuvFormControls],
  schemas: [CUSTOM_ELEMENTS_SCHEMA],
  template: `
    <zuv-input-mask zuvInputMaskNgFormValue [formControl]="shown"><input /></zuv-input-mask>
    <zuv-input-mask [formControl]="whole"><input /></zuv-input-mask>
  `,
})
class MaskForm {
  /**
   * Both controls start with the same text but end up with different values. The bare attribute on
   * the first mask falls back to "masked", so it holds one text, while the second has no such
   * attribute and holds the object with all the forms.
   */
  readonly shown = new FormControl('12');
  readonly whole = new FormControl<unknown>('12');
}

test('a masked field shows the formatted text, and the form holds the chosen form of it', async () => {
  const fixture = TestBed.createComponent(MaskForm);
  const masks = [...fixture.nativeElement.querySelectorAll('zuv-input-mask')] as HTMLElement[];
  for (const mask of masks) {
    const field = mask.querySelector('input')!;
    // The sign is removed before it is added, so a field with "12" and one with "$12" both give
    // "$12" and never "$$12". The accessor depends on this, since it writes the masked text back
    // and then asks again.
    const values = () => ({ masked: `$${field.value.replace('$', '')}`, unmasked: field.value.replace('$', '') });
    // updateValue does nothing here, so the "$" can reach the field only through the accessor's
    // second write.
    Object.assign(mask, { getMaskElement: async () => ({ updateValue() {} }), getMaskedValues: async () => values() });
  }
  fixture.detectChanges();
  const { shown, whole } = fixture.componentInstance;
  // Writing passes through several promises before the control is told, so the values are awaited.
  await vi.waitFor(() => expect([shown.value, whole.value]).toEqual(['$12', { masked: '$12', unmasked: '12' }]));
  expect(masks[0].querySelector('input')!.value).toBe('$12');
});
