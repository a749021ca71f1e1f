/*
 * Drives forms in a browser from opening to closing, with the tests in the role of the server.
 * NoteForm dispatches a Save, openForm collects it in `writes`, and a test answers by dispatching
 * Saved or SaveFailed with that same object. The promise from the opener then shows the end: true
 * after an acceptance, undefined if the user left without one, null if the form never opened. An
 * answer has to follow its submit, because a submission listens for outcomes only while a try is
 * running. `request`, `remove`, `kind` and `days` live outside the tests, so a change to them can
 * reach later tests.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { Component, type Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { Router } from '@angular/router';
import { ShowToastLocalized, ToastType, toastAbout, withPayload } from '@frame/contracts';
import { LostChange, UnconfirmedError } from '@frame/http/explained-error';
import { NotSentError } from '@frame/http/not-sent';
import { Actions, ofType } from '@ngrx/effects';
import { Store, createAction, type Action } from '@ngrx/store';
import { page, userEvent } from 'vitest/browser';
import { deleteAction } from '../app-bar/app-bar-action';
import { mountKit } from '../testing/mount-kit';
import { FormOpener, FormSubmission, PlaForms } from './index';
import { afterAnother } from './outcome';

const Save = createAction('Save', withPayload<{ note: string | null }>());
/**
 * Both outcomes carry the write that they answer. `send` compares it with the object it dispatched
 * for the current try, so tests have to pass on the collected object, not an equal one.
 */
const Saved = createAction('Saved', withPayload<{ write: Action }>());
const SaveFailed = createAction('Save Failed', withPayload<{ write: Action; error: unknown }>());

const remove = vi.fn();
/** What the form sends instead of an action. */
let request: Promise<unknown> | undefined;

@Component({
  imports: [PlaForms],
  template: `
    <pla-form
      title="New note"
      subtitle="Ida Berg"
      step="Step 1 of 2"
      submitLabel="Save"
      [submission]="submission"
      [actions]="actions">
      <form [formGroup]="form" (ngSubmit)="save()">
        <pla-form-item><zuv-label>Note</zuv-label><zuv-input formControlName="note" required /></pla-form-item>
      </form>
    </pla-form>
  `,
})
class NoteForm {
  protected readonly actions = [deleteAction(() => remove())];
  protected readonly submission = new FormSubmission();
  /**
   * With `updateOn: 'blur'`, typed text reaches the control when the field loses focus, for
   * example by the click on a button. A submit also makes Angular apply text that is still
   * pending.
   */
  protected readonly form = new FormGroup({
    note: new FormControl('', { validators: Validators.required, updateOn: 'blur' }),
  });

  protected async save() {
    // An invalid form never reaches the submission, so it isn't locked and no write is dispatched.
    if (!this.form.valid) return;
    // Has to come before `send` or `run`, which build the title for later messages right at their
    // start: "New note, Ida Berg, Bring keys".
    this.submission.about = this.form.value.note;
    // `run` gets its own success toast here. `send` passes none, so users who have left get the
    // general "accepted" message unless an effect has told them.
    if (request) await this.submission.run(() => request!, { saved: { translationKey: 'Note saved' } });
    else await this.submission.send(Save(this.form.getRawValue() as never), Saved, SaveFailed);
  }
}

/**
 * These controls are outside the component so that a test can preset them and read their `dirty`
 * flags. Every KindForm uses the same two, so their state outlives a single form.
 */
const kind = new FormControl('');
const days = new FormControl(null);

@Component({
  imports: [PlaForms],
  template: `
    <pla-form title="New note">
      <form [formGroup]="form">
        <pla-form-item><pla-select formControlName="kind" label="Kind" [config]="null" /></pla-form-item>
        <pla-form-item><pla-date-range-input formControlName="days" required /></pla-form-item>
      </form>
    </pla-form>
  `,
})
class KindForm {
  protected readonly form = new FormGroup({ kind, days });
}

