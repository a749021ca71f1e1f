import { Injectable, inject } from '@angular/core';
import { ShowToastLocalized, ToastType, tenantId$ } from '@frame/contracts';
import { injectSettle } from '@frame/state/settle';
import { DialogService } from '@frame/ui/dialog.service';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { MYSELF } from '@tovira/core/people';
import { injectWriteQueue } from '@tovira/core/state/write-queue';
import { WorkflowCancelled, WorkflowJobCode, WorkflowService, workflowPendingToast } from '@tovira/core/workflow';
import { concatMap, filter, forkJoin, map, merge, switchMap, take } from 'rxjs';
import { injectCountryCode } from './tax-country';
import { TaxType, familyOf, type AvailableForm, type FormFamily } from './tax-forms-api';
import { FormEnginePreviewService, WithholdingFormsApiService, YearEndFormsApiService } from './tax-forms-api.services';
import * as Tax from './tax-forms.actions';

const TOAST = 'WITHHOLDING_FORM_SUBMIT';

function doneText({ typeOfTax, formName }: AvailableForm, family: FormFamily) {
  if (typeOfTax !== TaxType.Federal)
    return { translationKey: 'mobile.form.sending.accepted', translationParams: { title: formName } };
  const translationKey =
    family === 'w4' ? 'mobile.forms.successfullySubmittedW4' : 'mobile.forms.successfullySubmittedTd1';
  return { translationKey };
}

@Injectable()
export class WithholdingFormsEffects {
  private readonly actions = inject(Actions);
  private readonly api = inject(WithholdingFormsApiService);
  private readonly previews = inject(FormEnginePreviewService);
  private readonly yearEnd = inject(YearEndFormsApiService);
  private readonly workflow = inject(WorkflowService);
  private readonly dialogs = inject(DialogService);
  private readonly settle = injectSettle();
  private readonly queueWrites = injectWriteQueue();
  // `take(1)`, because a second value would send the request again.
  private readonly family$ = injectCountryCode().pipe(map(familyOf), take(1));
  private readonly tenantId$ = inject(tenantId$).pipe(filter(Boolean), take(1));

  readonly loadYearEndForms$ = createEffect(() =>
    this.actions.pipe(
      ofType(Tax.LoadYearEndForms),
      switchMap(() =>
        this.settle(this.yearEnd.getForms(), Tax.LoadYearEndFormsSuccess, error => Tax.LoadYearEndFormsFail({ error })),
      ),
    ),
  );

  readonly loadYearEndFormPdf$ = createEffect(() =>
    this.actions.pipe(
      ofType(Tax.LoadYearEndFormPdf),
      switchMap(({ payload: { id } }) =>
        this.settle(
          this.yearEnd.getPdf(id),
          pdf => Tax.LoadYearEndFormPdfSuccess({ id, pdf }),
          error => Tax.LoadYearEndFormPdfFail({ id, error }),
        ),
      ),
    ),
  );

  readonly loadWithholdingForms$ = createEffect(() =>
    this.actions.pipe(
      ofType(Tax.LoadWithholdingForms),
      switchMap(() => this.family$),
      switchMap(family =>
        merge(
          this.settle(
            forkJoin({ forms: this.api.getCurrent(family), available: this.api.getAvailable(family) }),
            Tax.LoadCurrentFormsSuccess,
            error => Tax.LoadCurrentFormsFail({ error }),
          ),
          this.settle(this.api.getHistory(family), Tax.LoadFormsHistorySuccess, error =>
            Tax.LoadFormsHistoryFail({ error }),
          ),
          this.settle(
            this.api.getPendingCount(family),
            pending => Tax.LoadPendingCountSuccess({ pending }),
            error => Tax.LoadPendingCountFail({ error }),
          ),
        ),
      ),
    ),
  );

  readonly loadHistoryPdf$ = createEffect(() =>
    this.actions.pipe(
      ofType(Tax.LoadHistoryPdf),
      switchMap(({ payload: { id } }) =>
        this.settle(
          this.family$.pipe(switchMap(family => this.api.getHistoryPdf(family, id))),
          pdf => Tax.LoadHistoryPdfSuccess({ id, pdf }),
          error => Tax.LoadHistoryPdfFail({ id, error }),
        ),
      ),
    ),
  );

  readonly loadQuestionnaire$ = createEffect(() =>
    this.actions.pipe(
      ofType(Tax.LoadQuestionnaire),
      switchMap(({ payload }) =>
        this.settle(
          this.family$.pipe(switchMap(family => this.api.getQuestionnaire(family, payload.form))),
          Tax.LoadQuestionnaireSuccess,
          error => Tax.LoadQuestionnaireFail({ error }),
        ),
      ),
    ),
  );

  readonly loadPreview$ = createEffect(() =>
    this.actions.pipe(
      ofType(Tax.LoadWithholdingFormPreviewPdf),
      switchMap(({ payload }) =>
        this.settle(
          this.tenantId$.pipe(switchMap(tenantId => this.previews.getPreviewPdf({ tenantId, ...payload }))),
          pdf => Tax.LoadWithholdingFormPreviewPdfSuccess({ pdf }),
          error => Tax.LoadWithholdingFormPreviewPdfFail({ error }),
        ),
      ),
    ),
  );

  readonly showPerjuryStatement$ = createEffect(() =>
    this.actions.pipe(
      ofType(Tax.ShowPerjuryStatementDialog),
      concatMap(async write =>
        (await this.isSigned())
          ? Tax.SubmitWithholdingForm({ write })
          : Tax.HidePerjuryStatementDialog({ write, error: new WorkflowCancelled() }),
      ),
    ),
  );

  readonly submit$ = createEffect(() =>
    this.actions.pipe(
      ofType(Tax.SubmitWithholdingForm),
      map(({ payload }) => payload.write),
      this.queueWrites(write =>
        this.family$.pipe(
          switchMap(family => {
            const { form, formData } = write.payload;
            const ended = [Tax.SubmitWithholdingFormSuccess({ write }), Tax.LoadWithholdingForms()];
            return this.workflow.submit(
              approvers => this.api.submitForm(family, { ...form, formData, approvers }),
              {
                onSuccess: () => [
                  ...ended,
                  ShowToastLocalized({ id: TOAST, type: ToastType.Success, ...doneText(form, family) }),
                ],
                onPending: () => [...ended, workflowPendingToast(TOAST, form.formName)],
                onFail: error => Tax.SubmitWithholdingFormFail({ write, error }),
              },
              { employeeId: MYSELF, jobCode: WorkflowJobCode.WithholdingForm, data: { form, formData } },
            );
          }),
        ),
      ),
    ),
  );

  private isSigned(): Promise<boolean> {
    return this.dialogs.confirm({
      header: 'mobile.forms.signYourTaxForm',
      message: 'mobile.forms.perjuryStatement',
      confirm: 'mobile.forms.signAndSubmit',
    });
  }
}
