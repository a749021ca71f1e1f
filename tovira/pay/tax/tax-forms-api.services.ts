/*
 * Talks to the gateway about withholding forms, previews of unsent forms and year-end forms.
 * Records are normalised on the way in: each gets its family, one of the known tax types and, for
 * submitted forms, a textual id, so that the state and pages can compare them with plain equality.
 * PDFs of all three services go through one helper that returns raw bytes. Submitting relies on
 * the same normalisation, because the history is used to recognise a form that has already
 * arrived.
 */
import { Injectable, inject } from '@angular/core';
import { GatewayClient, pathSegment, type GatewayPath, type GatewayRequest } from '@frame/http';
import { isRefusal } from '@tovira/core/http/record-writes';
import { SecondTries } from '@tovira/core/http/second-tries';
import type { Approver, WorkflowAnswer } from '@tovira/core/workflow';
import { catchError, defer, map, of, type Observable } from 'rxjs';
import { withDays } from '@tovira/ui/formats/with-days';
import {
  TaxPath,
  TaxType,
  type AvailableForm,
  type FormFamily,
  type WithholdingForm,
  type WithholdingFormQuestionnaire,
  type WithholdingFormSubmitBody,
  type YearEndForm,
} from './tax-forms-api';

/**
 * The fields from AvailableForm say which form it is: `taxCode` and `formId` go into the path, and
 * `typeOfTax` serves to find the form in the history. Only the two fields below make up the body.
 */
export interface WithholdingFormSubmitRequest extends AvailableForm {
  formData: unknown;
  approvers: Approver[];
}

export interface FormEnginePreviewRequest {
  tenantId: string;
  formPath: string;
  formData: unknown;
}

const JSON_BODY = { 'Content-Type': 'application/json' };

/**
 * `responseType` comes after the spread, so that a caller's request can't replace it and the body
 * arrives as bytes.
 */
const pdfOf = (gateway: GatewayClient, method: string, path: GatewayPath, request: GatewayRequest) =>
  gateway
    .request<ArrayBuffer>(method, path, { ...request, responseType: 'arraybuffer' })
    .pipe(map(({ body }) => body!));

/** Taxes of a city are listed with those of its state. */
const LOCAL_TAX = /state|provin|territor|county|city|local|municip/i;

/** Servers may have other names for federal taxes, and write the types in another case. */
const withKnownTypes =
  (family: FormFamily) =>
  <Form extends Pick<AvailableForm, 'typeOfTax'>>(forms: Form[]): (Form & { family: FormFamily })[] =>
    forms.map(form => {
      // The family decides the name of the local tax: "CITY" in a w4 list becomes State,
      // "Provincial" in a td1 list becomes Province. Whatever the pattern doesn't match, even a
      // missing type, counts as Federal.
      const localTax = family === 'td1' ? TaxType.Province : TaxType.State;
      return { ...form, family, typeOfTax: LOCAL_TAX.test(String(form.typeOfTax)) ? localTax : TaxType.Federal };
    });

/**
 * The details page compares `formId` by `===` with text from the route, so a numeric 12 has to
 * become "12" here.
 */
const withTextIds = (forms: WithholdingForm[]): WithholdingForm[] =>
  forms.map(form => ({ ...withDays(form, 'effectiveDate'), formId: String(form.formId) }));

/** W-4 and TD1 forms have the same operations, each family under a base of its own. */
@Injectable({ providedIn: 'root' })
export class WithholdingFormsApiService {
  private readonly gateway = inject(GatewayClient);
  /**
   * A field of a root service, so all submissions share this one instance.
   */
  private readonly tries = new SecondTries<WithholdingForm[]>();

  getCurrent(family: FormFamily): Observable<WithholdingForm[]> {
    return this.gateway
      .getList<WithholdingForm>(TaxPath.current, { params: { family } })
      .pipe(map(withKnownTypes(family)), map(withTextIds));
  }

  getHistory(family: FormFamily): Observable<WithholdingForm[]> {
    return this.gateway
      .getList<WithholdingForm>(TaxPath.history, { params: { family } })
      .pipe(map(withKnownTypes(family)), map(withTextIds));
  }

