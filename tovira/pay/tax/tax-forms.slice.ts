/*
 * Keeps the tax forms' part of the pay state and the selectors that read it. Each list is a
 * loadable that goes from not loaded through loading to loaded or failed, and PDFs are loadables
 * filed by id. One LoadWithholdingForms sets the current forms, the history and the pending count
 * to loading together, but each then succeeds or fails by itself. The questionnaire is a flat
 * record instead, because its flags follow the frame as well as requests.
 */
import { failed, isAwaited, loaded, loading, notLoaded, type Loadable } from '@frame/state/loadable';
import { combineReducers, createReducer, createSelector, on } from '@ngrx/store';
import { withEntry, type ByKey } from '@tovira/core/state/by-key';
import { getPayFeatureState } from '../store/pay-state';
import {
  TaxType,
  type AvailableForm,
  type WithholdingForm,
  type WithholdingFormQuestionnaire,
  type YearEndForm,
} from './tax-forms-api';
import * as Tax from './tax-forms.actions';

type Pdf = Loadable<ArrayBuffer | null>;

/**
 * One shared constant for PDFs that nobody has asked for. Selectors can return it again and again
 * without the reference changing.
 */
const NO_PDF: Pdf = notLoaded(null);

/**
 * Builds the same reducer for history and year-end PDFs, each with actions of its own. An entry is
 * created on its first action and changed by id alone, so loading one PDF leaves the others as
 * they are. On failure the entry's present state is passed to `failed`, not the empty one.
 */
const pdfsReducer = (
  load: typeof Tax.LoadHistoryPdf | typeof Tax.LoadYearEndFormPdf,
  success: typeof Tax.LoadHistoryPdfSuccess | typeof Tax.LoadYearEndFormPdfSuccess,
  fail: typeof Tax.LoadHistoryPdfFail | typeof Tax.LoadYearEndFormPdfFail,
) =>
  createReducer<ByKey<Pdf>>(
    {},
    // A PDF that is asked for again couldn't be shown, so it goes at once.
    on(load, (state, { payload }) => withEntry(state, payload.id, NO_PDF, () => loading(NO_PDF))),
    on(success, (state, { payload }) => withEntry(state, payload.id, NO_PDF, () => loaded(payload.pdf))),
    on(fail, (state, { payload }) => withEntry(state, payload.id, NO_PDF, pdf => failed(pdf, payload.error))),
  );

/**
 * Serves as the initial state and as the reset for LoadQuestionnaire. `loading` is true from the
 * start, so a page that opens before its request has been dispatched shows no unfinished form.
 */
const noQuestionnaire = {
  questionnaire: null as WithholdingFormQuestionnaire | null,
  /** Until the frame shows the form. */
  loading: true,
  saving: false,
  cancelling: false,
  prefillDataError: null as unknown,
  loadFormError: null as unknown,
  preview: notLoaded<ArrayBuffer | null>(null),
};
type QuestionnaireState = typeof noQuestionnaire;
/**
 * Gives a reducer that merges fixed changes into the state. Cases that need the payload build the
 * changes first and then call the result with `state`, as in `change({ questionnaire: payload
 * })(state)`.
 */
const change = (changes: Partial<QuestionnaireState>) => (state: QuestionnaireState) => ({ ...state, ...changes });

/**
 * A new preview starts from the empty one, so the PDF of earlier answers disappears at once.
 * `cancelling` has no action that clears it except the reset by LoadQuestionnaire.
 */
const questionnaire = createReducer(
  noQuestionnaire,
  on(Tax.LoadQuestionnaire, change(noQuestionnaire)),
  on(Tax.LoadQuestionnaireSuccess, (state, { payload }) => change({ questionnaire: payload })(state)),
  on(Tax.LoadQuestionnaireFail, (state, { payload }) =>
    change({ loading: false, prefillDataError: payload.error })(state),
  ),
  on(Tax.QuestionnaireRendered, change({ loading: false })),
  on(Tax.QuestionnaireRenderFail, (state, { payload }) =>
    change({ loading: false, loadFormError: payload.error })(state),
  ),
  on(Tax.SaveQuestionnaire, change({ saving: true })),
  on(Tax.SaveQuestionnaireEnded, change({ saving: false })),
  on(Tax.CancelQuestionnaire, change({ cancelling: true })),
  on(Tax.LoadWithholdingFormPreviewPdf, change({ preview: loading(noQuestionnaire.preview) })),
  on(Tax.LoadWithholdingFormPreviewPdfSuccess, (state, { payload }) => change({ preview: loaded(payload.pdf) })(state)),
  on(Tax.LoadWithholdingFormPreviewPdfFail, (state, { payload }) =>
    change({ preview: failed(state.preview, payload.error) })(state),
  ),
);

/**
 * The nesting and key names here are what the selectors below read, so the two have to change
 * together. A reload starts from the present state of each list, while a success replaces it
 * whole.
 */
