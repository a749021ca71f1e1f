/*
 * Tests emergency contacts at several levels: the form class by itself, a small component around
 * the code select, and the whole people area opened on a page with a test server. The tests with a
 * page register answers on that server, most dispatch a store action, and they wait for a toast,
 * an outcome action or a request, because the work behind an action is asynchronous. A later
 * registration for the same method and path replaces the earlier one, which lets a test change the
 * list of contacts while the app is running.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl } from '@angular/forms';
import { By } from '@angular/platform-browser';
import { isOutcomeOf } from '@frame/contracts';
import type { FeatureFlagId } from '@frame/feature-flags';
import type { Action } from '@ngrx/store';
import { EmployeeApiLoadEmployee, EmployeePath, selectEmployeeById } from '@tovira/core/people';
import { ME, openPage, refusal, startApp } from '@tovira/testing';
import { SelectComponent } from '@tovira/ui';
import { OptionSelectorService, type SelectorOption } from '@tovira/ui/option-selector';
import { firstValueFrom } from 'rxjs';
import * as area from '../people.area';
import { CodeSelectComponent } from '../records/code-select.component';
import { ContactPath, PhoneType, type EmergencyContact } from './contacts-api';
import { EmergencyContactForm } from './emergency-contact-form';
import { EmergencyContactsService, getPhoneList } from './emergency-contacts.service';
import {
  CreateEmergencyContact,
  CreateEmergencyContactFail,
  CreateEmergencyContactSuccess,
  EditEmergencyContact,
  RemoveEmergencyContact,
} from './emergency-contacts.actions';

const country = { code: 'USA' };
/**
 * Prefers the work number although the home number stands first, so that a test can tell
 * preference from position. Tests copy this contact by spreading it; its names, codes and numbers
 * return in the expected toasts, requests and pages.
 */
const ROBIN: EmergencyContact = {
  contactId: '1',
  firstName: 'Robin',
  lastName: 'Moss',
  relationship: 'SIB',
  phonePreference: 'W',
  homePhone: { number: '2025550101', country },
  workPhone: { number: '2025550102', country, extension: '12' },
};
/**
 * Actions name an employee by employee id and company id, joined by a bar. The profile path takes
 * the bare employee id, as the test with the colleague shows.
 */
const eeid = `${ME.eeid}|${ME.companyId}`;

/**
 * The list is empty when the page opens. A test that needs contacts registers another answer for
 * the same path, which applies to the loads that follow.
 */
const open = (flags: FeatureFlagId[]) =>
  openPage('emergency-contacts/myself', { area, flags, server: server => server.on('GET', ContactPath.list, []) });

test('the preferred phone comes first, a work phone with its extension', () => {
  // `phonePreference` is 'W', so 2025550102 with extension 12 leads as '(202) 555-0102 ; 12' and
  // the home number follows.
  expect(getPhoneList(ROBIN).map(({ number }) => number)).toEqual(['(202) 555-0102 ; 12', '(202) 555-0101']);
});

// A row holds the rule, whether the form has countries, the values typed on top of a name and
// relationship, and the names of the invalid fields. The second column matters: 2025550101 without
// a country is accepted at home when it is false, where only the lone extension is wrong, but
// leads to an invalid `homePhoneCountry` when it is true.
test.each([
  ['the preferred number is required', true, { phonePreference: 'W' }, ['workPhone']],
  ['the other phone needs its kind', false, { phonePreference: 'O', cellPhone: '2025550103' }, ['cellPhoneType']],
  ['an extension needs a number', false, { homePhone: '2025550101', workExtension: '7' }, ['workPhone']],
  ['a number is checked for its country', true, { homePhone: '555', homePhoneCountry: 'USA' }, ['homePhone']],
  ['a number needs its country', true, { homePhone: '2025550101' }, ['homePhoneCountry']],
  ['a pasted number is cleaned', true, { homePhone: '+1 (202) 555-0101', homePhoneCountry: 'USA' }, []],
])('%s', (_rule, hasCountries, typed, wrong) => {
  const form = new EmergencyContactForm(hasCountries);
  form.group.patchValue({ firstName: 'Robin', lastName: 'Moss', relationship: 'SIB', ...typed });
  // Compares the full list of invalid fields, so a rule that marks one field too many fails as
  // well.
  expect(
    Object.entries(form.fields)
      .filter(([, control]) => control.invalid)
      .map(([name]) => name),
  ).toEqual(wrong);
});

