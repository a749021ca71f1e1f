import { ElementRef, effect, inject } from '@angular/core';
import type { FormSubmission } from './form-submission';

/** What changes a value or starts an action, in any kind of control. */
const EVENTS = [
  ...['pointerdown', 'mousedown', 'touchstart', 'click', 'dblclick', 'keydown', 'keypress', 'keyup'],
  ...['beforeinput', 'input', 'change', 'paste', 'cut', 'dragenter', 'dragover', 'drop', 'submit'],
];
/** After these, the browser moves the focus or the cursor, selects, copies or scrolls. */
const HARMLESS = ['pointerdown', 'mousedown', 'touchstart', 'keydown', 'keypress', 'keyup'];
const LEAVING_KEYS = ['Tab', 'Escape'];
const TEXT_FIELD = 'textarea, input:not([type=checkbox], [type=radio], [type=file])';

type TextField = HTMLInputElement | HTMLTextAreaElement;

const isTextField = (element: Element): element is TextField => element.matches(TEXT_FIELD);
const isKey = (event: Event, keys: string[]) => event instanceof KeyboardEvent && keys.includes(event.key);

/** Also those in the shadow roots of elements. */
const textFieldsIn = (root: ParentNode): TextField[] =>
  [...root.querySelectorAll('*')].flatMap(element => [
    ...(isTextField(element) ? [element] : []),
    ...(element.shadowRoot ? textFieldsIn(element.shadowRoot) : []),
  ]);

/**
 * Locks everything in a form, except for elements with the attribute `data-never-locked`: it can be read, focused,
 * selected and copied, but not changed. With `inert`, screen readers would skip it, and disabled controls would lose their
 * values. Returns a function that unlocks the form.
 */
function lockForm(form: HTMLElement): () => void {
  const locked = new Set<TextField>();
  const lock = (field: TextField) => {
    if (!field.readOnly) locked.add(field);
    field.readOnly = true;
  };
  textFieldsIn(form).forEach(lock);
  form.dataset['locked'] = '';

  const block = (event: Event) => {
    const [target] = event.composedPath() as Element[];
    if ((event.target as Element).closest('[data-never-locked]') || isKey(event, LEAVING_KEYS)) return;
    event.stopImmediatePropagation();
    const isHarmless = HARMLESS.includes(event.type) || (event.type === 'click' && !!target.closest('a[href]'));
    // The browser submits a form when the user presses Enter in a text field.
    if (!isHarmless || isKey(event, ['Enter'])) event.preventDefault();
  };
  /** For fields that appear later. */
  const lockFocused = ({ target }: Event) => textFieldsIn((target as Element).parentElement!).forEach(lock);

  for (const type of EVENTS) form.addEventListener(type, block, true);
  form.addEventListener('focusin', lockFocused, true);
  return () => {
    delete form.dataset['locked'];
    for (const type of EVENTS) form.removeEventListener(type, block, true);
    form.removeEventListener('focusin', lockFocused, true);
    for (const field of locked) field.readOnly = false;
  };
}

/**
 * For a component with a form: locks it while it is being sent, and until "Try again" in the banner of `submission` has an
 * answer. `pla-form` calls this itself.
 */
export function injectFormLock(submission: () => FormSubmission | null | undefined): void {
  const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  effect(onCleanup => {
    const sent = submission();
    if (!sent) return;
    sent.offersRetry = true;
    onCleanup(() => (sent.offersRetry = false));
  });
  effect(onCleanup => {
    if (submission()?.busy()) onCleanup(lockForm(host));
  });
}
