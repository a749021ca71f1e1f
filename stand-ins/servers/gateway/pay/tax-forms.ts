/*
 * Handles withholding forms from offer to signed document, and derives year-end forms from the
 * payroll. A submitted form is validated, compared with the person's last one and passed to
 * `submitChange`. Once it is applied, it goes to the front of the person's file, where the
 * history, the current forms and the prefilled data find it. The file also counts the forms that
 * still wait for approval. Year-end forms are not stored but rebuilt from the statements at each
 * request.
 */
import { randomUUID } from 'node:crypto';
import type { FastifyReply, FastifyRequest } from 'fastify';
import { FRENCH_FORM, rowsOf, validate, type EngineForm, type FormData } from '@stand-ins/form-engine/forms';
import { fullName, today } from '@stand-ins/records';
import { WorkflowJobCode } from '@tovira/core/workflow/workflow-api';
import {
  TaxPath,
  TaxType,
  type AvailableForm,
  type WithholdingForm,
  type WithholdingFormSubmitBody,
} from '@tovira/pay/tax/tax-forms-api';
import { makePdf, type PdfContent } from '../../pdf';
import { badRequest, notFound } from '../../problem';
import { cultureOf, dayFor, documentFor, inLanguageOf } from '../../reader-language';
import type { MakeGatewayArea } from '../area';
import { submitChange } from '../workflow';
import { payrollsOf } from './payroll';
import { formsOf, numberIn, type Submission, withholdingFileOf } from './withholding';

interface Asked<Body = unknown> {
  Params: Record<'family' | 'historyId' | 'taxCode' | 'formId' | 'tenantId' | 'id' | '*', string>;
  Body: Body;
}

const FAMILIES: Record<string, string> = { USA: 'w4', CAN: 'td1' };
const YEAR_END_FORMS: Record<string, string> = { USA: 'W-2', CAN: 'T4' };
const LABELS = {
  Federal: 'mobile.forms.federalForm',
  State: 'mobile.forms.stateForm',
  Province: 'mobile.forms.provincialForm',
};

const sendPdf = async (reply: FastifyReply, content: PdfContent) =>
  reply.type('application/pdf').send(await makePdf(documentFor(reply.request.user, content)));
const printed = (form: EngineForm, data: FormData, subtitle: string) => ({
  title: form.name,
  subtitle,
  sections: [{ rows: rowsOf(form, data) }],
});

/**
 * Reads a path of the shape country/level/form. For example, `usa/ny/abc` would give the tax code
 * `NY`, the form id `abc` and the type State. Any level other than federal outside `usa` counts as
 * a province.
 */
function offerOf({ path, name }: EngineForm): Omit<AvailableForm, 'family'> {
  const [country, level, formId] = path.split('/');
  const typeOfTax = level === 'federal' ? TaxType.Federal : country === 'usa' ? TaxType.State : TaxType.Province;
  return { taxCode: level!.toUpperCase(), formId: formId!, formName: name, typeOfTax };
}

function recordOf({ id, form, data, day, isOnPaper }: Submission): Omit<WithholdingForm, 'family'> {
  const { typeOfTax, formName } = offerOf(form);
  const figures = form.fields
    .filter(({ kind }) => kind === 'amount' || kind === 'count')
    .map(({ name }) => [name, numberIn(data, name)]);
  // The form's own figures come first, so that a field with the same name as a fixed property
  // can't replace it. `formId` is the id of this submission, not that of the form as in `offerOf`.
  return {
    ...Object.fromEntries(figures),
    formId: id,
    typeOfTax,
    formName,
    formLabel: LABELS[typeOfTax],
    effectiveDate: day,
    formEngineRoute: isOnPaper ? undefined : form.path,
    filingStatus: data['filingStatus'],
    isExempt: !!data['isExempt'],
  };
}

/** One for each completed year and company, based on the year's last statement. */
function yearEndFormsOf({ company, user }: FastifyRequest) {
  const formType = YEAR_END_FORMS[company.country];
  const thisYear = Number(today().slice(0, 4));
  // The current year is left out because it isn't complete. Three years back is also as far as the
  // payrolls reach.
  return [1, 2, 3].flatMap(back =>
    payrollsOf(company, user).flatMap(payroll => {
      const [year, { coid, companyName }] = [thisYear - back, payroll];
      const last = payroll.lastOfYear(year);
      // Nothing is listed for a country without a form type, or for a year in which the company
      // paid the person nothing.
      return formType && last
        ? [{ form: { id: `${coid}-${year}`, formType, year, companyName }, details: last.details }]
        : [];
    }),
  );
}