@Component({ template: '' })
class Notes {}

/**
 * Locators search the page again at each use, which is why `note` can be a constant although no
 * form is open yet.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });
const note = page.getByRole('textbox', { name: 'Note' });

/**
 * Starts collecting writes before the form opens, so that none is missed, and returns once the
 * dialog is visible. Both test forms have the title "New note", so the same wait fits either.
 * `closed` is wrapped in an object on purpose: an async function that returned the bare promise
 * would not resolve until the form had closed.
 */
async function openForm(form: Type<unknown> = NoteForm) {
  await mountKit(Notes);
  const writes: Action[] = [];
  TestBed.inject(Actions)
    .pipe(ofType(Save))
    .subscribe(write => writes.push(write));
  const closed = TestBed.inject(FormOpener).open(async () => form);
  await expect.element(page.getByRole('dialog', { name: 'New note' })).toBeVisible();
  return { closed, writes, store: TestBed.inject(Store) };
}

test('a refused form keeps its values and shows the reason; once it is accepted, it closes', async () => {
  const { closed, writes, store } = await openForm();
  await button('Save').click();
  await expect.element(page.getByText('Required', { exact: true })).toBeVisible();
  await note.fill('Bring keys');
  await button('Save').click();
  // The button is disabled by `busy`, which is set before the write is dispatched in the same run
  // of code. Once this passes, `writes[0]` is there to be answered.
  await expect.element(button('Save')).toBeDisabled();

  const error = new HttpErrorResponse({ status: 409, error: { title: 'There is one already.' } });
  store.dispatch(SaveFailed({ write: writes[0], error }));
  await expect.element(page.getByText('There is one already.')).toBeVisible();
  await expect.element(note).toHaveValue('Bring keys');

  await button('Save').click();
  await expect.element(button('Save')).toBeDisabled();
  // The outcome of another attempt, even with the same contents, is not that of this one.
  store.dispatch(Saved({ write: { ...writes[1] } }));
  // The first try has already been refused, so a late success for it must not close the form
  // during the second one.
  store.dispatch(Saved({ write: writes[0] }));
  await expect.element(button('Save')).toBeDisabled();
  store.dispatch(Saved({ write: writes[1] }));
  // The success action brings no data of its own, and the submission then closes the form with
  // true.
  expect(await closed).toBe(true);
});

test('while a form is being sent, its record can’t be deleted', async () => {
  const { writes, store } = await openForm();
  await note.fill('Bring keys');
  await button('Save').click();
  await expect.element(button('Delete')).toBeDisabled();
  // `force` skips the wait for an enabled button, which would otherwise hold up the test. The
  // click has to be without effect, as the check of `remove` below shows.
  await button('Delete').click({ force: true });
  store.dispatch(SaveFailed({ write: writes[0], error: null }));
  await expect.element(button('Delete')).toBeEnabled();
  expect(remove).not.toHaveBeenCalled();
  await button('Delete').click();
  expect(remove).toHaveBeenCalledOnce();
});

test('a form can open another one during its own animation, but a double tap opens only one', async () => {
  await mountKit(Notes);
  const forms = TestBed.inject(FormOpener);
  // Registered before the first call so that the event can't be missed. It fires when the modal is
  // about to move in, which separates a double tap from a deliberate second form.
  const movesIn = new Promise(resolve => document.addEventListener('ionModalWillPresent', resolve, { once: true }));
  void forms.open(async () => NoteForm);
  void forms.open(async () => NoteForm);
  await movesIn;
  await new Promise(resolve => setTimeout(resolve));
  void forms.open(async () => NoteForm);
  // Three calls give two modals: the first and the third. The second call came before the first
  // modal began to present.
  await expect.poll(() => document.querySelectorAll('ion-modal.show-modal').length).toBe(2);
});

