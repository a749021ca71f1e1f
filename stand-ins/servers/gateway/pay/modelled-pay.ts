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
import { cents, type Elections, type FilingStatus, incomeTax, sumOf, type TaxedPay, taxesOn } from './tax-rules';
import { electionsOf as signedElectionsOf } from './withholding';
import { EARLIER_HOME_FORM, HOME_STATE, PLACES, WORK_STATES } from './work-states';

const BENEFIT = { code: 'S125', description: 'Benefit before tax' };
const RETIREMENT = { code: '401K', description: 'Retirement plan before tax' };
export const TAX_CATEGORIES = [newDeduction(0).taxCategory, BENEFIT, RETIREMENT];

const PERIODS_A_YEAR = { W: 52, B: 26, S: 24, M: 12 };
const SUPPLEMENTAL_RATE = 0.22;
const STATUSES: Partial<Record<string, FilingStatus>> = { M: 'married', H: 'headOfHousehold' };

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
  const statement = payroll.statements.find(
    ({ details }) => !paidOf(details.earnings).some(({ code }) => code === 'BON'),
  );
  if (!statement) return null;
  const [earnings, deductions] = [paidOf(statement.details.earnings), paidOf(statement.details.deductions)];
  const { federal, state, hasOutdatedStateForm } = signedElectionsOf(payroll.company, payroll.person);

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
    const percent = setup && amountOf(setup, sumOf(earnings)) === amount ? setup.percent : undefined;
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
      stateAbbreviation: HOME_STATE,
      stateTaxSettings: state,
      localTaxes: [],
    },
  };
}

const electionsOf = (w4: Partial<FederalTaxSettings>): Elections => ({
  filingStatus: STATUSES[w4.filingStatus?.[0] ?? ''],
  multipleJobs: w4.filingStatus?.endsWith('2'),
  exempt: w4.exemptFromIncomeTax,
  allowances: w4.allowances,
  credits: w4.dependentAmount,
  otherIncome: w4.otherIncome,
  deductions: w4.deductionAmount,
  extraPerPay: w4.additionalWithholding,
});

function stateElectionsOf({ stateTaxSettings: own, federalTaxSettings }: ModelledPayStatement): Elections {
  // Credits and extra withholding are amounts of federal tax.
  if (!own || own.useFederalElections) return { ...electionsOf(federalTaxSettings ?? {}), credits: 0, extraPerPay: 0 };
  if (own.w4Elections) return electionsOf(own.w4Elections);
  return {
    filingStatus: STATUSES[own.filingStatus ?? ''],
    exempt: own.exempt,
    allowances: (own.totalAllowancesClaimed ?? 0) + (own.allowances ?? 0),
    extraPerPay: own.additionalWithholding ?? 0,
  };
}

export function calculate(model: ModelledPayStatement): CalculatedPayStatement {
  const workState = WORK_STATES.get(model.stateAbbreviation);
  if (!workState) throw badRequest('Your company does not withhold in this state.');
  const earnings = model.earnings.map(row => ({
    ...row,
    name: row.description,
    amount: cents(row.payType === EarningPayType.FlatAmount ? row.flatAmount : row.hours * row.payRate),
  }));
  const gross = sumOf(earnings);
  const deductions = model.deductions.map(row => ({
    ...row,
    name: row.description,
    amount: cents(row.payType === DeductionPayType.PERCENT ? gross * row.rateOrPct : row.flatAmount),
  }));
  const preTax = sumOf(
    deductions.filter(({ taxCategory }) => [BENEFIT.code, RETIREMENT.code].includes(taxCategory?.code ?? '')),
  );
  const w4: Partial<FederalTaxSettings> = model.federalTaxSettings ?? {};
  const [federal, state] = [electionsOf(w4), stateElectionsOf(model)];
  const payOf = (counts: (earning: Earning) => boolean): TaxedPay => ({
    country: 'USA',
    gross: Math.max(0, sumOf(earnings.filter(counts))),
    preTax,
    periodsAYear: PERIODS_A_YEAR[model.payFrequency],
    federal,
    state,
  });
  const taxOn = (code: string, counts: (earning: Earning) => boolean) =>
    taxesOn(payOf(counts)).find(tax => tax.code === code)!;

  const onWages = taxOn('FIT', row => !row.exemptFromFIT && !row.isSupplementalWages);
  const supplemental = federal.exempt ? 0 : payOf(row => !row.exemptFromFIT && row.isSupplementalWages).gross;
  const taxes = [
    { ...onWages, amount: cents(onWages.amount + supplemental * SUPPLEMENTAL_RATE) },
    taxOn('SOC', row => !row.exemptFromSOC && !w4.socTaxExempt),
    taxOn('MED', row => !row.exemptFromMED && !w4.medicareTaxExempt),
  ];
  if (model.stateAbbreviation === HOME_STATE) taxes.push(taxOn('SIT', row => !row.exemptFromState));
  if (workState.tax) {
    const [taxFree, rate] = workState.tax;
    taxes.push({
      code: 'SIT',
      name: `${workState.name} income tax`,
      amount: incomeTax(
        payOf(row => !row.exemptFromState),
        state,
        taxFree,
        [[0, rate]],
      ),
    });
  }
  const offered = PLACES.filter(place => place.state === model.stateAbbreviation).flatMap(({ groups }) =>
    Object.values(groups).flat(),
  );
  for (const { taxCode } of model.localTaxes) {
    const local = offered.find(tax => tax.taxCode === taxCode);
    if (!local) throw badRequest('A local tax does not belong to the work state.');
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
  if (Number.isNaN(netPay)) throw badRequest('An amount is missing.');
  if (netPay < 0) throw badRequest('Deductions and taxes are more than the earnings.');
  return { earnings: linesOf(earnings), deductions: linesOf(deductions), taxes: taxLinesOf(taxes) };
}
