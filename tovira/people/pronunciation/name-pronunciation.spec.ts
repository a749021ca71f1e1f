/*
 * Runs the service against a server that answers both the read and the write with null.
 */
import { startApp } from '@tovira/testing';
import { firstValueFrom } from 'rxjs';
import { RecordPath } from '../records/records-api';
import { NamePronunciationService } from './name-pronunciation.service';

test('a name without a pronunciation gets one, although the gateway answers with nothing', async () => {
  const { server, get } = await startApp();
  server.on('GET', RecordPath.pronunciation, null);
  server.on('PUT', RecordPath.pronunciation, null);
  const pronunciations = get(NamePronunciationService);
  // The null answer has become a record with two empty spellings and no recording, which serves as
  // the shown values below.
  const none = await firstValueFrom(pronunciations.getNamePronunciation('myself'));
  const entered = { ...none, phoneticFirstName: 'ZOH-ee' };
  // The PUT answers null as well, so the result has to come from the values that were sent.
  expect(await pronunciations.save('myself', entered, none)).toEqual({
    phoneticFirstName: 'ZOH-ee',
    phoneticLastName: '',
    recording: null,
  });
});