export const taxFormsReducer = combineReducers({
  yearEndTaxForms: combineReducers({
    forms: createReducer(
      notLoaded<YearEndForm[]>([]),
      on(Tax.LoadYearEndForms, state => loading(state)),
      on(Tax.LoadYearEndFormsSuccess, (_, { payload }) => loaded(payload)),
      on(Tax.LoadYearEndFormsFail, (state, { payload }) => failed(state, payload.error)),
    ),
    pdfs: pdfsReducer(Tax.LoadYearEndFormPdf, Tax.LoadYearEndFormPdfSuccess, Tax.LoadYearEndFormPdfFail),
  }),
  withholdingForms: combineReducers({
    current: createReducer(
      notLoaded({ forms: [] as WithholdingForm[], available: [] as AvailableForm[] }),
      on(Tax.LoadWithholdingForms, state => loading(state)),
      on(Tax.LoadCurrentFormsSuccess, (_, { payload }) => loaded(payload)),
      on(Tax.LoadCurrentFormsFail, (state, { payload }) => failed(state, payload.error)),
    ),
    history: combineReducers({
      withholdingFormsHistory: createReducer(
        notLoaded<WithholdingForm[]>([]),
        on(Tax.LoadWithholdingForms, state => loading(state)),
        on(Tax.LoadFormsHistorySuccess, (_, { payload }) => loaded(payload)),
        on(Tax.LoadFormsHistoryFail, (state, { payload }) => failed(state, payload.error)),
      ),
      withholdingFormsHistoryPdf: pdfsReducer(Tax.LoadHistoryPdf, Tax.LoadHistoryPdfSuccess, Tax.LoadHistoryPdfFail),
    }),
    pendingCount: createReducer(
      notLoaded(0),
      on(Tax.LoadWithholdingForms, state => loading(state)),
      on(Tax.LoadPendingCountSuccess, (_, { payload }) => loaded(payload.pending)),
      on(Tax.LoadPendingCountFail, (state, { payload }) => failed(state, payload.error)),
    ),
    questionnaire,
  }),
});

/**
 * State and Province are the two local types that the API service assigns, one for each family, so
 * checking both covers either country.
 */
const hasStateOrProvincial = (forms: readonly { typeOfTax: TaxType }[]) =>
  forms.some(({ typeOfTax }) => typeOfTax === TaxType.State || typeOfTax === TaxType.Province);

export const getTaxFormsState = createSelector(getPayFeatureState, ({ taxForms }) => taxForms);
export const getYearEndForms = createSelector(getTaxFormsState, ({ yearEndTaxForms }) => yearEndTaxForms.forms);
/**
 * Each call makes a new selector with its own memory, so call it once for an id and keep the
 * result. An id without an entry gives NO_PDF, not undefined.
 */
export const getYearEndFormPdf = (id: string) =>
  createSelector(getTaxFormsState, ({ yearEndTaxForms }) => yearEndTaxForms.pdfs[id] ?? NO_PDF);

export const getWithholdingFormsState = createSelector(getTaxFormsState, ({ withholdingForms }) => withholdingForms);
/**
 * Gives the bare number: 0 can mean that nothing is pending or that the count hasn't been loaded
 * yet.
 */
export const getPendingWithholdingFormsCount = createSelector(
  getWithholdingFormsState,
  ({ pendingCount }) => pendingCount.value,
);
export const getQuestionnaireState = createSelector(getWithholdingFormsState, state => state.questionnaire);

/**
 * The whole loadable, for those who need its loading flag and error. The next two selectors take
 * only the lists out of it.
 */
export const getCurrentWithholdingForms = createSelector(getWithholdingFormsState, ({ current }) => current);
export const getAllCurrentWithholdingForms = createSelector(getCurrentWithholdingForms, ({ value }) => value.forms);
export const getAvailableWithholdingForms = createSelector(getCurrentWithholdingForms, ({ value }) => value.available);
/** The current withholding forms for one kind of tax. @public */
export const getCurrentWithholdingFormsByTaxType = (props: { typeOfTax: TaxType }) =>
  createSelector(getAllCurrentWithholdingForms, forms =>
    forms.filter(({ typeOfTax }) => typeOfTax === props.typeOfTax),
  );
/**
 * Counts forms that can still be filled in too: with one Federal form in force and a State form
 * available, the result is true.
 */
export const getHasStateOrProvincialCurrentForms = createSelector(getCurrentWithholdingForms, ({ value }) =>
  hasStateOrProvincial([...value.forms, ...value.available]),
);

const getHistory = createSelector(getWithholdingFormsState, ({ history }) => history.withholdingFormsHistory);
/**
 * The loading flag alone doesn't decide: `isAwaited` can make this true as well.
 */
export const getWithholdingFormsHistoryLoading = createSelector(getHistory, state => state.loading || isAwaited(state));
export const getWithholdingFormsHistoryError = createSelector(getHistory, ({ error }) => error);
export const getAllWithholdingFormsHistory = createSelector(getHistory, ({ value }) => value);
export const getHasStateOrProvincialHistory = createSelector(getAllWithholdingFormsHistory, hasStateOrProvincial);
/**
 * Compares ids as text and gives undefined if the history has no such form, which is also the case
 * before it is loaded.
 */
export const getWithholdingFormHistoryEntry = (props: { formId: string }) =>
  createSelector(getAllWithholdingFormsHistory, forms => forms.find(({ formId }) => formId === props.formId));
/**
 * `historyId` must be the `id` that was sent with LoadHistoryPdf, as the reducer files the PDF
 * under it.
 */
export const getWithholdingFormHistoryPdf = ({ historyId }: { historyId: string }) =>
  createSelector(getWithholdingFormsState, ({ history }) => history.withholdingFormsHistoryPdf[historyId] ?? NO_PDF);
