import { Directive, ElementRef, inject } from '@angular/core';

/** A `zuv-input` that only shows what was picked elsewhere. With `readonly` it would look as if that could not change. */
@Directive({ selector: 'zuv-input[plaDisplayInput]', host: { '(zuvInputDidLoad)': 'lock()' } })
export class DisplayInputDirective {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected lock(): void {
    const field = this.host.querySelector('input');
    if (field) Object.assign(field, { readOnly: true, tabIndex: -1, ariaReadOnly: 'true' });
  }
}
