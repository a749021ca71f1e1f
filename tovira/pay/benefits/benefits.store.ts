/*
 * Defines the actions, reducer and selectors for benefit summaries, with the table's `ids` and
 * `entities` lying directly in the state next to the loading mark, the error and the chosen
 * company. A load action sets the mark and clears the error; success stores rows through
 * `withSummaries`, and failure keeps the rows already held. The selectors narrow the state down to
 * one company and then to one benefit.
 */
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
export const LoadBenefitsFail = createAction('[Benefits API] Load Fail', props<{ error: unknown }>());
/**
 * Carries no company id; the reducer just ends the loading and leaves the error as it was.
 */
export const BenefitsCompanyNotFound = createAction('[Benefits API] Company Not Found');
/**
 * Changes no state here, as the reducer has no case for it.
 */
export const ShowBenefitsCompanySelector = createAction('[Benefits] Show Company Selector');
/**
 * Records the choice without touching the rows, so the chosen company's summary may still be
 * absent.
 */
export const BenefitsCompanyChosen = createAction('[Benefits] Company Chosen', props<{ companyId: string }>());

/**
 * As a table itself, the state can be handed whole to `upsert` and `rowsOf`.
 */
export interface CompanySummariesState extends Table<BenefitCompanySummary> {
  loading: boolean;
  error: unknown;
  chosenCompanyId: string | null;
}

export interface BenefitsState {
  companySummaries: CompanySummariesState;
}

/**
 * Loading is true before the first request, which keeps an untouched table distinct from one
 * loaded empty.
 */
const initialState: CompanySummariesState = { ...emptyTable(), loading: true, error: null, chosenCompanyId: null };
/**
 * Every successful load ends here, which is why the loading mark and an old error are cleared in
 * this one place. Rows are keyed by `companyId`, so a summary takes the place of an earlier one
 * for the same company.
 */
const withSummaries = (state: CompanySummariesState, summaries: BenefitCompanySummary[]): CompanySummariesState =>
  upsert({ ...state, loading: false, error: null }, summaries, ({ companyId }) => companyId);

/**
 * A full list first spreads an empty table over the state, so companies absent from the answer
 * disappear while `chosenCompanyId` stays. A single company is merged: with A and B held, a new B
 * leaves A in place.
 */
export const benefitsReducers: ActionReducerMap<BenefitsState> = {
  companySummaries: createReducer(
    initialState,
    on(LoadBenefitsSummaries, LoadCompanyBenefits, (state): CompanySummariesState => ({
      ...state,
      loading: true,
      error: null,
    })),
    on(LoadBenefitsSummariesSuccess, (state, { summaries }) =>
      withSummaries({ ...state, ...emptyTable<BenefitCompanySummary>() }, summaries),
    ),
    on(LoadCompanyBenefitsSuccess, (state, { summary }) => withSummaries(state, [summary])),
    on(LoadBenefitsFail, (state, { error }): CompanySummariesState => ({ ...state, loading: false, error })),
    on(BenefitsCompanyNotFound, (state): CompanySummariesState => ({ ...state, loading: false })),
    on(BenefitsCompanyChosen, (state, { companyId }): CompanySummariesState => ({
      ...state,
      chosenCompanyId: companyId,
    })),
  ),
};

/**
 * Finds the state under the feature name 'benefits', so it must be registered under that name.
 */
export const getBenefitsCompanySummaries = createSelector(
  createFeatureSelector<BenefitsState>('benefits'),
  state => state.companySummaries,
);
export const getBenefitsLoading = createSelector(getBenefitsCompanySummaries, ({ loading }) => loading);
export const getBenefitsError = createSelector(getBenefitsCompanySummaries, ({ error }) => error);
/**
 * Counts the companies held in the table, including those whose `benefits` is empty.
 */
export const getBenefitsCompanyCount = createSelector(getBenefitsCompanySummaries, ({ ids }) => ids.length);
/**
 * One company with at least one benefit is enough; a missing or empty list counts as none.
 */
export const getHasSomeBenefits = createSelector(getBenefitsCompanySummaries, state =>
  rowsOf<BenefitCompanySummary, string>(state).some(({ benefits }) => !!benefits?.length),
);

/** The company whose benefits are listed: the user's own until they choose another. */
export const getBenefitsCompanyId = createSelector(
  getBenefitsCompanySummaries,
  selectMyCoid,
  ({ chosenCompanyId, ids }, own) => chosenCompanyId ?? own ?? ids.at(0),
);
/**
 * The company id can be known before its summary has arrived, and the result is undefined until
 * then.
 */
export const getListedBenefitSummary = createSelector(
  getBenefitsCompanySummaries,
  getBenefitsCompanyId,
  ({ entities }, companyId) => (companyId ? entities[companyId] : undefined),
);

/**
 * Builds a new selector on each call; its memory helps only if the caller keeps it.
 */
export const getBenefitCompanySummary = ({ companyId }: { companyId: string }) =>
  createSelector(getBenefitsCompanySummaries, ({ entities }) => entities[companyId]);

/**
 * Codes are compared strictly as strings, and of several benefits with the same code the first is
 * returned. The array check yields undefined both for a company that isn't loaded and for one
 * without a list.
 */
export const getBenefitByDeductionCode = ({ companyId, deductionCode }: { companyId: string; deductionCode: string }) =>
  createSelector(getBenefitCompanySummary({ companyId }), summary =>
    Array.isArray(summary?.benefits)
      ? summary.benefits.find(benefit => benefit.deductionCode === deductionCode)
      : undefined,
  );