test('the first number of a new contact is the preferred one, unless the user chooses another', () => {
  // There is no stored contact, and 'USA' is the country filled in as soon as a phone gets a
  // number. That is why `homePhoneCountry` is still empty while only the work number is typed.
  const { fields, group } = new EmergencyContactForm(true, undefined, 'USA');
  group.patchValue({ firstName: 'Robin', lastName: 'Moss', relationship: 'SIB' });
  fields.workPhone.setValue('2025550101');
  expect([fields.phonePreference.value, fields.homePhoneCountry.value, group.valid]).toEqual(['W', '', true]);
  fields.homePhone.setValue('2025550102');
  expect([fields.phonePreference.value, fields.homePhoneCountry.value, group.valid]).toEqual(['W', 'USA', true]);
  // Emptying the preferred number hands the preference to the home number and clears the country
  // that was filled in, as a country left alone would make the form invalid.
  fields.workPhone.setValue('');
  expect([fields.phonePreference.value, fields.workPhoneCountry.value, group.valid]).toEqual(['H', '', true]);
  // Now the preference is set through its own control, as by a user. Emptying and refilling the
  // home number would move an automatic preference to 'H', but must leave this one at 'W'.
  fields.phonePreference.setValue('W');
  fields.homePhone.setValue('');
  fields.homePhone.setValue('2025550103');
  expect(fields.phonePreference.value).toBe('W');
});

/**
 * The text beside the select reads a plain form control, not a signal, so it changes only when
 * change detection runs for this component. The codes can stay empty because the mocked selector
 * supplies the value.
 */
@Component({
  imports: [CodeSelectComponent],
  template: `<pla-code-select label="Preferred phone" [control]="phone" [codes]="[]" /> Chosen: {{ phone.value }}`,
})
class PhoneForm {
  readonly phone = new FormControl('H', { nonNullable: true });
}

test('what follows from the chosen phone is shown at once', async () => {
  const app = await startApp();
  const fixture = TestBed.createComponent(PhoneForm);
  await fixture.whenStable();
  const select = fixture.debugElement.query(By.directive(SelectComponent)).componentInstance as SelectComponent;
  // The control starts with 'H', so each value differs from the one before and the text has to
  // change every time.
  for (const value of ['W', 'O', 'H']) {
    // Replaces the overlay for one call and at once runs the handler of its second action with a
    // single chosen option.
    vi.spyOn(app.get(OptionSelectorService), 'show').mockImplementationOnce(({ actions }) => {
      (actions![1].handler as (chosen: SelectorOption[]) => void)([{ value, label: {} }]);
    });
    select.presentSelector();
    // Polls instead of calling `detectChanges`, which would render the new value even if the
    // select had not caused a refresh.
    await expect.poll(() => (fixture.nativeElement as HTMLElement).textContent).toContain(`Chosen: ${value}`);
  }
});

// The preference is either missing or 'H', for which this contact has no number. Both must lead to
// 'O', the phone that does have one.
test.each([undefined, 'H'])('a stored contact can be changed although it breaks the form’s rules', phonePreference => {
  // Has no last name, no country and no kind for the cell phone, hence the cast further down.
  const stored = {
    firstName: 'Amara',
    relationship: 'FRD',
    cellPhone: { number: '+44 20 7946 0018' },
    phonePreference,
  };
  const form = new EmergencyContactForm(true, stored as EmergencyContact, 'USA');
  expect([form.mainPhone, form.needsCountry(PhoneType.OTHER), form.group.valid]).toEqual(['O', false, true]);
  // Editing the number ends the leniency for it: the form is invalid until the phone has a kind,
  // while the country is filled with the default 'USA'.
  form.fields.cellPhone.setValue('2079460019');
  expect(form.group.valid).toBe(false);
  form.fields.cellPhoneType.setValue('CEL');
  expect([form.fields.cellPhoneCountry.value, form.group.valid]).toEqual(['USA', true]);
});

test('a contact with a number as its id, whose relationship and suffix come as codes, has its page', async () => {
  const app = await openPage('emergency-contact-details/myself/7', {
    area,
    flags: ['CORE_MYSELF_EMERGENCY_CONTACTS_VIEW', 'EMERGENCY_CONTACTS_V2'],
    server: server => {
      // The id is the number 7 here but text in the page's path, so a strict comparison of the two
      // would not find the contact.
      server.on('GET', ContactPath.list, [{ ...ROBIN, contactId: 7, suffix: 'JR' }]);
      // Supplies the descriptions for the codes: 'JR' has to appear as 'Jr.' and 'SIB' as
      // 'Sibling'.
      server.on('GET', ContactPath.formData, {
        relationships: [{ code: 'SIB', description: 'Sibling' }],
        suffixes: [{ code: 'JR', description: 'Jr.' }],
      });
    },
  });
  await app.shows(/Robin Moss Jr\.\s*Sibling/);
});

