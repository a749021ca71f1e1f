/** What the filter drawers of the position tables and of the history share. */
import { Directive, ElementRef, afterNextRender, inject } from '@angular/core';

export const MIN_DATE = '1900-01-01';

export interface Bounds {
  start?: string;
  end?: string;
}

/** Asks the picker itself, as its change event comes late. Null while it shows an error. */
export async function readRange(picker?: ElementRef<HTMLZuvDateRangePickerElement>): Promise<Bounds | null> {
  if (!picker) return {};
  const { startInputError, endInputError } = await picker.nativeElement.getError();
  const { startDate: start, endDate: end } = await picker.nativeElement.getDates();
  return startInputError || endInputError ? null : { start: start || undefined, end: end || undefined };
}

export async function showRange(
  picker: ElementRef<HTMLZuvDateRangePickerElement> | undefined,
  { start, end }: Bounds,
): Promise<void> {
  await picker?.nativeElement.clearDates();
  if (start) await picker?.nativeElement.setStartDate(start);
  if (end) await picker?.nativeElement.setEndDate(end);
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
