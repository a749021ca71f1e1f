/*
 * Tests HR help from stored answers to sent requests, mostly through a started app whose fake
 * server gets its answers from each test. The first part covers answer texts, the request form,
 * and visibility; the `describe` block drives the store and API services, above all when a
 * response is refused or lost; the last part covers switching forms and uploading files. Most
 * tests follow one order: register the server's answers, dispatch or render, wait for the effect,
 * then check what was sent or shown. A handler that returns a pending promise lets a test decide
 * when a response arrives.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import type { FormControl, FormRecord } from '@angular/forms';
import { provideState } from '@ngrx/store';
import { startApp, refusal, type ReceivedRequest } from '@tovira/testing';
import { BehaviorSubject, filter, firstValueFrom, lastValueFrom, of } from 'rxjs';
import * as area from '../communication.area';
import { inboxFeature } from '../inbox/inbox.slice';
import { HrsdFileAttachmentComponent } from './form/file-attachment.component';
import { HrsdRequestFormComponent } from './form/request-form.component';
import { HrsdSubmitRequestComponent } from './form/submit-request.component';
import { HrsdFormsService, HrsdRequestDraftService, HrsdRequestsService, HrsdSharedService } from './hrsd-api.services';
import { HrsdNavigationService } from './hrsd-navigation.service';
import {
  FieldType,
  HrsdPath,
  RequestStatus,
  isFieldVisible,
  type FormField,
  type RequestBody,
} from './knowledge-base-api';
import { answerText } from './requests/answer-text';
import * as Hrsd from './store/knowledge-base.actions';
import { currentRequestForm, getCategory, getUploadFileLoading, getUploadedFiles } from './store/knowledge-base.slice';

/**
 * Gives Alpha the value "a" and Beta the value "b".
 */
const ITEMS = ['Alpha', 'Beta'].map(label => ({ label, value: label[0].toLowerCase() }));
/**
 * The type doubles as the slug, so a form with two fields of one type must override it, as
 * `UNTIDY` does.
 */
const field = (type_id: FieldType, values: unknown[]): FormField => ({
  slug: type_id,
  label: '',
  type_id,
  values,
  items: ITEMS,
});

/**
 * Several answers keep the order in which they were given, not that of the items: "b", "a" reads
 * "Beta, Alpha". A choice that has no item any more reads as its raw value, the number 2 finds the
 * item "2", and dataset levels read from the deepest up. No answer means "No" for a checkbox but
 * an empty text elsewhere.
 */
const FIELDS: [FormField, string][] = [
  [field(FieldType.NUMBER, [5]), '5'],
  [field(FieldType.DATE, ['2024-03-01']), 'on 2024-03-01'],
  [field(FieldType.MULTIPLE_ANSWER, ['b', 'a']), 'Beta, Alpha'],
  [field(FieldType.RADIO, ['gone']), 'gone'],
  [{ ...field(FieldType.RADIO, [2]), items: [{ label: 'Late', value: '2' }] }, 'Late'],
  [field(FieldType.FILE, [{ id: 'u1', filename: 'note.pdf' }]), 'note.pdf'],
  [
    field(FieldType.DATASET_DROPDOWN, [
      { id: 'c', name: 'Canada' },
      { id: 'o', name: 'Ottawa' },
    ]),
    'Ottawa, Canada',
  ],
  [field(FieldType.CHECKBOX, []), 'No'],
  [field(FieldType.TEXT, []), ''],
];

test.each(FIELDS)('the answer of %o reads "%s"', (answered, text) => {
  // The formatters are passed in, so the expected texts don't depend on a locale.
  expect(answerText(answered, { date: day => `on ${day}`, yesOrNo: isYes => (isYes ? 'Yes' : 'No') })).toBe(text);
});

