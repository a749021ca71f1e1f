import { FormBuilder, Validators } from '@angular/forms';
import {
  ContactPriority,
  type Address,
  type EmailAddress,
  type EmployeeProfile,
  type PhoneNumber,
} from '@tovira/core/people';
import { dayAfter, isoDay, minDate } from '@tovira/ui';
import { changeRecord, changesOf, type FindableChange } from '@tovira/core/http/record-writes';
import { map, type Observable } from 'rxjs';
import { isWorkAddress } from '../format-address';
import { PROFILE_KEYS, type ProfileChange } from '../records/records-api';
import { orAsStored } from '@tovira/ui/forms/validators';
import { createAddressFormGroup, createPhoneNumbersFormGroup, isEntered } from './sub-forms';

export const patterns = {
  email:
    /^[^@.><]+(?:\.[^@.><]+)*@(?:[a-zA-Z0-9](?:[a-zA-Z0-9_-]*[a-zA-Z0-9])?\.)+[a-zA-Z0-9](?:[a-zA-Z0-9_-]*[a-zA-Z0-9])$/,
};

const isOfType = (type: string) => (entry: { type: string }) => entry.type?.toLowerCase() === type.toLowerCase();

export function restrictEditableEmails({ emails }: EmployeeProfile): EmailAddress[] | undefined {
  const known = emails?.filter(Boolean);
  const missing = Object.values(ContactPriority).filter(type => !known?.some(isOfType(type)));
  return known && [...known, ...missing.map(type => ({ address: '', type }))];
}

/** The primary numbers: the alternate ones have a page of their own. */
export function restrictEditablePhoneNumbers({
  phoneNumbers,
  companyCountryCode,
}: EmployeeProfile): PhoneNumber[] | undefined {
  const known = phoneNumbers?.filter(({ primary }) => primary);
  const missing = ['Work', 'Home'].filter(type => !known?.some(isOfType(type)));
  return (
    known &&
    [
      ...known,
      ...missing.map(type => ({ type, primary: true, private: null, number: '', extension: '', countryCode: '' })),
    ].map(phone => ({ ...phone, countryCode: phone.countryCode || companyCountryCode }))
  );
}

/** All addresses but that of work, and an empty one for a home address that is missing. */
function editableAddresses({ addresses, companyCountryCode }: EmployeeProfile): Partial<Address>[] {
  const known = addresses?.filter(address => !isWorkAddress(address)) ?? [];
  return known.some(isOfType('Home')) ? known : [...known, { type: 'Home', countryCode: companyCountryCode }];
}

/**
 * Puts the values onto the entries that the gateway has sent: what the form doesn't know goes back as it came. With
 * `shown`, so does what the user hasn't changed, such as the spaces in a phone number.
 */
const ontoKnown = <Entry extends { type: string }, Value extends { type: string }>(
  known: readonly Entry[],
  values: readonly Value[],
  shown?: readonly Value[],
) =>
  values.map((value, index): Entry & Value => {
    const entry = known[index]?.type === value.type ? known[index] : undefined;
    return { ...entry, ...(entry && shown ? changesOf(shown[index], value) : value) } as Entry & Value;
  });

/** The controls of the profile edit, and the changed profile that they make. */
export class ProfileForm {
  /** The first day for which a change of name or address can be planned. */
  readonly pickableStartDate: string;
  readonly group;
  /** The values with which the form opened. */
  private readonly shown;
  /** The day in UTC, by which the server decides whether a change is made immediately or on a later day. */
  private readonly today;