test('a form whose code loads slowly doesn’t open over the next page, where other forms open meanwhile', async () => {
  await mountKit(Notes);
  const [forms, router] = [TestBed.inject(FormOpener), TestBed.inject(Router)];
  router.resetConfig([{ path: 'next', children: [] }]);
  let arrive!: (form: Type<unknown>) => void;
  // The loader's promise stays pending until the test calls `arrive`, so the navigation and the
  // other form fall in the time in which the code is still loading.
  const slow = forms.open(() => new Promise<Type<unknown>>(resolve => (arrive = resolve)));
  await router.navigateByUrl('/next');
  void forms.open(async () => KindForm);
  await expect.element(page.getByRole('dialog', { name: 'New note' })).toBeVisible();
  arrive(NoteForm);
  // Null means that the form never opened, unlike undefined, which stands for one that was closed
  // without a result.
  expect(await slow).toBeNull();
  expect(document.querySelectorAll('ion-modal')).toHaveLength(1);
});

test('a form doesn’t open over the next page if the user leaves while its elements are getting ready', async () => {
  await mountKit(Notes);
  const [forms, router] = [TestBed.inject(FormOpener), TestBed.inject(Router)];
  router.resetConfig([{ path: 'next', children: [] }]);
  const shown = vi.fn();
  // Resolves as soon as the form's elements are inside the modal. That is the moment to navigate:
  // the code has loaded, but the modal hasn't been presented.
  const hasForm = new Promise<void>(resolve =>
    new MutationObserver((_, observer) => {
      if (!document.querySelector('ion-modal pla-form')) return;
      observer.disconnect();
      resolve();
    }).observe(document.body, { childList: true, subtree: true }),
  );
  const opened = forms.open(async () => NoteForm);
  await hasForm;
  document.addEventListener('ionModalDidPresent', () => shown(document.querySelector('ion-modal')!.checkVisibility()));
  await router.navigateByUrl('/next');
  await opened;
  expect(document.querySelector('ion-modal')).toBeNull();
  // The modal may still finish presenting once, but it must be invisible when it does. Checking
  // only that it is gone at the end would miss a brief flash over the next page.
  expect(shown.mock.calls).toEqual([[false]]);
});

test('a form whose code loads slowly doesn’t open once the user has closed the one in which they asked for it', async () => {
  const { closed } = await openForm();
  const forms = TestBed.inject(FormOpener);
  let arrive!: (form: Type<unknown>) => void;
  const slow = forms.open(() => new Promise<Type<unknown>>(resolve => (arrive = resolve)));
  await button('Close').click();
  await closed;
  void forms.open(async () => KindForm);
  await expect.element(page.getByRole('dialog', { name: 'New note' })).toBeVisible();
  arrive(NoteForm);
  expect(await slow).toBeNull();
  expect(document.querySelectorAll('ion-modal')).toHaveLength(1);
});

test('a form with nothing typed closes without a question, also after a submit has shown its errors', async () => {
  const { closed } = await openForm();
  // A submit with an empty field shows the error but changes no value, so it must not count as an
  // edit when the form closes.
  await button('Save').click();
  await expect.element(page.getByText('Required', { exact: true })).toBeVisible();
  await button('Close').click();
  expect(await closed).toBeUndefined();
});

test('a form asks before it discards changes', async () => {
  const { closed } = await openForm();
  await note.fill('Bring keys');
  await button('Close').click();
  await button('Keep editing').click();
  await expect.element(note).toHaveValue('Bring keys');
  await button('Close').click();
  await button('Discard').click();
  expect(await closed).toBeUndefined();
});

test('a form says if the record that it changes has been deleted in the meantime', async () => {
  const { writes, store } = await openForm();
  await note.fill('Bring keys');
  await button('Save').click();
  store.dispatch(SaveFailed({ write: writes[0], error: new HttpErrorResponse({ status: 404 }) }));
  // The kit's tests show the keys of the app's texts.
  await expect.element(page.getByText('mobile.common.noLongerExists')).toBeVisible();
});

