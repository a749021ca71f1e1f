/*
 * Fills in one large form with many kinds of control by touch and by keyboard, in a narrow and a
 * wide window, and compares the whole screen with the whole form after each step. The function
 * screen() reads what the page shows, expected() derives the same record from the form's value,
 * and expectSame() retries until they agree. The helpers opened() and closed() bracket work in a
 * list, so that no key or tap comes too early. Further tests cover an empty form, errors,
 * disabling, resets and new values.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import {
  ZuvAssistiveMessage,
  ZuvCheckbox,
  ZuvCheckboxGroup,
  ZuvInput,
  ZuvInputContainer,
  ZuvLabel,
  ZuvRadioButton,
  ZuvRadioGroup,
  ZuvSearchbar,
  ZuvSelect,
  ZuvSelectOption,
  ZuvSwitch,
  ZuvTextarea,
} from '@bindings/generated/elements';
import { defineCustomElements } from 'tembra/loader';
import { type Locator, cdp, page, userEvent } from 'vitest/browser';
import { expectAccessible } from '../../tembra/testing';
import { ZuvFormControls } from '.';

/**
 * The rows of both trees; a child names its parent by value. Their order matters to the keyboard
 * test, where one step up from "Rome" is "Berlin".
 */
const PLACES = [
  { value: 'europe', label: 'Europe' },
  { value: 'berlin', label: 'Berlin', parent: 'europe' },
  { value: 'rome', label: 'Rome', parent: 'europe' },
  { value: 'asia', label: 'Asia' },
  { value: 'tokyo', label: 'Tokyo', parent: 'asia' },
];
/**
 * The index serves as both id and name, so CITIES[21] is "City 21".
 */
const CITIES = Array.from({ length: 30 }, (_, index) => ({ id: index, name: `City ${index}` }));

@Component({
  imports: [
    ReactiveFormsModule,
    ZuvFormControls,
    ZuvAssistiveMessage,
    ZuvCheckbox,
    ZuvCheckboxGroup,
    ZuvInput,
    ZuvInputContainer,
    ZuvLabel,
    ZuvRadioButton,
    ZuvRadioGroup,
    ZuvSearchbar,
    ZuvSelect,
    ZuvSelectOption,
    ZuvSwitch,
    ZuvTextarea,
  ],
  template: `
    <form [formGroup]="form">
      <zuv-input-container>
        <zuv-label>Name</zuv-label>
        <zuv-input required formControlName="name" [error]="form.controls.name.hasError('server')" />
        @if (form.controls.name.getError('server'); as text) {
          <zuv-assistive-message slot="message" type="error">{{ text }}</zuv-assistive-message>
        }
      </zuv-input-container>
      <zuv-input-container>
        <zuv-label>Hours</zuv-label>
        <zuv-input type="number" formControlName="hours" />
      </zuv-input-container>
      <zuv-input-container>
        <zuv-label>Secret</zuv-label>
        <zuv-input type="password" formControlName="secret" />
      </zuv-input-container>
      <zuv-input-container>
        <zuv-label>Note</zuv-label>
        <zuv-textarea formControlName="note" />
      </zuv-input-container>
      <zuv-searchbar inputAriaLabel="People" formControlName="search" />
      <zuv-input-container>
        <zuv-label>Leave</zuv-label>
        <zuv-select required formControlName="leave" [error]="form.controls.leave.hasError('server')">
          @for (kind of kinds(); track kind) {
            <zuv-select-option [label]="kind" [value]="kind" />
          }
        </zuv-select>
        @if (form.controls.leave.getError('server'); as text) {
          <zuv-assistive-message slot="message" type="error">{{ text }}</zuv-assistive-message>
        }
      </zuv-input-container>
      <zuv-input-container>
        <zuv-label>Days</zuv-label>
        <zuv-select multiple formControlName="days">
          @for (day of days; track day) {
            <zuv-select-option [label]="day" [value]="day" />
          }
        </zuv-select>
      </zuv-input-container>
      <zuv-input-container>
        <zuv-label>City</zuv-label>
        <zuv-select compareWith="id" formControlName="city">
          @for (city of cities; track city.id) {
            <zuv-select-option [label]="city.name" [value]="city" />
          }
        </zuv-select>
      </zuv-input-container>
      <zuv-input-container>
        <zuv-label>Place</zuv-label>
        <zuv-select tree formControlName="place">
          @for (place of places; track place.value) {
            <zuv-select-option [label]="place.label" [value]="place.value" [parent]="place.parent" />
          }
        </zuv-select>
      </zuv-input-container>
      <zuv-input-container>
        <zuv-label>Sites</zuv-label>
        <zuv-select tree multiple formControlName="sites">
          @for (place of places; track place.value) {
            <zuv-select-option [label]="place.label" [value]="place.value" [parent]="place.parent" />
          }
        </zuv-select>
      </zuv-input-container>
      <zuv-checkbox formControlName="terms">Terms</zuv-checkbox>
      <span id="alerts">Alerts</span><zuv-switch labelledBy="alerts" formControlName="alerts" />
      <zuv-radio-group label="Pay" formControlName="pay">
        @for (way of ways(); track way) {
          <zuv-radio-button [value]="way">{{ way }}</zuv-radio-button>
        }
      </zuv-radio-group>
      <zuv-checkbox-group label="Topics" formControlName="topics">
        @for (topic of topics; track topic) {
          <zuv-checkbox [value]="topic">{{ topic }}</zuv-checkbox>
        }
      </zuv-checkbox-group>
    </form>
  `,
})
class WholeForm {
  /**
   * Leave kinds and ways of paying start empty and are filled in open(), so their controls hold a
   * value before there is an option for it.
   */
  readonly kinds = signal<string[]>([]);
  readonly ways = signal<string[]>([]);
  readonly days = ['Monday', 'Tuesday', 'Wednesday'];
  readonly cities = CITIES;
  readonly places: { value: string; label: string; parent?: string }[] = PLACES;
  readonly topics = ['News', 'Shifts'];
  /**
   * The city holds an id without a name. The select compares by id, so the text "City 3" can only
   * come from the option.
   */
  readonly form = new FormGroup({
    name: new FormControl<string | null>('Ada', Validators.required),
    hours: new FormControl<number | null>(8),
    secret: new FormControl<string | null>('old'),
    note: new FormControl<string | null>('One\nTwo'),
    search: new FormControl<string | null>('Ben'),
    leave: new FormControl<string | null>('Holiday', Validators.required),
    days: new FormControl<string[] | null>(['Tuesday']),
    city: new FormControl<{ id: number; name?: string } | null>({ id: 3 }),
    place: new FormControl<string | null>('rome'),
    sites: new FormControl<string[] | null>(['rome']),
    terms: new FormControl<boolean | null>(true),
    alerts: new FormControl<boolean | null>(false),
    pay: new FormControl<string | null>('Card'),
    topics: new FormControl<{ value: string; checked: boolean }[] | null>([{ value: 'News', checked: true }]),
  });
}

