/** Helpers for the filter drawers of the position tables and the history. */
import { Directive, ElementRef, afterNextRender, inject } from '@angular/core';
import type { PositionQuery } from '../../core';

export interface Bounds {
  start?: string;
  end?: string;
}

export const countRanges = (...ranges: Bounds[]): number => ranges.filter(({ start, end }) => start || end).length;

const listOf = (text = '') => text.split(',').filter(Boolean);

/** The filters in a query of positions. */
export const filtersOf = (query: PositionQuery) => ({
  statuses: listOf(query.statusFilter),
  orgLevels: listOf(query.orgLevelFilter),
  fte: { start: query.fteStart?.toString(), end: query.fteEnd?.toString() },
  dates: { start: query.fromEffectiveDate, end: query.toEffectiveDate },
});

export function countFilters(query: PositionQuery): number {
  const { statuses, orgLevels, fte, dates } = filtersOf(query);
  return statuses.length + orgLevels.length + countRanges(fte, dates);
}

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
