/*
 * Defines the events by which pages, the form's frame and the API side tell the store about tax
 * forms. Most loads come as a request with a success and a failure, and the reducers in the slice
 * follow these. The questionnaire has more steps: its data is loaded, the frame renders it, the
 * employee saves or cancels, and a signature is asked for before anything is submitted. The
 * submission actions pass the original action along as `write`, so the form and its answers stay
 * with it to the end.
 */
import { withPayload } from '@frame/contracts';
import { createAction, type Action } from '@ngrx/store';
import type {
  AvailableForm,
  FormFamily,
  WithholdingForm,
  WithholdingFormQuestionnaire,
  YearEndForm,
} from './tax-forms-api';

const withError = withPayload<{ error: unknown }>();
/**
 * PDFs are kept side by side by id, so a failure has to say which one it belongs to.
 */
const withPdfError = withPayload<{ id: string; error: unknown }>();

export const LoadYearEndForms = createAction('[TaxForms] Load Year-End Forms');
export const LoadYearEndFormsSuccess = createAction(
  '[TaxForms API] Load Year-End Forms Success',
  withPayload<YearEndForm[]>(),
);
export const LoadYearEndFormsFail = createAction('[TaxForms API] Load Year-End Forms Fail', withError);
export const LoadYearEndFormPdf = createAction('[TaxForms] Load Year-End Form PDF', withPayload<{ id: string }>());
export const LoadYearEndFormPdfSuccess = createAction(
  '[TaxForms API] Load Year-End Form PDF Success',
  withPayload<{ id: string; pdf: ArrayBuffer }>(),
);
export const LoadYearEndFormPdfFail = createAction('[TaxForms API] Load Year-End Form PDF Fail', withPdfError);

/** The current forms with those that may be filled in, the history, and the pending count. */
export const LoadWithholdingForms = createAction('[TaxForms] Load Withholding Forms');
/**
 * Both lists come in one payload because the state holds them as one loadable: they are replaced
 * together and share one error.
 */
export const LoadCurrentFormsSuccess = createAction(
  '[TaxForms API] Load Current Forms Success',
  withPayload<{ forms: WithholdingForm[]; available: AvailableForm[] }>(),
);
export const LoadCurrentFormsFail = createAction('[TaxForms API] Load Current Forms Fail', withError);
export const LoadFormsHistorySuccess = createAction(
  '[TaxForms API] Load Forms History Success',
  withPayload<WithholdingForm[]>(),
);
export const LoadFormsHistoryFail = createAction('[TaxForms API] Load Forms History Fail', withError);
export const LoadPendingCountSuccess = createAction(
  '[TaxForms API] Load Pending Count Success',
  withPayload<{ pending: number }>(),
);
export const LoadPendingCountFail = createAction('[TaxForms API] Load Pending Count Fail', withError);
/**
 * The path of a history PDF contains the family, which the id alone doesn't tell. Year-end PDFs
 * need only their id.
 */
export const LoadHistoryPdf = createAction(
  '[TaxForms] Load History PDF',
  withPayload<{ id: string; family: FormFamily }>(),
);
export const LoadHistoryPdfSuccess = createAction(
  '[TaxForms API] Load History PDF Success',
  withPayload<{ id: string; pdf: ArrayBuffer }>(),
);
export const LoadHistoryPdfFail = createAction('[TaxForms API] Load History PDF Fail', withPdfError);

/**
 * Also resets the questionnaire's state, so errors, flags and the preview of the form opened
 * before don't show up in the next one.
 */
export const LoadQuestionnaire = createAction('[TaxForms] Load Questionnaire', withPayload<{ form: AvailableForm }>());
/**
 * Having the data doesn't end the loading state. That takes QuestionnaireRendered or
 * QuestionnaireRenderFail.
 */
export const LoadQuestionnaireSuccess = createAction(
  '[TaxForms API] Load Questionnaire Success',
  withPayload<WithholdingFormQuestionnaire>(),
);
export const LoadQuestionnaireFail = createAction('[TaxForms API] Load Questionnaire Fail', withError);
export const QuestionnaireRendered = createAction('[TaxForms Frame] Questionnaire Rendered');
/**
 * Stored as `loadFormError`, apart from the `prefillDataError` of LoadQuestionnaireFail, so a
 * screen can tell which of the two steps failed.
 */
export const QuestionnaireRenderFail = createAction('[TaxForms Frame] Questionnaire Render Fail', withError);
/**
 * Sets `saving`, which stays on until SaveQuestionnaireEnded or the next LoadQuestionnaire. The
 * frame therefore has to report the end in the case of invalid input too.
 */
export const SaveQuestionnaire = createAction('[TaxForms] Save Questionnaire');
/** The frame has sent the form's data, or shows the employee what is wrong with it. */
export const SaveQuestionnaireEnded = createAction('[TaxForms Frame] Save Questionnaire Ended');
export const CancelQuestionnaire = createAction('[TaxForms] Cancel Questionnaire');

/**
 * Carries no id, since the state has room for one preview at a time.
 */
export const LoadWithholdingFormPreviewPdf = createAction(
  '[TaxForms API] Load Withholding Form Preview PDF',
  withPayload<{ formPath: string; formData: unknown }>(),
);
export const LoadWithholdingFormPreviewPdfSuccess = createAction(
  '[TaxForms API] Load Withholding Form Preview PDF Success',
  withPayload<{ pdf: ArrayBuffer }>(),
);
export const LoadWithholdingFormPreviewPdfFail = createAction(
  '[TaxForms API] Load Withholding Form Preview PDF Fail',
  withError,
);

/**
 * Holds the form and its answers while the employee decides. Signing wraps this whole action in
 * SubmitWithholdingForm.
 */
export const ShowPerjuryStatementDialog = createAction(
  '[Submit] Show Perjury Statement Dialog',
  withPayload<{ form: AvailableForm; formData: unknown }>(),
);
/** The employee hasn't signed, so nothing is submitted. */
export const HidePerjuryStatementDialog = createAction(
  '[Cancel] Hide Perjury Statement Dialog',
  withPayload<{ write: Action; error: unknown }>(),
);
/** The employee has signed. `write` has the form. */
export const SubmitWithholdingForm = createAction(
  '[TaxForms] Submit Withholding Form',
  withPayload<{ write: ReturnType<typeof ShowPerjuryStatementDialog> }>(),
);
export const SubmitWithholdingFormSuccess = createAction(
  '[TaxForms API] Submit Withholding Form Success',
  withPayload<{ write: Action }>(),
);
export const SubmitWithholdingFormFail = createAction(
  '[TaxForms API] Submit Withholding Form Fail',
  withPayload<{ write: Action; error: unknown }>(),
);