/** Each shows a fault if its form sends what it has made of the stored answer. */
const UNTIDY: FormField[] = [
  { ...field(FieldType.NUMBER, ['1,234.50']), slug: 'formatted' },
  { ...field(FieldType.NUMBER, [null]), slug: 'unanswered' },
  { ...field(FieldType.CHECKBOX, ['false']), slug: 'unticked' },
  { ...field(FieldType.TEXT, ['She is away']), slug: 'whyNot' },
  { ...field(FieldType.TEXT, ['Shown', 'Not shown']), slug: 'texts' },
  { ...field(FieldType.MULTIPLE_ANSWER, ['a', 'gone']), slug: 'several' },
  { ...field(FieldType.DATASET_DROPDOWN, [{ id: 'CA', name: 'Canada' }]), slug: 'site', dataset_id: 'removed' },
  { ...field(FieldType.TEXT, ['TD1ON']), slug: 'province' },
  { ...field(FieldType.TEXT, ['HR’s own']), slug: 'hidden' },
  {
    ...field(
      FieldType.FILE,
      ['u1', 'u2'].map(id => ({ id, filename: `${id}.pdf` })),
    ),
    slug: 'receipts',
  },
];
/**
 * A dataset answer counts by its id or its name: the stored site gives the texts "CA" and
 * "Canada", so `province` shows and `hidden` doesn't. `whyNot` shows while the checkbox is
 * unticked, which the stored text "false" has to count as.
 */
const CONDITIONS = [
  { field_id: 'whyNot', depends_on: 'unticked', values: [false] },
  { field_id: 'province', depends_on: 'site', values: ['Canada'] },
  { field_id: 'hidden', depends_on: 'site', values: ['USA'] },
];

// Each pair is what the user changes and the only answers that may be sent. A text field edits the
// first stored text and keeps the rest, so "New" goes out with "Not shown". Ticking the box hides
// `whyNot`, whose answer is then emptied. Changing the choices drops "gone", which has no item,
// and the files left in a field go out as upload ids.
test.each([
  [{}, {}],
  [{ formatted: 6 }, { formatted: ['6'] }],
  [{ texts: 'New' }, { texts: ['New', 'Not shown'] }],
  [{ texts: '' }, { texts: ['Not shown'] }],
  [{ unticked: true }, { unticked: [true], whyNot: [] }],
  [{ several: [{ label: {}, value: 'b' }] }, { several: ['b'] }],
  [{ receipts: [{ id: 'u2', name: 'u2.pdf' }] }, { receipts: [{ upload_id: 'u2' }] }],
])('if a user changes %j in a request, only %j is sent', async (changes, sent) => {
  const app = await startApp({ area, flags: ['HRSD_HR_HELP'], providers: [provideState(inboxFeature)] });
  app.server
    .on('GET', HrsdPath.requestForm, {
      id: 'f',
      form_definition: { fields: UNTIDY, conditions: CONDITIONS },
    })
    .on('GET', HrsdPath.dataset, refusal(404))
    .on('PATCH', HrsdPath.request, {});
  // The request is loaded through the store, and the form component then reads it from the
  // selector, as a stream that also carries the loading state.
  const request = { id: 'r1', status: RequestStatus.PENDING };
  app.store.dispatch(Hrsd.LoadRequestForEditing({ request }));
  const fixture = TestBed.createComponent(HrsdRequestFormComponent);
  fixture.componentRef.setInput('formDetails$', app.store.select(currentRequestForm));
  fixture.componentRef.setInput('requestId', request.id);
  // Bracket access compiles for members that aren't public.
  const form = fixture.componentInstance['form'];
  await vi.waitFor(() => {
    fixture.detectChanges();
    // `receipts` is the last field, so its control shows that the questions have arrived. Without
    // this wait, `patchValue` would silently skip controls that don't exist yet.
    expect(form.contains('receipts')).toBe(true);
  });
  form.patchValue(changes);
  // Not awaited, because the test looks at the PATCH that results.
  void fixture.componentInstance.submitRequest();
  const patch = await vi.waitFor(() => {
    // While there is no request yet, destructuring the empty list throws, which makes `waitFor`
    // try again.
    const [{ body }] = app.server.requests('PATCH', HrsdPath.request);
    return body as RequestBody;
  });
  // Keyed by field id, so the order of the answers doesn't matter, but one that the user didn't
  // change fails the test.
  expect(Object.fromEntries(patch.form_data.map(({ field_id, values }) => [field_id, values]))).toEqual(sent);
});

