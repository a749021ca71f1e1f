/*
 * Checks the rules on goals and on changeable contributions with plain objects, without Angular.
 * The objects hold just the fields that each rule reads, hence the casts.
 */
import { expect, test } from 'vitest';
import { ContributionGoalRule, ContributionType, type RetirementPlan } from './retirement-api';
import { canChangeContribution, hasContributionGoal, isAmountContributionWithGoal } from './retirement-rules';

const { YEARLY, MONTHLY } = ContributionGoalRule;

// Zero means "no goal" for the yearly rule alone. The last row shows where the two functions
// differ: without a rule there is no goal, yet the amount check still says true.
test.each([
  [YEARLY, 0, false, false],
  [YEARLY, 100, true, true],
  [MONTHLY, 0, true, true],
  [null, 100, false, true],
])('the goal rule %s with the amount %d', (eeGoalRule, eeMaxGoalAmt, hasGoal, isAmountWithGoal) => {
  expect(hasContributionGoal({ eeGoalRule, eeMaxGoalAmt } as RetirementPlan)).toBe(hasGoal);
  expect(isAmountContributionWithGoal(ContributionType.AMOUNT, eeGoalRule, eeMaxGoalAmt)).toBe(isAmountWithGoal);
});

test('a contribution that varies cannot be changed', () => {
  const plan = { eeUseEeRate: true, eePayPerContributionType: ContributionType.NONE } as RetirementPlan;
  expect(canChangeContribution(plan)).toBe(false);
  // The same plan with a rate instead of no type passes, so the type alone made the difference.
  expect(canChangeContribution({ ...plan, eePayPerContributionType: ContributionType.RATE })).toBe(true);
});
