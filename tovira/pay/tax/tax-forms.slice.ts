import { combineReducers, createReducer, createSelector, on, type ActionCreator } from '@ngrx/store';
import { failed, loaded, loading, notLoaded } from '@tovira/core/state/loadable';
import { getPayFeatureState } from '../store/pay.selectors';
import {
  TaxType,
  type AvailableForm,
  type WithholdingForm,
  type WithholdingFormQuestionnaire,
  type YearEndForm,
} from './tax-forms-api';
import * as Tax from './tax-forms.actions';

interface Pdfs {
  pdfs: Record<string, ArrayBuffer | undefined>;
  error: unknown;
}

const pdfsReducer = (
  load: typeof Tax.LoadHistoryPdf | typeof Tax.LoadYearEndFormPdf,
  success: typeof Tax.LoadHistoryPdfSuccess | typeof Tax.LoadYearEndFormPdfSuccess,
  fail: ActionCreator,
) =>
  createReducer<Pdfs>(
    { pdfs: {}, error: null },
    on(load, (state, { payload: { id } }): Pdfs => ({ pdfs: { ...state.pdfs, [id]: undefined }, error: null })),
    on(success, (state, { payload: { id, pdf } }): Pdfs => ({ ...state, pdfs: { ...state.pdfs, [id]: pdf } })),
    on(fail, (state): Pdfs => ({ ...state, error: true })),
  );

const noQuestionnaire = {
  questionnaire: null as WithholdingFormQuestionnaire | null,
  /** Until the form stands in its frame. */
  loading: true,
  saving: false,
  cancelling: false,
  /** From the perjury statement to the gateway's answer. */
  submitting: false,
  prefillDataError: null as unknown,
  loadFormError: null as unknown,
  preview: notLoaded<ArrayBuffer | null>(null),
};
type QuestionnaireState = typeof noQuestionnaire;
const change = (changes: Partial<QuestionnaireState>) => (state: QuestionnaireState) => ({ ...state, ...changes });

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
  on(Tax.ShowPerjuryStatementDialog, change({ submitting: true })),
  on(Tax.HidePerjuryStatementDialog, Tax.SubmitWithholdingFormFail, change({ submitting: false })),
);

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

const hasStateOrProvincial = (forms: readonly { typeOfTax: TaxType }[]) =>
  forms.some(({ typeOfTax }) => typeOfTax === TaxType.State || typeOfTax === TaxType.Province);
const pdfIn = ({ pdfs, error }: Pdfs, id: string) => ({ content: pdfs[id], failed: !pdfs[id] && !!error });

export const getTaxFormsState = createSelector(getPayFeatureState, ({ taxForms }) => taxForms);
export const getYearEndForms = createSelector(getTaxFormsState, ({ yearEndTaxForms }) => yearEndTaxForms.forms);
export const getYearEndFormPdf = (id: string) =>
  createSelector(getTaxFormsState, ({ yearEndTaxForms }) => pdfIn(yearEndTaxForms.pdfs, id));

export const getWithholdingFormsState = createSelector(getTaxFormsState, ({ withholdingForms }) => withholdingForms);
export const getPendingWithholdingFormsCount = createSelector(
  getWithholdingFormsState,
  ({ pendingCount }) => pendingCount.value,
);
export const getQuestionnaireState = createSelector(getWithholdingFormsState, state => state.questionnaire);

const getCurrent = createSelector(getWithholdingFormsState, ({ current }) => current);
export const getCurrentWithholdingFormsLoading = createSelector(getCurrent, state => state.loading);
export const getCurrentWithholdingFormsError = createSelector(getCurrent, ({ error }) => error);
export const getAllCurrentWithholdingForms = createSelector(getCurrent, ({ value }) => value.forms);
export const getAvailableWithholdingForms = createSelector(getCurrent, ({ value }) => value.available);
export const getCurrentWithholdingFormsByTaxType = (props: { typeOfTax: TaxType }) =>
  createSelector(getAllCurrentWithholdingForms, forms =>
    forms.filter(({ typeOfTax }) => typeOfTax === props.typeOfTax),
  );
export const getHasStateOrProvincialCurrentForms = createSelector(getCurrent, ({ value }) =>
  hasStateOrProvincial([...value.forms, ...value.available]),
);

const getHistory = createSelector(getWithholdingFormsState, ({ history }) => history.withholdingFormsHistory);
export const getWithholdingFormsHistoryLoading = createSelector(getHistory, state => state.loading);
export const getWithholdingFormsHistoryError = createSelector(getHistory, ({ error }) => error);
export const getAllWithholdingFormsHistory = createSelector(getHistory, ({ value }) => value);
export const getHasStateOrProvincialHistory = createSelector(getAllWithholdingFormsHistory, hasStateOrProvincial);
export const getWithholdingFormHistoryEntry = (props: { formId: string }) =>
  createSelector(getAllWithholdingFormsHistory, forms => forms.find(({ formId }) => formId === props.formId));
export const getWithholdingFormHistoryPdf = ({ historyId }: { historyId: string }) =>
  createSelector(getWithholdingFormsState, ({ history }) => pdfIn(history.withholdingFormsHistoryPdf, historyId));