// An optional field offers a "none" choice ahead of the places; a required one offers the places
// alone.
test.each([
  [false, ['pellora.None', 'Canada']],
  [true, ['Canada']],
])('a chosen place can be cleared again unless it is required (%s)', async (required, choices) => {
  const app = await startApp({ area, providers: [provideState(inboxFeature)] });
  const canada = { id: 'CA', name: 'Canada' };
  // The field starts with Canada as its stored answer, so there is something to clear.
  const site = { ...field(FieldType.DATASET_DROPDOWN, [canada]), dataset_id: 'sites', required };
  app.server.on('GET', HrsdPath.dataset, [{ level: 1, name: 'Country' }]).on('GET', HrsdPath.datasetValues, [canada]);
  const fixture = TestBed.createComponent(HrsdRequestFormComponent);
  const value = { id: 'f', form_definition: { fields: [site] } };
  fixture.componentRef.setInput('formDetails$', of({ value, error: null, loading: false }));
  fixture.detectChanges();
  const form = fixture.componentInstance['form'];
  // The stored place must be in the control first, or the final check for a required field could
  // pass or fail for the wrong reason.
  await vi.waitFor(() => expect(Object.values(form.value)).toMatchObject([{ value: canada }]));
  const { optionsSource, actions } = fixture.componentInstance['datasetConfigFn'](site, 0)();
  // The choices load from the server, so empty lists that come before them are skipped.
  const options = await firstValueFrom(optionsSource!.items().pipe(filter(items => !!items?.length)));
  // A place has a literal label, whereas "none" has a translation key.
  expect(options!.map(({ label }) => label.value ?? label.translationKey)).toEqual(choices);
  // Confirms the first choice with the last action. For an optional field that is "none", which
  // sets the control to null; for a required one it is Canada again, so the value stays.
  actions!.at(-1)!.handler!([options![0]]);
  expect(Object.values(form.value)).toMatchObject(required ? [{ value: canada }] : [null]);
});

test('a field that depends on a hidden one is hidden, even if that one still has a value', () => {
  // A chain: `c` needs `b`, and `b` needs `a`.
  const conditions = [
    { field_id: 'b', depends_on: 'a', values: ['yes'] },
    { field_id: 'c', depends_on: 'b', values: ['yes'] },
  ];
  expect(isFieldVisible('c', { conditions }, () => ['yes'])).toBe(true);
  // `b` still answers "yes", which meets the condition of `c`. But `a` answers "no", so `b` is
  // hidden, and the recursive check hides `c` with it.
  expect(isFieldVisible('c', { conditions }, slug => [slug === 'a' ? 'no' : 'yes'])).toBe(false);
});

test('a form may have null for what is empty, and its fields’ types in capitals', async () => {
  const app = await startApp({ area, providers: [provideState(inboxFeature)] });
  // This is the raw shape from the server, hence no `FormField` type: null lists and an upper-case
  // type.
  const question = { slug: 'q', label: 'Your question', type_id: 'TEXT', items: null, values: null };
  app.server.on('GET', HrsdPath.form, { id: 'f', form_definition: { fields: [question], conditions: null } });
  // `toEqual` ignores keys whose value is undefined, so the nulls may become undefined or
  // disappear.
  expect(await lastValueFrom(app.get(HrsdFormsService).getFormDetails('f'))).toEqual({
    id: 'f',
    form_definition: { fields: [{ slug: 'q', label: 'Your question', type_id: FieldType.TEXT }] },
  });
});

