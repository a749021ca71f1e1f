/*
 * Turns a paid statement into a model that can be edited, and a model into calculated lines.
 * `lastRegularPayOf` chooses for each row the way of paying that reproduces its amount and adds
 * the signed elections. `calculate` then goes from earnings to gross, deductions, taxes and net
 * pay, each step needing the one before. The two have to mirror each other: a rule changed in one
 * without the other makes an unchanged model differ from `paid`.
 */
import type {
  CalculatedPayStatement,
  Deduction,
  Earning,
  FederalTaxSettings,
  LastRegularPaySetting,
  ModelledPayStatement,
} from '@tovira/pay/model-my-pay/model-my-pay-api';
import { DeductionPayType, EarningPayType, ModelMyPayFrequency } from '@tovira/pay/model-my-pay/pay-types';
import { newDeduction, newEarning } from '@tovira/pay/model-my-pay/rows/new-rows';
import type { PayItem } from '@tovira/pay/statements/pay-statements-api';
import { badRequest } from '../../problem';
import { amountOf, type Payroll } from './payroll';
import { cents, type Elections, electionsOf, incomeTax, sumOf, type TaxedPay, taxesOn } from './tax-rules';
import { signedElectionsOf } from './withholding';
import { EARLIER_HOME_FORM, PLACES, WORK_STATES } from './work-states';

/**
 * `lastRegularPayOf` assigns this category and the next, and `calculate` recognises them by code.
 * Deductions with other categories, or none, are not counted as pre-tax.
 */
const BENEFIT = { code: 'S125', description: 'Benefit before tax' };
const RETIREMENT = { code: '401K', description: 'Retirement plan before tax' };
/**
 * The first choice is the category that `newDeduction` gives a fresh row, so the default is among
 * those on offer.
 */
export const TAX_CATEGORIES = [newDeduction(0).taxCategory, BENEFIT, RETIREMENT];

/**
 * Looked up by the pay frequency of the model, so a new frequency needs an entry here.
 */
const PERIODS_A_YEAR = { W: 52, B: 26, S: 24, M: 12 };
/**
 * Federal tax on supplemental wages is this flat share, whatever the filing status: 220 on a bonus
 * of 1000.
 */
const SUPPLEMENTAL_RATE = 0.22;

/**
 * Negative lines stay in. Taxes do not pass through here, so a tax of 0 keeps its line both in
 * `paid` and in the calculated result.
 */
const paidOf = (items: PayItem[]) => items.filter(({ amount }) => amount !== 0);
const linesOf = (items: PayItem[]) =>
  items.map(({ name, amount }) => ({ description: name, calculatedAmount: amount }));
const taxLinesOf = (items: PayItem[]) =>
  items.map(({ code, name, amount }) => ({ taxType: code, description: name, calculatedAmount: amount }));

/**
 * The latest pay without a bonus, and what the person has elected since. Without any changes, the result is the amount
 * that was actually paid.
 */
export function lastRegularPayOf(payroll: Payroll): LastRegularPaySetting | null {
  // Takes the first match, which is the latest because the statements run from newest to oldest. A
  // bonus line of 0 does not rule a statement out.
  const statement = payroll.statements.find(
    ({ details }) => !paidOf(details.earnings).some(({ code }) => code === 'BON'),
  );
  if (!statement) return null;
  const [earnings, deductions] = [paidOf(statement.details.earnings), paidOf(statement.details.deductions)];
  const { federal, state, workState, hasOutdatedStateForm } = signedElectionsOf(payroll.company, payroll.person);

  // With 80 hours at 25 and an amount of 2000 the row is paid by the hour, so changing the hours
  // changes the pay. If the product differs, or hours or rate are missing, the row keeps the paid
  // amount as a flat one.
  const earningOf = ({ code, name, amount, hours = 0, rate = 0 }: PayItem, index: number): Earning => ({
    ...newEarning(index),
    description: name,
    payType: cents(hours * rate) === amount ? EarningPayType.HoursPayRate : EarningPayType.FlatAmount,
    flatAmount: amount,
    hours,
    payRate: rate,
    calculatedAmount: amount,
    regularPay: code === 'REG',
    fromLastPayStatement: true,
  });
  const deductionOf = ({ code = '', name, amount }: PayItem, index: number): Deduction => {
    const setup = payroll.deductions.find(one => one.code === code);
    // The percentage is used only if it still yields the paid amount: 0.05 of 2000 has to be 100.
    // Otherwise, for instance after the setup has changed, the paid amount is kept as a flat one.
    const percent = setup && amountOf(setup, sumOf(earnings)) === amount ? setup.percent : undefined;
    // The category is set even when it is undefined, to replace the default of `newDeduction`. A
    // deduction that has no setup or is taken after tax thus does not count as pre-tax.
    return {
      ...newDeduction(index),
      code,
      description: name,
      calculatedAmount: amount,
      fromLastPayStatement: true,
      ...(percent ? { payType: DeductionPayType.PERCENT, rateOrPct: percent } : { flatAmount: amount }),
      taxCategory: setup?.preTax ? (setup.kind === 'benefit' ? BENEFIT : RETIREMENT) : undefined,
    };
  };
  // The model leaves the taxes out, since `calculate` works them out from the elections; only
  // `paid` holds them, for comparison.
  return {
    payDate: statement.payDate,
    paid: { earnings: linesOf(earnings), deductions: linesOf(deductions), taxes: taxLinesOf(statement.details.taxes) },
    workAddress: null,
    outdatedStateForm: hasOutdatedStateForm ? { stateTaxInputs: EARLIER_HOME_FORM } : null,
    payStatement: {
      companyId: payroll.coid,
      payFrequency: ModelMyPayFrequency.BIWEEKLY,
      earnings: earnings.map(earningOf),
      deductions: deductions.map(deductionOf),
      federalTaxSettings: federal,
      stateAbbreviation: workState,
      stateTaxSettings: state,
      localTaxes: [],
    },
  };
}

