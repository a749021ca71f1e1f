/*
 * Turns tax form actions into requests, and their outcomes back into actions for the store. Most
 * loads pair one action with one request, but the withholding forms are asked for once per form
 * family and merged by `ofAll`. A submission passes through two effects: the perjury statement has
 * to be confirmed before `submit$` sends the form. A write that succeeds or awaits approval then
 * triggers the load of the withholding forms again, so the lists and the pending count follow it.
 */
import { Injectable, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ShowToastLocalized, ToastType, tenantId$ } from '@frame/contracts';
import { FeatureFlagsService } from '@frame/feature-flags';
import { injectLoadOn, injectSettle } from '@frame/state/settle';
import { DialogService } from '@frame/ui/dialog.service';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { isRefusal } from '@tovira/core/http/record-writes';
import { MYSELF } from '@tovira/core/people';
import { injectWriteQueue } from '@tovira/core/state/write-queue';
import { WorkflowCancelled, WorkflowJobCode, WorkflowService, workflowPendingToast } from '@tovira/core/workflow';
import { catchError, concatMap, filter, forkJoin, map, merge, of, switchMap, take, type Observable } from 'rxjs';
import { injectFormFamilies } from './tax-country';
import { TaxType, type AvailableForm, type FormFamily } from './tax-forms-api';
import { FormEnginePreviewService, WithholdingFormsApiService, YearEndFormsApiService } from './tax-forms-api.services';
import * as Tax from './tax-forms.actions';

/**
 * The success toast and the pending toast share this id.
 */
const TOAST = 'WITHHOLDING_FORM_SUBMIT';

/**
 * State and provincial forms are named in the message: "Quebec TP-1015" becomes its `title`
 * parameter. Federal forms have a fixed text for each family instead, and a family other than `w4`
 * gets the TD1 text.
 */
