/*
 * Lists, creates, changes and deletes people's emergency contacts through two API versions.
 * Contacts are kept in memory for each person in the v2 form and are seeded when first asked for;
 * v1 bodies are mapped to v2 before they are checked, and the v1 list is mapped back on its way
 * out. The write routes share one handler, which finds the stored contact, checks the new one
 * against it and hands both to the workflow instead of altering the list itself.
 */
import { fullName, type Person } from '@stand-ins/records';
import type { WithAllFields } from '@tovira/core/http/with-all-fields';
import { WorkflowJobCode } from '@tovira/core/workflow/workflow-api';
import {
  ContactPath,
  type EmergencyContact,
  type EmergencyContactFormData,
  type EmergencyContactV1,
  mapV1EmergencyContactToV2,
  mapV2EmergencyContactToV1,
} from '@tovira/people/contacts/contacts-api';
import type { FastifyRequest } from 'fastify';
import { randomUUID } from 'node:crypto';
import { notFound } from '../../problem';
import type { MakeGatewayArea } from '../area';
import { entryOf, submitChange } from '../workflow';
import { personnelFile, type Subject } from './personnel-file';
import {
  changesBetween,
  check,
  codes,
  describe,
  isPhoneNumber,
  isText,
  ownOrManaged,
  workflowBody,
} from './record-rules';

const FORM_DATA: EmergencyContactFormData = {
  suffixes: codes({ JR: 'Jr.', SR: 'Sr.', II: 'II', III: 'III', Z: 'None' }),
  relationships: codes({
    CHL: 'Child',
    FRD: 'Friend',
    NBR: 'Neighbor',
    PAR: 'Parent',
    DP: 'Partner',
    SIB: 'Sibling',
    SPS: 'Spouse',
  }),
  genders: codes({ F: 'Female', M: 'Male', X: 'Non-binary' }),
  phonePreferences: codes({ H: 'Home', W: 'Work', O: 'Other' }),
  phoneTypes: codes({ CEL: 'Mobile', PGR: 'Pager', FAX: 'Fax' }),
};

/** @param before the stored contact: what is unchanged needn't follow the rules */
function checked(
  sent: EmergencyContact,
  contactId: string,
  before?: EmergencyContact,
): WithAllFields<EmergencyContact> {
  const { firstName, middleName, lastName, suffix, gender, relationship, phonePreference } = sent;
  const relationshipDescription = describe(FORM_DATA.relationships, relationship);
  // A name that was already empty in the stored contact may stay empty: with a stored lastName of
  // '', the contact can be saved again without one. For a new contact there is no such exception.
  const isName = (name: 'firstName' | 'lastName') => isText(sent[name]) || (before && !before[name]);
  check(
    isName('firstName') && isName('lastName') && relationshipDescription,
    'A contact needs a name and a relationship.',
  );
  // Numbers are collected from all three places, so an old number that breaks the rule can still
  // move, say, from home to work.
  const known = [before?.homePhone, before?.workPhone, before?.cellPhone].map(phone => phone?.number);
  const kept = <Phone extends EmergencyContact['homePhone']>(phone: Phone) => {
    // A phone without a number becomes null, so an entry with just a country is neither stored nor
    // accepted as the preferred one below.
    if (!phone?.number) return null;
    check(
      isPhoneNumber(phone.number, phone.country?.code) || known.includes(phone.number),
      `${phone.number} is not a phone number of its country.`,
    );
    return phone;
  };
  const [homePhone, workPhone, cellPhone] = [kept(sent.homePhone), kept(sent.workPhone), kept(sent.cellPhone)];
  // The lookup uses the phones that were kept: 'H' with an empty home number finds null and fails.
  // An empty or unknown preference finds undefined, which passes only if the stored contact had no
  // preference either.
  check(
    { H: homePhone, W: workPhone, O: cellPhone }[phonePreference] || (before && !before.phonePreference),
    'The preferred phone has no number.',
  );
  const cellPhoneDescription = describe(FORM_DATA.phoneTypes, cellPhone?.type?.code);
  // Fields are copied by name, so extra properties of a request body aren't stored, and the id is
  // the caller's argument, whatever the body says.
  return {
    contactId,
    firstName,
    middleName,
    lastName,
    suffix,
    gender,
    relationship,
    relationshipDescription,
    phonePreference,
    homePhone,
    workPhone,
    cellPhone,
    cellPhoneDescription,
  };
}

