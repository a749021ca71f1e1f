import { Directive, ElementRef, booleanAttribute, inject, input, type OnDestroy } from '@angular/core';

const CHARACTERS = /^[\d.,]*$/;
const VALUE = /^\d*[.,]?\d{0,2}$/;
const CHECK_DELAY = 100;

/** Keeps an FTE field numeric. */
@Directive({
  selector: '[bsPaNumericInput]',
  host: { '(keypress)': 'filterKey($event)', '(keydown)': 'undoIfInvalid()', '(paste)': 'checkPaste($event)' },
})
export class NumericInputDirective implements OnDestroy {
  private readonly field = inject<ElementRef<{ value?: string | number | null }>>(ElementRef).nativeElement;

  /** Wrong characters are refused, where otherwise a change that leaves a wrong value is undone. */
  readonly isAssignEmployeePopup = input(false, { transform: booleanAttribute });

  private check?: ReturnType<typeof setTimeout>;
  private lastValid = '';

  ngOnDestroy(): void {
    clearTimeout(this.check);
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
    // With fast typing, the value before this key may itself be waiting to be undone.
    if (VALUE.test(value())) this.lastValid = value();
    clearTimeout(this.check);
    this.check = setTimeout(() => {
      if (!VALUE.test(value())) this.field.value = this.lastValid;
    }, CHECK_DELAY);
  }
}