/**
 * The state's own settings count unless they are absent or defer to the federal ones. In that case
 * the federal elections apply without their credits, so a federal credit of 2600 does not lower
 * the state tax, while extra withholding still comes from the state settings.
 */
function stateElectionsOf({ stateTaxSettings: own, federalTaxSettings }: ModelledPayStatement): Elections {
  if (own && !own.useFederalElections) return electionsOf(own);
  // Credits and extra withholding are amounts of federal tax.
  return { ...electionsOf(federalTaxSettings ?? {}), credits: 0, extraPerPay: own?.additionalWithholding };
}

/**
 * Works every amount out again from hours, rates and percentages; a `calculatedAmount` in the
 * model is ignored. Throws a bad request for an unknown work state, a local tax from elsewhere, a
 * missing amount or a negative net pay.
 */
export function calculate(model: ModelledPayStatement): CalculatedPayStatement {
  if (!WORK_STATES.has(model.stateAbbreviation)) throw badRequest('Your company does not withhold in this state.');
  const earnings = model.earnings.map(row => ({
    ...row,
    name: row.description,
    amount: cents(row.payType === EarningPayType.FlatAmount ? row.flatAmount : row.hours * row.payRate),
  }));
  const gross = sumOf(earnings);
  // The percentage is a fraction of the whole gross, so 0.05 of 2000 is 100. The gross therefore
  // has to be summed first.
  const deductions = model.deductions.map(row => ({
    ...row,
    name: row.description,
    amount: cents(row.payType === DeductionPayType.PERCENT ? gross * row.rateOrPct : row.flatAmount),
  }));
  // Compared by code and not by object, because a model that arrives as JSON holds copies of the
  // categories.
  const preTax = sumOf(
    deductions.filter(({ taxCategory }) => [BENEFIT.code, RETIREMENT.code].includes(taxCategory?.code ?? '')),
  );
  const w4: Partial<FederalTaxSettings> = model.federalTaxSettings ?? {};
  const [federal, state] = [electionsOf(w4), stateElectionsOf(model)];
  // Describes the pay as one particular tax sees it. Only the gross depends on which earnings
  // count; a negative sum becomes 0, so it cannot produce a negative tax base.
  const payOf = (counts: (earning: Earning) => boolean): TaxedPay => ({
    country: 'USA',
    workState: model.stateAbbreviation,
    gross: Math.max(0, sumOf(earnings.filter(counts))),
    preTax,
    periodsAYear: PERIODS_A_YEAR[model.payFrequency],
    federal,
    state,
  });
  // `taxesOn` returns several taxes for one pay, but earnings may be exempt from one tax and not
  // from another. It is therefore run anew for each code, and just the line of that code is kept.
  const taxOn = (code: string, counts: (earning: Earning) => boolean) =>
    taxesOn(payOf(counts)).filter(tax => tax.code === code);

  // Supplemental wages stay out of this calculation and are taxed at the flat rate instead. Both
  // parts are added into one line: 150 on wages and 220 on a bonus of 1000 give 370.
  const [onWages] = taxOn('FIT', row => !row.exemptFromFIT && !row.isSupplementalWages);
  const supplemental = federal.exempt ? 0 : payOf(row => !row.exemptFromFIT && row.isSupplementalWages).gross;
  const taxes = [
    { ...onWages, amount: cents(onWages.amount + supplemental * SUPPLEMENTAL_RATE) },
    ...taxOn('SOC', row => !row.exemptFromSOC && !w4.socTaxExempt),
    ...taxOn('MED', row => !row.exemptFromMED && !w4.medicareTaxExempt),
    ...taxOn('SIT', row => !row.exemptFromState),
  ];
  const offered = PLACES.filter(place => place.state === model.stateAbbreviation).flatMap(({ groups }) =>
    Object.values(groups).flat(),
  );
  // Only the code is taken from the model. Name, rate and employer flag come from the places of
  // the work state, so a rate sent by the client has no effect.
  for (const { taxCode } of model.localTaxes) {
    const local = offered.find(tax => tax.taxCode === taxCode);
    if (!local) throw badRequest('A local tax does not belong to the work state.');
    // An employer tax is a valid choice but is not withheld from the pay, so it adds no line. The
    // others are calculated without elections, with a single bracket at the local rate.
    if (!local.isEmployerTax)
      taxes.push({
        code: 'LIT',
        name: local.description,
        amount: incomeTax(
          payOf(row => !row.exemptFromLocal),
          {},
          0,
          [[0, local.rate]],
        ),
      });
  }

  const netPay = cents(gross - sumOf(deductions) - sumOf(taxes));
  // Needs its own test because `NaN < 0` is false. Earnings, deductions and taxes all run into the
  // net pay, so one test here catches a missing number in any of them. A net pay of exactly 0 is
  // accepted.
  if (Number.isNaN(netPay)) throw badRequest('An amount is missing.');
  if (netPay < 0) throw badRequest('Deductions and taxes are more than the earnings.');
  return { earnings: linesOf(earnings), deductions: linesOf(deductions), taxes: taxLinesOf(taxes) };
}
