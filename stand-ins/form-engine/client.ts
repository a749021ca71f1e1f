/*
 * Registers one function, `fe`, that runs an operation by its name on the element found by `$`.
 * `init` has to come first: it sets `form` and `isFrench`, which the other operations share, and
 * builds the controls. Those operations then read the values back from the document by field name.
 * Results go to the `done` callback before the call returns. As the state belongs to the module, a
 * page holds one form at a time.
 */
import type { EngineWindow, Found } from './dom';
import { FRENCH_TEXTS } from '../servers/french-texts';
import { ENGINE_FORMS, FRENCH_FORM, rowsOf, validate, type EngineField, type EngineForm, type FormData } from './forms';

/** The form engine's client, which is the operation set "fe". */

type Done = (result?: unknown) => void;

/**
 * Read once while the module loads, so the scripts that set `$` and `make` must have run before.
 */
const { $, make } = window as unknown as EngineWindow;
const summary = make('p', { className: 'error', role: 'alert' });
let form: EngineForm;
let isFrench = false;

const say = (text: string) => (isFrench && FRENCH_TEXTS[text]) || text;

const controlOf = (name: string) => document.getElementById(name) as HTMLInputElement;
const readForm = (): FormData =>
  Object.fromEntries(
    form.fields.map(({ name, kind }) => [
      name,
      kind === 'check' ? controlOf(name).checked : controlOf(name).value.trim(),
    ]),
  );

/**
 * An option shows the translated choice but keeps the English one as its value, which is what
 * `validate` compares. The empty first option keeps a new form from starting with a choice already
 * made.
 */
function componentOf({ name, label, kind, required, choices }: EngineField, held: FormData[string]): HTMLElement {
  const control = choices
    ? make('select', {}, ...['', ...choices].map(choice => new Option(say(choice), choice, false, choice === held)))
    : make(
        'input',
        kind === 'check'
          ? { type: 'checkbox', checked: !!held }
          : { type: 'text', value: held ?? '', inputMode: kind === 'text' ? 'text' : 'decimal' },
      );
  // The field's name becomes the control's id, by which `controlOf` finds it; the error paragraph
  // has the same id plus `-error`.
  Object.assign(control, { id: name, required: !!required }).setAttribute('aria-describedby', `${name}-error`);
  const text = say(label);
  const parts = kind === 'check' ? [control, text] : [required ? `${text} *` : text, control];
  const component = make(
    'div',
    { className: 'fe-component' },
    make('label', { className: 'control-label' }, ...parts),
    make('p', { id: `${name}-error`, className: 'error' }),
  );
  component.dataset['bind'] = `${form.path}/${name}`;
  return component;
}

const OPERATIONS = {
  init(
    container: HTMLElement,
    { baseUrl, formPath }: Record<'baseUrl' | 'formPath', string>,
    prefill: FormData | null,
    done: Done,
  ) {
    // For `can/qc/tp1015/fr` this sets French and looks up `can/qc/tp1015`. Both variables must be
    // set before the components are built, because `say` and `componentOf` read them.
    isFrench = formPath.endsWith(FRENCH_FORM);
    const found = ENGINE_FORMS.find(({ path }) => path === formPath.replace(FRENCH_FORM, ''));
    if (!found) throw new Error(`There is no form "${formPath}".`);
    form = found;
    const instructions = make('a', { href: `${baseUrl}/instructions.html` }, say('Read the instructions'));
    const top = make('div', { className: 'fe-component' }, instructions, summary);
    container.replaceChildren(top, ...form.fields.map(field => componentOf(field, prefill?.[field.name])));
    done();
  },
  validate(_: HTMLElement, done: Done) {
    const errors = validate(form, readForm(), say);
    // Goes through valid fields as well, to clear the marks of an earlier check.
    for (const { name } of form.fields) {
      controlOf(name).ariaInvalid = String(!!errors?.[name]);
      controlOf(`${name}-error`).textContent = errors?.[name] ?? '';
    }
    summary.textContent = errors ? say('Correct the marked fields.') : '';
    done(errors);
  },
  getFormData: (_: HTMLElement, done: Done) => done(readForm()),
  getPreviewData: (_: HTMLElement, done: Done) => done(rowsOf(form, readForm())),
};

// Needs `function`, because `this` is the object that `$` returned. `$` copies `fn` into each
// result, so only elements looked up after this line have `fe`.
$.fn['fe'] = function (this: Found, operation: keyof typeof OPERATIONS, ...args: unknown[]) {
  (OPERATIONS[operation] as (...all: unknown[]) => void)(this.element, ...args);
};
