import { type Company, coidsOf, findPerson, type Job, manages, type Person, type User } from '@stand-ins/records';
import type { Address, EmailAddress, PhoneNumber } from '@tovira/core/people/employees-api';
import type { EmployeeDocumentInfo } from '@tovira/people/documents/documents-api';
import { notFound } from '../../problem';

/** The employee in a request, and how the user is related to them. */
export interface Subject {
  company: Company;
  person: Person;
  coid: string;
  /** The person's job in that company. */
  job: Job;
  isSelf: boolean;
  isManaged: boolean;
}

export function subjectOf({ company, user }: { company: Company; user: User }, eeid: string, coid?: string): Subject {
  const person = findPerson(company, eeid === 'myself' ? user.eeid : eeid);
  coid ??= company.coid;
  if (!person || !coidsOf(company, person).includes(coid)) throw notFound('No such employee.');
  const job = person.otherJobs?.find(other => other.coid === coid) ?? person;
  return { company, person, coid, job, isSelf: person === user, isManaged: manages(company, user, person) };
}

/** The company's data about a person, in addition to their name and job. */
export interface PersonnelFile {
  middleName: string | null;
  phoneNumbers: PhoneNumber[];
  emails: EmailAddress[];
  addresses: Address[];
  /** An uploaded picture, which replaces the generated one. */
  photo?: { id: string; contentType: string; content: Buffer | string };
  documents: (EmployeeDocumentInfo & { file: File })[];
  /** Changes that take effect later. */
  scheduled: { at: number; apply(): void }[];
}

const PLACES = {
  USA: { city: 'Frederick', stateCode: 'MD', zip: '21701', works: '400 Millrace Road', phone: '301555' },
  CAN: { city: 'Gatineau', stateCode: 'QC', zip: 'J8X 2K1', works: '88 rue des Forges', phone: '819555' },
  GBR: { city: 'Halifax', stateCode: 'WYK', zip: 'HX1 2AF', works: '12 Wharf Street', phone: '163296' },
};
const STREETS = ['Alder Lane', 'Quarry Hill Road', 'Linden Court', 'Orchard Street', 'Heron Way'];

/** What some people have in addition, by `eeid`. */
const FURTHER: Record<string, Partial<Pick<PersonnelFile, 'phoneNumbers' | 'addresses'>>> = {
  // Gwen Thackeray works from home in Colorado.
  '410031': {
    addresses: [
      {
        type: 'Home',
        addressLine1: '27 Aspen Court',
        city: 'Denver',
        stateCode: 'CO',
        zip: '80205',
        countryCode: 'USA',
      },
    ],
  },
  // Idris Kamara has a private work number besides the official one.
  '410171': {
    phoneNumbers: [{ type: 'Work', number: '2025550188', countryCode: 'USA', primary: false, private: true }],
  },
  // Camille Roy has a phone and an address in France, where addresses have no state.
  '520081': {
    phoneNumbers: [{ type: 'Home', number: '+33 1 99 00 12 34', countryCode: 'FRA', primary: true, private: true }],
    addresses: [
      {
        type: 'Mailing',
        addressLine1: '14, rue des Lilas',
        city: 'Nantes',
        stateCode: '',
        zip: '44000',
        countryCode: 'FRA',
      },
    ],
  },
};

export function workAddressOf({ country }: Company): Address {
  const { city, stateCode, zip, works } = PLACES[country];
  const description = country === 'CAN' ? 'Atelier des Forges' : undefined;
  return { type: 'Work', description, addressLine1: works, city, stateCode, zip, countryCode: country };
}

// Each server has its own people, so their files are deleted together with it.
const files = new WeakMap<Person, PersonnelFile>();

/** Always returns the same object for a person: modify it in place. */
export function personnelFile(company: Company, person: Person): PersonnelFile {
  if (!files.has(person)) files.set(person, makeFile(company, person));
  const file = files.get(person)!;
  const due = file.scheduled.filter(({ at }) => at <= Date.now()).sort((a, b) => a.at - b.at);
  file.scheduled = file.scheduled.filter(change => !due.includes(change));
  for (const change of due) change.apply();
  return file;
}

function makeFile(company: Company, person: Person): PersonnelFile {
  const serial = Number(person.eeid.replace(/\D/g, '').slice(-3));
  const countryCode = company.country;
  const phone = (type: string, offset: number, primary: boolean): PhoneNumber => ({
    type,
    number: `${PLACES[countryCode].phone}01${String((serial + offset) % 100).padStart(2, '0')}`,
    countryCode,
    primary,
    private: true,
  });
  const work = person.phone ? [{ type: 'Work', number: person.phone, countryCode, primary: true, private: false }] : [];
  const { addresses = [], phoneNumbers = [] } = FURTHER[person.eeid] ?? {};
  const home = phoneNumbers.some(({ type }) => type === 'Home') ? [] : [phone('Home', 0, true)];
  const addressLine1 = `${(serial % 180) + 3} ${STREETS[serial % STREETS.length]}`;
  const hasHome = addresses.some(({ type }) => type === 'Home');
  return {
    middleName: null,
    documents: [],
    scheduled: [],
    phoneNumbers: person.isNewHire ? work : [...phoneNumbers, ...work, ...home, phone('Cellular', 41, false)],
    emails: [{ type: 'Primary', address: person.email }],
    addresses:
      person.isNewHire || hasHome
        ? addresses
        : [{ ...workAddressOf(company), type: 'Home', description: undefined, addressLine1 }, ...addresses],
  };
}