type Name = keyof WholeForm['form']['controls'];

/**
 * Takes the first match in the document, so one form at a time may be attached. The result is
 * null, despite its type, until the form has rendered.
 */
const element = (name: Name) => document.querySelector<HTMLElement>(`[formControlName=${name}]`)!;
/**
 * The field that the browser itself edits. The query does not look into shadow roots, so it works
 * as long as the element keeps this field among its ordinary descendants.
 */
const native = (name: Name) => element(name).querySelector<HTMLInputElement>('input, textarea')!;
/**
 * Compares the text exactly, spaces included, unlike marked(), which trims it.
 */
const row = (name: Name, text: string) =>
  [...element(name).querySelectorAll('zuv-radio-button, zuv-checkbox')].find(
    ({ textContent }) => textContent === text,
  )!;
/**
 * Throws while the select has not rendered its text. That is harmless inside expectSame(), which
 * tries again.
 */
const chosenText = (name: Name) => element(name).querySelector('.select-text')!.textContent;
/**
 * The state is on an element inside the row, so the search starts there and climbs to the row for
 * its text.
 */
const marked = (name: Name) =>
  [...element(name).querySelectorAll('[role=radio], [role=checkbox], input[type=radio]')]
    .filter(row => row.getAttribute('aria-checked') === 'true')
    .map(row => row.closest('zuv-radio-button, zuv-checkbox')!.textContent!.trim());
/**
 * Translates a stored value into the text on the screen, "rome" into "Rome"; null gives an empty
 * text.
 */
const labelOf = (value: string | null | undefined) => PLACES.find(place => place.value === value)?.label ?? '';

