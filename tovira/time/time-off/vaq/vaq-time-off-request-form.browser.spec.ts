/*
 * Runs the request form in a started app and checks how it rewrites its own fields when others
 * change. Each test patches the form, waits until Angular is stable so that the form's effects
 * have run, and then compares the raw values. The raw values matter because they include disabled
 * fields, which is where the dates of the mode not in use are kept.
 */
import { TestBed } from '@angular/core/testing';
import type { FormGroup } from '@angular/forms';
import { Store } from '@ngrx/store';
import { startApp } from '@tovira/testing';
import * as area from '../../time.area';
import { VaqTimeOffRequestFormComponent } from './vaq-time-off-request-form.component';
import { LoadVaqTimeCodesSuccess } from './vaq-toa.actions';

test('the dates of a request are those that were entered last, for whole days or for a part of one', async () => {
  await startApp({ area });
  const fixture = TestBed.createComponent(VaqTimeOffRequestFormComponent);
  fixture.componentRef.setInput('personaId', 'p1');
  // The form is protected, hence the cast.
  const { form } = fixture.componentInstance as unknown as { form: FormGroup };
  const shows = async (changes: object, values: object) => {
    form.patchValue(changes);
    await fixture.whenStable();
    expect(form.getRawValue()).toMatchObject(values);
  };
  // No policy is chosen in this test, so the switch alone decides between whole days and a part of
  // one.
  const [whole, part] = [{ partialDay: false }, { partialDay: true }];
  const dateRange = { startDate: '2031-01-11', endDate: '2031-01-12' };
  await shows({ dateRange }, whole);
  await shows(part, { partialRequestDate: '2031-01-11' });
  // The 11th lies within the range, so going back to whole days keeps both days instead of
  // shrinking the range to one.
  await shows(whole, { dateRange });
  await shows({ dateRange: { startDate: '2031-01-25', endDate: '2031-01-26' } }, whole);
  await shows(part, { partialRequestDate: '2031-01-25' });
  await shows({ partialRequestDate: '2031-01-29' }, part);
  // The 29th lies outside 25 to 26, so it replaces the range.
  await shows(whole, { dateRange: { startDate: '2031-01-29', endDate: '2031-01-29' } });
});

test('a chosen time code is cleared if the next type doesn’t offer it, even if that has only one', async () => {
  await startApp({ area });
  const fixture = TestBed.createComponent(VaqTimeOffRequestFormComponent);
  fixture.componentRef.setInput('personaId', 'p1');
  const { form } = fixture.componentInstance as unknown as { form: FormGroup };
  const codes = (policyId: string, ...ids: string[]) => ({
    policyId,
    timeCodes: ids.map(id => ({ timeCode: { id, code: id, description: id }, usedForRequest: true })),
  });
  // Codes count as known once there are dates, so the form needs these before the codes are put
  // into the store.
  form.patchValue({ dateRange: { startDate: '2031-01-13', endDate: '2031-01-13' }, policyId: 'sick' });
  await fixture.whenStable();
  const timeCodesByPolicyId = [codes('sick', 'SICK', 'CARE'), codes('vacation', 'VAC')];
  TestBed.inject(Store).dispatch(LoadVaqTimeCodesSuccess({ timeCodesByPolicyId }));
  form.patchValue({ timeCodeId: 'CARE' });
  await fixture.whenStable();
  expect(form.getRawValue()).toMatchObject({ timeCodeId: 'CARE' });
  // VAC is the one code of the new type. The field still has to become empty and not take VAC by
  // itself.
  form.patchValue({ policyId: 'vacation' });
  await fixture.whenStable();
  expect(form.getRawValue()).toMatchObject({ timeCodeId: '' });
});