function doneText({ typeOfTax, formName, family }: AvailableForm) {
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
  private readonly loadOn = injectLoadOn();
  private readonly queueWrites = injectWriteQueue();
  // `take(1)`, because a second value would send the requests again.
  private readonly families$ = injectFormFamilies().pipe(take(1));
  /** Some employees may fill in forms, but not see those that they have submitted. */
  private readonly mayView = toSignal(inject(FeatureFlagsService).isOn('CORE_MYSELF_WITHHOLDING_FORMS_VIEW'));
  /**
   * Waits until there is a tenant, then ends, so that a later change of tenant can't request the
   * same preview again.
   */
  private readonly tenantId$ = inject(tenantId$).pipe(filter(Boolean), take(1));

  readonly loadYearEndForms$ = this.loadOn(
    Tax.LoadYearEndForms,
    () => this.yearEnd.getForms(),
    Tax.LoadYearEndFormsSuccess,
    error => Tax.LoadYearEndFormsFail({ error }),
  );

  /**
   * Both outcomes repeat the id from the request, because the PDF is selected from the store by
   * form id.
   */
  readonly loadYearEndFormPdf$ = this.loadOn(
    Tax.LoadYearEndFormPdf,
    ({ payload: { id } }) => this.yearEnd.getPdf(id),
    (pdf, { payload: { id } }) => Tax.LoadYearEndFormPdfSuccess({ id, pdf }),
    (error, { payload: { id } }) => Tax.LoadYearEndFormPdfFail({ id, error }),
  );

  /**
   * A new load drops the answers of one still running, through `switchMap`. The three parts settle
   * separately, so a failed history leaves the current forms usable, while current and available
   * forms succeed or fail together. `ofAll` merges lists, so each count is wrapped in a list of
   * one: counts of 1 and 2 become [1, 2] and add up to 3, and a refusal that is let pass adds
   * nothing.
   */
  readonly loadWithholdingForms$ = createEffect(() =>
    this.actions.pipe(
      ofType(Tax.LoadWithholdingForms),
      switchMap(() => this.families$),
      switchMap(families =>
        merge(
          this.settle(
            forkJoin({
              forms: this.ofAll(families, family => this.api.getCurrent(family)),
              available: this.ofAll(families, family => this.api.getAvailable(family)),
            }),
            Tax.LoadCurrentFormsSuccess,
            error => Tax.LoadCurrentFormsFail({ error }),
          ),
          this.settle(
            this.ofAll(families, family => this.api.getHistory(family)),
            Tax.LoadFormsHistorySuccess,
            error => Tax.LoadFormsHistoryFail({ error }),
          ),
          this.settle(
            this.ofAll(families, family => this.api.getPendingCount(family).pipe(map(count => [count]))),
            counts => Tax.LoadPendingCountSuccess({ pending: counts.reduce((sum, count) => sum + count, 0) }),
            error => Tax.LoadPendingCountFail({ error }),
          ),
        ),
      ),
    ),
  );

  /**
   * The family is needed only to address the request; the outcome is identified by id alone.
   */
  readonly loadHistoryPdf$ = this.loadOn(
    Tax.LoadHistoryPdf,
    ({ payload: { id, family } }) => this.api.getHistoryPdf(family, id),
    (pdf, { payload: { id } }) => Tax.LoadHistoryPdfSuccess({ id, pdf }),
    (error, { payload: { id } }) => Tax.LoadHistoryPdfFail({ id, error }),
  );

  readonly loadQuestionnaire$ = this.loadOn(
    Tax.LoadQuestionnaire,
    ({ payload: { form } }) => this.api.getQuestionnaire(form.family, form),
    Tax.LoadQuestionnaireSuccess,
    error => Tax.LoadQuestionnaireFail({ error }),
  );

  /**
   * The tenant isn't part of the action, so it is awaited first and joined to the payload.
   */
  readonly loadPreview$ = this.loadOn(
    Tax.LoadWithholdingFormPreviewPdf,
    ({ payload }) => this.tenantId$.pipe(switchMap(tenantId => this.previews.getPreviewPdf({ tenantId, ...payload }))),
    pdf => Tax.LoadWithholdingFormPreviewPdfSuccess({ pdf }),
    error => Tax.LoadWithholdingFormPreviewPdfFail({ error }),
  );

  /**
   * `concatMap` asks for one signature at a time: a second form waits until the first dialog is
   * answered. Declining ends the write with `WorkflowCancelled` instead of leaving it open, and
   * both outcomes carry the same `write`, so they can be matched to the submission.
   */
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
      this.queueWrites(write => {
        // The answers are kept apart from the form's own fields here; both the request and the
        // workflow's data need the two.
        const { form, formData } = write.payload;
        // A form that awaits approval ends the write just as an accepted one does; only the toast
        // differs. A failure doesn't reload, as it uses none of these actions.
        const ended = [Tax.SubmitWithholdingFormSuccess({ write }), Tax.LoadWithholdingForms()];
        return this.workflow.submit(
          approvers => this.api.submitForm(form.family, { ...form, formData, approvers }),
          {
            onSuccess: () => [...ended, ShowToastLocalized({ id: TOAST, type: ToastType.Success, ...doneText(form) })],
            onPending: () => [...ended, workflowPendingToast(TOAST, form.formName)],
            onFail: error => Tax.SubmitWithholdingFormFail({ write, error }),
          },
          { employeeId: MYSELF, jobCode: WorkflowJobCode.WithholdingForm, data: { form, formData } },
        );
      }),
    ),
  );

  /** Refusals count as failures only for the employee's own country, and only if they may see their forms. */
  private ofAll<Row>(families: FormFamily[], ask: (family: FormFamily) => Observable<Row[]>): Observable<Row[]> {
    // The order of `families` matters: the first is the employee's own country. There must be at
    // least one, since `forkJoin` of no requests completes without a value and no outcome would
    // follow.
    const requests = families.map((family, index) =>
      ask(family).pipe(
        catchError((error: unknown) => {
          // With `w4` and `td1`, a refusal for `td1` becomes an empty list and the `w4` rows
          // remain. A refusal for `w4` is passed on if the employee may view forms, and errors
          // other than refusals are passed on for either family.
          if (isRefusal(error) && (index > 0 || !this.mayView())) return of([]);
          throw error;
        }),
      ),
    );
    // Waits for every family and keeps their order; one error passed on from above fails the whole
    // list.
    return forkJoin(requests).pipe(map(lists => lists.flat()));
  }

  private isSigned(): Promise<boolean> {
    return this.dialogs.confirm({
      header: 'mobile.forms.signYourTaxForm',
      message: 'mobile.forms.perjuryStatement',
      confirm: 'mobile.forms.signAndSubmit',
    });
  }
}