/**
 * Without a contact, the same labels come out with no values, so creations and deletions can be
 * compared in the same way as edits.
 */
const readable = (contact?: EmergencyContact) => ({
  Name: contact && fullName(contact),
  Relationship: contact?.relationshipDescription,
  'Preferred phone': describe(FORM_DATA.phonePreferences, contact?.phonePreference),
  'Home phone': contact?.homePhone?.number,
  'Work phone': contact?.workPhone?.number,
  'Other phone': contact?.cellPhone?.number,
});

/** Emergency contacts, in both versions of their API. */
export const contactsArea: MakeGatewayArea = ({ inbox }) => {
  // The key is the Person object, not its id, so an equal copy of a person would get a separate,
  // newly seeded list.
  const byPerson = new Map<Person, EmergencyContact[]>();

  // Returns the stored array itself, not a copy; change depends on this when it passes the array
  // to entryOf. An empty list is stored too, so a person whose contacts are gone isn't seeded
  // again.
  function contactsOf({ company, person }: Subject) {
    if (!byPerson.has(person)) {
      // A person without a home phone gets no default contact, and the list starts empty.
      const home = personnelFile(company, person).phoneNumbers.find(({ type }) => type === 'Home');
      const country = { code: home?.countryCode ?? company.country };
      const first = home && {
        firstName: 'Robin',
        lastName: person.lastName,
        relationship: 'SIB',
        phonePreference: 'H',
        homePhone: { number: home.number, country },
      };
      // Idris Kamara's contact has one name, and a mobile phone that nobody has called preferred.
      const withOneName = {
        firstName: 'Amara',
        lastName: '',
        relationship: 'FRD',
        phonePreference: '',
        cellPhone: { number: '2025550186', country, type: { code: 'CEL' } },
      };
      const seeded = person.eeid === '410171' ? withOneName : first;
      // The seed is passed as its own predecessor, so that its missing last name or preference
      // counts as unchanged and passes the check.
      byPerson.set(person, seeded ? [checked(seeded, '1', seeded)] : []);
    }
    return byPerson.get(person)!;
  }

  const change = (version: string) => (request: FastifyRequest) => {
    const subject = ownOrManaged(request);
    const contacts = contactsOf(subject);
    // A path without a contactId gets a new UUID, which matches no stored contact, so before is
    // undefined and the full rules apply.
    const { contactId = randomUUID() } = request.params as { contactId?: string };
    const before = contacts.find(contact => contact.contactId === contactId);
    if (request.method !== 'POST' && !before) throw notFound('No such contact.');
    const { data, approvers } = workflowBody<EmergencyContact & EmergencyContactV1>(request);
    // A deletion is expressed by an undefined after, and its body isn't checked as a contact.
    const after =
      request.method === 'DELETE'
        ? undefined
        : checked(version === 'v1' ? mapV1EmergencyContactToV2(data) : data, contactId, before);
    // Only people who change their own contact outside the CAN company skip approval; a change
    // made for somebody else asks for 'manager' everywhere.
    return submitChange(inbox, request, {
      jobCode: WorkflowJobCode.Contacts,
      approvers,
      // In the Canadian company, every change needs approval.
      approval: subject.isSelf && subject.company.country !== 'CAN' ? 'none' : 'manager',
      about: subject.person,
      description: 'Emergency contact of {name}',
      changeGroups: [{ name: 'Emergency contact', changes: changesBetween(readable(before), readable(after)) }],
      record: entryOf(contacts, before),
      after,
    });
  };

  return {
    flags: ({ account }) => ({ EMERGENCY_CONTACTS_V2: account.timeProduct !== 'CORE' }),
    routes(gateway) {
      gateway.get(ContactPath.formData, () => FORM_DATA);
      for (const version of ['v1', 'v2']) {
        const at = (path: string) => path.replace(':version', version);
        gateway.get(at(ContactPath.list), request => {
          // The description is blanked on copies, because the stored contacts still need it when
          // readable describes a change.
          const contacts = contactsOf(ownOrManaged(request)).map(contact => ({
            ...contact,
            relationshipDescription: undefined,
          }));
          return version === 'v1' ? contacts.map(mapV2EmergencyContactToV1) : contacts;
        });
        gateway.post(at(ContactPath.create), change(version));
        gateway.put(at(ContactPath.one), change(version));
        // Deletion is registered under v1 alone; v2 has no such route.
        if (version === 'v1') gateway.delete(at(ContactPath.one), change(version));
      }
    },
  };
};