test('a number can be removed again, with its country', () => {
  const form = new EmergencyContactForm(true, ROBIN);
  expect(form.needsCountry(PhoneType.HOME)).toBe(true);
  // This country came with the stored contact and stays when the number is emptied. A country
  // without a number makes the form invalid and marks the phone with '*', although `needsCountry`
  // is already false.
  form.fields.homePhone.setValue('');
  expect([form.group.valid, form.markAsRequired(PhoneType.HOME)]).toEqual([false, '*']);
  expect(form.needsCountry(PhoneType.HOME)).toBe(false);
  // With number and country both empty the home phone counts as absent, and the preferred work
  // number keeps the form valid.
  form.fields.homePhoneCountry.setValue('');
  expect([form.group.valid, form.markAsRequired(PhoneType.HOME)]).toEqual([true, '']);
});

test('without the second version of the API, phone numbers are sent as texts and "none" is the first option', async () => {
  const app = await open(['CORE_MYSELF_EMERGENCY_CONTACTS_VIEW']);
  // A pending workflow leads to the toast about a submitted request, not to one about a finished
  // change.
  app.server.on('PUT', ContactPath.one, { workflowStatus: 'pending', approvers: [] });
  // 'Z' is the code that must move to the front; the others keep their order, so A, Z, B becomes
  // Z, A, B.
  app.server.on('GET', ContactPath.formData, { suffixes: [{ code: 'A' }, { code: 'Z' }, { code: 'B' }] });
  app.store.dispatch(EditEmergencyContact({ eeid, contact: ROBIN, shown: ROBIN }));
  await vi.waitFor(() => expect(JSON.stringify(app.toasts)).toContain('Your request was submitted'));
  // The work phone is split for 'v1': its number becomes the text `workPhone` and its extension
  // the separate `workExtension`.
  expect(app.server.requests('PUT', ContactPath.one)).toMatchObject([
    { params: { version: 'v1', contactId: '1' }, body: { data: { workPhone: '2025550102', workExtension: '12' } } },
  ]);
  const { suffixes } = await firstValueFrom(app.get(EmergencyContactsService).getFormData());
  expect(suffixes.map(({ code }) => code)).toEqual(['Z', 'A', 'B']);
});

// The last column counts loads of the list: one when the page opens, one to check after the
// failure, and a third when there was no response at all.
test.each([
  // After a failure, the app also loads the contacts to see whether the change was made.
  ['a refusal is shown', refusal(500), 'Robin Moss: The change was not saved', 2],
  ['without a response the contacts are reloaded', refusal(0), 'couldn’t confirm', 3],
])('a removal always goes to the first version; %s', async (_, failure, notice, loads) => {
  const app = await open(['CORE_MYSELF_EMERGENCY_CONTACTS_VIEW', 'EMERGENCY_CONTACTS_V2']);
  app.server.on('GET', ContactPath.list, [ROBIN]);
  app.server.on('DELETE', ContactPath.one, failure);
  app.store.dispatch(RemoveEmergencyContact({ eeid, contact: ROBIN }));
  await vi.waitFor(() => expect(JSON.stringify(app.toasts)).toContain(notice));
  await vi.waitFor(() => expect(app.server.requests('GET', ContactPath.list)).toHaveLength(loads));
  // The removal goes to 'v1' even with the flag for the second version, and carries the contact
  // unchanged, with its phones as objects.
  expect(app.server.requests('DELETE', ContactPath.one)).toMatchObject([
    { params: { version: 'v1' }, body: { data: ROBIN } },
  ]);
});

test('the toast about a colleague’s record names them, wherever the user is by then', async () => {
  const app = await open(['CORE_MYSELF_EMERGENCY_CONTACTS_VIEW']);
  const colleague = { ...ME, eeid: 'E2', firstName: 'Sam', preferredName: '', lastName: 'Lee' };
  const id = `E2|${ME.companyId}`;
  app.server.on('GET', EmployeePath.profile.replace(':eeid', 'E2'), colleague);
  app.server.on('DELETE', ContactPath.one, { workflowStatus: 'applied' });
  app.store.dispatch(EmployeeApiLoadEmployee({ id }));
  // Waits for the colleague's record, so that a name is known when the toast is put together.
  // `preferredName` is empty, which leaves 'Sam Lee'.
  await vi.waitFor(() => expect(app.store.selectSignal(selectEmployeeById(id))()).toBeTruthy());
  app.store.dispatch(RemoveEmergencyContact({ eeid: id, contact: ROBIN }));
  await vi.waitFor(() => expect(app.toasts).toContain('Sam Lee: Robin Moss was removed'));
});

