/*
 * Mounts small host components with real templates in a browser, operates them through accessible
 * roles and names as a user would, and checks the displayed text, the focus and the values of the
 * form groups. `mountKit` resolves to the host instance, so a test can change its signals and
 * controls directly and then wait for the result on the page. `expect.element` and `expect.poll`
 * retry until rendering has caught up, whereas a plain `expect` reads once and therefore has to
 * follow an awaited step. Root font size and platform class belong to the whole document, so the
 * tests that change them restore them in `onTestFinished`.
 */
import { Component, signal, viewChild } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { ZuvButton } from '@bindings/generated/elements';
import { BehaviorSubject, of } from 'rxjs';
import { page, userEvent } from 'vitest/browser';
import { deleteAction, editAction } from '../app-bar/app-bar-action';
import {
  SelectorMode,
  type OptionSelectorConfiguration,
  type OptionsSource,
  type SelectorOption,
} from '../option-selector';
import { mountKit } from '../testing/mount-kit';
import { FormComponent, PlaForms } from './index';

/**
 * Counts from zero, with the same number in value and label: `optionsOf(3)` ends with `id2`, shown
 * as "Team 2".
 */
const optionsOf = (count: number): SelectorOption[] =>
  Array.from({ length: count }, (_, index) => ({ value: `id${index}`, label: { value: `Team ${index}` } }));

/**
 * An options source that the test controls by pushing into `items` and `error`. Both replay their
 * latest value, so a test may push before the select subscribes, and a later push reaches a
 * selector that is already open.
 */
function fakeSource() {
  const [items, error] = [new BehaviorSubject<SelectorOption[]>([]), new BehaviorSubject(false)];
  const source: OptionsSource = {
    // Ignores any search text, so a narrowed list in a test is the work of the kit and not of this
    // source.
    items: () => items,
    error: () => error,
    loading: () => of(false),
    hasMore: () => of(false),
    loadMore: vi.fn(),
    refreshData: vi.fn(),
  };
  return { items, error, source };
}

/**
 * The inner `<form nestedForm="more">` adds its group to the outer one under the key `more`. That
 * is why submitted values contain `more`, although `form` below doesn't declare it.
 */
@Component({
  imports: [PlaForms],
  template: `
    <pla-form title="New account" [subtitle]="['Ida Berg', null, 'Monday']" [banner]="banner()">
      <form [formGroup]="form" (ngSubmit)="save()">
        <pla-form-item>
          <zuv-label>Bank</zuv-label>
          <zuv-input formControlName="bank" required />
          <p>As on your card.</p>
        </pla-form-item>
        <pla-form-item><pla-select formControlName="team" label="Team" required [config]="config()" /></pla-form-item>
        <pla-form-row>
          <pla-form-col>
            <pla-form-item
              ><pla-currency-input formControlName="amount" label="Amount" [maxValue]="5000" showInfoIcon
            /></pla-form-item>
          </pla-form-col>
          <pla-form-col>
            <pla-form-item><pla-percent-input formControlName="share" label="Share" normalized /></pla-form-item>
          </pla-form-col>
        </pla-form-row>
        <form nestedForm="more" [formGroup]="more">
          <pla-form-item><zuv-label>Note</zuv-label><zuv-textarea formControlName="note" /></pla-form-item>
          <pla-form-item><zuv-checkbox formControlName="isMain">Main account</zuv-checkbox></pla-form-item>
        </form>
      </form>
    </pla-form>
  `,
})
class AccountForm {
  /**
   * A required query throws if it is read before the view exists, so read it after `mountKit` has
   * resolved.
   */
  readonly frame = viewChild.required(FormComponent);
  readonly banner = signal<{ mode: string; messages: string[] } | null>(null);
  readonly config = signal<OptionSelectorConfiguration>({ mode: SelectorMode.SINGLE_SELECT, options: optionsOf(3) });
  readonly more = new FormGroup({ note: new FormControl(''), isMain: new FormControl(false) });
  /**
   * `bank` takes over typed text on blur, which makes submitting with Enter from inside that field
   * a case of its own. `share` is a fraction because its input is `normalized`: 0.07 is shown as
   * 7%.
   */
  readonly form = new FormGroup({
    bank: new FormControl('', { validators: Validators.required, updateOn: 'blur' }),
    team: new FormControl<unknown>(null, Validators.required),
    amount: new FormControl<number | null>(1250),
    share: new FormControl<number | null>(0.07),
  });
  readonly saved: unknown[] = [];

