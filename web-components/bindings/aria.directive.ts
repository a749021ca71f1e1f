import { Directive, ElementRef, effect, inject, input } from '@angular/core';
import { isObservable, of, type Observable } from 'rxjs';

interface TextField extends HTMLElement {
  getInputElement?(): Promise<HTMLElement>;
}

/** Tells assistive technology about the state of a text field: the attributes belong on the native field inside. */
@Directive({ selector: '[aria]' })
export class AriaDirective {
  private readonly host = inject<ElementRef<TextField>>(ElementRef).nativeElement;

  readonly ariaRequired = input(false);
  readonly ariaInvalid = input<boolean | Observable<boolean>>(false);

  constructor() {
    effect(() => void this.mark('aria-required', this.ariaRequired()));
    effect(onCleanup => {
      const given = this.ariaInvalid();
      const following = (isObservable(given) ? given : of(given)).subscribe(
        isInvalid => void this.mark('aria-invalid', isInvalid),
      );
      onCleanup(() => following.unsubscribe());
    });
  }

  private async mark(attribute: string, isTrue: boolean): Promise<void> {
    if (!this.host.localName.includes('-')) return;
    await customElements.whenDefined(this.host.localName);
    const field = await this.host.getInputElement?.();
    if (!field) return;
    if (isTrue) field.setAttribute(attribute, 'true');
    else field.removeAttribute(attribute);
  }
}
