import { DestroyRef, Directive, ElementRef, inject } from '@angular/core';
import { FormGroupDirective } from '@angular/forms';
import type { Observable } from 'rxjs';

export type FieldMessage = string | Observable<string>;
/** Ready texts by error key. */
export type FieldMessages = Record<string, FieldMessage>;
/** By the control's name, or by its dotted path. */
export type FormMessages = Record<string, FieldMessages>;

export interface MessageField {
  readonly element: HTMLElement;
  updateMessage(): void;
  /** Shows what is wrong although the user has not changed the field; tells whether something is. */
  revealError(): boolean;
  focus(): void;
}

/** Keeps the error texts of a form's fields, and leads the user who submits to the first field that is wrong. */
@Directive({ selector: 'form[formGroup], [plaFormMessages]', exportAs: 'formDirective' })
export class FormMessagesDirective {
  private readonly parent = inject(FormMessagesDirective, { optional: true, skipSelf: true });
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly group = inject(FormGroupDirective, { optional: true, self: true });
  private readonly nested = new Set<FormMessagesDirective>();
  private readonly fields = new Set<MessageField>();
  private readonly messages: FormMessages = {};

  constructor() {
    this.parent?.nested.add(this);
    inject(DestroyRef).onDestroy(() => this.parent?.nested.delete(this));
    // In the capture phase, so that it comes before the screen's own handler.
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

  /** Shows the errors of all fields and focuses the first; tells whether there was one. A submit does this itself. */
  showErrors(): boolean {
    const [first] = [...this.fields]
      .filter(field => field.revealError())
      .sort((a, b) => (a.element.compareDocumentPosition(b.element) & Node.DOCUMENT_POSITION_FOLLOWING ? -1 : 1));
    first?.focus();
    return !!first;
  }

  /** Whether the user has changed something, here or in a form within. */
  isDirty(): boolean {
    return !!this.group?.dirty || [...this.nested].some(form => form.isDirty());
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

  /** A control that updates on blur has not taken over what was typed before Enter, or before a tap on an iPhone. */
  takeOverInput(): void {
    const focused = this.host.ownerDocument.activeElement;
    if (focused instanceof HTMLElement && this.host.contains(focused) && focused.matches('input, textarea'))
      focused.blur();
  }

  private prepareSubmit(): void {
    this.takeOverInput();
    this.showErrors();
  }
}