describe('the store', () => {
  const start = () => startApp({ area, flags: ['HRSD_HR_HELP'], providers: [provideState(inboxFeature)] });

  test('loads each missing category of the articles once', async () => {
    const app = await start();
    // One answer serves every category id. Its own id matches none of them, so a category has to
    // be stored under the id that was asked for.
    app.server.on('GET', HrsdPath.category, { id: 'any' });
    // Category 1 is in the store before the articles arrive.
    app.store.dispatch(Hrsd.RecordLoaded({ record: 'category', key: '1', value: { id: '1' } }));
    app.server.on('GET', HrsdPath.articles, [
      { id: 'A', categories_ids: ['1', '2'] },
      { id: 'B', categories_ids: ['2', '3'] },
    ]);
    app.store.dispatch(Hrsd.LoadArticles({ perPage: 20 }));
    await vi.waitUntil(() => app.store.selectSignal(getCategory('3'))().value);
    // The articles name 1, 2, 2 and 3. Without the loaded 1 and the repeated 2, two requests
    // remain: for 2 and 3.
    expect(app.server.requests('GET', HrsdPath.category)).toHaveLength(2);
  });

  test('adds no file after a refused upload, and starts the next form without files', async () => {
    const app = await start();
    const isUploading = app.store.selectSignal(getUploadFileLoading);
    const files = app.store.selectSignal(getUploadedFiles);
    // Both rounds expect the same list: the first adds the file, and the refused second must leave
    // it as it was. The server's `filename` becomes `name`.
    for (const answer of [{ id: 'u1', filename: 'a.txt' }, refusal(422)]) {
      app.server.on('POST', HrsdPath.upload, answer);
      app.store.dispatch(Hrsd.UploadFile({ file: new File(['a'], 'a.txt') }));
      // This relies on the loading state being set during the dispatch; otherwise the wait would
      // end before the upload had begun.
      await vi.waitUntil(() => !isUploading());
      expect(files()).toEqual([{ id: 'u1', name: 'a.txt' }]);
    }
    app.store.dispatch(Hrsd.ResetUploadedFiles());
    expect(files()).toEqual([]);
  });

  test('two questions are both sent, in order, and each has its own outcome', async () => {
    const app = await start();
    // Holds the resolver of each POST that is waiting, so the test answers them one by one.
    const answers: ((answer: object) => void)[] = [];
    app.server
      .on('GET', HrsdPath.requests, [])
      .on('GET', HrsdPath.drafts, [])
      .on('POST', HrsdPath.requests, () => new Promise(resolve => answers.push(resolve)));
    // The actions are kept, so that each outcome can be matched to the write it belongs to.
    const [first, second] = ['a', 'b'].map(form_id => Hrsd.SubmitRequest({ request: { form_id, form_data: [] } }));
    app.store.dispatch(first);
    app.store.dispatch(second);
    // Two questions are dispatched, but one POST is waiting. The second follows once the first has
    // its answer, even though that is a refusal: a failure must not end the queue.
    await vi.waitFor(() => expect(answers).toHaveLength(1));
    answers[0](refusal(422));
    await vi.waitFor(() => expect(answers).toHaveLength(2));
    answers[1]({});
    // A function, because it has to read the recorded actions anew at each try.
    const outcomes = () =>
      app.actions.filter(({ type }) => [Hrsd.WriteSucceeded.type, Hrsd.WriteFailed.type].includes(type as never));
    await vi.waitFor(() => expect(outcomes()).toHaveLength(2));
    expect(outcomes()).toMatchObject([
      { type: Hrsd.WriteFailed.type, payload: { write: first } },
      { type: Hrsd.WriteSucceeded.type, payload: { write: second } },
    ]);
  });

  test('a question whose response was lost is not sent twice', async () => {
    const app = await start();
    app.server
      .on('GET', HrsdPath.requests, [])
      .on('GET', HrsdPath.drafts, [])
      .on('POST', HrsdPath.requests, refusal(0));
    // The same question both times, since only a repeat may be taken for the one whose response
    // was lost.
    const submit = () => app.store.dispatch(Hrsd.SubmitRequest({ request: { form_id: 'f', form_data: [] } }));
    submit();
    // Before the request and after it.
    await vi.waitFor(() => expect(app.server.requests('GET', HrsdPath.requests)).toHaveLength(2));
    // The list was empty around the first attempt and now has `r1`. So the second attempt finds
    // that the question did arrive, and succeeds without another POST.
    app.server.on('GET', HrsdPath.requests, [{ id: 'r1' }]);
    submit();
    await vi.waitFor(() => expect(app.actions.map(({ type }) => type)).toContain(Hrsd.WriteSucceeded.type));
    expect(app.server.requests('POST', HrsdPath.requests)).toHaveLength(1);
  });

  test('a draft is not created twice if the first response was lost', async () => {
    const app = await start();
    // Each call starts a new attempt with the same content.
    const create = () => lastValueFrom(app.get(HrsdRequestDraftService).createDraft({ form_id: 'f', form_data: [] }));
    const draftIn = (id: string) => ({ id });
    // `old` exists before the first attempt, so it must not be mistaken for the draft whose
    // response is lost.
    app.server.on('GET', HrsdPath.drafts, [draftIn('old')]).on('POST', HrsdPath.drafts, refusal(504));
    await expect(create()).rejects.toMatchObject({ status: 504 });
    // Compared with the list before the failed POST, `new` is the one that was added, so the
    // second attempt returns it instead of posting.
    app.server.on('GET', HrsdPath.drafts, [draftIn('new'), draftIn('old')]);
    expect(await create()).toMatchObject({ id: 'new' });
    expect(app.server.requests('POST', HrsdPath.drafts)).toHaveLength(1);
  });

  test('changed answers whose response was lost are found in the request, but new files alone aren’t', async () => {
    const app = await start();
    // The server's stored answer stays "Park" throughout; what varies is the change that is sent.
    const form = {
      id: 'f',
      name: 'Form',
      form_definition: { fields: [{ ...field(FieldType.TEXT, ['Park']), slug: 'subject' }] },
    };
    app.server.on('GET', HrsdPath.requestForm, form).on('PATCH', HrsdPath.request, refusal(504));
    const change = (form_data: RequestBody['form_data']) =>
      lastValueFrom(app.get(HrsdRequestsService).patchRequest('r1', { form_id: 'f', form_data }));
    // The PATCH fails with 504, but the stored answer equals the one sent, so the change counts as
    // saved.
    await expect(change([{ field_id: 'subject', values: ['Park'] }])).resolves.toBeUndefined();
    // "Parking" isn't what is stored, so the failure stands.
    await expect(change([{ field_id: 'subject', values: ['Parking'] }])).rejects.toMatchObject({ status: 504 });
    // Without answers there is nothing to compare. Matching an empty list would report success
    // although the files may be missing, so the error is passed on.
    await expect(change([])).rejects.toMatchObject({ status: 504 });
  });

  test('an update of a draft keeps what another device has saved since the form opened', async () => {
    const app = await start();
    // Builds a form whose fields hold the given answers, for both the server's copy and the one
    // the user was shown.
    const form = (answers: Record<string, string>) => ({
      id: 'f',
      name: 'Form',
      form_definition: {
        fields: Object.entries(answers).map(([slug, answer]) => ({
          slug,
          label: slug,
          type_id: FieldType.TEXT,
          values: [answer],
        })),
      },
    });
    app.server
      .on('GET', HrsdPath.draftForm, form({ subject: 'Parking', details: 'From home', place: 'North' }))
      .on('PUT', HrsdPath.draft, {});
    const answersOf = (answers: Record<string, string>) =>
      Object.entries(answers).map(([field_id, answer]) => ({ field_id, values: [answer] }));
    // Three states meet here: what the form showed, what the user entered, and what the server has
    // now. `subject` and `place` are entered as shown, so the server's "Parking" and "North" win.
    // `details` went from "From" to "From here", so the user's text wins over "From home".
    const entered = { subject: 'Park', details: 'From here', place: 'South' };
    const draft = { form_id: 'f', form_data: answersOf(entered) };
    const shown = form({ subject: 'Park', details: 'From', place: 'South' });
    await lastValueFrom(app.get(HrsdRequestDraftService).updateDraft('d1', draft, shown));
    // An array in `toMatchObject` must also match in length, so this proves a single PUT.
    expect(app.server.requests('PUT', HrsdPath.draft)).toMatchObject([
      { body: { ...draft, form_data: answersOf({ subject: 'Parking', details: 'From here', place: 'North' }) } },
    ]);
  });

  test('shows the server’s reason for a failure, whichever form it has', async () => {
    const shared = (await start()).get(HrsdSharedService);
    // The title may be missing, JSON in a text, or plain words.
    const textOf = (title?: string) =>
      shared.getFailureAsString(
        { error: new HttpErrorResponse({ status: 400, statusText: 'Bad Request', error: { title } }) },
        'hrsd.error.submitForm',
      );
    // From the JSON text, its `message` is used rather than its `error`. Without a title the
    // reason is unknown, but the status text still appears in brackets.
    expect([undefined, '{"error":"e","message":"m"}', 'Plain words'].map(textOf)).toEqual(
      ['reason unknown', 'm', 'Plain words'].map(reason => `Failed to submit the form.: [Bad Request] ${reason}`),
    );
    // HTTP/2 has no status text, so the bracketed part must be left out rather than show a
    // placeholder.
    const overHttp2 = { error: new HttpErrorResponse({ status: 413 }) };
    expect(shared.getFailureAsString(overHttp2, 'hrsd.error.uploadFile')).toBe(
      'Failed to upload the file: reason unknown',
    );
    // Angular reports status 0 when no response came at all, which gets a text about the network
    // instead.
    const noNetwork = shared.getFailureAsString(
      { error: new HttpErrorResponse({ status: 0 }) },
      'hrsd.error.uploadFile',
    );
    expect(noNetwork).toContain('the network isn’t listening');
  });
});

