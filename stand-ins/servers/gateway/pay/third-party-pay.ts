/*
 * Makes up the statements of a profit-sharing trust and serves them as lists, single statements,
 * yearly totals and PDFs. The statements are calculated anew for each request from the payroll and
 * today's date, so nothing is stored, and a statement is found again by its ID because the same
 * inputs give the same ID. The routes for one company go through the same lookup, which answers
 * with "not found" if the user has no payroll there. The oldest possible statement has no usable
 * amounts, and the yearly totals must leave it out.
 */
import {
  addDays,
  addMonths,
  type Company,
  currencyOf,
  fullName,
  periodPay,
  today,
  type User,
} from '@stand-ins/records';
import type { PayItem } from '@tovira/pay/statements/pay-statements-api';
import {
  type ThirdPartyPayAnswer,
  ThirdPartyPayPath,
  VANTREL,
  type YearSummary,
} from '@tovira/pay/third-party-pay/third-party-pay-api';
import { makePdf } from '../../pdf';
import { notFound } from '../../problem';
import { dayFor, documentFor, inLanguageOf } from '../../reader-language';
import type { MakeGatewayArea } from '../area';
import { money, payCultureOf } from './insights';
import { type Payroll, payrollsOf } from './payroll';
import { cents, sumOf } from './tax-rules';

interface Asked {
  Params: { coId: string; payId?: string; year?: string };
}
type Asker = { company: Company; user: User; params: Asked['Params'] };

const QUARTERS = 12;

/** A trust pays a share of the profit after each quarter. The oldest statement exists only as a PDF. */
function statementsOf(payroll: Payroll): ThirdPartyPayAnswer[] {
  const { company, person, coid, companyName, job, accounts } = payroll;
  const [year, month] = today().split('-').map(Number);
  // Goes back to the first month of the current quarter. In May, month - 1 is 4 and the remainder
  // is 1, so three months are added to January 1, which gives April 1.
  const thisQuarter = addMonths(`${year}-01-01`, month - 1 - ((month - 1) % 3));
  const inUsa = company.country === 'USA';
  return Array.from({ length: person.isNewHire ? 0 : QUARTERS }, (_, back) => {
    const payDate = addMonths(thisQuarter, -3 * back);
    const endPayPeriod = addDays(payDate, -1);
    // The share lies between 16% and 22% and depends only on the pay date, so it stays the same
    // from request to request. April 2025 gives 2504 % 7 = 5, hence 21% of the period pay that
    // applied on the last day of the quarter.
    const gross = cents(
      periodPay(payroll.jobOn(endPayPeriod)) * (0.16 + (Number(payDate.slice(2, 4) + payDate.slice(5, 7)) % 7) / 100),
    );
    const taxes = inUsa
      ? [
          { name: 'Federal income tax', amount: cents(gross * 0.22) },
          { name: 'Social Security and Medicare', amount: cents(gross * 0.0765) },
        ]
      : [];
    const deductions = [{ name: 'Share purchase plan', amount: cents(gross * 0.05) }];
    // Subtracts the rounded amounts, so that the lines of a statement add up to its net pay. In
    // the USA, a gross of 1000 less 220, 76.50 and 50 leaves 653.50.
    const netPay = cents(gross - sumOf(taxes) - sumOf(deductions));
    const statement: ThirdPartyPayAnswer = {
      coid,
      payId: `T${person.eeid}${coid}${payDate.replaceAll('-', '')}`,
      payDate,
      companyName,
      currencyCode: currencyOf(company),
      cultureIsoCode: payCultureOf(person, company),
      isPayrollInUsa: inUsa,
      sourceSystem: 'TRUST',
      beginPayPeriod: addMonths(payDate, -3),
      endPayPeriod,
      netPay,
      earningsSummary: gross,
      deductionsSummary: sumOf(deductions),
      taxesSummary: sumOf(taxes),
      earnings: [{ name: 'Profit share', amount: gross }],
      deductions,
      employerDeductions: [{ name: 'Share purchase match', amount: cents(gross * 0.025) }],
      payDistributions: [{ name: accounts.length ? 'Bank transfer' : 'Check', amount: netPay }],
      taxes,
    };
    // Only the twelfth statement back goes on to lose its amounts. It begins 36 months before the
    // current quarter, so the hire date check that follows removes it for people who were hired
    // later than that. That check also drops a quarter in which somebody was hired after its first
    // day.
    if (back < QUARTERS - 1) return statement;
    // The -1 marks an amount that isn't known. It must not get into a sum, which is why the yearly
    // summary skips this source system.
    const unknown = { netPay: -1, earningsSummary: -1, deductionsSummary: null, taxesSummary: null };
    return {
      ...statement,
      ...unknown,
      sourceSystem: VANTREL,
      earnings: [],
      deductions: [],
      employerDeductions: [],
      payDistributions: [],
      taxes: [],
    };
  }).filter(({ beginPayPeriod }) => beginPayPeriod! >= job.hiredOn);
}

