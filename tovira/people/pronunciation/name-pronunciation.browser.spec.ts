/*
 * Deletes a stored recording and dismisses the form, which must ask before it closes.
 */
import { openPage } from '@tovira/testing';
import { RecordPath } from '../records/records-api';
import * as area from '../people.area';

test('the close button asks before a changed recording is lost', async () => {
  const app = await openPage('name-pronunciation', {
    area,
    flags: ['NAME_PRONUNCIATION_FEATURE_ENABLED', 'CORE_MYSELF_NAME_PRONUNCIATION_PHONETICS_EDIT'],
    server: server => server.on('GET', RecordPath.pronunciation, { recording: 'data:audio/mp4;base64,AA==' }),
  });
  // Nothing is typed here, so the deleted recording alone must make the form count as changed.
  await app.press('Delete recording');
  (await app.find('[data-automation=form-dismiss]')).click();
  await app.shows('What you’ve entered will be lost.');
  expect(app.url).toBe('/name-pronunciation');
});
