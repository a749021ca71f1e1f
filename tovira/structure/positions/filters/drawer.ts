/** Helpers for the filter drawers of the position tables and the history. */
import { Directive, ElementRef, afterNextRender, inject } from '@angular/core';

export interface Bounds {
  start?: string;
  end?: string;
}

export const countRanges = (...ranges: Bounds[]): number => ranges.filter(({ start, end }) => start || end).length;

/** The checked values of a checkbox group, without duplicates. */
export const checkedValues = (entries: readonly { value: string; checked: unknown }[]): string[] => [
  ...new Set(entries.filter(({ checked }) => checked === true).map(({ value }) => value)),
];

/**
 * Moves a drawer out of the page's scrolling content, where the header would cover it. It is still removed with the
 * page.
 */
@Directive({ selector: '[bsPaAbovePage]' })
export class AbovePageDirective {
  constructor() {
    const drawer = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    afterNextRender(() => drawer.closest('wr2-page')?.after(drawer));
  }
}
