/** What the filter drawers of the position tables and of the history share. */
import { Directive, ElementRef, afterNextRender, inject } from '@angular/core';

export interface Bounds {
  start?: string;
  end?: string;
}

export const countRanges = (...ranges: Bounds[]): number => ranges.filter(({ start, end }) => start || end).length;

/** What a check box group reports as checked, each once. */
export const checkedValues = (entries: readonly { value: string; checked: unknown }[]): string[] => [
  ...new Set(entries.filter(({ checked }) => checked === true).map(({ value }) => value)),
];

/** Inside the page's scrolling content a drawer would lie under the header. It ends with the page all the same. */
@Directive({ selector: '[bsPaAbovePage]' })
export class AbovePageDirective {
  constructor() {
    const drawer = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    afterNextRender(() => drawer.closest('wr2-page')?.after(drawer));
  }
}