  constructor(
    private readonly profile: EmployeeProfile,
    private readonly todayInWords: string,
    private readonly currentDayDate = new Date(),
  ) {
    this.today = currentDayDate.toISOString().slice(0, 10);
    const build = new FormBuilder().nonNullable;
    const name = (stored: string) => {
      const rule = Validators.compose([Validators.required, Validators.pattern(/\S/), Validators.maxLength(100)])!;
      return [stored, orAsStored(rule, stored)];
    };
    // In an American evening, it is already tomorrow in UTC: a change planned for that day would be made at once.
    this.pickableStartDate = dayAfter([isoDay(currentDayDate), this.today].sort()[1]!);
    this.group = build.group({
      firstName: name(profile.firstName),
      preferredName: [profile.preferredName ?? '', Validators.maxLength(100)],
      lastName: name(profile.lastName),
      emails: build.array(
        (restrictEditableEmails(profile) ?? []).map(({ type, address }) =>
          build.group({ type, address: [address, orAsStored(Validators.pattern(patterns.email), address)] }),
        ),
      ),
      phoneNumbers: build.array((restrictEditablePhoneNumbers(profile) ?? []).map(createPhoneNumbersFormGroup)),
      addresses: build.array(editableAddresses(profile).map(address => createAddressFormGroup(address, todayInWords))),
      effectiveImmediately: true,
      effectiveDate: [this.pickableStartDate, [Validators.required, minDate(this.pickableStartDate)]],
    });
    const { effectiveImmediately, effectiveDate } = this.group.controls;
    effectiveImmediately.valueChanges.subscribe(() => effectiveDate.reset());
    this.shown = this.group.getRawValue();
  }

  /** What the user has changed. A date alone changes nothing. */
  changesIn(entered: typeof this.shown): object {
    const [shown, now] = [this.shown, entered].map(values => ({
      ...values,
      addresses: values.addresses.filter(isEntered),
    }));
    const { effectiveImmediately: _, effectiveDate: __, ...changes } = changesOf(shown, now);
    return changes;
  }

  /**
   * Sends the latest profile with the user's changes.
   *
   * @param canDate whether the company allows changes for a later day
   */
  change<Answer>(
    latest$: Observable<Partial<EmployeeProfile> | null>,
    entered: typeof this.shown,
    canDate: boolean,
    send: (profile: EmployeeProfile & ProfileChange) => Observable<Answer>,
  ): FindableChange<Answer | undefined> {
    return changeRecord<typeof entered, Answer, ProfileForm>(
      latest$.pipe(
        map(latest => new ProfileForm({ ...this.profile, ...latest }, this.todayInWords, this.currentDayDate)),
      ),
      this,
      entered,
      (values, latest) => send((latest ?? this).getUpdatedPLEmployeeProfileRequest(canDate, values)),
      ({ shown }) => shown,
      [],
      PROFILE_KEYS,
    );
  }

  getUpdatedPLEmployeeProfileRequest(
    canDate: boolean,
    values = this.group.getRawValue(),
  ): EmployeeProfile & ProfileChange {
    const { profile, shown } = this;
    const { emails, phoneNumbers, addresses, effectiveImmediately, effectiveDate, ...names } = values;
    const ownAddresses = profile.addresses?.filter(address => !isWorkAddress(address)) ?? [];
    const changedAddresses = ontoKnown(
      ownAddresses,
      addresses.filter((address, index) => index < ownAddresses.length || isEntered(address)),
    );
    const day = !canDate || effectiveImmediately ? this.today : effectiveDate;
    return {
      ...profile,
      ...names,
      emails: profile.emails && ontoKnown(profile.emails.filter(Boolean), emails, shown.emails),
      phoneNumbers: profile.phoneNumbers && [
        ...ontoKnown(
          profile.phoneNumbers.filter(({ primary }) => primary),
          phoneNumbers,
          shown.phoneNumbers,
        )
          .filter(({ number }) => number)
          .map(phone => ({ ...phone, countryCode: phone.countryCode || profile.companyCountryCode })),
        ...profile.phoneNumbers.filter(({ primary }) => !primary),
      ],
      addresses:
        profile.addresses || changedAddresses.length
          ? [...changedAddresses, ...(profile.addresses?.filter(isWorkAddress) ?? [])]
          : undefined,
      effectiveDate: Date.parse(`${day}T00:00:00Z`),
    };
  }
}
