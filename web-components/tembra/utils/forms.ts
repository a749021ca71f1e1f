/** An input through which the surrounding form submits an element's value. Without a name it is not submitted. */
export function createHiddenInput(name = '', value = ''): HTMLInputElement {
  const input = document.createElement('input');
  input.type = 'hidden';
  if (name) input.name = name;
  input.value = value;
  return input;
}

export type ButtonType = 'button' | 'submit' | 'reset';

/** An invisible button. A click on it submits or resets the form around it. */
export function createHiddenButton(type: ButtonType = 'button', name = '', value = ''): HTMLButtonElement {
  const button = document.createElement('button');
  button.style.display = 'none';
  button.type = type;
  if (name) button.name = name;
  button.value = value;
  return button;
}

/** The form with the given id (or the one of the element's "form" attribute), else the nearest one around the element. */
export function findOwningForm(element: Element, formId?: string | null): HTMLFormElement | null {
  const id = formId || element.getAttribute('form');
  const named = id ? Array.from(document.forms).find(form => form.id === id) : undefined;
  return named ?? element.closest('form');
}

const hiddenInputs = new WeakMap<Element, HTMLInputElement>();

/**
 * Keeps one hidden input in the host that submits its value with the surrounding form. Without `always` only a host
 * with a shadow root gets one: in any other the form finds the inner control itself.
 */
export function syncFormHiddenInput(
  always: boolean,
  host: HTMLElement,
  name: string,
  value: string | null | undefined,
  disabled: boolean,
): void {
  if (!always && !host.shadowRoot) return;
  const input = hiddenInputs.get(host) ?? createHiddenInput();
  hiddenInputs.set(host, input);
  if (!host.contains(input)) host.appendChild(input);
  input.disabled = disabled;
  input.name = name;
  input.value = value ?? '';
}

/** The label of the field that holds a control: the one in its row, else the one in its frame. */
export function findFieldLabel(control: Element): HTMLElement | null {
  for (const field of ['zuv-item', 'zuv-input-container']) {
    const label = control.closest(field)?.querySelector<HTMLElement>('zuv-label');
    if (label) return label;
  }
  return null;
}

/** Whether a file may be taken by a file input with the given `accept` list. Without a list every file may. */
export function fileMatchesAccept(file: Pick<File, 'name' | 'type'>, accept?: string | null): boolean {
  const kinds = (accept ?? '')
    .split(',')
    .map(kind => kind.trim().toLowerCase())
    .filter(Boolean);
  const name = file.name.toLowerCase();
  const type = file.type.toLowerCase();
  const matches = (kind: string) => {
    if (kind.startsWith('.')) return name.endsWith(kind);
    if (kind.endsWith('/*')) return type.startsWith(kind.slice(0, -1));
    return type === kind;
  };
  return !kinds.length || kinds.some(kind => kind === '*/*' || matches(kind));
}
