import { DestroyRef, Directive, ElementRef, inject } from '@angular/core';
import { FormGroupDirective } from '@angular/forms';
import type { Observable } from 'rxjs';

export type FieldMessage = string | Observable<string>;
/** Translated texts by error key. */
export type FieldMessages = Record<string, FieldMessage>;
/** By the control's name or dotted path. */
export type FormMessages = Record<string, FieldMessages>;

export interface MessageField {
  readonly element: HTMLElement;
  updateMessage(): void;
  /** Shows the field's error even if the user hasn't changed the field. Returns whether there is one. */
  revealError(): boolean;
  focus(): void;
}

/** Holds the error messages of a form's fields, and moves the focus to the first invalid field on submit. */
@Directive({ selector: 'form[formGroup], [plaFormMessages]', exportAs: 'formDirective' })
export class FormMessagesDirective {
  private readonly parent = inject(FormMessagesDirective, { optional: true, skipSelf: true });
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly group = inject(FormGroupDirective, { optional: true, self: true });
  private readonly nested = new Set<FormMessagesDirective>();
  private readonly fields = new Set<MessageField>();
  private readonly messages: FormMessages = {};
  readonly hasTouchKeyboard =
    matchMedia('(pointer: coarse)').matches || document.documentElement.matches('.plt-ios, .plt-hybrid');

  constructor() {
    this.parent?.nested.add(this);
    inject(DestroyRef).onDestroy(() => this.parent?.nested.delete(this));
    // Uses the capture phase to run before the screen's own submit handler.
    this.host.addEventListener('submit', ({ target }) => target === this.host && this.prepareSubmit(), true);
  }

  /** Adds to the texts configured so far. */
  configureMessages(messages: FormMessages): void {
    for (const [name, texts] of Object.entries(messages)) this.messages[name] = { ...this.messages[name], ...texts };
    this.setMessages();
  }

  setMessages(): void {
    this.fields.forEach(field => field.updateMessage());
  }

  /**
   * Shows the errors of all fields and focuses the first invalid one. Returns whether there was one. Runs automatically
   * on submit.
   */
  showErrors(): boolean {
    const [first] = inPageOrder([...this.fields].filter(field => field.revealError()));
    first?.focus();
    return !!first;
  }

  shownFields(): MessageField[] {
    return inPageOrder([...this.fields].filter(({ element }) => element.getClientRects().length));
  }

  /** Leaves this input for the next field of the form. After the last one, the on-screen keyboard closes. */
  focusNext(input: HTMLElement): void {
    const fields = this.shownFields();
    input.blur();
    fields[fields.findIndex(({ element }) => element.contains(input)) + 1]?.focus();
  }

  /** The Return key of the on-screen keyboard says what it does. */
  labelReturnKey(): void {
    const fields = this.shownFields();
    fields.forEach(({ element }, index) => {
      const hint = fields.length === 1 ? 'send' : index < fields.length - 1 ? 'next' : 'done';
      for (const input of element.querySelectorAll('input')) input.setAttribute('enterkeyhint', hint);
    });
  }

  /** Whether a value has changed, here or in a nested form. */
  isDirty(): boolean {
    return !!this.group?.dirty || [...this.nested].some(form => form.isDirty());
  }

  /** Makes the current values count as unchanged, here and in nested forms. */
  markAsPristine(): void {
    this.group?.form.markAsPristine();
    this.nested.forEach(form => form.markAsPristine());
  }

  messagesOf(path: readonly string[]): FieldMessages {
    return { ...this.parent?.messagesOf(path), ...this.messages[path.at(-1) ?? ''], ...this.messages[path.join('.')] };
  }

  add(field: MessageField): void {
    this.fields.add(field);
    this.parent?.add(field);
  }

  remove(field: MessageField): void {
    this.fields.delete(field);
    this.parent?.remove(field);
  }

  /**
   * Controls with `updateOn: 'blur'` don't have the typed text yet when the user presses Enter, or taps a button on an
   * iPhone. A date field judges an incomplete date only when the user leaves it. So the field loses the focus, and gets it
   * back unless that would open the on-screen keyboard again.
   */
  takeOverInput(): void {
    const focused = this.host.ownerDocument.activeElement;
    if (
      !(focused instanceof HTMLElement) ||
      !this.host.contains(focused) ||
      !focused.matches('input, textarea, zuv-date-input-text')
    )
      return;
    focused.blur();
    if (!this.hasTouchKeyboard) focused.focus({ preventScroll: true });
  }

  private prepareSubmit(): void {
    this.takeOverInput();
    this.showErrors();
  }
}

const inPageOrder = (fields: MessageField[]) =>
  fields.sort((a, b) => (a.element.compareDocumentPosition(b.element) & Node.DOCUMENT_POSITION_FOLLOWING ? -1 : 1));
