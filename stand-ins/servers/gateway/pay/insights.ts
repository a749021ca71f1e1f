import type { Company } from '@stand-ins/records';
import type { PayCurrency, PayInsight } from '@tovira/pay/statements/pay-statements-api';
import type { Statement } from './payroll';
import { cents } from './tax-rules';

export const money = (amount: number, { cultureIsoCode, currencyCode }: PayCurrency) =>
  amount.toLocaleString(cultureIsoCode!, { style: 'currency', currency: currencyCode! });

/** Unusual items on a pay statement. */
export function insightsOf({ alias }: Company, statement: Statement, previous?: Statement): PayInsight[] {
  const earning = (code: string) => statement.details.earnings.find(item => item.code === code && item.amount > 0);
  const change = cents(statement.netPay - (previous ?? statement).netPay);
  const [bonus, holiday, timeOff] = [earning('BON'), earning('HOL'), earning('PTO')];
  return [
    change !== 0 && {
      title: change > 0 ? 'Your net pay went up' : 'Your net pay went down',
      message: `It is <strong>${money(Math.abs(change), statement)}</strong> ${change > 0 ? 'more' : 'less'} than last time. Questions? <a href="mailto:payroll@${alias}.example">Write to payroll</a>.`,
    },
    bonus && {
      title: 'This pay includes your annual bonus',
      message: `The bonus is <strong>${money(bonus.amount, statement)}</strong> before taxes.`,
    },
    holiday && {
      title: 'You were paid for a holiday',
      message: `<strong>${holiday.hours} hours</strong> were paid as holiday pay. See the <a href="https://handbook.${alias}.example/holidays">company holidays</a>.`,
    },
    timeOff && {
      title: 'You used paid time off',
      message: `<strong>${timeOff.hours} hours</strong> were taken from your balances and paid at your usual rate.`,
    },
  ].filter(insight => !!insight);
}
