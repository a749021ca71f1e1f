/*
 * Holds the benefit summaries of the user's companies in one table keyed by company id, together
 * with the loading state, the last error and the chosen company. Load actions mark the table as
 * loading, and their results either replace its rows or merge into them. The selectors build on
 * each other: first the feature state, then the company to list, then its summary and a single
 * benefit.
 */
import { failed, loaded, loading, notLoaded, type Loadable } from '@frame/state/loadable';
import {
  createAction,
  createFeatureSelector,
  createReducer,
  createSelector,
  on,
  props,
  type ActionReducerMap,
} from '@ngrx/store';
import { selectMyCoid } from '@tovira/core/people';
import { emptyTable, rowsOf, upsert, type Table } from '@tovira/core/state/table';
import type { BenefitCompanySummary } from './benefits-api';

export const LoadBenefitsSummaries = createAction('[Benefits] Load Summaries');
export const LoadBenefitsSummariesSuccess = createAction(
  '[Benefits API] Load Summaries Success',
  props<{ summaries: BenefitCompanySummary[] }>(),
);
export const LoadCompanyBenefits = createAction('[Benefits] Load Company Benefits', props<{ companyId: string }>());
export const LoadCompanyBenefitsSuccess = createAction(
  '[Benefits API] Load Company Benefits Success',
  props<{ summary: BenefitCompanySummary }>(),
);
/**
 * Shared by both kinds of load, as they share one loading mark and one error.
 */
export const LoadBenefitsFail = createAction('[Benefits API] Load Fail', props<{ error: unknown }>());
/**
 * Kept apart from `LoadBenefitsFail` so that the reducer can end the loading without recording an
 * error for a page that is about to be left.
 */
export const BenefitsCompanyNotFound = createAction('[Benefits API] Company Not Found', props<{ companyId: string }>());
export const ShowBenefitsCompanySelector = createAction('[Benefits] Show Company Selector');
export const BenefitsCompanyChosen = createAction('[Benefits] Company Chosen', props<{ companyId: string }>());

/**
 * The choice sits beside the loaded value, not in it, so new rows don't reset it.
 */
interface CompanySummariesState extends Loadable<Table<BenefitCompanySummary>> {
  chosenCompanyId: string | null;
}

export interface BenefitsState {
  companySummaries: CompanySummariesState;
}

/**
 * Serves both as the initial value and as the base on which a full list is built.
 */
const NO_SUMMARIES: Table<BenefitCompanySummary> = emptyTable();

/**
 * `held` decides what survives. With A and B held, a new B merged into `state.value` leaves A
 * alone, but a full list of just A built on `NO_SUMMARIES` drops B.
 */
const withSummaries = (
  state: CompanySummariesState,
  held: Table<BenefitCompanySummary>,
  summaries: BenefitCompanySummary[],
): CompanySummariesState => ({ ...state, ...loaded(upsert(held, summaries, ({ companyId }) => companyId)) });

/**
 * Starts out as loading, before any request, so that the first view isn't mistaken for an empty
 * result.
 */
export const benefitsReducers: ActionReducerMap<BenefitsState> = {
  companySummaries: createReducer<CompanySummariesState>(
    { ...loading(notLoaded(NO_SUMMARIES)), chosenCompanyId: null },
    on(LoadBenefitsSummaries, LoadCompanyBenefits, state => loading(state)),
    on(LoadBenefitsSummariesSuccess, (state, { summaries }) => withSummaries(state, NO_SUMMARIES, summaries)),
    on(LoadCompanyBenefitsSuccess, (state, { summary }) => withSummaries(state, state.value, [summary])),
    on(LoadBenefitsFail, (state, { error }) => failed(state, error)),
    on(BenefitsCompanyNotFound, state => ({ ...state, loading: false })),
    on(BenefitsCompanyChosen, (state, { companyId }) => ({ ...state, chosenCompanyId: companyId })),
  ),
};

/**
 * The name must equal the one given to `provideState` in `provideBenefits`.
 */
export const getBenefitsCompanySummaries = createSelector(
  createFeatureSelector<BenefitsState>('benefits'),
  state => state.companySummaries,
);
export const getBenefitsLoading = createSelector(getBenefitsCompanySummaries, ({ loading }) => loading);
export const getBenefitsError = createSelector(getBenefitsCompanySummaries, ({ error }) => error);
/** How many of the user's companies have benefits. @public */
export const getBenefitsCompanyCount = createSelector(getBenefitsCompanySummaries, ({ value }) => value.ids.length);
/**
 * A company whose `benefits` is missing or empty doesn't count.
 */
export const getHasSomeBenefits = createSelector(getBenefitsCompanySummaries, ({ value }) =>
  rowsOf(value).some(({ benefits }) => !!benefits?.length),
);

/** The company whose benefits are listed: the user's own until they choose another. */
export const getBenefitsCompanyId = createSelector(
  getBenefitsCompanySummaries,
  selectMyCoid,
  ({ chosenCompanyId, value }, own) => chosenCompanyId ?? own ?? value.ids.at(0),
);
/**
 * Undefined while no company is known, and also when the company's summary isn't in the table yet.
 */
export const getListedBenefitSummary = createSelector(
  getBenefitsCompanySummaries,
  getBenefitsCompanyId,
  ({ value }, companyId) => (companyId ? value.entities[companyId] : undefined),
);

/**
 * Each call creates a selector with its own memory, so keep the returned one rather than calling
 * this again for every read.
 */
export const getBenefitCompanySummary = ({ companyId }: { companyId: string }) =>
  createSelector(getBenefitsCompanySummaries, ({ value }) => value.entities[companyId]);

/** @param coverageStart tells the plans of two years apart, which may have the same code */
export const getBenefitByDeductionCode = (id: {
  companyId: string;
  /**
   * Compared as text, so a code that arrives as the number 100 still matches '100'.
   */
  deductionCode: string;
  coverageStart?: string | null;
}) =>
  createSelector(getBenefitCompanySummary({ companyId: id.companyId }), summary => {
    // A missing summary, or `benefits` that isn't an array, counts as an empty list.
    const benefits = Array.isArray(summary?.benefits) ? summary.benefits : [];
    const withCode = benefits.filter(({ deductionCode }) => String(deductionCode) === id.deductionCode);
    // An exact start wins, otherwise the first plan with the code. Given two plans 100 starting
    // 2024-01-01 and 2025-01-01, asking for the latter finds the second, and an unknown start
    // finds the first.
    return withCode.find(({ coverageStart }) => coverageStart === id.coverageStart) ?? withCode.at(0);
  });