test('a contact was added if the server has it, although the response was lost', async () => {
  const app = await open(['CORE_MYSELF_EMERGENCY_CONTACTS_VIEW', 'EMERGENCY_CONTACTS_V2']);
  // The contact enters the list before the 504 goes out, as if the server had saved it and only
  // the response was lost.
  app.server.on('POST', ContactPath.create, () => {
    app.server.on('GET', ContactPath.list, [ROBIN]);
    return refusal(504);
  });
  // A new contact has no id, so it has to be recognised in the list by its other values.
  app.store.dispatch(CreateEmergencyContact({ eeid, contact: { ...ROBIN, contactId: undefined } }));
  await vi.waitFor(() => expect(app.actions.map(({ type }) => type)).toContain(CreateEmergencyContactSuccess.type));
});

test('a lost contact isn’t taken for another one with the same name and numbers', async () => {
  const app = await open(['CORE_MYSELF_EMERGENCY_CONTACTS_VIEW', 'EMERGENCY_CONTACTS_V2']);
  // Apart from the id, only the suffix tells the two contacts apart: 'SR' is sent and 'JR' is
  // found, so the outcome must be a failure.
  const contact = { ...ROBIN, contactId: undefined, suffix: 'SR', gender: '' };
  app.server.on('POST', ContactPath.create, () => {
    // Somebody else has added them at the same time.
    app.server.on('GET', ContactPath.list, [{ ...contact, contactId: '2', suffix: 'JR' }]);
    return refusal(504);
  });
  app.store.dispatch(CreateEmergencyContact({ eeid, contact }));
  await vi.waitFor(() => expect(app.actions.map(({ type }) => type)).toContain(CreateEmergencyContactFail.type));
});

test('with a slow server, no contact is lost, and each outcome names its own', async () => {
  const app = await open(['CORE_MYSELF_EMERGENCY_CONTACTS_VIEW', 'EMERGENCY_CONTACTS_V2']);
  const answers: ((reply: unknown) => void)[] = [];
  // Keeps each request open and stores its `resolve`, so that the test decides when the server
  // replies.
  const answerLate = () => new Promise(resolve => answers.push(resolve));
  const [robin, sam] = ['Robin', 'Sam'].map(firstName => ({ ...ROBIN, contactId: firstName, firstName }));
  app.server.on('GET', ContactPath.list, [robin, sam]);
  for (const [method, path, Write] of [
    ['POST', ContactPath.create, CreateEmergencyContact],
    ['DELETE', ContactPath.one, RemoveEmergencyContact],
  ] as const) {
    app.server.on(method, path, answerLate);
    const writes = [robin, sam].map(contact => Write({ eeid, contact }));
    for (const write of writes) app.store.dispatch(write);
    // Both writes are dispatched, yet one request is waiting: the second is sent only after the
    // first has its answer.
    await vi.waitFor(() => expect(answers).toHaveLength(1));
    // A 409 is a definite refusal. Robin is in the list all the time, so treating it like a lost
    // response could turn the failed creation into a success.
    answers.pop()!(refusal(409));
    await vi.waitFor(() => expect(answers).toHaveLength(1));
    answers.pop()!({ workflowStatus: 'applied' });
    // Links outcomes to the write that caused them, so Robin's failure cannot be counted for Sam.
    const outcomesOf = (write: Action) => app.actions.filter(action => isOutcomeOf(write, action));
    await vi.waitFor(() => expect(outcomesOf(writes[1])).toHaveLength(1));
    expect(writes.map(write => outcomesOf(write).map(({ type }) => /\w+$/.exec(type)?.[0]))).toEqual([
      ['Fail'],
      ['Success'],
    ]);
    expect(app.server.requests(method, path)).toHaveLength(2);
  }
});

test('a change keeps what another one has changed since the form opened', async () => {
  const app = await open(['CORE_MYSELF_EMERGENCY_CONTACTS_VIEW', 'EMERGENCY_CONTACTS_V2']);
  app.server.on('GET', ContactPath.list, [{ ...ROBIN, firstName: 'Robinson' }]);
  app.server.on('PUT', ContactPath.one, { workflowStatus: 'applied' });
  // `shown` is the contact as the form opened with it. Only `lastName` differs between it and
  // `contact`, so only 'Lind' replaces the server's value, and 'Robinson' stays.
  app.store.dispatch(EditEmergencyContact({ eeid, contact: { ...ROBIN, lastName: 'Lind' }, shown: ROBIN }));
  await vi.waitFor(() =>
    expect(app.server.requests('PUT', ContactPath.one)).toMatchObject([
      { body: { data: { firstName: 'Robinson', lastName: 'Lind', homePhone: ROBIN.homePhone } } },
    ]),
  );
});
