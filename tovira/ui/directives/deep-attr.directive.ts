import { Directive, ElementRef, afterRenderEffect, inject, input } from '@angular/core';
import { DeviceDetailsService } from '@frame/device';

interface DeepAttributes {
  /** Null removes an attribute. */
  attrs: Record<string, string | number | boolean | null | undefined>;
  /** If false, applies only on phones, not in a browser. */
  forWeb?: boolean;
  /** If true, applies only inside the host's shadow root; if false, only outside it. Applies to both by default. */
  useShadowRoot?: boolean;
}

/** Sets attributes on elements that match a selector inside the host, and again whenever the host renders. */
@Directive({ selector: '[deepAttr]' })
export class DeepAttrDirective {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly device = inject(DeviceDetailsService);

  readonly deepAttr = input.required<Record<string, DeepAttributes>>();

  constructor() {
    afterRenderEffect(onCleanup => {
      const rules = Object.entries(this.deepAttr()).filter(
        ([, { forWeb }]) => forWeb !== false || this.device.isCordova(),
      );
      const update = () => {
        if (this.host.shadowRoot) observer.observe(this.host.shadowRoot, { childList: true, subtree: true });
        for (const [selector, rule] of rules) this.apply(selector, rule);
      };
      const observer = new MutationObserver(update);
      // A lazy-loaded element gets its shadow root late, and a class when it has rendered.
      observer.observe(this.host, { childList: true, subtree: true, attributeFilter: ['class'] });
      update();
      onCleanup(() => observer.disconnect());
    });
  }

  private apply(selector: string, { attrs, useShadowRoot }: DeepAttributes): void {
    const roots = [useShadowRoot === true ? null : this.host, useShadowRoot === false ? null : this.host.shadowRoot];
    for (const element of roots.flatMap(root => [...(root?.querySelectorAll(selector) ?? [])])) {
      for (const [name, value] of Object.entries(attrs)) {
        if (value == null) element.removeAttribute(name);
        else if (element.getAttribute(name) !== String(value)) element.setAttribute(name, String(value));
      }
    }
  }
}