test('a form that was opened before waits for its current questions', async () => {
  await startApp({ area, flags: ['HRSD_HR_HELP'], providers: [provideState(inboxFeature)] });
  const answer = (name: string, loading: boolean) => ({
    value: { id: 'f', name, form_definition: { fields: [] } },
    loading,
    error: false,
  });
  // The first value is the earlier copy, still marked as loading; the second has the current
  // questions.
  const details = new BehaviorSubject(answer('Last year’s form', true));
  const fixture = TestBed.createComponent(HrsdRequestFormComponent);
  fixture.componentRef.setInput('formDetails$', details);
  fixture.detectChanges();
  details.next(answer('This year’s form', false));
  fixture.detectChanges();
  // A component that settled for the first value would still show last year's name.
  expect(fixture.nativeElement.textContent).toContain('This year’s form');
});

test('another category has its own default form, which keeps what the user has typed', async () => {
  const app = await startApp({ area, flags: ['HRSD_HR_HELP'], providers: [provideState(inboxFeature)] });
  const question = { ...field(FieldType.TEXT, []), slug: 'question' };
  // All four forms share `question`, and what else they have decides how they open. `leave`
  // requires only a text and `pay` requires nothing, so both fit the short form. `workplace`
  // requires a dropdown, and `policies` has a condition, so `needsFullForm` is true for these two.
  const fields: Record<string, FormField[]> = {
    leave: [question, { ...question, slug: 'firstDay', required: true }],
    pay: [question, { ...question, slug: 'month' }],
    workplace: [question, { ...field(FieldType.DROPDOWN, []), required: true }],
    policies: [question, { ...question, slug: 'which', required: true }],
  };
  const conditions = [{ field_id: 'which', depends_on: 'question', values: ['Other'] }];
  // The id is both the form's and the category's, so one lookup serves the list by category and
  // the single form.
  const formOf = (id: string) => ({
    id,
    name: id,
    form_definition: { fields: fields[id], ...(id === 'policies' && { conditions }) },
  });
  app.server
    .on('GET', HrsdPath.forms, ({ query }: ReceivedRequest) => [formOf(query['categorySlug'])])
    .on('GET', HrsdPath.form, ({ params }: ReceivedRequest) => formOf(params['id']))
    .on('POST', HrsdPath.requests, {});
  const categories = Object.keys(fields).map(slug => ({ id: slug, slug, displayName: slug }));
  const fixture = TestBed.createComponent(HrsdSubmitRequestComponent);
  fixture.componentRef.setInput('categories', categories);
  fixture.componentRef.setInput('currentCategory', categories[0]);
  fixture.componentRef.setInput('requestFormDetail', formOf('leave'));
  fixture.detectChanges();
  const { form, category } = fixture.componentInstance as unknown as { form: FormRecord; category: FormControl };
  // Typed before the switch, into the question that both forms have.
  form.patchValue({ question: 'How much?' });

  category.setValue('pay');
  // `month` exists only in the form for `pay`, so its control shows that the new form has replaced
  // the old one.
  await vi.waitUntil(() => form.contains('month'));
  fixture.componentInstance['submit']();
  // A length of 0 is falsy, so the wait goes on until there is a request, and then yields the
  // list.
  const [{ body }] = await vi.waitUntil(() => {
    const sent = app.server.requests('POST', HrsdPath.requests);
    return sent.length && sent;
  });
  // The typed text moved along to the other form. The empty object accepts any second answer, here
  // that of `month`, but there must be exactly two.
  expect(body).toMatchObject({ form_id: 'pay', category_slug: 'pay', form_data: [{ values: ['How much?'] }, {}] });

  // Mocked, so that the test sees the call without leaving the page.
  const viewForm = vi.spyOn(app.get(HrsdNavigationService), 'viewForm').mockReturnValue();
  // These forms can't be filled in here, so choosing their category opens the full form for it.
  for (const id of ['workplace', 'policies']) {
    category.setValue(id);
    await vi.waitFor(() => expect(viewForm).toHaveBeenCalledWith(formOf(id), id));
  }
});

