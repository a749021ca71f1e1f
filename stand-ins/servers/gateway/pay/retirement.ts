/*
 * Lists a person's retirement plans and lets them change the contribution or the yearly goal. A
 * plan is not stored as such: `planOf` derives it from a payroll deduction of the kind
 * `retirement` and from this year's statements. A change is checked, described in readable values
 * and handed to `submitChange`, whose `write` alters the very deduction that the payroll reads.
 * Later pays therefore use the new contribution, while statements already written keep the old
 * one.
 */
import { currencyOf, today } from '@stand-ins/records';
import { WorkflowJobCode } from '@tovira/core/workflow/workflow-api';
import {
  type ContributionChange,
  ContributionGoalRule,
  ContributionType,
  RetirementPath,
  type RetirementPlan,
} from '@tovira/pay/retirement/retirement-api';
import { PayFrequency } from '@tovira/pay/statements/pay-statements-api';
import type { MaybeEmpty } from '@frame/http';
import { badRequest, notFound } from '../../problem';
import { inLanguageOf } from '../../reader-language';
import type { MakeGatewayArea } from '../area';
import { submitChange } from '../workflow';
import { approvalFor } from './approvals';
import { type Payroll, payrollsOf } from './payroll';
import type { Deduction } from './payroll-setup';
import { cents, sumOf } from './tax-rules';

interface Change {
  Params: { deductionCode: string; companyId: string };
  Body: { data?: ContributionChange; approvers?: unknown } | undefined;
}

const FIRST_GOAL = 15_000;
const plansIn = ({ deductions }: Payroll) => deductions.filter(({ kind }) => kind === 'retirement');
/**
 * Turns a fraction into text: 0.055 becomes `5.5%`.
 */
const asPercent = (fraction: number) => `${cents(fraction * 100)}%`;

