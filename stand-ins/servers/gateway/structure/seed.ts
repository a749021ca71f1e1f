/*
 * Builds the data a tenant starts with: for one company several structures with positions, staff
 * and some special cases, for the others an empty tenant. All days are counted from today, so the
 * mix of past, current and future versions stays the same whenever it runs. The order matters:
 * structures and their positions come first, then the staffing by job title, and then the special
 * cases, which pick employees by the working time that the staffing has left them.
 */
import { ACTIVE, COMP, DEFAULT_LOCALE, JOB, LOC, MAST, TenantFeature } from '@tovira/structure/core/structure-api';
import type { PositionTranslation } from '@tovira/structure/core/positions-api';
import { addDays, fullName, instantOf, today, type Company, type Day, type Person } from '@stand-ins/records';
import type { Level } from './org-units';
import { availableFte, type Position, type Stamp, type Version } from './positions';
import { Tenant, type StoredStructure } from './tenant';

/** The other companies haven't activated the feature yet. */
const ACTIVE_COMPANY = 'BRACKEN';
const ROMAN = ['I', 'II', 'III'];

export function seedTenant(company: Company): Tenant {
  const tenant = new Tenant(company);
  if (company.accessCode !== ACTIVE_COMPANY) return tenant;
  tenant.activation = { pa: ACTIVE, bs: ACTIVE };
  tenant.features = Object.values(TenantFeature);
  const administrator = company.people.find(({ account }) => account?.role === 'administrator')!;
  const daysAgo = (days: number) => addDays(today(), -days);
  const stampOn = (day: Day): Stamp => ({
    createdBy: fullName(administrator),
    createdDate: instantOf(day, '10:15').toISOString(),
  });
  // The reason is a code without a description, so the history shows the text that belongs to
  // '100'.
  const versionOf = (title: string, start: Day, fte: number, alternatePositionNumber = ''): Version => ({
    start,
    fte,
    statusCode: 'ACTIVE',
    translations: [
      {
        localeCode: DEFAULT_LOCALE,
        title,
        description: '',
        alternatePositionNumber,
        reason: '100',
        reasonDescription: '',
      },
    ],
  });

  function add(
    title: string,
    description: string,
    levels: Level[],
    status: StoredStructure['status'],
    age: number,
    count: number,
  ) {
    // The first two levels and the job level frame the given ones, the same order that the routes
    // demand of a request.
    const structure = tenant.addStructure(
      [{ title, description, localeCode: DEFAULT_LOCALE }],
      [MAST, COMP, ...levels, JOB],
    );
    Object.assign(structure, { status, updatedOn: stampOn(daysAgo(age)).createdDate });
    const jobNodes = structure.tree.nodes.filter(({ unit }) => unit.level === JOB);
    for (let index = 0; index < count; index++) {
      // Positions are dealt out to the job nodes in turn, and the round sets the numeral. With 100
      // job nodes, index 205 lands on node 5 in round 2 and gets 'III'; round 3 begins with 'I'
      // again.
      const node = jobNodes[index % jobNodes.length];
      const round = Math.floor(index / jobNodes.length);
      const name = `${node.unit.orgUnitName.replace(/[^\p{L}\d ]/gu, '')} ${ROMAN[round % 3]}`;
      // Indexes 52, 105 and so on start in 20 days, except in deactivated structures. The others
      // start between age + 400 and age + 899 days ago, well before the later versions below: with
      // age 14, index 10 starts 14 + 400 + 70 = 484 days ago.
      const start =
        index % 53 === 52 && status !== 'DEACTIVATED' ? daysAgo(-20) : daysAgo(age + 400 + ((index * 7) % 500));
      const first = versionOf(name, start, [1, 1, 0.5, 2, 1, 0.75][index % 6], index % 3 ? '' : `A${2000 + index}`);
      const position = tenant.addPosition(structure, node, first, stampOn(start > today() ? daysAgo(3) : start));
      // The versions below start in the past or would need an earlier first one, so a position
      // that has yet to start gets none of them.
      if (start > today()) continue;
      if (status !== 'DRAFT') position.note('PUBLISH_POSITION', stampOn(addDays(start, 2)));
      if (index % 5 === 0)
        position.saveVersion({ ...first, start: daysAgo(age + 60), fte: 1 }, stampOn(daysAgo(age + 62)));
      // This version starts in 30 days, so the current one gets an end day 29 days from now.
      if (index % 10 === 0 && status === 'PUBLISHED')
        position.saveVersion({ ...first, start: daysAgo(-30), fte: 2 }, stampOn(daysAgo(2)));
      // These positions are inactive today, so the staffing below passes them over.
      if (index % 41 === 40)
        position.saveVersion(
          { ...first, start: daysAgo(age + 10), statusCode: 'INACTIVE' },
          stampOn(daysAgo(age + 10)),
        );
    }
    return structure;
  }

  add('Departments only', 'The structure from before the second plant.', ['DEPT'], 'DEACTIVATED', 380, 40);
  const published = add(
    'Plants and departments',
    'Every location with its departments. It was set up when the second plant had opened, and imported from the old planning tool with all its remarks: night shifts count for the day on which they begin, and seasonal jobs stay in the tree the whole year.',
    [LOC, 'DEPT'],
    'PUBLISHED',
    14,
    1180,
  );
  const draft = add('Divisions', 'A proposal for the next budget year.', ['DIV', LOC], 'DRAFT', 2, 30);

  // Up to three people share a position, and every second employee has half of their working time left.
  const holders = Map.groupBy(
    tenant.employees.filter(({ isNewHire }) => !isNewHire),
    ({ jobTitle }) => jobTitle,
  );
  let turn = 0;
  for (const [jobTitle, people] of holders) {
    // Only positions that are open today qualify, which leaves out proposed and inactive ones.
    const free = published.positions.filter(
      position => position.node.unit.orgUnitName === jobTitle && position.record().status === 'OPEN',
    );
    for (const position of free) {
      // Taking people out of the group keeps anyone from getting a second position here. The turn
      // runs on across positions and titles: the first three people get 0.5, 1 and 0.5.
      const employees = people
        .splice(0, 3)
        .map(({ eeid }) => ({ employeeId: eeid, employeeFte: turn++ % 2 ? 1 : 0.5 }));
      if (!employees.length) break;
      position.assign(employees, company.people, stampOn(daysAgo(12)), daysAgo(12));
    }
  }

  const node = published.tree.nodes.filter(({ unit }) => unit.level === JOB)[7];
  // The locale code is set last, since the copied template carries the default one.
  const addOne = (names: Record<string, string>, start: Day, more: Partial<PositionTranslation> = {}) => {
    const translations = Object.entries(names).map(([localeCode, title]) => ({
      ...versionOf(title, start, 1).translations[0],
      ...more,
      localeCode,
    }));
    return tenant.addPosition(published, node, { ...versionOf('', start, 1), translations }, stampOn(daysAgo(5)));
  };
  // Picked before the assignments below use up the remaining halves. Four people are needed: three
  // for the shared position and one for the future one.
  const halfFree = tenant.employees.filter(person => availableFte(published, person) === 0.5).slice(-4);
  const halfOf = (...people: Person[]) => people.map(({ eeid }) => ({ employeeId: eeid, employeeFte: 0.5 }));
  const assign = (position: Position, people: Person[], day: Day) =>
    position.assign(halfOf(...people), company.people, stampOn(daysAgo(5)), day);

  // Without a text in the default locale, the French title is shown there too.
  addOne({ 'fr-CA': 'Infirmier de nuit' }, daysAgo(90));
  const nurse = addOne({ [DEFAULT_LOCALE]: 'Night Nurse', 'fr-CA': 'Infirmière de nuit' }, daysAgo(90));
  // The texts are changed in place, so the history entry from the creation keeps its empty notes.
  nurse.versions[0].translations.forEach((texts, index) => {
    texts.description = ['Carries the pager', 'Porte le téléavertisseur'][index];
  });
  // Imported, with longer texts than the app allows.
  addOne({ [DEFAULT_LOCALE]: 'Coordinator for Packaging Materials Spare Parts and Pallets' }, daysAgo(90), {
    alternatePositionNumber: 'OLD-TOOL-00004711-AB',
  });
  // Two employees share it, and one of them will be replaced.
  const relief = addOne({ [DEFAULT_LOCALE]: 'Relief Baker' }, daysAgo(90));
  assign(relief, halfFree.slice(0, 2), daysAgo(60));
  // From day 30 on, the first employee is no longer wanted and ends on day 29, the second keeps
  // the same share untouched, and the third is added.
  assign(relief, halfFree.slice(1, 3), daysAgo(-30));
  assign(addOne({ [DEFAULT_LOCALE]: 'Spring Market Lead' }, daysAgo(-60)), halfFree.slice(3), daysAgo(-60));

  // The draft still contains a location that has been closed since.
  const closed = {
    level: LOC,
    orgUnitId: 'unit-LOC900',
    orgUnitCode: 'LOC900',
    orgUnitName: 'Cumberland-Depot',
    isRetired: true,
  } as const;
  tenant.organisation.units.push(closed);
  // The retired unit goes below the third level of the tree, which is a division here. While it is
  // there, the draft needs an update and can't be published.
  draft.tree.ensure(draft.tree.top[0].children[0].children[0], closed);
  add('Regions of 2019', 'From before the merger.', ['DIV'], 'DEACTIVATED', 900, 10);
  return tenant;
}
