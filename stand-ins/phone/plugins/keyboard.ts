import type { PluginPage } from './plug-in';

/** The height of a phone's keyboard. The window isn't resized, because a computer's keyboard covers nothing. */
const KEYBOARD_HEIGHT = 0;
const TEXT_FIELDS =
  'textarea, [contenteditable], input:not([type=checkbox], [type=radio], [type=button], [type=submit], [type=range], [type=file])';

/** Shows and hides the keyboard when a text field gets or loses the focus. */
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
  // If the focus moves to another field, that field gets it only after this event.
  document.addEventListener('focusout', () => setTimeout(follow));
  window.Keyboard = keyboard;
}
