import { Directive, ElementRef, effect, inject, input } from '@angular/core';

interface TextField extends HTMLElement {
  getInputElement(): Promise<HTMLElement>;
}

/** Tells assistive technology about the state of a text field: the attributes belong on the native field inside. */
@Directive({ selector: '[aria]' })
export class AriaDirective {
  private readonly host = inject<ElementRef<TextField>>(ElementRef).nativeElement;

  readonly ariaRequired = input(false);
  readonly ariaInvalid = input(false);

  constructor() {
    effect(() => void this.mark('aria-required', this.ariaRequired()));
    effect(() => void this.mark('aria-invalid', this.ariaInvalid()));
  }

  private async mark(attribute: string, isTrue: boolean): Promise<void> {
    await customElements.whenDefined(this.host.localName);
    const field = await this.host.getInputElement();
    if (isTrue) field.setAttribute(attribute, 'true');
    else field.removeAttribute(attribute);
  }
}
