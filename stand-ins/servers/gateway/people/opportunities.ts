/*
 * Answers a manager's search for open positions with a list generated from the job titles in the
 * company. The list is built anew for each search in a fixed order, then filtered by sharing, text
 * and new applicants, and finally cut to the requested page. Nothing is stored.
 */
import type { Company } from '@stand-ins/records';
import {
  OPPORTUNITIES_SEARCH_PATH,
  type Opportunity,
  type OpportunitySearch,
  OpportunityStatus,
  WITH_NEW_APPLICANTS,
} from '@tovira/people/recruiting/opportunities-api';
import { forbidden } from '../../problem';
import type { MakeGatewayArea } from '../area';
import { foldText } from '../text';
import { workAddressOf } from './personnel-file';
import { MAIN_COUNTRIES, STATES } from './places';
import { check, describe } from './record-rules';

const SHIFTS = ['days', 'evenings', 'nights', 'weekends'];

function opportunitiesOf(company: Company): Opportunity[] {
  const { city, stateCode: code, countryCode } = workAddressOf(company);
  const locations = [
    {
      city,
      state: { code, name: describe(STATES.get(countryCode) ?? [], code) ?? '' },
      country: { name: describe(MAIN_COUNTRIES, countryCode)! },
    },
  ];
  // A title counts only if somebody who has a manager holds it.
  const titles = new Set(company.people.filter(person => person.managerEeid).map(({ jobTitle }) => jobTitle));
  // Each title yields four openings, one per shift. The counts follow from the position: index 4
  // has 3 + 28 % 23 = 8 applicants, of whom 4 % 4 = 0 are new.
  return [...titles]
    .flatMap(title => SHIFTS.map(shift => `${title}, ${shift}`))
    .map((title, index) => ({
      title,
      locations,
      applicantCount: 3 + ((index * 7) % 23),
      newApplicantCount: index % 4,
    }));
}

export const opportunitiesArea: MakeGatewayArea = () => ({
  // Uses the same condition as the refusal in the route below.
  flags: ({ account }) => ({ DEV_RECRUITING_OPPORTUNITIES: account.role !== 'employee' }),
  routes(gateway) {
    gateway.post<{ Body?: OpportunitySearch }>(OPPORTUNITIES_SEARCH_PATH, ({ company, user, body }) => {
      if (user.account.role === 'employee') throw forbidden('Only managers may see this.');
      check(
        typeof body?.top === 'string' && typeof body.skip === 'string' && Array.isArray(body.filters),
        'The search is incomplete.',
      );
      const sharing = body['sharing-filter'];
      // The sharing filter must stay first, because it goes by the index in the full list: 0, 5,
      // 10 and so on are Mine, the others Shared.
      const found = opportunitiesOf(company)
        .filter(
          (_opportunity, index) =>
            !sharing || sharing === (index % 5 ? OpportunityStatus.Shared : OpportunityStatus.Mine),
        )
        .filter(({ title }) => foldText(title ?? '').includes(foldText(body['opportunity-search'] ?? '').trim()))
        .filter(({ newApplicantCount }) => newApplicantCount || !body.filters.includes(WITH_NEW_APPLICANTS));
      // Both numbers arrive as text: a skip of "20" and a top of "10" give entries 20 to 29 of
      // those found.
      return found.slice(Number(body.skip), Number(body.skip) + Number(body.top));
    });
  },
});
