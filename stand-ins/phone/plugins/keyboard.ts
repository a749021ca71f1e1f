import type { PluginPage } from './plug-in';

/** Height that a phone's keyboard takes. The window keeps its size here: a computer's keyboard covers nothing. */
const KEYBOARD_HEIGHT = 0;
const TEXT_FIELDS =
  'textarea, [contenteditable], input:not([type=checkbox], [type=radio], [type=button], [type=submit], [type=range], [type=file])';

/** The keyboard comes and goes with the focus of a text field. */
export function installKeyboard({ window }: PluginPage): void {
  const { document } = window;
  const keyboard = { isVisible: false, hide: () => (focusedElement() as HTMLElement | null)?.blur() };
  const focusedElement = () => {
    let element = document.activeElement;
    while (element?.shadowRoot?.activeElement) element = element.shadowRoot.activeElement;
    return element;
  };
  const dispatch = (name: string) =>
    window.dispatchEvent(Object.assign(new Event(name), { keyboardHeight: KEYBOARD_HEIGHT }));
  const follow = () => {
    const isVisible = !!focusedElement()?.matches(TEXT_FIELDS);
    if (isVisible === keyboard.isVisible) return;
    keyboard.isVisible = isVisible;
    dispatch(isVisible ? 'keyboardWillShow' : 'keyboardWillHide');
    dispatch(isVisible ? 'keyboardDidShow' : 'keyboardDidHide');
  };
  document.addEventListener('focusin', follow);
  // When the focus moves on, the next field has it only after this event.
  document.addEventListener('focusout', () => setTimeout(follow));
  window.Keyboard = keyboard;
}
