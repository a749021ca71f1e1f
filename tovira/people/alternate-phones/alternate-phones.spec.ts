import { startApp } from '@tovira/testing';
import { EmployeePath } from '@tovira/core/people/employees-api';
import { INBOX_PENDING_PATH } from '@tovira/core/workflow/workflow-api';
import * as area from '../people.area';
import { RecordPath } from '../records/records-api';
import { AlternatePhoneNumbersService } from './alternate-phone-numbers.service';

const phone = (number: string) => ({ type: 'Home', number, private: false, countryCode: 'USA', primary: false });

test('a removal right after a change removes the changed number, although the page still shows the old one', async () => {
  const [old, changed] = ['3015550174', '3015550199'].map(phone);
  const app = await startApp({ area });
  app.server
    .on('GET', INBOX_PENDING_PATH, [])
    .on('GET', EmployeePath.profile, { phoneNumbers: [old] })
    .on('PUT', RecordPath.alternatePhones, { workflowStatus: 'applied' })
    .on('DELETE', RecordPath.alternatePhones, { workflowStatus: 'applied' });
  const phones = app.get(AlternatePhoneNumbersService);
  await Promise.all([
    phones.submit('E1|C1', { previous: old, phone: changed }, old),
    phones.submit('E1|C1', { previous: old }),
  ]);
  expect(app.server.requests('DELETE', RecordPath.alternatePhones)).toMatchObject([
    { body: { data: { previous: { number: changed.number } } } },
  ]);
});