const unconfirmed = page.getByText('We couldn’t confirm that your change was saved.');
const tryAgain = button('Try again');
const answer = (status: number) => new HttpErrorResponse({ status });
const loseAnswer = (store: Store, write: Action) => store.dispatch(SaveFailed({ write, error: new LostChange() }));

test('after a lost response, a form is locked until a repeated try is answered', async () => {
  const { closed, writes, store } = await openForm();
  await note.fill('Bring keys');
  await button('Save').click();
  loseAnswer(store, writes[0]);
  // 401 and 503 say nothing about the first try.
  for (const [index, error] of [new LostChange(), ...[401, 503, 422].map(answer)].entries()) {
    // Four rounds, with `index` from 0 to 3. Each begins with `index + 1` writes and adds one by
    // trying again. The last round is answered with 422, which settles the matter and unlocks the
    // form.
    await expect.element(unconfirmed).toBeVisible();
    // Neither typing nor Enter may get through the lock: the text stays the same and the number of
    // writes doesn't grow.
    await note.click();
    await userEvent.keyboard('!{Enter}');
    await expect.element(note).toHaveValue('Bring keys');
    expect(writes).toHaveLength(index + 1);
    await expect.element(button('Delete')).toBeDisabled();
    // In the banner, and below the form.
    await tryAgain.nth(index % 2).click();
    // Each try is a new object with equal contents. The comparison includes `headerOf`, which
    // `send` creates once for all its tries.
    expect(writes.at(-1)).toEqual(writes[0]);
    store.dispatch(SaveFailed({ write: writes.at(-1)!, error }));
  }
  await expect.element(unconfirmed).not.toBeInTheDocument();
  await note.fill('Bring both keys');
  await button('Save').click();
  store.dispatch(Saved({ write: writes.at(-1)! }));
  // One first try, four repeats and the submit of the edited note make six.
  expect(writes).toHaveLength(6);
  expect(await closed).toBe(true);
});

test('if a second try succeeds, the first one has been found', async () => {
  const { closed, writes, store } = await openForm();
  let timesFound = 0;
  await note.fill('Bring keys');
  await button('Save').click();
  store.dispatch(SaveFailed({ write: writes[0], error: new LostChange(504, () => timesFound++) }));
  await tryAgain.first().click();
  // Trying again proves nothing yet. The callback of the lost change may run only after the second
  // try has succeeded.
  expect(timesFound).toBe(0);
  store.dispatch(Saved({ write: writes[1] }));
  expect(await closed).toBe(true);
  expect(timesFound).toBe(1);
});

test('whoever leaves an unconfirmed form learns that the change may not be saved', async () => {
  const { closed, writes, store } = await openForm();
  await note.fill('Bring keys');
  await button('Save').click();
  loseAnswer(store, writes[0]);
  await expect.element(unconfirmed).toBeVisible();
  await button('Close').click();
  // The form has a Close button too, so the search is limited to the dialog.
  await page.getByRole('alertdialog', { name: 'Close the form?' }).getByRole('button', { name: 'Close' }).click();
  expect(await closed).toBeUndefined();
});

test('whoever leaves while a second try is being sent isn’t told that nothing was sent', async () => {
  const { closed, writes, store } = await openForm();
  const reasons: unknown[] = [];
  TestBed.inject(Actions)
    .pipe(ofType(ShowToastLocalized))
    .subscribe(({ payload }) => reasons.push(payload.translationParams?.['reason']));
  await note.fill('Bring keys');
  await button('Save').click();
  loseAnswer(store, writes[0]);
  await tryAgain.first().click();
  await button('Close').click();
  await button('Leave').click();
  await expect.element(note).not.toBeInTheDocument();
  // By itself this error means that nothing was sent, but the first try may have reached the
  // server. The toast therefore has to speak of an unconfirmed change.
  store.dispatch(SaveFailed({ write: writes[1], error: new NotSentError() }));
  expect(await closed).toBeUndefined();
  await expect.poll(() => reasons).toEqual([expect.stringContaining('couldn’t confirm')]);
});

