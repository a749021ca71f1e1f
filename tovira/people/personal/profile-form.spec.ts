/*
 * Checks how `ProfileForm` turns a stored profile into fields and the fields back into a request:
 * which entries it adds, what it leaves as stored, how it validates and which date it sends. The
 * tests work on the form's group directly; only the one about the state field renders a component.
 * They share one small profile and spread it into a new object where they need other data, so no
 * test affects the next.
 */
import { TestBed } from '@angular/core/testing';
import { By } from '@angular/platform-browser';
import type { EmployeeProfile } from '@tovira/core/people';
import { startApp } from '@tovira/testing';
import { firstValueFrom, of } from 'rxjs';
import { CodeSelectComponent } from '../records/code-select.component';
import { PlacePath } from '../records/records-api';
import { ProfileForm, patterns } from './profile-form';
import { AddressFormComponent } from './sub-forms';

/**
 * Has no `primary` flag, unlike `work`, so the form treats it as an alternate number: it is not
 * offered for editing but is still posted.
 */
const cell = { type: 'Cellular', number: '2025550141', countryCode: 'USA' };
const work = { type: 'WORK', number: '2025550101', countryCode: 'USA', primary: true };
const profile = {
  firstName: 'Ada',
  middleName: 'May',
  lastName: 'Moss',
  emails: [],
  phoneNumbers: [cell, work],
} as Partial<EmployeeProfile> as EmployeeProfile;
/**
 * 23:30 at five hours behind UTC is 04:30 on March 4 in UTC. That is why changes made at once are
 * expected to carry March 4 below, although the local day is March 3.
 */
const makeForm = () => new ProfileForm(profile, 'March 3, 2025', new Date('2025-03-03T23:30:00-05:00'));

test('offers the missing primary entries, and posts the alternate numbers as they are', () => {
  const form = makeForm();
  // The profile has no emails at all, and the form still offers one entry of each type.
  expect(form.group.value.emails?.map(({ type }) => type)).toEqual(['Primary', 'Alternate']);
  expect(form.group.value.phoneNumbers?.map(({ type }) => type)).toEqual(['WORK', 'Home']);
  // `toMatchObject` also compares the length of arrays, so this proves that the added 'Home'
  // number is not sent while it is blank. The alternate number follows the primary one.
  expect(form.getUpdatedPLEmployeeProfileRequest(true)).toMatchObject({
    middleName: 'May',
    phoneNumbers: [work, cell],
  });
});

test('only what the user changed is put onto the latest profile', async () => {
  const form = makeForm();
  form.group.patchValue({ lastName: 'Lind' });
  form.group.controls.emails.at(0).patchValue({ address: 'ada@example.org' });
  const other = { type: 'Alternate', address: 'other@example.org' };
  // Plays the profile as someone else has stored it since the form was opened: another first name,
  // an alternate email, a different work number and no cellular number.
  const latest = { ...profile, firstName: 'Adele', emails: [other], phoneNumbers: [{ ...work, number: '2025550177' }] };
  // `of` stands in for the sending function and returns the profile it is given, so the stream
  // emits exactly what would be sent.
  const sent$ = form.change(of(latest as EmployeeProfile), form.group.getRawValue(), true, of);
  expect(await firstValueFrom(sent$)).toMatchObject({
    firstName: 'Adele',
    lastName: 'Lind',
    emails: [other, { type: 'Primary', address: 'ada@example.org' }],
    phoneNumbers: [{ type: 'WORK', number: '2025550177' }],
  });
});

test('if only the preferred name is changed, everything else is sent as it is stored, even if it breaks the rules', () => {
  const stored = {
    ...profile,
    lastName: null,
    emails: [{ type: 'PRIMARY', address: 'ada@localhost' }],
    phoneNumbers: [
      { ...work, number: '+44 20 7946 0018', countryCode: 'GBR', private: null },
      { ...work, type: 'Home', number: '2025550199 x12' },
    ],
    addresses: [
      { type: 'Home', addressLine1: 'Flat 7, Old Customs House, Wharf Street', city: 'Halifax', countryCode: 'GBR' },
    ],
  } as object as EmployeeProfile;
  const form = new ProfileForm(stored, 'March 3, 2025');
  form.group.patchValue({ preferredName: 'Addy' });
  // Stored values that the rules would refuse must not keep a user from submitting an unrelated
  // change.
  expect(form.group.valid).toBe(true);
  const { emails, phoneNumbers, addresses, lastName } = form.getUpdatedPLEmployeeProfileRequest(true);
  // The nulls have to stay null, both in `lastName` and in the `private` field of the first
  // number; empty text would count as a change.
  expect([lastName, phoneNumbers]).toEqual([null, stored.phoneNumbers]);
  // 'PRIMARY' is recognised despite its capitals, so only the 'Alternate' entry is added.
  expect(emails).toEqual([...stored.emails!, { type: 'Alternate', address: '' }]);
  expect(addresses).toMatchObject(stored.addresses!);
});