  /**
   * `ngSubmit` also fires for an invalid form, hence the check. An empty `saved` thus means that
   * no valid form was submitted.
   */
  save() {
    if (this.form.valid) this.saved.push(this.form.getRawValue());
  }
}

const field = (name: string) => page.getByRole('textbox', { name });
/**
 * Without `exact`, a name also matches as part of a longer one, so a short name such as "Select"
 * could find several buttons.
 */
const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
const isShown = (text: string) => expect.element(page.getByText(text, { exact: true })).toBeVisible();

test('submitting shows all errors, and Enter also submits the field that is being edited', async () => {
  const form = await mountKit(AccountForm);
  // Replaces the message for one error of one control: the outer key is the control's name, the
  // inner key the validator's error.
  form.frame().configureMessages({ team: { required: of('Choose a team.') } });
  await expect.element(field('Amount')).toHaveValue('$1,250.00');
  await expect.element(field('Share')).toHaveValue('7%');
  // Above the `maxValue` of 5000. The message has to appear while typing, before any submit.
  await field('Amount').fill('6,000');
  await isShown('Enter $5,000.00 or less.');
  await press('Submit');
  await isShown('Choose a team.');
  // Bank, Team and Amount are all invalid here, and the focus goes to the first of them in the
  // form.
  await expect.element(field('Bank')).toHaveFocus();
  // Two messages are collapsed under a common heading, so the second one becomes visible after
  // "Show more".
  form.banner.set({ mode: 'error', messages: ['The bank is unknown.', 'The account is closed.'] });
  await isShown('There are multiple errors:');
  await press('Show more');
  await isShown('The account is closed.');
  expect(form.saved).toEqual([]);

  await press('Select');
  await page.getByRole('radio', { name: 'Team 1' }).click();
  await expect.element(field('Team')).toHaveValue('Team 1');
  await field('Amount').fill('1.01');
  // The comma counts as a decimal separator here: 5,25 is 5.25 percent, which the control holds as
  // 0.0525.
  await field('Share').fill('5,25');
  await field('Bank').fill('Harbor');
  // The focus is still in Bank, so no blur has passed "Harbor" to the control. If submitting
  // didn't take over the pending text, `bank` would still be empty, the form invalid and `saved`
  // empty.
  await userEvent.keyboard('{Enter}');
  expect(form.saved).toEqual([
    { bank: 'Harbor', team: 'id1', amount: 1.01, share: 0.0525, more: { note: '', isMain: false } },
  ]);
  await expect.element(field('Bank')).toHaveFocus();
});

test('on a phone, Enter leaves a field of several without submitting the form', async () => {
  // Has to be set before mounting, because the form checks for a touch keyboard in its constructor
  // when it adds its listeners.
  document.documentElement.classList.add('plt-ios');
  onTestFinished(() => document.documentElement.classList.remove('plt-ios'));
  const { form, saved } = await mountKit(AccountForm);
  // Fills the required fields. Otherwise `save` would refuse the form anyway, and an empty `saved`
  // wouldn't prove that Enter didn't submit.
  form.patchValue({ bank: 'Harbor', team: 'id1' });
  await field('Amount').click();
  expect(document.activeElement).toHaveAttribute('enterkeyhint', 'next');
  await userEvent.keyboard('{Enter}');
  await expect.element(field('Share')).toHaveFocus();
  expect(saved).toEqual([]);
});

@Component({
  imports: [PlaForms],
  template: `
    <pla-form title="Add work">
      <form [formGroup]="form">
        <pla-form-item
          ><pla-decimal-input formControlName="hours" label="Hours" [digitsInfo]="digits()"
        /></pla-form-item>
      </form>
    </pla-form>
  `,
})
class WorkForm {
  /**
   * Angular's digits format: at least one integer digit, and between zero and two decimals.
   */
  readonly digits = signal('1.0-2');
  readonly form = new FormGroup({ hours: new FormControl<number | null>(1.125) });
}

test('a number with too many decimals is refused, not rounded', async () => {
  const { form, digits } = await mountKit(WorkForm);
  // The display is rounded, but the control keeps 1.125. Its third decimal is no error, since the
  // user didn't type it.
  await expect.element(field('Hours')).toHaveValue('1.13');
  expect(form.valid, 'a number that the user did not enter').toBe(true);
  await field('Hours').fill('2.5');
  expect(form.valid).toBe(true);
  // Tightening the format has to check the text that is already there: 2.5 was valid with two
  // decimals and isn't with none.
  digits.set('1.0-0');
  await isShown('Enter a whole number.');
  // Leaving the field must not round the refused 2.5 to 3 or 2; the text stays so that the user
  // can correct it.
  await userEvent.tab();
  await expect.element(field('Hours')).toHaveValue('2.5');
  expect(form.valid).toBe(false);
  // A trailing zero isn't counted as a decimal, so 2.0 is accepted as a whole number and tidied to
  // 2 on leaving the field.
  await field('Hours').fill('2.0');
  await userEvent.tab();
  await expect.element(field('Hours')).toHaveValue('2');
  expect(form.value).toEqual({ hours: 2 });
  expect(form.valid).toBe(true);
  digits.set('1.0-1');
  await field('Hours').fill('2.25');
  await isShown('Decimal places allowed: 1.');
});

