import { Directive, ElementRef, afterNextRender, inject } from '@angular/core';

/** For a banner above a long table: the row that it is about may lie far below. */
@Directive({ selector: '[bsPaScrollIntoView]' })
export class ScrollIntoViewDirective {
  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    afterNextRender(() => host.scrollIntoView({ block: 'center' }));
  }
}