export const retirementArea: MakeGatewayArea = ({ inbox }) => ({
  routes(gateway) {
    // Goals are kept beside the deductions, with the deduction object as key. This works because
    // `payrollsOf` returns the same payrolls, and so the same deductions, each time.
    const goals = new WeakMap<Deduction, number | null>();
    // Until a goal is stored, a plan has the first goal, except for `ROTH`, which starts without
    // one.
    const goalOf = (deduction: Deduction) => goals.get(deduction) ?? (deduction.code === 'ROTH' ? null : FIRST_GOAL);

    function planOf({ company, person, coid, job, statements }: Payroll, deduction: Deduction) {
      const { code, name, amount, percent, employer } = deduction;
      // Whether `percent` is present decides the kind of plan, for the employee's share and the
      // employer's alike. A deduction without it must have an `amount`, on which the assertion
      // below relies.
      const type = percent === undefined ? ContributionType.AMOUNT : ContributionType.PERCENT;
      // Pay dates start with the year, so comparing the first four characters picks out this
      // year's statements.
      const thisYear = statements
        .filter(({ payDate }) => payDate.startsWith(today().slice(0, 4)))
        .map(({ details }) => details);
      // For a percentage plan `employer` is a fraction of the gross pay: 0.04 of 2500 gives 100.
      // Otherwise it is a fixed sum for each pay, whatever the gross.
      const employerShare = (gross: number) => ({ amount: percent === undefined ? employer : cents(gross * employer) });
      return {
        companyId: coid,
        countryCode: company.country,
        currencyCode: currencyOf(company),
        payFrequency: PayFrequency.BI_WEEKLY,
        deductionCode: code,
        employeeDescription: name,
        eePayPerContributionType: type,
        eePayPerContributionAmt: percent ?? amount!,
        erPayPerContributionType: type,
        erPayPerContributionAmt: employer || undefined,
        eeYtdContributionAmt: sumOf(
          thisYear.flatMap(({ deductions }) => deductions.filter(item => item.code === code)),
        ),
        erYtdContributionAmt: employer
          ? sumOf(thisYear.map(({ summary }) => employerShare(summary.GROSS_PAY!.amount)))
          : undefined,
        eeGoalRule: ContributionGoalRule.YEARLY,
        eeMaxGoalAmt: goalOf(deduction),
        eeUseEeRate: true,
        eeUseEeRule: false,
        eeFormula:
          percent === undefined
            ? 'The <b>amount</b> that you choose, from each pay'
            : 'Gross pay × <b>your percent</b>',
        erFormula:
          percent === undefined
            ? inLanguageOf(person, '{amount} with each pay', { amount: `<b>${employer.toFixed(2)}</b>` })
            : inLanguageOf(person, 'Gross pay × {percent}', { percent: `<b>${asPercent(employer)}</b>` }),
        goalDescription: 'The goal is for one calendar year.',
        deductionStartDate: job.hiredOn,
      } satisfies MaybeEmpty<RetirementPlan>;
    }

    /** The first plan of an employee who has since chosen another one. */
    const earlierPlanOf = (payroll: Payroll) =>
      payroll.person.account?.userName === 'ruth.abernathy' && payroll.coid === payroll.company.coid
        ? plansIn(payroll)
            .slice(0, 1)
            .map(deduction => ({
              ...planOf(payroll, deduction),
              deductionCode: 'SAVE',
              employeeDescription: 'Savings plan',
              inactive: true,
              eeYtdContributionAmt: undefined,
              erYtdContributionAmt: undefined,
            }))
        : [];

    gateway.get(RetirementPath.all, ({ company, user }, reply) => {
      const payrolls = payrollsOf(company, user);
      const plans = payrolls.flatMap(payroll => [
        ...plansIn(payroll).map(deduction => planOf(payroll, deduction)),
        ...earlierPlanOf(payroll),
      ]);
      // Without a plan at any of the companies the answer is an empty 204 instead of empty lists.
      if (!plans.length) return reply.code(204).send();
      // The employer's total is undefined for plans to which the employer adds nothing, and both
      // totals are undefined for the earlier plan. These count as 0.
      const total = (coid: string, field: 'eeYtdContributionAmt' | 'erYtdContributionAmt') =>
        sumOf(plans.filter(({ companyId }) => companyId === coid).map(plan => ({ amount: plan[field] ?? 0 })));
      // Companies come from the payrolls, not from the plans, so one without a plan is still
      // listed, with totals of 0.
      return {
        companies: payrolls.map(({ coid, companyName }) => ({ id: coid, name: companyName })),
        plans,
        totalsPerCompany: payrolls.map(({ coid }) => ({
          companyId: coid,
          currencyCode: currencyOf(company),
          eeYtdContributionAmt: total(coid, 'eeYtdContributionAmt'),
          erYtdContributionAmt: total(coid, 'erYtdContributionAmt'),
        })),
      };
    });

    gateway.put<Change>(RetirementPath.one, request => {
      const { company, user, params, body } = request;
      // The search covers just the payrolls of the user who asks, so a company or code that isn't
      // theirs ends in the same "not found".
      const payroll = payrollsOf(company, user).find(({ coid }) => coid === params.companyId);
      const deduction = payroll && plansIn(payroll).find(({ code }) => code === params.deductionCode);
      if (!deduction) throw notFound('No such plan.');
      if (!body?.data) throw badRequest('"data" is missing.');
      const { eePayPerContributionAmt, eeMaxGoalAmt } = planOf(payroll, deduction);
      // A field that is left out keeps its present value. The defaults don't replace null, so a
      // null goal stays null and means that there is no goal.
      const { amountOrPercent = eePayPerContributionAmt, eeGoalAmt = eeMaxGoalAmt } = body.data;
      const isPercent = deduction.percent !== undefined;
      // The goal may be null and is then tested as 0. A null contribution gets no such treatment
      // and is refused.
      if ([amountOrPercent, eeGoalAmt ?? 0].some(value => typeof value !== 'number' || value < 0))
        throw badRequest('Contribution and goal must be 0 or more.');
      // The contribution is a fraction here too: 0.06 stands for 6%, and a 6 sent by mistake would
      // mean 600% and is refused. Plans with a fixed amount have no upper limit at this point.
      if (isPercent && amountOrPercent > 0.75) throw badRequest('This plan takes at most 75% of your pay.');
      const readable = (value: number) => (isPercent ? asPercent(value) : value.toFixed(2));
      const changes = [
        {
          name: 'Contribution per pay',
          oldValue: readable(eePayPerContributionAmt),
          newValue: readable(amountOrPercent),
        },
        { name: 'Contribution goal', oldValue: eeMaxGoalAmt?.toFixed(2) ?? '', newValue: eeGoalAmt?.toFixed(2) ?? '' },
      ];
      // `read` gives the current values in the same shape as `after`. `write` sets whichever of
      // `percent` and `amount` the deduction already uses, so a change never turns one kind of
      // plan into the other.
      return submitChange(inbox, request, {
        jobCode: WorkflowJobCode.Retirement,
        approvers: body.approvers,
        approval: approvalFor(user),
        description: 'Change retirement plan',
        changeGroups: [{ name: deduction.name, changes }],
        record: {
          read: () => ({ amountOrPercent: deduction.percent ?? deduction.amount!, eeGoalAmt: goalOf(deduction) }),
          write(change) {
            deduction[isPercent ? 'percent' : 'amount'] = change!.amountOrPercent;
            goals.set(deduction, change!.eeGoalAmt);
          },
        },
        after: { amountOrPercent, eeGoalAmt },
      });
    });
  },
});
