import { Directive, ElementRef, afterNextRender, inject } from '@angular/core';

/** For a banner above a long table, which is out of sight if the user has scrolled down to a row. */
@Directive({ selector: '[bsPaScrollIntoView]' })
export class ScrollIntoViewDirective {
  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    afterNextRender(() => host.scrollIntoView({ block: 'center' }));
  }
}
