/*
 * Turns a pay statement into short notices for its reader. `insightsOf` compares the net pay with
 * that of the previous statement and looks for earnings with certain codes, then drops the notices
 * that do not apply. The messages hold HTML, and their amounts come from `money`, which reads
 * culture and currency from the statement itself.
 */
import type { Company, Person } from '@stand-ins/records';
import type {
  PayCurrency,
  PayInsight,
  PayStatementAnswer,
  PayStatementDetails,
} from '@tovira/pay/statements/pay-statements-api';
import { cultureOf, inLanguageOf } from '../../reader-language';
import { cents } from './tax-rules';

export type Statement = PayStatementAnswer & {
  beginPayPeriod: string;
  endPayPeriod: string;
  details: PayStatementDetails;
};

/**
 * Keyed by the country of the company. `payCultureOf` keeps the language part of the reader's
 * culture and adds this region, so a culture of `es-MX` becomes `es-US` in a USA company.
 */
const REGIONS = { USA: 'US', CAN: 'CA', GBR: 'GB' };

/** The reader's language as it is written in the company's country. */
export const payCultureOf = (reader: Pick<Person, 'language'>, { country }: Company) =>
  `${cultureOf(reader).split('-')[0]}-${REGIONS[country]}`;

/**
 * Both codes have to be set: the `!` only quiets the type checker, and `toLocaleString` throws
 * when the currency style comes without a currency.
 */
export const money = (amount: number, { cultureIsoCode, currencyCode }: PayCurrency) =>
  amount.toLocaleString(cultureIsoCode!, { style: 'currency', currency: currencyCode! });

/** Unusual items on a pay statement. */
export function insightsOf(
  reader: Person,
  { alias }: Company,
  statement: Statement,
  previous?: Statement,
): PayInsight[] {
  const say = (text: string, values: Record<string, string | number> = {}) => inLanguageOf(reader, text, values);
  // A line with an amount of 0 or less does not count, so a code that is merely listed on the
  // statement gives no notice.
  const earning = (code: string) => statement.details.earnings.find(item => item.code === code && item.amount > 0);
  // Without an earlier statement the pay is compared with itself, which gives 0 and no notice.
  // With 1500 now and 1450 before, the change is 50: the sign picks the wording, and the amount is
  // shown without it.
  const change = cents(statement.netPay - (previous ?? statement).netPay);
  const [bonus, holiday, timeOff] = [earning('BON'), earning('HOL'), earning('PTO')];
  // An entry is either a notice or a falsy value, which the filter at the end removes. The order
  // here is the order of the result.
  return [
    change !== 0 && {
      title: change > 0 ? 'Your net pay went up' : 'Your net pay went down',
      message:
        say(change > 0 ? 'It is {amount} more than last time.' : 'It is {amount} less than last time.', {
          amount: `<strong>${money(Math.abs(change), statement)}</strong>`,
        }) + ` ${say('Questions?')} <a href="mailto:payroll@${alias}.example">${say('Write to payroll')}</a>.`,
    },
    bonus && {
      title: 'This pay includes your annual bonus',
      message: say('The bonus is {amount} before taxes.', {
        amount: `<strong>${money(bonus.amount, statement)}</strong>`,
      }),
    },
    holiday && {
      title: 'You were paid for a holiday',
      message: say('{hours} hours were paid as holiday pay. See the {link}.', {
        hours: holiday.hours!,
        link: `<a href="https://handbook.${alias}.example/holidays">${say('company holidays')}</a>`,
      }),
    },
    timeOff && {
      title: 'You used paid time off',
      message: say('{hours} hours were taken from your balances and paid at your usual rate.', {
        hours: timeOff.hours!,
      }),
    },
  ].filter(insight => !!insight);
}
