import { type ButtonType, createHiddenButton, findOwningForm } from '../../utils';

const TYPES: readonly string[] = ['button', 'submit', 'reset'];

export function toButtonType(type: string | undefined): ButtonType {
  return TYPES.includes(type ?? '') ? (type as ButtonType) : 'button';
}

interface FormButtonSettings {
  type: ButtonType;
  name?: string;
  value: unknown;
  disabled: boolean;
}

/**
 * A hidden button in the owning form, for a button whose native button is in a shadow tree, where forms can't see it.
 * Enter in a text field presses it, like any submit button.
 */
export class FormButton {
  private button?: HTMLButtonElement;

  /** Puts the button into the form that the host belongs to; outside a form there is none. */
  attach(host: HTMLElement, formId: string | undefined, settings: FormButtonSettings): void {
    const form = findOwningForm(host, formId);
    if (!form) return;
    this.button ??= this.create();
    this.update(settings);
    form.appendChild(this.button);
  }

  update({ type, name, value, disabled }: FormButtonSettings): void {
    if (!this.button) return;
    this.button.type = type;
    this.button.name = name ?? '';
    this.button.value = value == null ? '' : String(value);
    this.button.disabled = disabled;
  }

  press(): void {
    this.button?.click();
  }

  detach(): void {
    this.button?.remove();
  }

  private create(): HTMLButtonElement {
    const button = createHiddenButton();
    // The page has already received the user's click.
    button.addEventListener('click', event => event.stopPropagation());
    return button;
  }
}
