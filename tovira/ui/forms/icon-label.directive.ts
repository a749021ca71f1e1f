import { Directive, ElementRef, afterNextRender, inject } from '@angular/core';

const CONTROLS = 'a, button, ion-button, ion-fab-button, zuv-button, [role]';

/** Gives a control that contains only an icon an accessible name, if it has none. */
@Directive({ selector: 'zuv-icon:not([aria-describedby])' })
export class IconLabelDirective {
  constructor() {
    const icon = inject<ElementRef<HTMLElement & { name?: string }>>(ElementRef).nativeElement;
    afterNextRender(() => {
      const parent = icon.parentElement;
      if (!parent?.matches(CONTROLS) || parent.textContent?.trim() || parent.matches('[aria-label], [title]')) return;
      // `zuv-button` moves its label to the native button inside.
      if (parent.shadowRoot?.querySelector('[aria-label]')) return;
      parent.setAttribute(
        'aria-label',
        icon.getAttribute('icon-aria-label') ?? icon.getAttribute('name') ?? icon.name ?? '',
      );
    });
  }
}