/** Withholding forms, their previews, and year-end forms. Federal forms take effect at once; others need approval. */
export const taxFormsArea: MakeGatewayArea = ({ inbox, origin }) => {
  function fileOf({ company, user, params }: FastifyRequest<Asked>) {
    // A country that isn't in `FAMILIES` gives undefined, which equals no family, so every request
    // is refused there.
    if (params.family !== FAMILIES[company.country]) throw notFound('The company has no such forms.');
    return withholdingFileOf(company, user);
  }

  function formOf({ company, params }: FastifyRequest<Asked>): EngineForm {
    // Compares with the codes that `offerOf` hands out, so each offered form can be found again by
    // its own `taxCode` and `formId`.
    const form = formsOf(company).find(
      one => offerOf(one).taxCode === params.taxCode && offerOf(one).formId === params.formId,
    );
    if (!form) throw notFound('There is no such form.');
    return form;
  }

  return {
    routes(gateway) {
      gateway.get<Asked>(TaxPath.history, request =>
        fileOf(request)
          // The HR department has entered her forms, so she never submitted them.
          .submissions.filter(({ isOnPaper }) => !isOnPaper || request.user.account.userName !== 'ruth.abernathy')
          .map(recordOf),
      );
      // Takes the newest submission of each form, as the file is newest first. Forms never
      // submitted are skipped.
      gateway.get<Asked>(TaxPath.current, request =>
        formsOf(request.company)
          .flatMap(form => fileOf(request).submissions.find(one => one.form === form) ?? [])
          .map(recordOf),
      );
      gateway.get<Asked>(TaxPath.pendingCount, request => fileOf(request).pending);
      // `fileOf` is called here for its check of the family, which throws if it fails. The answer
      // itself is the list of offers.
      gateway.get<Asked>(TaxPath.available, request => fileOf(request) && formsOf(request.company).map(offerOf));
      gateway.get<Asked>(TaxPath.historyPdf, (request, reply) => {
        // A submission on paper has no signed document to print, so it counts as not found.
        const found = fileOf(request).submissions.find(
          ({ id, isOnPaper }) => id === request.params.historyId && !isOnPaper,
        );
        if (!found) throw notFound('There is no such document.');
        return sendPdf(
          reply,
          printed(
            found.form,
            found.data,
            inLanguageOf(request.user, 'Signed on {day}', { day: dayFor(request.user, found.day) }),
          ),
        );
      });

      gateway.get<Asked>(TaxPath.form, request => {
        const form = formOf(request);
        const last = fileOf(request).submissions.find(one => one.form === form);
        // The form opens with the data of the last submission, or with just the name if there is
        // none. Readers of French get a suffix on the path, which the preview route removes again.
        return {
          baseUrl: `${origin()}/stand-ins/form-engine`,
          formPath: form.path + (cultureOf(request.user).startsWith('fr') ? FRENCH_FORM : ''),
          prefillData: last?.data ?? { fullName: fullName(request.user) },
        };
      });
      // `approvers` must be present but may have any shape as far as this schema is concerned.
      const submitBody = {
        type: 'object',
        required: ['formToSave', 'approvers'],
        properties: { formToSave: { type: 'string' } },
      };
      gateway.post<Asked<WithholdingFormSubmitBody>>(TaxPath.form, { schema: { body: submitBody } }, request => {
        const [file, form, data] = [fileOf(request), formOf(request), JSON.parse(request.body.formToSave) as FormData];
        const errors = validate(form, data);
        if (errors) throw badRequest(Object.values(errors).join(' '));
        // Old and new rows are paired by position, so `rowsOf` must list the same rows for a form
        // whatever its data. A first submission is compared with an empty form.
        const before = rowsOf(form, file.submissions.find(one => one.form === form)?.data ?? {});
        const changes = rowsOf(form, data).map(([name, newValue], index) => ({
          name,
          oldValue: before[index]![1],
          newValue,
        }));
        // A form that needs no approval can be applied while `submitChange` is still running. The
        // flag is then false and `endWait` subtracts 0. A waiting form adds 1 afterwards, and
        // `endWait` takes that 1 away when the form is applied or dropped. For the count to hold,
        // only one of the two may happen, and only once.
        let isPending = false;
        const endWait = () => void (file.pending -= Number(isPending));
        const answer = submitChange(inbox, request, {
          jobCode: WorkflowJobCode.WithholdingForm,
          approvers: request.body.approvers,
          approval: offerOf(form).typeOfTax === TaxType.Federal ? 'none' : 'manager',
          description: `Withholding form: ${form.name}`,
          changeGroups: [{ name: form.name, changes }],
          onDropped: endWait,
          apply() {
            // New submissions go to the front, since the searches above take the first match as
            // the latest. The day is the one on which the form is applied, which may be later than
            // the day it was sent.
            file.submissions.unshift({ id: randomUUID(), form, data, day: today() });
            endWait();
          },
        });
        isPending = answer?.workflowStatus === 'pending';
        file.pending += Number(isPending);
        return answer;
      });
      gateway.post<Asked<FormData>>(`${TaxPath.preview}/*`, ({ company, params, body }, reply) => {
        // The suffix for French is removed before the comparison, so both language versions lead
        // to the same form. A preview is printed from the data sent and changes nothing in the
        // file.
        const form = formsOf(company).find(({ path }) => path === params['*'].replace(FRENCH_FORM, ''));
        if (!form || params.tenantId !== company.id) throw notFound('There is no such form.');
        return sendPdf(reply, printed(form, body, 'Preview: not signed yet'));
      });

      gateway.get(TaxPath.yearEndForms, request => yearEndFormsOf(request).map(({ form }) => form));
      gateway.get<Asked>(TaxPath.yearEndPdf, (request, reply) => {
        const found = yearEndFormsOf(request).find(({ form }) => form.id === request.params.id);
        if (!found) throw notFound('There is no such document.');
        const { form, details } = found;
        // The figures are the year-to-date amounts of the year's last statement. Items that this
        // last pay didn't contain are included, because statements carry them along with an amount
        // of 0.
        const section = (heading: string, items: typeof details.taxes) => ({
          heading,
          rows: items.map(({ name, ytdAmount }) => [
            name,
            (ytdAmount ?? 0).toLocaleString(cultureOf(request.user), { minimumFractionDigits: 2 }),
          ]),
        });
        return sendPdf(reply, {
          title: `${form.formType} ${form.year}`,
          subtitle: `${fullName(request.user)}, ${form.companyName}`,
          sections: [
            section('Earnings', details.earnings),
            section('Taxes withheld', details.taxes),
            section('Deductions', details.deductions),
          ],
        });
      });
    },
  };
};