test('what never left the device can be changed at once, but says nothing about an earlier try', async () => {
  const { writes, store } = await openForm();
  const fail = (error: unknown) => store.dispatch(SaveFailed({ write: writes.at(-1)!, error }));
  const notSent = page.getByText('You’re offline. Nothing was sent.');
  await note.fill('Bring keys');
  await button('Save').click();
  // Nothing reached the server, so the form unlocks at once and the next click on Save starts a
  // new submission, not a repeat.
  fail(new NotSentError());
  await expect.element(notSent).toBeVisible();
  await button('Save').click();
  // A read before the change got no answer.
  fail(answer(504));
  await expect.element(page.getByText('Something went wrong. Please try again later.')).toBeVisible();
  await note.fill('Bring both keys');
  await button('Save').click();
  // The first of several changes has left the device.
  expect(() => afterAnother(new NotSentError())).toThrow(UnconfirmedError);
  fail(new UnconfirmedError('', 'mobile.form.unconfirmed'));
  await expect.element(unconfirmed).toBeVisible();
  await tryAgain.first().click();
  // The same error as at the start, but now during a repeat. The earlier try is still open, so the
  // form must stay locked and not claim that nothing was sent.
  fail(new NotSentError());
  await expect.element(unconfirmed).toBeVisible();
  await expect.element(notSent).not.toBeInTheDocument();
});

test('a form with preset values closes without a question if the user has only visited its fields', async () => {
  const { closed } = await openForm(KindForm);
  kind.setValue('Reminder');
  // In Angular, `setValue` alone leaves a control pristine. Here the control in the form reports
  // the value back as a change, so the flag has to be cleared again before closing.
  expect(kind.dirty).toBe(true);
  const startDate = document.querySelector<HTMLZuvInputElement>('zuv-date-range-picker zuv-input')!;
  // Listens before the click, because the check of the required field runs when the focus moves on
  // to the heading.
  const isChecked = new Promise(resolve => startDate.addEventListener('zuvErrorChange', resolve, { once: true }));
  await page.getByRole('group', { name: 'Start date' }).getByRole('textbox', { name: 'month' }).click();
  await page.getByRole('heading', { name: 'New note' }).click();
  await isChecked;
  expect([kind.dirty, days.dirty]).toEqual([false, false]);
  await button('Close').click();
  expect(await closed).toBeUndefined();
});

test('a form that is being sent can’t be discarded: the user waits, and the question goes with the form', async () => {
  const { closed, writes, store } = await openForm();
  await note.fill('Bring keys');
  await button('Save').click();
  const modal = document.querySelector('ion-modal')!;
  const question = page.getByText('Still being sent');
  const waysOut = [
    () => button('Close').click(),
    () => userEvent.keyboard('{Escape}'),
    // A tap outside the modal.
    () => modal.dismiss(undefined, 'backdrop'),
  ];
  for (const leave of waysOut) {
    await leave();
    await expect.element(question).toBeVisible();
    // Waiting counts as not leaving, so the form stays busy and the next way out asks again.
    await button('Wait').click();
    await expect.element(question).not.toBeInTheDocument();
  }
  await button('Close').click();
  await expect.element(question).toBeVisible();
  // The answer comes while the question is open. It aborts the signal that the dialog was given,
  // so the question disappears without a choice.
  store.dispatch(Saved({ write: writes[0] }));
  expect(await closed).toBe(true);
  await expect.element(question).not.toBeInTheDocument();
});

const savedToast = () => ShowToastLocalized({ id: 'note', type: ToastType.Success, translationKey: 'Note saved' });

