/*
 * Pins down the rules between the fields of the termination form, mostly on the form model alone,
 * without rendering a component. The last test starts the app to check how the service loads its
 * code lists.
 */
import { refusal, startApp } from '@tovira/testing';
import { firstValueFrom } from 'rxjs';
import { TerminationPath, type Termination } from './termination-api';
import { TerminationForm } from './termination-form';
import { TerminationService } from './termination.service';

/**
 * The reason ODD points to a type that is not in the list, which stands for a reason without a
 * known type.
 */
const TYPES = {
  terminationTypes: [{ code: 'V', description: 'Voluntary' }],
  terminationReasons: [
    { code: 'JOB', description: '', terminationReasonType: 'V' },
    { code: 'ODD', description: '', terminationReasonType: '?' },
  ],
};
/**
 * Days are stored as the last millisecond of the day in UTC, so expected values are built the same
 * way.
 */
const end = (day: string) => Date.parse(`${day}T23:59:59.999Z`);

/**
 * Each test names just the stored values it is about; the rest of the record stays undefined.
 */
function makeForm(loaded: Partial<Termination>) {
  const form = new TerminationForm(
    { terminationDate: end('2025-03-03'), terminationReasonCode: 'JOB', ...loaded } as Termination,
    () => TYPES,
  );
  form.updateDateValidators('2020-01-01', true);
  return form;
}

test('a new termination date fills only empty dates, and no date is before the minimum', () => {
  const form = makeForm({ paidThroughDate: end('2025-03-31') });
  expect(form.change().lastDayWorked).toBeNull();
  // Typed digit by digit, a date is complete several times.
  for (const date of ['2025-04-03', '2025-04-14']) form.fields.terminationDate.setValue(date);
  // The last day worked was empty and follows to the final date, although the first setValue had
  // already filled it. The stored paid-through date stays.
  expect(form.change()).toMatchObject({ lastDayWorked: end('2025-04-14'), paidThroughDate: end('2025-03-31') });
  // Back at the stored termination date, the filled-in day is taken away again, so an undone edit
  // leaves no change behind.
  form.fields.terminationDate.setValue('2025-03-03');
  expect(form.change().lastDayWorked).toBeNull();
  // One day before the minimum of 2020-01-01 that makeForm sets.
  form.fields.paidThroughDate.setValue('2019-12-31');
  expect(form.group.valid).toBe(false);
});

test('stored notes that are too long can stay, but not change', () => {
  const form = makeForm({ notes: 'x'.repeat(4001) });
  expect(form.group.valid).toBe(true);
  // The length is the same as before, but the text is no longer the stored one, so the limit now
  // applies.
  form.fields.notes.setValue('y'.repeat(4001));
  expect(form.group.valid).toBe(false);
});

test('the type is shown by its description and sent by its code', () => {
  const form = makeForm({});
  form.fields.terminationReasonCode.setValue('JOB');
  expect([form.fields.terminationTypeCode.value, form.change().terminationTypeCode]).toEqual(['Voluntary', 'V']);
  // The earlier type must not linger: with no matching type, the field is emptied.
  form.fields.terminationReasonCode.setValue('ODD');
  expect(form.fields.terminationTypeCode.value).toBe('');
  // OLD is not among the listed reasons, so no type can be derived from it and the stored code is
  // kept.
  expect(makeForm({ terminationReasonCode: 'OLD', terminationTypeCode: 'V' }).change().terminationTypeCode).toBe('V');
});

test('a record of employment needs its reason only while it is issued', () => {
  const form = makeForm({ issueRoeReason: true, roeIssueReason: 'E' });
  form.fields.issueRoeReason.setValue(false);
  // Unticking makes the form valid and clears the reason E.
  expect([form.group.valid, form.change().roeIssueReason]).toEqual([true, '']);
  form.fields.issueRoeReason.setValue(true);
  // Ticking again does not bring E back, so the user has to choose a reason anew.
  expect(form.group.valid).toBe(false);
});

test('the form opens without the lists that are only for other countries', async () => {
  const { server, get } = await startApp();
  server
    .on('GET', TerminationPath.types, TYPES)
    .on('GET', TerminationPath.cobraReasons, [{ code: 'TERM', description: 'End of employment' }])
    .on('GET', TerminationPath.roeReasons, refusal(403));
  // For the USA, the refused list of Canadian reasons comes back empty instead of failing the
  // whole load.
  const lists = await firstValueFrom(get(TerminationService).getLists('USA'));
  expect([lists.cobraQualifyingReasons.length, lists.roeReasons]).toEqual([1, []]);
});
