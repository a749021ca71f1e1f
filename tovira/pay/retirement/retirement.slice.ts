/*
 * Holds the plans and the chosen company, and derives from them what the pages show. Loads replace
 * the whole answer; the actions for a change have no case in the reducer, so changed values arrive
 * with the next load. The selectors narrow the answer to one company, and the finders below pick a
 * single plan by its id, either the one to show or the one that a change reaches.
 */
import { withPayload } from '@frame/contracts';
import { failed, loaded, loading, notLoaded, type Loadable } from '@frame/state/loadable';
import { createAction, createReducer, createSelector, on, props, type Action } from '@ngrx/store';
import { isoDay } from '@tovira/ui/formats/local-days';
import { getPayFeatureState } from '../store/pay-state';
import type { ContributionChange, RetirementAnswer } from './retirement-api';

/**
 * Not unique: the plans of two years may share both fields, so a finder has to choose among the
 * matches.
 */
export interface RetirementPlanId {
  deductionCode: string;
  companyId: string;
}

export const LoadRetirementPlans = createAction('[Retirement] Load');
export const LoadRetirementPlansSuccess = createAction(
  '[Retirement] Load Success',
  props<{ answer: RetirementAnswer }>(),
);
export const LoadRetirementPlansFail = createAction('[Retirement] Load Fail', props<{ error: unknown }>());
export const SelectRetirementCompany = createAction('[Retirement] Select Company', props<{ companyId: string }>());
/**
 * Carries the values that were shown as well as those entered, because the effect compares against
 * both.
 */
export const ChangeContribution = createAction(
  '[Retirement] Change Contribution',
  props<{ id: RetirementPlanId; shown: ContributionChange; entered: ContributionChange }>(),
);
/** Applied, or waiting for approval. */
export const ChangeContributionAccepted = createAction(
  '[Retirement] Change Contribution Accepted',
  props<{ write: Action }>(),
);
export const ChangeContributionFail = createAction(
  '[Retirement] Change Contribution Fail',
  withPayload<{ write: Action; error: unknown }>(),
);

interface RetirementState {
  plans: Loadable<RetirementAnswer>;
  /**
   * Null until the user chooses. Loads leave it alone, so the choice outlasts a reload.
   */
  chosenCompanyId: string | null;
}

/**
 * Starts with empty lists, so that the selectors can read the value before the first load.
 */
export const retirementReducer = createReducer<RetirementState>(
  { plans: notLoaded({ companies: [], plans: [], totalsPerCompany: [] }), chosenCompanyId: null },
  on(LoadRetirementPlans, state => ({ ...state, plans: loading(state.plans) })),
  on(LoadRetirementPlansSuccess, (state, { answer }) => ({
    ...state,
    plans: loaded(answer),
  })),
  on(LoadRetirementPlansFail, (state, { error }) => ({ ...state, plans: failed(state.plans, error) })),
  on(SelectRetirementCompany, (state, { companyId }) => ({ ...state, chosenCompanyId: companyId })),
);

const getSlice = createSelector(getPayFeatureState, ({ retirement }) => retirement);

export const getRetirementLoad = createSelector(getSlice, ({ plans }) => plans);
/** The first one with a plan until the user chooses. */
export const getRetirementCompanyId = createSelector(getSlice, ({ plans: { value }, chosenCompanyId }) => {
  // If C1 has no plan and C2 has one, C2 is taken; if no company has a plan, it's C1; without
  // companies the id is undefined.
  const withPlan = value.companies.find(({ id }) => value.plans.some(({ companyId }) => companyId === id));
  return chosenCompanyId ?? (withPlan ?? value.companies.at(0))?.id;
});
/**
 * An undefined id matches no plan and gives an empty list.
 */
export const getFilteredPlans = createSelector(getRetirementLoad, getRetirementCompanyId, ({ value }, id) =>
  value.plans.filter(({ companyId }) => companyId === id),
);
export const getFilteredTotals = createSelector(getRetirementLoad, getRetirementCompanyId, ({ value }, id) =>
  value.totalsPerCompany.find(({ companyId }) => companyId === id),
);

/**
 * `filter` makes a new array but keeps the plan objects, so results can be compared by identity
 * and the array sorted without touching the store.
 */
const withId = ({ plans }: RetirementAnswer, { deductionCode, companyId }: RetirementPlanId) =>
  plans.filter(one => one.deductionCode === deductionCode && one.companyId === companyId);

/** @param from the plan's first day, because the plans of two years may have the same code */
export const findPlan = (answer: RetirementAnswer, id: RetirementPlanId, from: string | null) => {
  const plans = withId(answer, id);
  // A `from` that is null or matches no start day falls back to the first plan with the id.
  return plans.find(({ deductionStartDate }) => deductionStartDate === from) ?? plans.at(0);
};

/** The plan that a change reaches, which names only the code: of two years' plans, the present one. */
export const findPresentPlan = (answer: RetirementAnswer, id: RetirementPlanId) => {
  const plans = withId(answer, id).filter(({ inactive }) => !inactive);
  // Days written as "YYYY-MM-DD" sort as text in the order of time, and a plan that starts today
  // counts as begun.
  const begun = plans.filter(({ deductionStartDate }) => deductionStartDate <= isoDay());
  // Sorted with the latest start first: on 2025-06-10, of plans starting on January 1 of 2024,
  // 2025 and 2026, the first two have begun and that of 2025 is taken. If none has begun, the
  // first active plan is used; if all are inactive, the result is undefined.
  return begun.sort((a, b) => b.deductionStartDate.localeCompare(a.deductionStartDate)).at(0) ?? plans.at(0);
};
