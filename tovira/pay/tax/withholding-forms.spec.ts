import { openPage } from '@tovira/testing';
import { EmployeePath } from '@tovira/core/people/employees-api';
import * as area from '../pay.area';
import { TaxPath } from './tax-forms-api';

const FEDERAL = { formId: 7, formName: 'Federal W-4', typeOfTax: 'FEDERAL', effectiveDate: '2024-02-01T00:00:00Z' };
const PROVINCIAL = { ...FEDERAL, formId: 8, formName: 'Quebec TP-1015', typeOfTax: 'province' };

const open = (route: string) =>
  openPage(route, {
    area,
    flags: ['CORE_MYSELF_WITHHOLDING_FORMS_VIEW'],
    myself: { otherCompanies: [{ companyId: 'C2' }] },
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

test('who works in two countries finds the forms of both', async () => {
  const app = await open('withholding-forms-usa');
  await app.shows('Federal W-4');
  await app.shows('Quebec TP-1015');
});

test('a form in force opens, although it isn’t in the history', async () => {
  const app = await open('withholding-forms-details/7');
  await app.shows('Feb 1, 2024');
});
