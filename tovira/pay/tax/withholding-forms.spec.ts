/*
 * Tests the withholding forms against a fake server whose answers depend on the company or the
 * form family asked for. `open` gives the employee a further company, C2, which the server places
 * in Canada, while C1 is in the USA. Two tests look at what a page shows; the last one calls the
 * API service directly.
 */
import { TestBed } from '@angular/core/testing';
import { openPage, refusal } from '@tovira/testing';
import { EmployeePath } from '@tovira/core/people/employees-api';
import { lastValueFrom } from 'rxjs';
import * as area from '../pay.area';
import { TaxPath, TaxType } from './tax-forms-api';
import { WithholdingFormsApiService } from './tax-forms-api.services';

const FEDERAL = { formId: 7, formName: 'Federal W-4', typeOfTax: 'FEDERAL', effectiveDate: '2024-02-01T00:00:00Z' };
/**
 * Keeps the federal form's date but needs its own id, as forms are told apart by it.
 */
const PROVINCIAL = { ...FEDERAL, formId: 8, formName: 'Quebec TP-1015', typeOfTax: 'province' };

const open = (route: string) =>
  openPage(route, {
    area,
    flags: ['CORE_MYSELF_WITHHOLDING_FORMS_VIEW'],
    myself: { otherCompanies: [{ companyId: 'C2' }] },
    // These are defaults: a test can register a path again to change its answer, as the last one
    // does.
    server: server => {
      server.on('GET', EmployeePath.company, ({ params }) => ({
        companyId: params['coid'],
        companyName: params['coid'],
        country: params['coid'] === 'C1' ? 'USA' : 'CAN',
      }));
      server.on('GET', TaxPath.current, ({ params }) => [params['family'] === 'w4' ? FEDERAL : PROVINCIAL]);
      server.on('GET', TaxPath.history, []).on('GET', TaxPath.available, []).on('GET', TaxPath.pendingCount, 0);
    },
  });

test('people who work in two countries find the forms of both', async () => {
  const app = await open('withholding-forms-usa');
  await app.shows('Federal W-4');
  await app.shows('Quebec TP-1015');
});

// The history is empty here, so form 7 can only be found among the current forms.
test('a form in force opens, although it isn’t in the history', async () => {
  const app = await open('withholding-forms-details/7');
  await app.shows('Feb 1, 2024');
});

// The server records the form as 9 and then answers 504. Form 7 was in the history before, so 9
// must be the new one, and its changed name rules out a match by name.
test('a form whose response was lost counts as submitted, whatever name the history gives it', async () => {
  const app = await open('withholding-forms-usa');
  await app.shows('Federal W-4');
  app.server.on('GET', TaxPath.history, [FEDERAL]).on('POST', TaxPath.form, () => {
    app.server.on('GET', TaxPath.history, [{ ...FEDERAL, formId: 9, formName: 'Federal W-4 (2026)' }, FEDERAL]);
    return refusal(504);
  });
  const form = { taxCode: 'FED', formId: 'w4', formName: 'Federal W-4', typeOfTax: TaxType.Federal } as const;
  const submitted$ = TestBed.inject(WithholdingFormsApiService).submitForm('w4', {
    ...form,
    family: 'w4',
    formData: {},
    approvers: [],
  });
  expect(await lastValueFrom(submitted$)).toEqual({ id: '9', workflowStatus: 'applied' });
});