// Each row has the typed keys, the resulting text and the control's value, where `undefined`
// stands for a refused entry. A letter before the number is dropped, but "7h30" stays as typed and
// is refused, so it can't turn into 730.
test.each([
  ['0:15', '0:15', undefined],
  ['7h30', '7h30', undefined],
  ['h7.5', '7.5', 7.5],
])('typing "%s" as hours gives "%s"', async (keys, text, hours) => {
  const { form } = await mountKit(WorkForm);
  await field('Hours').click();
  // The field starts with 1.13, and the expected texts contain none of it. A single Backspace must
  // therefore clear everything, which requires that the click selects the content.
  await userEvent.keyboard(`{Backspace}${keys}`);
  await expect.element(field('Hours')).toHaveValue(text);
  if (hours === undefined) await isShown('Enter a number.');
  expect(form.valid ? form.value.hours : undefined).toBe(hours);
});

@Component({
  imports: [PlaForms],
  template: `
    <pla-form-item [required]="isRequired()"
      ><zuv-label>Phone</zuv-label><zuv-input [formControl]="phone"
    /></pla-form-item>
  `,
})
class PhoneForm {
  /**
   * The control has no validator, so the required state of the input can come only from the
   * surrounding `pla-form-item`.
   */
  readonly isRequired = signal(true);
  readonly phone = new FormControl('');
}

test('a field is marked as required only as long as it is', async () => {
  const { isRequired } = await mountKit(PhoneForm);
  await expect.element(field('Phone')).toBeRequired();
  isRequired.set(false);
  await expect.element(field('Phone')).not.toBeRequired();
});

test('submitting an empty form triggers no alerts: each invalid field is described by its own error', async () => {
  const form = await mountKit(AccountForm);
  await press('Submit');
  await expect.element(field('Bank')).toHaveFocus();
  await expect.element(field('Bank')).toBeInvalid();
  await expect.element(field('Bank')).toHaveAccessibleDescription(/Required/);
  await expect.element(field('Team')).toBeInvalid();
  // The focusable part of a select is its button, so the error has to describe the button as well
  // as the text field.
  await expect.element(page.getByRole('button', { name: 'Select' })).toHaveAccessibleDescription(/Team\s+Required/);
  // `elements()` looks once without waiting, which is meaningful here because the errors were
  // awaited above.
  expect(page.getByRole('alert').elements()).toEqual([]);

  // In contrast to submitting, an error that arises while typing is announced as an alert.
  await field('Amount').fill('6,000');
  await expect.element(page.getByRole('alert')).toHaveTextContent('Enter $5,000.00 or less.');
  expect(form.saved).toEqual([]);
});

test('an error message above the fields scrolls into view, however far down the user is', async () => {
  // So low that filling in Note, near the end of the form, scrolls the top out of view.
  await page.viewport(390, 400);
  const form = await mountKit(AccountForm);
  await field('Note').fill('Shared');
  form.banner.set({ mode: 'error', messages: ['The bank is unknown.'] });
  await expect.element(page.getByText('The bank is unknown.')).toBeInViewport({ ratio: 1 });
});

@Component({
  imports: [PlaForms, ZuvButton],
  template: `
    <pla-form title="Wednesday" submitLabel="Save" [actions]="actions">
      <zuv-button slot="actions" emphasis="mid" expand>Cancel</zuv-button>
    </pla-form>
  `,
})
class MeetingForm {
  protected readonly actions = [editAction(() => undefined), deleteAction(() => undefined)];
}

test.each(['100%', '200%'])('on a phone with text at %s, a form’s title and actions are visible', async fontSize => {
  await page.viewport(390, 844);
  document.documentElement.style.fontSize = fontSize;
  onTestFinished(() => void (document.documentElement.style.fontSize = ''));
  await mountKit(MeetingForm, { 'pellora.Edit': 'Edit' });
  for (const name of ['Edit', 'Delete', 'Cancel', 'Save']) {
    await expect.element(page.getByRole('button', { name })).toBeInViewport({ ratio: 1 });
  }
  // A range yields one rectangle per line of text, so exactly one means that "Wednesday" wasn't
  // broken in the middle.
  const title = document.createRange();
  title.selectNodeContents(page.getByRole('heading', { name: 'Wednesday' }).element());
  expect(title.getClientRects(), 'a whole word').toHaveLength(1);
});

