import { ContributionGoalRule, ContributionType, type RetirementPlan } from './retirement-api';

export const CANADA = 'CAN';
export const MEDIUM_DATE = 'MMM d, y';
export const ALWAYS_TWO_DECIMAL_PLACES = '1.2-2';
export const ALWAYS_FOUR_DECIMAL_PLACES = '1.4-4';

const GOAL_RULES: readonly (ContributionGoalRule | null)[] = Object.values(ContributionGoalRule);

/** A yearly goal of zero means that there is no goal: contributions go on. */
export const isYearlyGoalOfZero = (rule: ContributionGoalRule | null, amount: number | null | undefined) =>
  rule === ContributionGoalRule.YEARLY && amount === 0;

/** Whether a contribution is a fixed amount that needs a goal. @public */
export const isAmountContributionWithGoal = (
  type: ContributionType,
  rule: ContributionGoalRule | null,
  amount: number,
) => type === ContributionType.AMOUNT && !isYearlyGoalOfZero(rule, amount);

export const hasGoalRule = ({ eeGoalRule }: RetirementPlan) => GOAL_RULES.includes(eeGoalRule);

export const hasContributionGoal = (plan: RetirementPlan) =>
  hasGoalRule(plan) && typeof plan.eeMaxGoalAmt === 'number' && !isYearlyGoalOfZero(plan.eeGoalRule, plan.eeMaxGoalAmt);

export const canChangeContribution = (plan: RetirementPlan) =>
  (plan.eeUseEeRate || plan.eeUseEeRule) && plan.eePayPerContributionType !== ContributionType.NONE;

/** The employee can change its contribution or its goal. */
export const isEditable = (plan: RetirementPlan) =>
  !plan.inactive && (canChangeContribution(plan) || hasGoalRule(plan));

export const hasEmployerContributions = (plan: RetirementPlan) =>
  plan.erPayPerContributionAmt !== 0 || plan.erYtdContributionAmt !== 0;
