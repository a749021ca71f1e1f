/*
 * Writes the required and invalid states as ARIA attributes on the native field of a custom
 * element. One effect per input calls the asynchronous helper, and the invalid state may be a
 * plain value or a stream.
 */
import { Directive, ElementRef, effect, inject, input } from '@angular/core';
import { isObservable, of, type Observable } from 'rxjs';

interface TextField extends HTMLElement {
  getInputElement?(): Promise<HTMLElement>;
}

/** The attribute belongs on the native field inside the element. */
export async function markTextField(host: TextField, attribute: string, isTrue: boolean): Promise<void> {
  // `whenDefined` rejects names without a hyphen, such as "input".
  if (!host.localName.includes('-')) return;
  await customElements.whenDefined(host.localName);
  (await host.getInputElement?.())?.setAttribute(attribute, String(isTrue));
}

/** Tells assistive technology about the state of a text field. */
@Directive({ selector: '[aria]' })
export class AriaDirective {
  private readonly host = inject<ElementRef<TextField>>(ElementRef).nativeElement;

  readonly ariaRequired = input(false);
  readonly ariaInvalid = input<boolean | Observable<boolean>>(false);

  constructor() {
    effect(() => void markTextField(this.host, 'aria-required', this.ariaRequired()));
    effect(onCleanup => {
      const given = this.ariaInvalid();
      const following = (isObservable(given) ? given : of(given)).subscribe(
        isInvalid => void markTextField(this.host, 'aria-invalid', isInvalid),
      );
      // Runs before the effect repeats and on destruction, so a replaced stream can no longer
      // change the attribute.
      onCleanup(() => following.unsubscribe());
    });
  }
}