test('with text at 200 %, a long selected value is shown completely', async () => {
  await page.viewport(390, 844);
  document.documentElement.style.fontSize = '200%';
  onTestFinished(() => void (document.documentElement.style.fontSize = ''));
  const form = await mountKit(AccountForm);
  // The control may hold a whole option instead of a bare value. Its label is then shown although
  // the configured options don't contain it.
  form.form.controls.team.setValue({ label: 'Customer service in the north and the west', value: 'north' });
  await expect.element(field('Team')).toHaveValue('Customer service in the north and the west');
  const shown = field('Team').element();
  // Equal scroll and client sizes mean that nothing is cut off in either direction. Polled,
  // because the field may get its final height after the value.
  await expect.poll(() => [shown.scrollWidth, shown.scrollHeight]).toEqual([shown.clientWidth, shown.clientHeight]);
  expect(shown.clientHeight).toBeGreaterThan(100);
});

test('with many options, a tap on one selects it on a separate page, also in search results', async () => {
  const form = await mountKit(AccountForm);
  const { items, source } = fakeSource();
  items.next(optionsOf(30));
  // Holds the bare value, from which the selector has to find and check "Team 0".
  form.form.controls.team.setValue('id0');
  form.config.set({ mode: SelectorMode.SINGLE_SELECT, optionsSource: source });
  await press('Select');
  await expect.element(page.getByRole('radio', { name: 'Team 0' })).toBeChecked();
  items.next(optionsOf(60));
  // The search ignores case and matches parts of labels: of the 60 options, "Team 5" and "Team 50"
  // to "Team 59" remain.
  await page.getByPlaceholder('Search').fill('TEAM 5');
  await expect.element(page.getByRole('radio', { name: 'Team 0' })).not.toBeInTheDocument();
  await page.getByRole('radio', { name: 'Team 52' }).click();
  await expect.element(field('Team')).toHaveValue('Team 52');
  expect(form.form.value.team).toBe('id52');
});

test('while the options are loading, the selector doesn’t say that there are none', async () => {
  const form = await mountKit(AccountForm);
  // Neither options nor a source: the select treats this as still loading. The selector is opened
  // in this state and must pick up the options when they arrive, without being reopened.
  form.config.set({ mode: SelectorMode.SINGLE_SELECT });
  await press('Select');
  form.config.set({ mode: SelectorMode.SINGLE_SELECT, options: optionsOf(3) });
  await page.getByRole('radio', { name: 'Team 2' }).click();
  await expect.element(field('Team')).toHaveValue('Team 2');
});

test('if options fail to load, the user can try again', async () => {
  const form = await mountKit(AccountForm);
  const { error, source } = fakeSource();
  error.next(true);
  form.config.set({ mode: SelectorMode.SINGLE_SELECT, optionsSource: source });
  await press('Select');
  await press('Try again');
  // The mock leaves `error` at true, so this checks the request for another attempt and not a
  // recovery.
  expect(source.loadMore).toHaveBeenCalledOnce();
});

test('if two options compare as equal, the handler gets the one that was selected', async () => {
  const form = await mountKit(AccountForm);
  // The comparator below reduces both values to "Sam", so looking up the chosen option by
  // comparison would find Sales first, even after a tap on Stock.
  const options = ['Sales', 'Stock'].map(team => ({ value: { name: 'Sam', team }, label: { value: `Sam, ${team}` } }));
  const actions = [
    { label: { value: 'Apply' }, handler: (chosen: unknown) => form.form.controls.team.setValue(chosen) },
  ];
  form.config.set({ mode: SelectorMode.SINGLE_SELECT, options, actions, valueComparator: ({ name }) => name });
  await press('Select');
  await page.getByRole('radio', { name: 'Sam, Stock' }).click();
  // The handler receives an array of whole options, even in single selection, and it runs on the
  // tap without pressing "Apply".
  expect(form.form.value.team).toEqual([options[1]]);
  await expect.element(field('Team')).toHaveValue('Sam, Stock');
});