test('users without a home address can enter one, and none is sent until then', () => {
  const form = new ProfileForm({ ...profile, companyCountryCode: 'USA' }, '');
  // The form fills in the company's country by itself, and that alone must not count as an address
  // the user has entered.
  expect(form.getUpdatedPLEmployeeProfileRequest(true).addresses).toBeUndefined();
  form.group.controls.addresses.at(0).patchValue({ city: 'Urbana' });
  expect(form.getUpdatedPLEmployeeProfileRequest(true).addresses).toMatchObject([
    { type: 'Home', city: 'Urbana', countryCode: 'USA' },
  ]);
});

test('a state chosen for a missing home address can be cleared until another field is filled in', async () => {
  const states = [{ code: 'MD', description: 'Maryland' }];
  await startApp({ server: server => server.on('GET', PlacePath.states, states) });
  const { group } = new ProfileForm({ ...profile, companyCountryCode: 'USA' }, '');
  const address = group.controls.addresses.at(0);
  const fixture = TestBed.createComponent(AddressFormComponent);
  fixture.componentRef.setInput('group', address);
  fixture.componentRef.setInput('countries', [{ code: 'USA', description: 'United States' }]);
  await fixture.whenStable();
  // Patches the address, waits until it is drawn and reads whether the state is required. It
  // relies on the state being the second code select in the address form.
  const isStateRequired = async (entered: object) => {
    address.patchValue(entered);
    await fixture.whenStable();
    const selects = fixture.debugElement.queryAll(By.directive(CodeSelectComponent));
    return (selects[1].componentInstance as CodeSelectComponent).required();
  };
  // A state alone makes the address incomplete and the group invalid, but the select isn't
  // required, so the choice can be undone. With a city the state becomes required. Once both are
  // cleared, the address counts as not entered and the group is valid again.
  expect(await isStateRequired({ stateCode: 'MD' })).toBe(false);
  expect(group.valid).toBe(false);
  expect(await isStateRequired({ city: 'Frederick' })).toBe(true);
  expect(await isStateRequired({ stateCode: '', city: '' })).toBe(false);
  expect(group.valid).toBe(true);
});

test('the first phone number follows the rules of the company’s country', () => {
  const { group } = new ProfileForm({ ...profile, companyCountryCode: 'USA' }, '');
  // Entry 0 is the stored work number. Entry 1 is the added home number, which has no country of
  // its own and takes the company's.
  const { number } = group.controls.phoneNumbers.at(1).controls;
  number.setValue('+1 (202) 555-0133');
  // The control itself drops the country prefix and the punctuation, leaving ten digits. The seven
  // digits tried next are too few.
  expect([number.value, number.valid]).toEqual(['2025550133', true]);
  number.setValue('555-0133');
  expect(number.valid).toBe(false);
});

// The rows show that 'immediately' outweighs a date left in the field, and that without future
// dating the date is ignored even when the box is not ticked.
test.each([
  [true, true, '2025-03-04'],
  [true, false, '2025-04-01'],
  [false, false, '2025-03-04'],
])('with future dating %s and "immediately" %s the change is dated %s', (canDate, effectiveImmediately, day) => {
  const form = makeForm();
  form.group.patchValue({ effectiveImmediately });
  form.group.patchValue({ effectiveDate: '2025-04-01' });
  // The request carries milliseconds, and `Date.parse` reads a day without a time as midnight UTC.
  expect(form.getUpdatedPLEmployeeProfileRequest(canDate).effectiveDate).toBe(Date.parse(day));
});

// The first day on offer follows the later of the local and the UTC date. In the first row it is
// March 3 locally but already March 4 in UTC, which gives March 5. In Sydney it is March 4 locally
// and still March 3 in UTC, which gives March 5 too.
test.each([
  ['America/New_York', '2025-03-03T23:30:00-05:00', '2025-03-05'],
  ['America/New_York', '2025-03-03T11:30:00-05:00', '2025-03-04'],
  ['Australia/Sydney', '2025-03-04T08:00:00+11:00', '2025-03-05'],
])('in %s at %s, a change can be planned from %s on, and isn’t made at once', (zone, now, first) => {
  // The zone has to be set before the form is built, and it is put back even if an expectation
  // fails.
  vi.stubEnv('TZ', zone);
  onTestFinished(() => void vi.unstubAllEnvs());
  const form = new ProfileForm(profile, '', new Date(now));
  form.group.patchValue({ effectiveImmediately: false });
  expect(form.group.value.effectiveDate).toBe(first);
  // The chosen day is sent as midnight UTC, which must lie ahead. In the first row, midnight of
  // March 4 would already be four and a half hours past.
  expect(form.getUpdatedPLEmployeeProfileRequest(true).effectiveDate).toBeGreaterThan(Date.parse(now));
});

// The last part of the domain needs more than one letter, and two dots in a row are refused.
test.each([
  ['ada moss@example.org', true],
  ['ada@example.o', false],
  ['ada..moss@example.org', false],
])('the address %s passes: %s', (address, passes) => {
  expect(patterns.email.test(address)).toBe(passes);
});
