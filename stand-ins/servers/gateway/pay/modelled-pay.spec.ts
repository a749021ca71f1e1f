/*
 * Checks that a model starts from the real pay and that changes move the result by a known amount.
 * `settingsOf` derives one setting for each payroll of a demo user; the tests then calculate it
 * unchanged, after a newly signed W-4, or with some fields replaced.
 */
import { COMPANIES, demoUser, today } from '@stand-ins/records';
import type { ModelledPayStatement } from '@tovira/pay/model-my-pay/model-my-pay-api';
import { takeHomePayOf } from '@tovira/pay/model-my-pay/results/totals';
import { newDeduction, newEarning } from '@tovira/pay/model-my-pay/rows/new-rows';
import { calculate, lastRegularPayOf } from './modelled-pay';
import { payrollsOf } from './payroll';
import { formsOf, withholdingFileOf } from './withholding';
import { PLACES } from './work-states';

/**
 * Works on its own copy of the companies, so that changes to the records in one test do not reach
 * another. The `!` relies on each payroll having a statement without a bonus.
 */
function settingsOf(userName: string) {
  const { company, user } = demoUser(structuredClone([...COMPANIES]), userName);
  return payrollsOf(company, user).map(payroll => lastRegularPayOf(payroll)!);
}

test.each(['zoe.marchetti', 'jose.alvarez', 'owen.castellanos', 'gwen.thackeray'])(
  'the unchanged pay of %s comes out as it was paid',
  name => {
    // Compares the lines one by one, with their order and descriptions, so two errors that cancel
    // out in the net pay still fail.
    for (const { payStatement, paid } of settingsOf(name)) expect(calculate(payStatement)).toEqual(paid);
  },
);

test('a new W-4 replaces the elections of the old form', () => {
  const { company, user } = demoUser(structuredClone([...COMPANIES]), 'jose.alvarez');
  // A function, because the settings have to be derived again after the submission is added.
  const federal = () => lastRegularPayOf(payrollsOf(company, user)[0])!.payStatement.federalTaxSettings;
  expect(federal()).toMatchObject({ filingStatus: 'S', has2020FederalW4: false });
  // Goes to the front of the submissions. The form holds text, so the test also covers conversion:
  // `25,50` with a decimal comma has to become 25.5.
  withholdingFileOf(company, user).submissions.unshift({
    id: 'new',
    form: formsOf(company)[0],
    data: { filingStatus: 'Married filing jointly', dependentAmount: '2600', additionalAmount: '25,50' },
    day: today(),
  });
  expect(federal()).toMatchObject({
    filingStatus: 'M',
    has2020FederalW4: true,
    dependentAmount: 2600,
    additionalWithholding: 25.5,
  });
});

test('changes affect the take-home pay', () => {
  const [{ payStatement: last, paid }] = settingsOf('jose.alvarez');
  // Positive when the change leaves the person with more. A changed field replaces the whole old
  // one, which is why the lists below repeat the old rows.
  const gain = (change: Partial<ModelledPayStatement>) =>
    takeHomePayOf(calculate({ ...last, ...change })) - takeHomePayOf(paid);
  // Deductions are fixed at their paid amounts below, or a percentage of the gross would grow with
  // the bonus. Of the 1000, 22% goes to federal tax, 6.2% to social security and 1.45% to
  // Medicare, which leaves 703.50.
  const bonus = { ...newEarning(9), flatAmount: 1000, isSupplementalWages: true, exemptFromState: true };
  expect(
    gain({
      earnings: [...last.earnings, bonus],
      deductions: last.deductions.map(row => ({
        ...newDeduction(0),
        taxCategory: row.taxCategory,
        flatAmount: row.calculatedAmount,
      })),
    }),
  ).toBeCloseTo(1000 * (1 - 0.22 - 0.062 - 0.0145), 1);
  // The new row has no pre-tax category, so the taxes stay the same and the full 40 is lost.
  expect(gain({ deductions: [...last.deductions, { ...newDeduction(9), flatAmount: 40 }] })).toBeCloseTo(-40);
  // A yearly credit of 2600 spread over 26 pays is 100 for each.
  expect(gain({ federalTaxSettings: { ...last.federalTaxSettings!, dependentAmount: 2600 } })).toBeCloseTo(100, 1);
  // Texas has no income tax, so the gain is the whole state tax, which is the last tax line.
  expect(gain({ stateAbbreviation: 'TX' })).toBeCloseTo(paid.taxes.at(-1)!.calculatedAmount);
  expect(gain({ localTaxes: Object.values(PLACES[0].groups)[0].slice(0, 1) })).toBeLessThan(0);
  expect(() => gain({ earnings: [] })).toThrow('more than the earnings');
});
