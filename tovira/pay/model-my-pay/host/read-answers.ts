/*
 * Fills the gaps in server answers, so that forms and results can go through lists and row fields
 * without checking for null. The last regular pay is put together with the other readers: what was
 * paid goes through the one for calculated pay, an outdated state form through the one for state
 * tax inputs. Its earnings and deductions are completed from the rows that the form makes for new
 * ones.
 */
import { memberOf, type MaybeEmpty } from '@frame/http/lenient-reading';
import {
  StateTaxInputType,
  type CalculatedPayStatement,
  type Deduction,
  type LastRegularPaySetting,
  type ModelChoices,
  type StateTaxInfoSetup,
} from '../model-my-pay-api';
import { withDays } from '@tovira/ui/formats/with-days';
import { newDeduction, newEarning } from '../rows/new-rows';

/** An input that is neither an amount, a number nor a list is a yes/no question, however the server calls it. */
export const readStateTaxInfo = ({ stateTaxInputs }: MaybeEmpty<StateTaxInfoSetup>): StateTaxInfoSetup => ({
  stateTaxInputs: (stateTaxInputs ?? []).map(one => ({
    ...one,
    type: memberOf(StateTaxInputType, one.type) ?? StateTaxInputType.boolean,
  })),
});

export const readCalculated = (answer: MaybeEmpty<CalculatedPayStatement>): CalculatedPayStatement => ({
  earnings: answer.earnings ?? [],
  deductions: answer.deductions ?? [],
  taxes: answer.taxes ?? [],
});

/** The record with a value for each field that the form needs. All others stay as they came. */
const withFields = <Row extends object, Fields extends object>(row: Row, fields: Fields): Row & Fields => ({
  ...row,
  ...(Object.fromEntries(
    Object.entries(fields).map(([name, value]) => [name, row[name as keyof Row] ?? value]),
  ) as Fields),
});

/**
 * Leaves `taxCategory` out of the defaults, so that a deduction that came without one stays
 * without it.
 */
const readDeduction = (deduction: Deduction, index: number): Deduction => {
  const { taxCategory: _ofNewOnes, ...fields } = newDeduction(index);
  return withFields(deduction, fields);
};

/**
 * Null, the answer without a body, gives four empty lists.
 */
export const readChoices = (answer: MaybeEmpty<ModelChoices> | null): ModelChoices => ({
  taxCategories: answer?.taxCategories ?? [],
  federalFilingStatuses: answer?.federalFilingStatuses ?? [],
  federal2020FilingStatuses: answer?.federal2020FilingStatuses ?? [],
  states: answer?.states ?? [],
});

/**
 * Needs `paid` and `payStatement` in the answer; only the lists and fields within them may be
 * missing. An earning whose `hours` are null gets those of a new row, while 0 stays 0, since `??`
 * replaces only null and undefined.
 */
export const readLastRegularPay = (answer: LastRegularPaySetting): LastRegularPaySetting => ({
  ...withDays(answer, 'payDate'),
  paid: readCalculated(answer.paid),
  outdatedStateForm: answer.outdatedStateForm && readStateTaxInfo(answer.outdatedStateForm),
  payStatement: {
    ...answer.payStatement,
    earnings: (answer.payStatement.earnings ?? []).map((row, index) => withFields(row, newEarning(index))),
    deductions: (answer.payStatement.deductions ?? []).map(readDeduction),
    localTaxes: answer.payStatement.localTaxes ?? [],
  },
});
