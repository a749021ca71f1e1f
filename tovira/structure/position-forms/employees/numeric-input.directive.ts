import { Directive, ElementRef, booleanAttribute, inject, input, type OnDestroy } from '@angular/core';
import { selectText } from '@tovira/ui/forms/select-text';

const CHARACTERS = /^[\d.,]*$/;
const VALUE = /^\d*[.,]?\d{0,2}$/;
const CHECK_DELAY = 100;

/** Allows only numbers in an FTE field. */
@Directive({
  selector: '[bsPaNumericInput]',
  host: {
    '(focusin)': 'selectNumber($event)',
    '(keypress)': 'filterKey($event)',
    '(keydown)': 'undoIfInvalid()',
    '(paste)': 'checkPaste($event)',
  },
})
export class NumericInputDirective implements OnDestroy {
  private readonly field = inject<ElementRef<{ value?: string | number | null }>>(ElementRef).nativeElement;

  /** If true, invalid characters are blocked. Otherwise, a change that makes the value invalid is undone. */
  readonly isAssignEmployeePopup = input(false, { transform: booleanAttribute });

  private check?: ReturnType<typeof setTimeout>;
  private lastValid = '';

  ngOnDestroy(): void {
    clearTimeout(this.check);
  }

  protected selectNumber({ target }: FocusEvent): void {
    if (target instanceof HTMLInputElement) selectText(target);
  }

  protected filterKey(event: KeyboardEvent): void {
    const isShortcut = event.ctrlKey || event.metaKey;
    if (this.isAssignEmployeePopup() && !isShortcut && !CHARACTERS.test(event.key)) event.preventDefault();
  }

  protected checkPaste(event: ClipboardEvent): void {
    if (!this.isAssignEmployeePopup()) this.undoIfInvalid();
    else if (!CHARACTERS.test(event.clipboardData?.getData('text') ?? '')) event.preventDefault();
  }

  protected undoIfInvalid(): void {
    if (this.isAssignEmployeePopup()) return;
    const value = () => String(this.field.value ?? '');
    // When the user types fast, the previous value may be invalid too and about to be undone.
    if (VALUE.test(value())) this.lastValid = value();
    clearTimeout(this.check);
    this.check = setTimeout(() => {
      if (!VALUE.test(value())) this.field.value = this.lastValid;
    }, CHECK_DELAY);
  }
}
