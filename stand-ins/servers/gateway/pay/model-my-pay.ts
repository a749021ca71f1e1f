/*
 * Serves the routes for modelling pay. A client can fetch the last regular pay as a starting
 * point, look up the choices, states, places and taxes to change it with, and post the changed
 * statement to have it calculated. Routes that concern a company pass through `payrollOf` and
 * those that concern a state mostly through `stateOf`, which refuse what does not fit. Nothing is
 * kept here between requests, so the posted statement has to be complete.
 */
import type { Company, User } from '@stand-ins/records';
import {
  type AddressTaxes,
  type CurrentW4Info,
  type ModelChoices,
  type ModelledPayStatement,
  ModelMyPayPath as Path,
} from '@tovira/pay/model-my-pay/model-my-pay-api';
import { makePdf } from '../../pdf';
import { badRequest, forbidden, notFound } from '../../problem';
import { sortedFor } from '../../reader-language';
import type { MakeGatewayArea } from '../area';
import { calculate, lastRegularPayOf, TAX_CATEGORIES } from './modelled-pay';
import { payrollsOf } from './payroll';
import { EARLIER_STATUSES, PLACES, W4_STATUSES, WORK_STATES } from './work-states';

interface Asked {
  Querystring: { stateAbbreviation?: string; search?: string; address?: string };
}

/**
 * The answer of the `currentW4` route and also the end of the path where the blank form is served,
 * so the two have to change together.
 */
const CURRENT_W4 = 'forms/w4';
/**
 * Tested for being present, not for having content: an empty array is truthy, so a statement
 * without deductions or local taxes passes.
 */
const NEEDED = ['payFrequency', 'earnings', 'deductions', 'localTaxes'] as const;

/**
 * Finds the payroll among those of the signed-in user, so a company id from the request gives
 * access to nothing else. Membership is checked before the country; a missing id matches no
 * payroll and is refused in the same way.
 */
function payrollOf({ company, user }: { company: Company; user: User }, companyId: string | undefined) {
  const payroll = payrollsOf(company, user).find(({ coid }) => coid === companyId);
  if (!payroll) throw forbidden('You do not work for this company.');
  if (company.country !== 'USA') throw badRequest('Pay can be modelled only in the United States.');
  return payroll;
}

/**
 * Joins the entry of the state with its places, so that the routes for inputs, statuses, counties
 * and addresses share one lookup and answer an unknown state alike.
 */
function stateOf({ stateAbbreviation = '' }: Asked['Querystring']) {
  const state = WORK_STATES.get(stateAbbreviation);
  if (!state) throw notFound('No such state.');
  return { ...state, places: PLACES.filter(place => place.state === stateAbbreviation) };
}

/**
 * The boxes of step 1 come from `W4_STATUSES`, which the choices route also offers for the 2020
 * form, so the paper and the model name the same statuses.
 */
const blankW4 = () =>
  makePdf({
    title: 'Form W-4',
    subtitle: 'Employee’s withholding certificate (sample)',
    sections: [
      { heading: 'Step 1: Filing status', paragraphs: W4_STATUSES.map(({ text }) => `[  ] ${text}`) },
      {
        heading: 'Step 2: Multiple jobs or spouse works',
        paragraphs: ['[  ] There are two jobs in all. Tick this on the form of each job.'],
      },
      {
        heading: 'Step 3: Dependents and other credits',
        paragraphs: ['Count your qualifying children under 17 and your other dependents, and add other tax credits.'],
      },
      {
        heading: 'Step 4: Other adjustments',
        paragraphs: ['Enter other income and deductions for the year, and extra withholding for each pay.'],
      },
    ],
  });

export const modelMyPayArea: MakeGatewayArea = () => ({
  // Switches the view off where `payrollOf` would refuse the company anyway. In the USA the flag
  // is left unset instead of being set to true.
  flags: (_user, { country }): Record<string, boolean> =>
    country === 'USA' ? {} : { CORE_MYSELF_PAY_MODEL_MY_PAY_VIEW: false },
  routes(gateway) {
    gateway.get<{ Params: { companyId: string } }>(Path.lastRegularPay, (request, reply) => {
      // Null means that there is no statement without a bonus. That is not an error, so the answer
      // is 204 without a body.
      const setting = lastRegularPayOf(payrollOf(request, request.params.companyId));
      return setting ?? reply.code(204).send();
    });
    gateway.get(Path.choices, ({ user }): ModelChoices => ({
      taxCategories: TAX_CATEGORIES,
      federalFilingStatuses: EARLIER_STATUSES,
      federal2020FilingStatuses: W4_STATUSES,
      states: sortedFor(
        user,
        [...WORK_STATES].map(([abbreviation, { name }]) => ({ abbreviation, name })),
        ({ name }) => name,
      ),
    }));
    gateway.post<{ Body: ModelledPayStatement | undefined }>(Path.calculate, request => {
      const { body } = request;
      if (!body || NEEDED.some(field => !body[field])) throw badRequest('The pay statement is incomplete.');
      // Called for its refusals; the payroll it returns is not needed, as the amounts come from
      // the posted statement. It has to follow the check above because it reads `companyId` from
      // the body.
      payrollOf(request, body.companyId);
      return calculate(body);
    });
    gateway.get(Path.currentW4, (): CurrentW4Info => ({ federal: CURRENT_W4 }));
    gateway.get(`${Path.formTemplate}/${CURRENT_W4}`, async (_request, reply) =>
      reply.type('application/pdf').send(await blankW4()),
    );
    gateway.get<Asked>(Path.stateTaxInputs, ({ query }) => ({ stateTaxInputs: stateOf(query).inputs }));
    // A state that asks for no tax inputs has no filing status to choose either, so its list is
    // empty.
    gateway.get<Asked>(Path.stateFilingStatuses, ({ query }) => (stateOf(query).inputs.length ? W4_STATUSES : []));
    gateway.get<Asked>(Path.countiesWithLocalTaxes, ({ query }) =>
      stateOf(query)
        .places.filter(({ groups }) => Object.keys(groups).length)
        .map(({ county }) => county),
    );
    gateway.get<Asked>(Path.addresses, ({ query }) => {
      // The words may stand anywhere in the address and in any order: `Elm, 12` becomes `elm` and
      // `12`, and both must occur. An empty search gives one empty word, which occurs in every
      // text, so the places of the state are all listed.
      const words = (query.search ?? '').toLowerCase().split(/[\s,]+/);
      return stateOf(query)
        .places.map(({ address }) => address)
        .filter(address => words.every(word => address.toLowerCase().includes(word)));
    });
    gateway.get<Asked>(Path.addressTaxes, ({ query }): AddressTaxes => {
      // The match is exact, including case, so the client has to send an address as the addresses
      // route returned it. The state in the answer is that of the place, not one from the query.
      const place = PLACES.find(({ address }) => address === query.address);
      if (!place) throw notFound('No such address.');
      return { stateAbbreviation: place.state, groups: place.groups };
    });
  },
});