  getHistoryPdf(family: FormFamily, historyId: string) {
    return pdfOf(this.gateway, 'GET', TaxPath.historyPdf, { params: { family, historyId } });
  }

  getPendingCount(family: FormFamily) {
    return this.gateway.get<unknown>(TaxPath.pendingCount, { params: { family } }).pipe(
      map(answer => {
        // "3" becomes 3, while an object or undefined becomes NaN. Throwing inside `map` makes the
        // observable fail, so NaN never gets into the state as a count.
        const count = Number(answer);
        if (Number.isNaN(count)) throw new Error('The gateway answered without the count.');
        return count;
      }),
    );
  }

  /** Empty if the gateway doesn't tell it: the employee can still see the forms that they have submitted. */
  getAvailable(family: FormFamily): Observable<AvailableForm[]> {
    return this.gateway.getList<AvailableForm>(TaxPath.available, { params: { family } }).pipe(
      map(withKnownTypes(family)),
      catchError((error: unknown) => {
        // Only a refusal turns into an empty list. Other errors are thrown again, so that the
        // caller can tell a failed load from having no forms to fill in.
        if (isRefusal(error)) return of([]);
        throw error;
      }),
    );
  }

  getQuestionnaire(family: FormFamily, { taxCode, formId }: AvailableForm) {
    return this.gateway.get<WithholdingFormQuestionnaire>(TaxPath.form, { params: { family, taxCode, formId } });
  }

  /**
   * The rest pattern keeps the answers and approvers out of `form`. The answers are turned into
   * text first, so the JSON body contains a string that is JSON itself.
   */
  submitForm(family: FormFamily, { formData, approvers, ...form }: WithholdingFormSubmitRequest) {
    const { taxCode, formId, typeOfTax } = form;
    const body: WithholdingFormSubmitBody = { formToSave: JSON.stringify(formData), approvers };
    const submit$ = this.gateway.post<WorkflowAnswer>(TaxPath.form, body, {
      params: { family, taxCode, formId },
      headers: JSON_BODY,
    });
    // Both the available forms and the history went through withKnownTypes, so their tax types can
    // be compared directly. After a State form is sent, Federal entries of the history are
    // ignored.
    return this.tries.make(
      { taxCode, formId, formData },
      submit$,
      // The list doesn't contain the answers, and may name the form differently, such as with its year.
      submitted =>
        submitted
          .filter(known => known.typeOfTax === typeOfTax)
          .map(known => ({ id: known.formId, workflowStatus: 'applied' as const })),
      this.getHistory(family),
    );
  }
}

@Injectable({ providedIn: 'root' })
export class FormEnginePreviewService {
  private readonly gateway = inject(GatewayClient);

  /** The filled form, which is not submitted yet. */
  getPreviewPdf({ tenantId, formPath, formData }: FormEnginePreviewRequest) {
    // `defer` builds the path on each subscription, and an error thrown while building it reaches
    // the subscriber as a failed observable instead of hitting the caller.
    return defer(() => {
      // Each part is encoded by itself, so the slashes between them remain separators: "a/b" stays
      // two segments. `:tenantId` in the base path is filled from `params`.
      const path = `${TaxPath.preview}/${formPath.split('/').map(pathSegment).join('/')}` as const;
      const headers = { Accept: 'application/pdf', ...JSON_BODY };
      return pdfOf(this.gateway, 'POST', path, { params: { tenantId }, body: formData, headers });
    });
  }
}

/**
 * These paths have no family in them, so the same calls serve both countries.
 */
@Injectable({ providedIn: 'root' })
export class YearEndFormsApiService {
  private readonly gateway = inject(GatewayClient);

  /** Newest first. */
  getForms() {
    return this.gateway.getList<YearEndForm>(TaxPath.yearEndForms);
  }

  getPdf(id: string) {
    return pdfOf(this.gateway, 'GET', TaxPath.yearEndPdf, { params: { id } });
  }
}