/** The toasts so far: their text, and what they are about. */
function collectToasts(): unknown[] {
  const toasts: unknown[] = [];
  // The submission's own messages name the form in the `title` parameter, while a success toast
  // carries it as `header`. Reading both lets tests compare either kind in the same way.
  TestBed.inject(Actions)
    .pipe(ofType(ShowToastLocalized))
    .subscribe(({ payload: { translationKey, translationParams, header } }) =>
      toasts.push([translationKey, translationParams?.['title'] ?? header]),
    );
  return toasts;
}

/**
 * Needs an open form that isn't being sent. It returns only when the field is gone, so an answer
 * dispatched afterwards meets a form that its user has left.
 */
async function sendAndLeave(text: string) {
  await note.fill(text);
  await button('Save').click();
  await button('Close').click();
  await button('Leave').click();
  await expect.element(note).not.toBeInTheDocument();
}

test.each([
  ['it was accepted', Saved, undefined, 'mobile.form.sending.accepted'],
  ['it was accepted, by an effect', Saved, 'effect', 'Note saved'],
  ['it was accepted, by a form without an effect', Saved, 'form', 'Note saved'],
  ['why it was refused', SaveFailed, undefined, 'mobile.form.sending.refused'],
])('whoever leaves a form that is being sent is told later, once: %s', async (_outcome, Answer, toldBy, toast) => {
  const { closed, writes, store } = await openForm();
  const toasts = collectToasts();
  let answer!: (value: unknown) => void;
  // Set before the submit, since `save` looks at `request` to choose between `run` and `send`. It
  // is reset afterwards, or later tests would dispatch no Save.
  if (toldBy === 'form') request = new Promise(resolve => (answer = resolve));
  onTestFinished(() => void (request = undefined));
  await sendAndLeave('Bring keys');
  if (toldBy === 'form') answer(true);
  else store.dispatch(Answer({ write: writes[0], error: null }));
  // This toast names no write, so it must stay without a header even though a form has just been
  // left.
  store.dispatch(savedToast());
  // Follows the answer without a pause, before the waiting submission continues. By then the
  // submission knows that the user has been told and adds no second toast.
  if (toldBy === 'effect') store.dispatch(toastAbout(writes[0], savedToast()));
  expect(await closed).toBe(Answer === Saved ? true : undefined);
  // After whatever was planned for the end of this task.
  await new Promise(resolve => setTimeout(resolve));
  expect(toasts).toEqual([
    ['Note saved', undefined],
    [toast, 'New note, Ida Berg, Bring keys'],
  ]);
});

test('whoever stays gets the toast without a header', async () => {
  const { closed, writes, store } = await openForm();
  const toasts = collectToasts();
  await note.fill('Bring keys');
  await button('Save').click();
  store.dispatch(Saved({ write: writes[0] }));
  // The toast is about this write, but the user is still in the form, so `headerOf` gives
  // undefined in place of the title.
  store.dispatch(toastAbout(writes[0], savedToast()));
  await closed;
  expect(toasts).toEqual([['Note saved', undefined]]);
});

test('if the answers of two left forms arrive together, each message names its own form', async () => {
  const { writes, store } = await openForm();
  const toasts = collectToasts();
  await sendAndLeave('Bring keys');
  void TestBed.inject(FormOpener).open(async () => NoteForm);
  await sendAndLeave('Lock up');
  // This answer comes first, yet its message is expected second: the submission shows it only
  // after its awaits, while the toast for the other form is dispatched directly.
  store.dispatch(SaveFailed({ write: writes[0], error: null }));
  store.dispatch(Saved({ write: writes[1] }));
  store.dispatch(toastAbout(writes[1], savedToast()));
  await expect
    .poll(() => toasts)
    .toEqual([
      ['Note saved', 'New note, Ida Berg, Lock up'],
      ['mobile.form.sending.refused', 'New note, Ida Berg, Bring keys'],
    ]);
});
