/*
 * Handles the data that people maintain about themselves, and the lists of countries, states and
 * phone types for it. Profile, alternate phones and photo each become a request through
 * submitChange, with the approval depending on what changes and, for some, on who asks or the
 * country. Pronunciations bypass the inbox and are stored at once. Data lives partly in the person
 * and partly in the personnel file, so the code that applies a change has to keep the two in step.
 */
import { fullName, type Person } from '@stand-ins/records';
import { EmployeePath, type PhoneNumber } from '@tovira/core/people/employees-api';
import { WorkflowJobCode } from '@tovira/core/workflow/workflow-api';
import { formatAddress } from '@tovira/people/format-address';
import {
  type AlternatePhoneChange,
  type NamePronunciation,
  PlacePath,
  PROFILE_KEYS,
  type ProfileChange,
  RecordPath,
} from '@tovira/people/records/records-api';
import type { FastifyRequest } from 'fastify';
import { randomUUID } from 'node:crypto';
import { notFound } from '../../problem';
import { sortedFor } from '../../reader-language';
import type { MakeGatewayArea } from '../area';
import { changeOf, entryOf, type StoredRecord, submitChange } from '../workflow';
import { type EmployeeRequest, subjectOfRequest } from './employees';
import { type PersonnelFile, personnelFile } from './personnel-file';
import { MAIN_COUNTRIES, OTHER_COUNTRIES, STATES } from './places';
import {
  changesBetween,
  check,
  checkHighRisk,
  describe,
  isPhoneNumber,
  isText,
  own,
  ownOrManaged,
  partsOf,
  withUploads,
  workflowBody,
} from './record-rules';

const PHONE_TYPES = ['Cellular', 'Fax', 'Home', 'Pager', 'Work'].map(code => ({ code, description: code }));

/**
 * Strips punctuation, so a number that is merely formatted differently reads the same: "555-0100"
 * with extension 12 becomes "5550100 ext. 12". Without an extension, the second part is left out.
 */
const phoneInWords = (phone?: PhoneNumber) =>
  phone && [phone.number.replace(/\D/g, ''), phone.extension].filter(Boolean).join(' ext. ');

/**
 * The type becomes part of the line's name, so that changesBetween can pair old and new entries of
 * one type. The names matter: changeProfile looks for "Name" and the ending " address" to decide
 * on approval.
 */
const profileInWords = (profile: Omit<ProfileChange, 'eeid' | 'effectiveDate'>) => ({
  Name: fullName(profile),
  'Preferred name': profile.preferredName,
  ...Object.fromEntries([
    ...(profile.emails ?? []).map(({ type, address }) => [`${type} e-mail`, address]),
    ...(profile.phoneNumbers ?? [])
      .filter(({ primary }) => primary)
      .map(phone => [`${phone.type} phone`, phoneInWords(phone)]),
    ...(profile.addresses ?? []).map(address => [`${address.type} address`, formatAddress(address)]),
  ]),
});

type StoredProfile = Required<Omit<ProfileChange, 'eeid' | 'effectiveDate'>>;

/** What the profile edit changes, which is kept in two places. The alternate phones aren't part of it. */
const profileIn = (person: Person, file: PersonnelFile): StoredRecord<StoredProfile> => ({
  // Must have the same shape as what write accepts, hence the primary phones only.
  read: () => ({
    firstName: person.firstName,
    lastName: person.lastName,
    preferredName: person.preferredName ?? null,
    emails: file.emails,
    phoneNumbers: file.phoneNumbers.filter(({ primary }) => primary),
    addresses: file.addresses,
  }),
  write(profile) {
    const { firstName, lastName, preferredName, emails, phoneNumbers, addresses } = profile!;
    // The person has an e-mail of their own, which follows the primary one in the file and stays
    // as it is when there is none.
    const email = emails.find(({ type }) => type === 'Primary')?.address ?? person.email;
    Object.assign(person, { firstName, lastName, preferredName: preferredName ?? undefined, email });
    Object.assign(file, { emails, addresses });
    // Replaces the contents but keeps the array, because changeAlternatePhone passes this same
    // array to entryOf. The arguments are evaluated before anything is removed, so the filter
    // still finds the alternate phones and they survive.
    file.phoneNumbers.splice(0, Infinity, ...phoneNumbers, ...file.phoneNumbers.filter(({ primary }) => !primary));
  },
});