/** What a user reads on the screen, and what that screen must say for the form's value. */
const screen = () => ({
  name: native('name').value,
  hours: native('hours').value,
  secret: native('secret').value,
  note: native('note').value,
  search: native('search').value,
  leave: chosenText('leave'),
  days: chosenText('days'),
  city: chosenText('city'),
  place: chosenText('place'),
  sites: chosenText('sites'),
  terms: element('terms').getAttribute('aria-checked') === 'true',
  alerts: native('alerts').checked,
  pay: marked('pay'),
  topics: marked('topics'),
});
const expected = ({ form }: WholeForm) => {
  // The raw value also includes disabled controls, which the plain value leaves out while the
  // group itself is enabled.
  const value = form.getRawValue();
  // Each entry is turned into what the page would show: hours 7.5 into "7.5", the days Monday and
  // Tuesday into "Monday, Tuesday", the city's id 21 into "City 21". Null becomes an empty text,
  // false or an empty list, depending on the control.
  return {
    name: value.name ?? '',
    hours: value.hours === null ? '' : String(value.hours),
    secret: value.secret ?? '',
    note: value.note ?? '',
    search: value.search ?? '',
    leave: value.leave ?? '',
    days: (value.days ?? []).join(', '),
    city: CITIES.find(({ id }) => id === value.city?.id)?.name ?? '',
    place: labelOf(value.place),
    sites: (value.sites ?? []).map(labelOf).join(', '),
    terms: !!value.terms,
    alerts: !!value.alerts,
    pay: value.pay ? [value.pay] : [],
    topics: (value.topics ?? []).filter(({ checked }) => checked).map(entry => entry.value),
  };
};
/**
 * Both sides are worked out again at each attempt, since the elements render after the form has
 * changed, and sometimes the form changes after the element.
 */
const expectSame = (whole: WholeForm) => vi.waitFor(() => expect(screen()).toEqual(expected(whole)));

/**
 * Renders the form at the given width and returns once the page and the form agree. With isEmpty
 * the controls are reset before the late options arrive.
 */
async function open(width: number, { isEmpty = false } = {}) {
  await page.viewport(width, 844);
  await defineCustomElements();
  const fixture = TestBed.createComponent(WholeForm);
  // The app's pages scroll, its window does not.
  Object.assign(fixture.nativeElement.style, { height: '100%', overflow: 'auto' });
  document.body.append(fixture.nativeElement);
  const whole = fixture.componentInstance;
  if (isEmpty) whole.form.reset();
  // The city's text shows that the selects have rendered; the optional chaining covers the time
  // before that.
  await expect.poll(() => element('city').querySelector('.select-text')?.textContent).toBe(isEmpty ? '' : 'City 3');
  // The options come after the values "Holiday" and "Card", which the elements then have to select
  // without reporting a change.
  whole.kinds.set(['Sick', 'Holiday', 'Unpaid']);
  whole.ways.set(['Bank', 'Card']);
  await expectSame(whole);
  expect([whole.form.dirty, whole.form.touched]).toEqual([false, false]);
  return whole;
}

/** The test browser's own protocol, which its types leave open. */
interface DevTools {
  send(method: string, parameters: object): Promise<unknown>;
}

/** Taps like a finger, without any mouse or key events before it. */
async function tap(target: Element | Locator) {
  // A locator has an element() method and a DOM element does not, which tells the two apart.
  const node = 'element' in target ? (target as Locator).element() : (target as Element);
  node.scrollIntoView({ block: 'center' });
  // Lets a frame pass after scrolling, so that the position is measured where the target comes to
  // rest.
  await new Promise(requestAnimationFrame);
  const { x, y, width, height } = node.getBoundingClientRect();
  // The test runs in a frame, while touch points count from the corner of the outer page, so the
  // frame's own offset is added. Without a frame the offset is zero.
  const frame = window.frameElement?.getBoundingClientRect() ?? { x: 0, y: 0 };
  // Aims at the middle, but at most 60 pixels from the left edge: a row 300 wide is tapped at 60,
  // one 40 wide at 20.
  const point = { x: frame.x + x + Math.min(width / 2, 60), y: frame.y + y + height / 2 };
  const devTools = cdp() as DevTools;
  await devTools.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [point] });
  // The list of points is empty because no finger is left on the screen.
  await devTools.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
}

/** Moves the focus with Tab alone, like somebody without a mouse. */
async function tabTo(name: Name) {
  // The limit turns a field that cannot be reached into a clear error instead of an endless loop.
  for (let step = 0; step < 40; step++) {
    await userEvent.keyboard('{Tab}');
    // An element also contains itself, so this holds whether the host or a field inside it takes
    // the focus.
    if (element(name).contains(document.activeElement)) return;
  }
  throw new Error(`Tab does not reach "${name}"`);
}

/** Opens a list and waits until it has taken the focus. */
async function opened(name: Name, open: () => Promise<unknown>) {
  // The listener has to be in place before the list is opened, or a quick event would be missed
  // and the wait would never end.
  const presented = new Promise(resolve => element(name).addEventListener('zuvPresented', resolve, { once: true }));
  await open();
  await presented;
  // This covers lists in a menu container. For a tree the function returns after the event alone,
  // so the keyboard test waits for the focus itself.
  if (document.querySelector('zuv-menu-container')) {
    await expect.poll(() => document.activeElement?.matches(ROWS)).toBe(true);
  }
}

