import { memberOf, type MaybeEmpty } from '@frame/http/lenient-reading';
import {
  StateTaxInputType,
  type CalculatedPayStatement,
  type LastRegularPaySetting,
  type StateTaxInfoSetup,
} from '../model-my-pay-api';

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

export const readLastRegularPay = (answer: LastRegularPaySetting): LastRegularPaySetting => ({
  ...answer,
  paid: readCalculated(answer.paid),
  outdatedStateForm: answer.outdatedStateForm && readStateTaxInfo(answer.outdatedStateForm),
  payStatement: {
    ...answer.payStatement,
    earnings: answer.payStatement.earnings ?? [],
    deductions: answer.payStatement.deductions ?? [],
    localTaxes: answer.payStatement.localTaxes ?? [],
  },
});
