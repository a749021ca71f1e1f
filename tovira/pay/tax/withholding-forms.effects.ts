import { Injectable, inject } from '@angular/core';
import { ShowToastLocalized, ToastType, tenantId$ } from '@frame/contracts';
import { isUnanswered, mayShowAfterReload } from '@frame/http';
import { TranslationService } from '@frame/language';
import { AlertController } from '@frame/ui/overlays';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { injectSettle, MYSELF } from '@tovira/core/people';
import { WorkflowCancelled, WorkflowJobCode, WorkflowService, workflowPendingToast } from '@tovira/core/workflow';
import { exhaustMap, filter, forkJoin, map, merge, mergeMap, switchMap, take } from 'rxjs';
import { injectCountryCode } from './tax-country';
import { familyOf } from './tax-forms-api';
import { FormEnginePreviewService, WithholdingFormsApiService, YearEndFormsApiService } from './tax-forms-api.services';
import * as Tax from './tax-forms.actions';

const TOAST = 'WITHHOLDING_FORM_SUBMIT';

@Injectable()
export class WithholdingFormsEffects {
  private readonly actions = inject(Actions);
  private readonly api = inject(WithholdingFormsApiService);
  private readonly previews = inject(FormEnginePreviewService);
  private readonly yearEnd = inject(YearEndFormsApiService);
  private readonly workflow = inject(WorkflowService);
  private readonly alerts = inject(AlertController);
  private readonly translation = inject(TranslationService);
  private readonly settle = injectSettle();
  // One value for each request: a stream that went on would submit again.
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
          error => Tax.LoadYearEndFormPdfFail({ error }),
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
          error => Tax.LoadHistoryPdfFail({ error }),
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
      exhaustMap(async ({ payload }) =>
        (await this.isSigned()) ? Tax.SubmitWithholdingForm(payload) : Tax.HidePerjuryStatementDialog(),
      ),
    ),
  );

  readonly submit$ = createEffect(() =>
    this.actions.pipe(
      ofType(Tax.SubmitWithholdingForm),
      exhaustMap(({ payload: { form, formData } }) =>
        this.family$.pipe(
          switchMap(family => {
            const ended = [Tax.SubmitWithholdingFormSuccess(), Tax.LoadWithholdingForms()];
            const done =
              family === 'w4' ? 'mobile.forms.successfullySubmittedW4' : 'mobile.forms.successfullySubmittedTd1';
            return this.workflow.submit(
              approvers => this.api.submitForm(family, { ...form, formData, approvers }),
              {
                onSuccess: () => [
                  ...ended,
                  ShowToastLocalized({ id: TOAST, translationKey: done, type: ToastType.Success }),
                ],
                onPending: () => [...ended, workflowPendingToast(TOAST)],
                onFail: error => Tax.SubmitWithholdingFormFail({ error }),
              },
              { employeeId: MYSELF, jobCode: WorkflowJobCode.WithholdingForm, data: { form, formData } },
            );
          }),
        ),
      ),
    ),
  );

  readonly tellRefusal$ = createEffect(() =>
    this.actions.pipe(
      ofType(Tax.SubmitWithholdingFormFail),
      filter(({ payload }) => !(payload.error instanceof WorkflowCancelled)),
      mergeMap(({ payload: { error } }) => [
        ShowToastLocalized({
          id: `${TOAST}_FAILED`,
          translationKey: isUnanswered(error) ? 'mobile.common.changeUnconfirmed' : 'mobile.forms.submitFailed',
          type: ToastType.Danger,
        }),
        ...(mayShowAfterReload(error) ? [Tax.LoadWithholdingForms()] : []),
      ]),
    ),
  );

  private async isSigned(): Promise<boolean> {
    const alert = await this.alerts.create({
      header: this.translation.instant('mobile.forms.signYourTaxForm'),
      message: this.translation.instant('mobile.forms.perjuryStatement'),
      buttons: [
        { text: this.translation.instant('pellora.Cancel'), role: 'cancel' },
        { text: this.translation.instant('mobile.forms.signAndSubmit'), role: 'confirm' },
      ],
    });
    const dismissal = alert.onDidDismiss();
    await alert.present();
    return (await dismissal).role === 'confirm';
  }
}