test('a select whose control holds only the value shows its label, also after another search', async () => {
  const form = await mountKit(AccountForm);
  const { items, source } = fakeSource();
  // Stores the bare value, such as `id2`, so the select has to find the label itself.
  const handler = ([{ value }]: SelectorOption[]) => form.form.controls.team.setValue(value);
  const actions = [{ label: { value: 'Apply' }, handler }];
  form.config.set({ mode: SelectorMode.SINGLE_SELECT, optionsSource: source, actions });
  items.next(optionsOf(3));
  await press('Select');
  await page.getByRole('radio', { name: 'Team 2' }).click();
  await expect.element(field('Team')).toHaveValue('Team 2');
  await press('Select');
  // Like a search that no longer returns the selected option: the list now ends at `id1`, so the
  // label of `id2` has to be remembered from before.
  items.next(optionsOf(2));
  await expect.element(field('Team')).toHaveValue('Team 2');
});

test('a field that disappears takes its error along', async () => {
  @Component({
    imports: [PlaForms],
    template: `
      <pla-form title="Donation">
        <form [formGroup]="form">
          @if (isOther()) {
            <pla-form-item><pla-currency-input formControlName="amount" label="Amount" required /></pla-form-item>
          }
        </form>
      </pla-form>
    `,
  })
  class DonationForm {
    readonly isOther = signal(true);
    /**
     * The control has no validator of its own and stays in the group when the field goes. Both the
     * `required` rule and the complaint about "20 dollars" come from the field and have to go with
     * it.
     */
    readonly form = new FormGroup({ amount: new FormControl<number | null>(null) });
  }
  const { form, isOther } = await mountKit(DonationForm);
  await field('Amount').fill('20 dollars');
  expect(form.valid).toBe(false);
  isOther.set(false);
  await expect.poll(() => form.valid).toBe(true);
});

test('multiple selected values are in the order of the list, without values that aren’t in it', async () => {
  const form = await mountKit(AccountForm);
  // "gone" matches none of the options, so it has to be missing from the result.
  form.form.controls.team.setValue(['id3', 'gone']);
  form.config.set({ mode: SelectorMode.MULTI_SELECT, options: optionsOf(5) });
  await press('Select');
  await page.getByRole('checkbox', { name: 'Team 1' }).click();
  await press('Done');
  // List order, not order of selection: `id3` was there first, but `id1` precedes it in the
  // options.
  expect(form.form.value.team).toEqual(['id1', 'id3']);
  await expect.element(field('Team')).toHaveValue('Team 1, Team 3');
  await press('Select');
  for (const name of ['Team 1', 'Team 3']) await page.getByRole('checkbox', { name }).click();
  await press('Done');
  // Deselecting everything gives an empty array, not null.
  await expect.poll(() => form.form.value.team).toEqual([]);
});

@Component({
  imports: [PlaForms],
  template: `
    <pla-form title="Edit contact">
      <form *plaWhenLoaded="contact; let contact" [formGroup]="form" (ngSubmit)="save(contact.id)">
        <pla-form-item><zuv-label>Name</zuv-label><zuv-input formControlName="name" /></pla-form-item>
      </form>
    </pla-form>
  `,
})
class ContactForm {
  readonly value = signal<{ id: string; name: string } | undefined>(undefined);
  readonly error = signal<unknown>(null);
  /**
   * The shape that `*plaWhenLoaded` reads. `reload` just clears the error, so with `value` still
   * undefined the form returns to its loading state.
   */
  readonly contact = { value: this.value, error: this.error, reload: () => this.error.set(null) };
  readonly form = new FormGroup({ name: new FormControl('') });
  readonly saved: unknown[] = [];

  save(id: string) {
    this.saved.push({ id, ...this.form.value });
  }
}

test('a form that needs a record can’t be submitted before it is there', async () => {
  const { form, error, value, saved } = await mountKit(ContactForm, { 'mobile.core.error': 'Something went wrong.' });
  const submit = page.getByRole('button', { name: 'Submit' });
  await expect.element(page.getByRole('progressbar')).toBeVisible();
  // The button is absent while loading, not merely disabled.
  expect(submit.elements()).toEqual([]);
  error.set({ status: 500 });
  await isShown('Something went wrong.');
  expect(submit.elements()).toEqual([]);
  await press('Try again');
  await expect.element(page.getByRole('progressbar')).toBeVisible();

  // This host doesn't copy the record into its form group, so the test does. Setting `value`
  // afterwards creates the form, and its `id` reaches `save` through the template.
  form.patchValue({ name: 'Ida' });
  value.set({ id: 'c1', name: 'Ida' });
  await expect.element(field('Name')).toHaveValue('Ida');
  // A locator searches again each time it is used, so the one created before loading finds the new
  // button.
  await submit.click();
  expect(saved).toEqual([{ id: 'c1', name: 'Ida' }]);
});