test('a file field has the file that was chosen last, and none after a refused upload', async () => {
  const app = await startApp({ area, flags: ['HRSD_HR_HELP'], providers: [provideState(inboxFeature)] });
  const answers: (() => void)[] = [];
  // Each upload waits for its resolver and then returns the file's name as its id.
  app.server.on('POST', HrsdPath.upload, async ({ body }: ReceivedRequest<FormData>) => {
    const { name } = body.get('file') as File;
    await new Promise<void>(resolve => answers.push(resolve));
    return { id: name, filename: name };
  });
  const fixture = TestBed.createComponent(HrsdRequestFormComponent);
  const value = { id: 'f', name: 'Form', form_definition: { fields: [field(FieldType.FILE, [])] } };
  fixture.componentRef.setInput('formDetails$', of({ value, loading: false, error: false }));
  // Until the picker is rendered, the query finds nothing and reading its instance throws, so
  // `waitFor` tries again.
  const picker = await vi.waitFor(() => {
    fixture.detectChanges();
    return fixture.debugElement.query(
      ({ componentInstance }) => componentInstance instanceof HrsdFileAttachmentComponent,
    ).componentInstance as HrsdFileAttachmentComponent;
  });
  // Renders first, so that the picker has received the form's latest value.
  const shown = () => {
    fixture.detectChanges();
    return picker.files().map(({ name }) => name);
  };

  // The second file is chosen while the first is still uploading.
  for (const name of ['slow.txt', 'last.txt']) picker.handleFileSelected(new File(['a'], name));
  await vi.waitFor(() => expect(answers).toHaveLength(2));
  // The uploads finish in reverse order, so the late answer for `slow.txt` must not replace
  // `last.txt`.
  answers[1]();
  await vi.waitFor(() => expect(shown()).toEqual(['last.txt']));
  answers[0]();
  // Gives the late answer time to be handled; without it the next check could pass too early.
  await fixture.whenStable();
  expect(shown()).toEqual(['last.txt']);

  // At 2,097,153 bytes, the file is one byte over 2 MiB. The field is empty at once, without any
  // answer from the server, and `last.txt` doesn't come back.
  picker.handleFileSelected(new File([new Uint8Array(2 * 1048576 + 1)], 'large.txt'));
  expect(shown()).toEqual([]);
});