/**
 * Lists carry only the totals. The single statement is the route that returns the lines for
 * earnings, deductions and taxes. Null totals stay in.
 */
const withoutLists = (statement: ThirdPartyPayAnswer) =>
  Object.fromEntries(Object.entries(statement).filter(([, value]) => !Array.isArray(value)));

function historyOf({ company, user, params }: Asker): ThirdPartyPayAnswer[] {
  const payroll = payrollsOf(company, user).find(({ coid }) => coid === params.coId);
  if (!payroll) throw notFound('No such company.');
  return statementsOf(payroll);
}

/**
 * Searches only within the company from the path, so the ID of a statement from another company
 * isn't found.
 */
function find(asker: Asker): ThirdPartyPayAnswer {
  const statement = historyOf(asker).find(({ payId }) => payId === asker.params.payId);
  if (!statement) throw notFound('No such statement.');
  return statement;
}

export const thirdPartyPayArea: MakeGatewayArea = () => ({
  routes(gateway) {
    // Merges the statements of all the user's payrolls. Each payroll's own list is already newest
    // first, but the merged list needs sorting before it is cut to four.
    gateway.get(ThirdPartyPayPath.recent, ({ company, user }) =>
      payrollsOf(company, user)
        .flatMap(statementsOf)
        .sort((one, other) => other.payDate.localeCompare(one.payDate))
        .slice(0, 4)
        .map(withoutLists),
    );
    gateway.get<Asked>(ThirdPartyPayPath.history, request => historyOf(request).map(withoutLists));
    gateway.get<Asked>(ThirdPartyPayPath.one, request => find(request));
    gateway.get<Asked>(ThirdPartyPayPath.yearSummary, (request): YearSummary[] => {
      // The year is that of the pay date, not of the quarter that was worked. A statement paid on
      // January 1, 2025 for the end of 2024 counts towards 2025.
      const known = historyOf(request).filter(
        ({ payDate, sourceSystem }) => payDate.slice(0, 4) === request.params.year && sourceSystem !== VANTREL,
      );
      // A year without known statements gives an empty list instead of zeros. The summary also
      // reads the company name from the first statement, so there must be one.
      if (!known.length) return [];
      const total = (field: 'netPay' | `${'earnings' | 'deductions' | 'taxes'}Summary`) =>
        sumOf(known.map(statement => ({ amount: statement[field]! })));
      const summary = {
        companyName: known[0].companyName,
        totalNetPayAmounts: total('netPay'),
        totalEarnings: total('earningsSummary'),
        totalEmployeeDeductions: total('deductionsSummary'),
        totalEmployeeTaxes: total('taxesSummary'),
      };
      return [{ currencyCode: currencyOf(request.company), summary }];
    });
    gateway.get<Asked>(ThirdPartyPayPath.pdf, async (request, reply) => {
      const statement = find(request);
      // Returns a list of sections, so that an empty table adds nothing when it is spread. The PDF
      // of the oldest statement therefore has only the paragraph with the pay date.
      const table = (heading: string, items?: PayItem[] | null) =>
        items?.length ? [{ heading, rows: items.map(({ name, amount }) => [name, money(amount, statement)]) }] : [];
      const { user } = request;
      const content = {
        title: 'Third-party pay statement',
        subtitle: `${statement.companyName} · ${fullName(user)}`,
        sections: [
          {
            paragraphs: [
              inLanguageOf(user, 'Paid on {day} by the profit-sharing trust.', {
                day: dayFor(user, statement.payDate),
              }),
            ],
          },
          ...table('Earnings', statement.earnings),
          ...table('Deductions', statement.deductions),
          ...table('Taxes', statement.taxes),
          ...table('Net pay', statement.payDistributions),
        ],
      };
      return reply.type('application/pdf').send(await makePdf(documentFor(user, content)));
    });
  },
});
