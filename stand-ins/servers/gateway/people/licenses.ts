/*
 * Keeps the licenses of each person in memory and handles adding, changing and removing them.
 * Lists come from licensesOf, which fills in a person's licenses when they are first needed. The
 * three kinds of change share one handler, which tells them apart by the request method, checks
 * the data and hands the old entry and the new value to submitChange.
 */
import { addDays, addMonths, isDay, type Person, today } from '@stand-ins/records';
import type { WithAllFields } from '@tovira/core/http/with-all-fields';
import { WorkflowJobCode } from '@tovira/core/workflow/workflow-api';
import { type License, type LicenseChange, LicensePath } from '@tovira/people/licenses/licenses-api';
import type { FastifyRequest } from 'fastify';
import { randomUUID } from 'node:crypto';
import { notFound } from '../../problem';
import type { MakeGatewayArea } from '../area';
import { entryOf, submitChange } from '../workflow';
import { changesBetween, check, codes, ownOrManaged, workflowBody } from './record-rules';

const TYPES = codes({
  FOOD: 'Food handler certificate',
  AID: 'First aid and CPR',
  FORK: 'Forklift operator',
  DRIVE: 'Commercial driver’s license',
  FIRE: 'Fire warden',
});

/** Employees still have these licences, but can't add them any longer. */
const FORMER_TYPES = codes({ LIFT: 'Forklift permit, old form' });

function seeded(person: Person): License[] {
  // Matched by index with the day offsets below, so there must be a type for each offset.
  const types = [...TYPES.slice(0, 2), ...FORMER_TYPES];
  // The renewals lie 21 days ahead, 400 days ahead and 35 days in the past, the last one on a
  // former type. New hires start without licenses.
  return (person.isNewHire ? [] : [21, 400, -35]).map((days, index) => {
    const dateRenewal = addDays(today(), days);
    return {
      recordId: String(index + 1),
      type: types[index],
      number: `${types[index].code}-${person.eeid}`,
      provider: 'Regional Safety Council',
      dateReceived: addMonths(dateRenewal, -24),
      dateRenewal,
    };
  });
}

const readable = (license?: License) => ({
  License: license?.type.description,
  Number: license?.number,
  'Issued by': license?.provider,
  Received: license?.dateReceived,
  Renewal: license?.dateRenewal,
});

function checked(
  { typeCode, number = '', provider = '', dateReceived, dateRenewal }: LicenseChange,
  recordId: string,
  before?: License,
): WithAllFields<License> {
  // A former type is accepted only if the license already has it. A new license has no before and
  // must use one of the current types.
  const type = [...TYPES, ...(before ? [before.type] : [])].find(({ code }) => code === typeCode);
  check(type, 'No such kind of license.');
  // Null stands for a date that isn't known; the comparison below is then skipped. Receipt and
  // renewal on the same day are allowed.
  check(
    [dateReceived, dateRenewal].every(day => day === null || isDay(day)),
    'A date is not a day.',
  );
  check(
    !dateReceived || !dateRenewal || dateReceived <= dateRenewal,
    'The renewal lies before the day it was received.',
  );
  return { recordId, type, number, provider, dateReceived, dateRenewal };
}

export const licensesArea: MakeGatewayArea = ({ inbox }) => {
  const byPerson = new Map<Person, License[]>();
  function licensesOf(person: Person) {
    if (!byPerson.has(person)) byPerson.set(person, seeded(person));
    // Hands out the stored array itself, not a copy, because entryOf needs the list that holds the
    // license.
    return byPerson.get(person)!;
  }

  function change(request: FastifyRequest) {
    const { company, person, isSelf } = ownOrManaged(request);
    const whoApproves = company.country === 'CAN' ? 'two chosen' : 'manager';
    const licenses = licensesOf(person);
    // The path for adding has no recordId, so a new one is made, and before stays undefined.
    const { recordId = randomUUID() } = request.params as { recordId?: string };
    const before = licenses.find(license => license.recordId === recordId);
    if (request.method !== 'POST' && !before) throw notFound('No such license.');
    const { data, approvers } = workflowBody<LicenseChange>(request);
    // An undefined result stands for removal.
    const after = request.method === 'DELETE' ? undefined : checked(data, recordId, before);
    // Only employees who edit a license of their own need approval; adding, removing and changes
    // by a manager need none. One of before and after is always there to name the group: a removal
    // has the first, an addition the second.
    return submitChange(inbox, request, {
      jobCode: WorkflowJobCode.License,
      approvers,
      approval: isSelf && request.method === 'PUT' ? whoApproves : 'none',
      about: person,
      description: 'License of {name}',
      changeGroups: [
        { name: (before ?? after)!.type.description, changes: changesBetween(readable(before), readable(after)) },
      ],
      record: entryOf(licenses, before),
      after,
    });
  }

  return {
    routes(gateway) {
      gateway.get(LicensePath.types, () => TYPES);
      gateway.get(LicensePath.list, request => licensesOf(ownOrManaged(request).person));
      gateway.post(LicensePath.list, change);
      gateway.route({ method: ['PUT', 'DELETE'], url: LicensePath.one, handler: change });
    },
  };
};
