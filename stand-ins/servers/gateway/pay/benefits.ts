/*
 * Shows the user's benefits, derived from the deductions of their payrolls instead of being stored
 * separately. Each request computes the payrolls anew with `payrollsOf`, and `summaryOf` turns one
 * payroll into a company summary by passing each deduction to `benefitOf`. The summaries, the
 * single company and the search keywords all rest on that path, so they agree with each other.
 * Enrollment itself only leads to a plain page served here.
 */
import { addDays, currencyOf, today } from '@stand-ins/records';
import {
  type Benefit,
  type BenefitCompanySummary,
  type BenefitsEnrollment,
  BenefitsPath,
} from '@tovira/pay/benefits/benefits-api';
import { escapeHtml, page } from '../../pages';
import { notFound } from '../../problem';
import { inLanguageOf } from '../../reader-language';
import type { MakeGatewayArea } from '../area';
import { type Payroll, payrollsOf } from './payroll';
import type { Deduction } from './payroll-setup';
import { cents } from './tax-rules';

/**
 * Keyed by deduction code. A deduction that isn't listed gets a plan name made from its own name,
 * and no coverage details.
 */
const PLANS: Partial<Record<string, Pick<Benefit, 'plan' | 'coverageOption' | 'coverageAmount'>>> = {
  MED: { plan: 'Evergreen Health Plus', coverageOption: 'Employee and family' },
  DEN: { plan: 'Brightwater Dental', coverageOption: 'Employee and spouse', coverageAmount: 1500 },
  VIS: { plan: 'Clearview Eye Care', coverageOption: 'Employee only' },
};

/** The amounts are those of the last pay statement. */
function benefitOf({ code, name, kind, percent, employer }: Deduction, { statements, job, person }: Payroll): Benefit {
  // Without a pay statement, the last amounts and the gross pay count as 0.
  const last = statements.at(0)?.details;
  const gross = last?.summary.GROSS_PAY?.amount ?? 0;
  // Days are ISO texts, so they compare correctly as strings. In 2031, insurance of somebody hired
  // on 2029-05-10 starts on 2031-01-01, but that of somebody hired on 2031-03-01 starts on that
  // day.
  const year = today().slice(0, 4);
  // Insurance must be selected again each year; a retirement plan continues.
  const start = kind === 'benefit' && job.hiredOn < `${year}-01-01` ? `${year}-01-01` : job.hiredOn;
  // An `employer` value below 1 is a share of the gross pay, so 0.04 of 2,500 gives 100; from 1 it
  // is a fixed amount. Insurance stops on the last day of the year, and a retirement plan has no
  // stop.
  return {
    deductionCode: code,
    benefitType: name,
    ...(PLANS[code] ?? { plan: inLanguageOf(person, '{name} savings plan', { name: inLanguageOf(person, name) }) }),
    employeeLastAmount: last?.deductions.find(one => one.code === code)?.amount ?? 0,
    employerLastAmount: employer < 1 ? cents(gross * employer) : employer,
    employeePercent: percent && cents(percent * 100),
    coverageStart: start,
    coverageStop: kind === 'benefit' ? addDays(`${Number(year) + 1}-01-01`, -1) : undefined,
    deductionStart: job.hiredOn,
  };
}

const summaryOf = (payroll: Payroll): BenefitCompanySummary => ({
  companyId: payroll.coid,
  currencyCode: currencyOf(payroll.company),
  seniorityDate: payroll.job.hiredOn,
  benefits: payroll.deductions.map(deduction => benefitOf(deduction, payroll)),
});

export const benefitsArea: MakeGatewayArea = ({ origin }) => ({
  routes(gateway) {
    gateway.get(BenefitsPath.summaries, ({ company, user }) => payrollsOf(company, user).map(summaryOf));
    // The company is looked up among the user's own payrolls, so the id of one that doesn't pay
    // them gives "not found".
    gateway.get<{ Params: { companyId: string } }>(BenefitsPath.company, ({ company, user, params }) => {
      const payroll = payrollsOf(company, user).find(({ coid }) => coid === params.companyId);
      if (!payroll) throw notFound('No such company.');
      return summaryOf(payroll);
    });
    // Two jobs can bring the same plans, so the set removes repeated words.
    gateway.get(BenefitsPath.keywords, ({ company, user }) => {
      const benefits = payrollsOf(company, user).flatMap(payroll => summaryOf(payroll).benefits ?? []);
      return [...new Set(benefits.flatMap(({ benefitType, plan }) => [inLanguageOf(user, benefitType), plan]))];
    });
    gateway.get(BenefitsPath.enrollment, ({ company }): BenefitsEnrollment => ({
      url: `${origin()}/gateway/${company.alias}/benefits-enrollment`,
    }));
    // The home page of another site, which opens in the phone's browser and therefore without a token.
    gateway.get('/benefits-enrollment', { config: { public: true } }, ({ company }, reply) =>
      reply
        .type('text/html')
        .send(
          page(
            'Benefits enrollment',
            `<h1>Benefits enrollment</h1><p>Here the employees of ${escapeHtml(company.name)} would sign in and choose their plans.</p>`,
          ),
        ),
    );
  },
});