/**
 * A list counts as closed when the field is no longer marked as expanded, the container is gone
 * and the focus is back on the field. Without the last condition, the next Tab could start from
 * the wrong place.
 */
async function closed(name: Name) {
  await expect.poll(() => element(name).getAttribute('aria-expanded')).toBeNull();
  await expect.poll(() => document.querySelector('zuv-menu-container, zuv-tree-menu-container')).toBeNull();
  await expect.poll(() => document.activeElement).toBe(element(name));
}

/** Where the focus begins in a list that was opened with a key. */
const ROWS = 'zuv-select-item, zuv-checkbox, zuv-tree-item, input[type=search]';
/**
 * Exact, since "City 2" would otherwise match "City 21" as well.
 */
const option = (label: string) => page.getByRole('option', { name: label, exact: true });
/**
 * The same text can also stand in the form, as a chosen place does, so the last match in the
 * document is taken.
 */
const branch = (label: string) => page.getByText(label, { exact: true }).last();
const ok = () => page.getByText('OK', { exact: true }).last();

/**
 * The form's value at the end of both the touch and the keyboard test. Each entry differs from the
 * initial one, so a control that was skipped would show. Lists follow the order of the options:
 * "Monday" stands first although "Tuesday" was chosen before it.
 */
const FILLED = {
  name: 'Grace',
  hours: 7.5,
  secret: 'new',
  note: 'Three',
  search: 'Cy',
  leave: 'Sick',
  days: ['Monday', 'Tuesday'],
  city: CITIES[21],
  place: 'berlin',
  sites: ['berlin', 'rome'],
  terms: false,
  alerts: true,
  pay: 'Bank',
  topics: [
    { value: 'News', checked: true },
    { value: 'Shifts', checked: true },
  ],
};

// The widths lie on either side of 768, below which the lists open in a dialog instead of a
// popover.
describe.each([390, 1000])('in a window %i wide', width => {
  test('the form is filled in by touch', async () => {
    const whole = await open(width);
    for (const name of ['name', 'hours', 'secret', 'note', 'search'] as const) {
      await tap(element(name));
      await expect.poll(() => document.activeElement).toBe(native(name));
      // Selects the old text, so that typing replaces it.
      native(name).select();
      await userEvent.keyboard(String(FILLED[name]));
      await expectSame(whole);
    }
    // Opens a list, taps the given rows in turn and waits until it has closed. The lists with
    // several choices get OK as their last row, because choosing a row does not close them.
    const choose = async (name: Name, ...rows: (() => Locator)[]) => {
      await opened(name, () => tap(element(name)));
      for (const target of rows) {
        await expect.element(target()).toBeVisible();
        await tap(target());
      }
      await closed(name);
      await expectSame(whole);
    };
    await choose('leave', () => option('Sick'));
    await choose('days', () => option('Monday'), ok);
    await choose('city', () => option('City 21'));
    await choose('place', () => branch('Berlin'));
    await choose('sites', () => branch('Berlin'), ok);
    for (const target of [element('terms'), element('alerts'), row('pay', 'Bank'), row('topics', 'Shifts')]) {
      const before = whole.form.value;
      await tap(target);
      // Angular builds a new value object for the group at each change, so a different identity
      // means that the tap has arrived. Without this wait expectSame() could pass too early, as
      // the old screen matches the old value.
      await expect.poll(() => whole.form.value).not.toBe(before);
      await expectSame(whole);
    }
    expect(whole.form.value).toEqual(FILLED);
  });

  test('the form is filled in by keyboard', async () => {
    const whole = await open(width);
    for (const name of ['name', 'hours', 'secret', 'note', 'search'] as const) {
      await tabTo(name);
      // Control and A select the old text, and the typed value replaces it.
      await userEvent.keyboard(`{Control>}a{/Control}${FILLED[name]}`);
      await expectSame(whole);
    }
    const choose = async (name: Name, keys: string[]) => {
      await tabTo(name);
      await opened(name, () => userEvent.keyboard('{Enter}'));
      // Keys sent before the focus is in the list would go to the field, and in a tree nothing has
      // waited for that yet.
      await expect.poll(() => document.activeElement?.matches(ROWS)).toBe(true);
      for (const key of keys) await userEvent.keyboard(key);
      await closed(name);
      await expectSame(whole);
    };
    // The focus begins at the chosen row, "Holiday", so one step up is "Sick".
    await choose('leave', ['{ArrowUp}', '{Enter}']);
    // From "Tuesday" one step up is "Monday", and the space bar checks it. Tab then leads to OK;
    // in the narrow window there is one more stop on the way.
    await choose('days', ['{ArrowUp}', ' ', '{Tab}', ...(width < 768 ? ['{Tab}'] : []), '{Enter}']);
    // This list starts in its search field: the typed name narrows the rows, and the arrow moves
    // from there to the match.
    await choose('city', ['City 21', '{ArrowDown}', '{Enter}']);
    await choose('place', ['{ArrowUp}', '{Enter}']);
    await choose('sites', ['{ArrowUp}', ' ', '{Tab}', ...(width < 768 ? ['{Tab}'] : []), '{Enter}']);
    await tabTo('terms');
    await userEvent.keyboard(' ');
    await expectSame(whole);
    await tabTo('alerts');
    await userEvent.keyboard(' ');
    await expectSame(whole);
    await tabTo('pay');
    // In a radio group the arrow key both moves and chooses, so "Bank" is selected without a
    // space.
    await userEvent.keyboard('{ArrowUp}');
    await expectSame(whole);
    await tabTo('topics');
    // The focus arrives at "News", which is checked already. Another Tab goes on to "Shifts", and
    // the space at the end of the string checks it.
    await userEvent.keyboard('{Tab} ');
    await expectSame(whole);
    expect(whole.form.value).toEqual(FILLED);
  });

  test('the form and its lists are accessible, and closing a list changes nothing', async () => {
    const { form } = await open(width);
    await expectAccessible(document.querySelector('form')!);
    for (const name of ['leave', 'days', 'city', 'place', 'sites'] as const) {
      await opened(name, () => userEvent.click(element(name)));
      await expectAccessible(document.querySelector(width < 768 ? 'body > zuv-dialog' : 'zuv-interactive-popover')!);
      // Escape leaves the list without a choice, so the form must still be pristine after all five
      // lists.
      await userEvent.keyboard('{Escape}');
      await closed(name);
    }
    expect(form.dirty).toBe(false);
  });
});