/** Data that employees maintain themselves: name, addresses, phones, photo, and the pronunciation of their name. */
export const personalArea: MakeGatewayArea = ({ inbox }) => {
  // Lives as long as the area and starts out empty.
  const pronunciations = new Map<Person, NamePronunciation>();

  function changeProfile(request: FastifyRequest) {
    const { company, person } = own(request);
    checkHighRisk(request);
    const { profile: sent, approvers } = (request.body ?? {}) as { profile?: ProfileChange; approvers?: unknown };
    // The place of work is the company's.
    const profile = sent && { ...sent, addresses: sent.addresses?.filter(({ type }) => type !== 'Work') };
    // A name that is already on record passes even if isText would refuse it, so it doesn't block
    // other edits.
    const isName = (name: 'firstName' | 'lastName') => isText(profile?.[name]) || profile?.[name] === person[name];
    check(profile && isName('firstName') && isName('lastName'), 'A first and a last name are needed.');
    // Expects a timestamp as a number. This has to come before toISOString below, which throws on
    // NaN.
    check(Number.isFinite(profile.effectiveDate), 'The effective date is missing.');
    const file = personnelFile(company, person);
    const { firstName, lastName, preferredName, addresses = file.addresses } = profile;
    // An entry with an empty address is how an e-mail gets removed.
    const emails = (profile.emails ?? file.emails).filter(({ address }) => address);
    // Alternate phones are ignored here, as they have a route of their own.
    const phoneNumbers = (profile.phoneNumbers ?? file.phoneNumbers).filter(({ primary }) => primary);
    // A number already on file may stay even if it doesn't fit the pattern of its country. Only
    // new numbers have to.
    for (const { number, countryCode } of phoneNumbers)
      check(
        isPhoneNumber(number, countryCode) || file.phoneNumbers.some(known => known.number === number),
        `${number} is not a phone number of its country.`,
      );
    // A state is needed only for countries that have a list in STATES.
    for (const { addressLine1, city, stateCode, zip, countryCode } of addresses)
      check(
        [addressLine1, city, zip, ...(STATES.has(countryCode) ? [stateCode] : [])].every(text => isText(text, 30)),
        'An address is incomplete.',
      );

    // The day in UTC.
    const day = new Date(profile.effectiveDate).toISOString().slice(0, 10);
    const changes = changesBetween(profileInWords({ ...person, ...file }), profileInWords(profile));
    const after = { firstName, lastName, preferredName: preferredName || null, emails, phoneNumbers, addresses };
    // Prepared now but run later, either on approval or when the effective date comes.
    const apply = changeOf(profileIn(person, file), after, PROFILE_KEYS);
    // Only a new name or address goes to the manager. "Preferred name" doesn't equal "Name", so it
    // needs no approval, and neither do e-mails and phones.
    return submitChange(inbox, request, {
      jobCode: WorkflowJobCode.NameAddress,
      approvers,
      approval: changes.some(({ name }) => name === 'Name' || name.endsWith(' address')) ? 'manager' : 'none',
      description: 'Name or address change for {name}',
      changeGroups: [
        { name: 'Personal information', changes: [...changes, { name: 'Effective date', newValue: day }] },
      ],
      // The clock is read when this runs, not when the request is made. A change dated tomorrow
      // but approved next week therefore applies at once, while one still ahead waits in
      // file.scheduled. The void discards the number that push returns.
      apply: () =>
        void (profile.effectiveDate <= Date.now()
          ? apply()
          : file.scheduled.push({ at: profile.effectiveDate, apply })),
    });
  }

  function changeAlternatePhone(request: FastifyRequest) {
    const { company, person } = own(request);
    checkHighRisk(request);
    const { data, approvers } = workflowBody<AlternatePhoneChange>(request);
    const file = personnelFile(company, person);
    // Alternate phones have no id here: type and exact number together identify one. Without a
    // phone, nothing matches.
    const find = (phone?: PhoneNumber, phones = file.phoneNumbers) =>
      phones.filter(({ primary, type, number }) => !primary && type === phone?.type && number === phone.number);
    // A new phone has no predecessor, and an empty result leaves before undefined, which the next
    // line turns into a refusal for the other methods.
    const [before] = request.method === 'POST' ? [] : find(data.previous);
    if (request.method !== 'POST' && !before) throw notFound('No such phone number.');
    // Setting primary last overrides whatever was sent, so this route can't create a primary
    // phone.
    const after = request.method === 'DELETE' ? undefined : { ...data.phone!, primary: false };
    if (after) {
      check(
        describe(PHONE_TYPES, after.type) && isPhoneNumber(after.number, after.countryCode),
        'A phone needs a type and a number of its country.',
      );
      // A match is allowed only if it is the entry being edited. Changing just the private flag
      // thus passes, while repeating another entry doesn't.
      check(
        find(after).every(phone => phone === before),
        'This number is already on file.',
      );
    }
    const readable = (phone?: PhoneNumber) => ({
      Type: phone?.type,
      Number: phoneInWords(phone),
      Private: phone && (phone.private ? 'Yes' : 'No'),
    });
    // The test given to entryOf allows the new phone once in a list but not twice. For a removal
    // it matches nothing and holds.
    return submitChange(inbox, request, {
      jobCode: WorkflowJobCode.EEOtherPhone,
      approvers,
      approval: company.country === 'CAN' ? 'manager' : 'none',
      description: 'Alternate phone number of {name}',
      changeGroups: [{ name: 'Phone number', changes: changesBetween(readable(before), readable(after)) }],
      record: entryOf(file.phoneNumbers, before, phones => find(after, phones).length < 2),
      after,
    });
  }

  // Serves both upload and removal; a null photo means removal. Managers may do this for their
  // people without approval, while employees need their manager's.
  function changePhoto(
    request: FastifyRequest,
    photo: { contentType: string; content: Buffer } | null,
    approvers: unknown,
  ) {
    const { company, person, isSelf } = ownOrManaged(request);
    checkHighRisk(request);
    return submitChange(inbox, request, {
      jobCode: WorkflowJobCode.Picture,
      approvers,
      approval: isSelf ? 'manager' : 'none',
      about: person,
      description: 'Photo change for {name}',
      photo,
      // The photo and the hasPhoto mark are set together, so that they agree. Each photo gets a
      // new id when it is applied.
      apply: () => {
        personnelFile(company, person).photo = photo ? { id: randomUUID(), ...photo } : undefined;
        person.hasPhoto = photo ? true : undefined;
      },
    });
  }

  return {
    routes(gateway) {
      // The main countries keep their order at the top; only the others are sorted for the reader.
      gateway.get(PlacePath.countries, ({ user }) => [
        ...MAIN_COUNTRIES,
        ...sortedFor(user, OTHER_COUNTRIES, ({ description }) => description),
      ]);
      // A country without states gives an empty list, not an error.
      gateway.get<{ Params: { countryCode: string } }>(PlacePath.states, ({ user, params }) =>
        sortedFor(user, STATES.get(params.countryCode) ?? [], ({ description }) => description),
      );
      gateway.get(RecordPath.phoneTypes, () => PHONE_TYPES);
      gateway.post(EmployeePath.editProfile, changeProfile);
      gateway.route({
        method: ['POST', 'PUT', 'DELETE'],
        url: RecordPath.alternatePhones,
        handler: changeAlternatePhone,
      });

      gateway.delete<{ Body?: { approvers?: unknown } }>(RecordPath.photo, request =>
        changePhoto(request, null, request.body?.approvers),
      );
      withUploads(gateway, uploads =>
        uploads.put(RecordPath.photo, async request => {
          const { file, json } = partsOf(request);
          check(/^image\/(jpeg|png|gif)$/.test(file.type), 'A photo must be a JPEG, PNG or GIF.');
          return changePhoto(
            request,
            { contentType: file.type, content: Buffer.from(await file.arrayBuffer()) },
            json('approvers'),
          );
        }),
      );

      // Null means that nothing has been saved yet. Reading goes through subjectOfRequest, whereas
      // saving below is for one's own record.
      gateway.get(
        RecordPath.pronunciation,
        (request: EmployeeRequest) => pronunciations.get(subjectOfRequest(request).person) ?? null,
      );
      gateway.put<{ Body?: Partial<NamePronunciation> }>(RecordPath.pronunciation, request => {
        const { person } = own(request);
        // What is missing from the request is stored as empty, so each save replaces the whole
        // pronunciation.
        const { phoneticFirstName = '', phoneticLastName = '', recording = null } = request.body ?? {};
        // Empty text is let through explicitly, as it means that no spelling is given.
        check(
          [phoneticFirstName, phoneticLastName].every(name => name === '' || isText(name)),
          'A spelling is too long.',
        );
        check(recording === null || String(recording).startsWith('data:audio/'), 'The recording is not audio.');
        pronunciations.set(person, { phoneticFirstName, phoneticLastName, recording });
        return null;
      });
    },
  };
};
