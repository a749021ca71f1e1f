import { Directive, ElementRef, afterNextRender, inject } from '@angular/core';

const CONTROLS = 'a, button, ion-button, ion-fab-button, zuv-button, [role]';

/** Gives a control that holds nothing but an icon a name for screen readers, where it has none. */
@Directive({ selector: 'zuv-icon:not([aria-describedby])' })
export class IconLabelDirective {
  constructor() {
    const icon = inject<ElementRef<HTMLElement & { name?: string }>>(ElementRef).nativeElement;
    afterNextRender(() => {
      const parent = icon.parentElement;
      if (!parent?.matches(CONTROLS) || parent.textContent?.trim() || parent.matches('[aria-label], [title]')) return;
      // Buttons move their name to the native button inside.
      if (parent.shadowRoot?.querySelector('[aria-label]')) return;
      parent.setAttribute(
        'aria-label',
        icon.getAttribute('icon-aria-label') ?? icon.getAttribute('name') ?? icon.name ?? '',
      );
    });
  }
}