test('a form without values shows none, and nobody has edited it', async () => {
  const { form } = await open(390, { isEmpty: true });
  // The text beside the switch only gives it a name; a click on it must not set a value.
  await userEvent.click(document.querySelector('#alerts')!);
  // After the reset each control holds null. An element that reported its own idea of empty, such
  // as false or an empty list, would appear here.
  expect(Object.values(form.value).filter(value => value !== null)).toEqual([]);
});

test('errors from the server, disabled parts, a reset and new values all show', async () => {
  const whole = await open(390);
  const { form } = whole;
  for (const name of ['name', 'leave'] as const) {
    // An error set by hand stays until the control is validated again, which setValue does further
    // down.
    form.controls[name].setErrors({ server: `Wrong ${name}` });
    await expect.element(page.getByText(`Wrong ${name}`)).toBeVisible();
    const row = element(name).closest('zuv-item')!;
    await expect.poll(() => row.classList.contains('item-zuv-invalid')).toBe(true);
    // The description belongs to whatever takes the focus: the field inside the input, but the
    // host itself for the select.
    const control = page.elementLocator(name === 'name' ? native(name) : element(name));
    await expect.element(control).toHaveAccessibleDescription(`Wrong ${name}`);
  }
  form.controls.name.setValue('Eve');
  await expect.element(page.getByText('Wrong name')).not.toBeInTheDocument();

  form.disable();
  // Elements show this in two ways: a disabled native field inside, or aria-disabled on the host.
  const isOff = (name: Name) =>
    !!element(name).querySelector(':disabled') || element(name).getAttribute('aria-disabled') === 'true';
  const names = Object.keys(form.controls) as Name[];
  // Comparing names instead of a count makes a failure say which controls are still in use.
  await expect.poll(() => names.filter(name => !isOff(name))).toEqual([]);
  await expectSame(whole);
  await userEvent.keyboard('{Tab}');
  // With the whole form disabled, Tab must not land in any of its controls.
  expect(names.filter(name => element(name).contains(document.activeElement))).toEqual([]);
  form.enable();
  await expect.poll(() => names.filter(isOff)).toEqual([]);

  form.reset();
  await expectSame(whole);
  expect(names.filter(name => form.controls[name].dirty)).toEqual([]);
  // setValue demands an entry for each control and throws if one is missing, so FILLED has to grow
  // with the form. A value set by code leaves the controls pristine, which the last check
  // confirms.
  form.setValue(FILLED);
  await expectSame(whole);
  expect(names.filter(name => form.controls[name].dirty)).toEqual([]);
});
