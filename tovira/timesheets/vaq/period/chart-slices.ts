/*
 * Turns totals in minutes into chart slices: totals without time are dropped, whatever lies beyond
 * the five largest is summed into one slice, and the result is sorted by size and labelled with
 * its duration. The pay type and labor metric methods first gather their totals and then send them
 * through slicesOf, so the same limit and order hold for their charts. No totals are kept between
 * calls.
 */
import { Injectable, inject } from '@angular/core';
import { TranslationService } from '@frame/language';
import { laborMetricMapOfEntry, type VaqLaborMetricData, type VaqWorkDetail } from '@tovira/time/vaq';
import type { VaqMinutesSummary } from '../core/totals';
import { VaqEntryTextsService } from '../core/vaq-entry-texts.service';

export interface ChartSlice {
  label?: string;
  name?: string;
  /** Minutes. */
  value: number;
  subLabel?: string;
}

const OWN_SLICES = 5;

/** Sorts the largest slice first. */
export const sortingFunction = (one: ChartSlice, other: ChartSlice) => other.value - one.value;

/** Turns totals into the slices of the doughnuts. */
@Injectable({ providedIn: 'root' })
export class VaqChartSlices {
  private readonly translation = inject(TranslationService);
  private readonly texts = inject(VaqEntryTextsService);

  readonly donutSubLabelFormatting = (minutes: number) => this.texts.duration(minutes);

  /**
   * The sort comes last because the summed slice has to find its place by size. Of 60, 50, 40, 30,
   * 20, 15 and 10, the first five stay and the rest become 25, which lands between 30 and 20.
   */
  slicesOf(totals: readonly ChartSlice[]): ChartSlice[] {
    return this.amalgamateData(totals.filter(({ value }) => value > 0))
      .map(({ label, name, value }) => ({ label, name, value, subLabel: this.texts.duration(value) }))
      .sort(sortingFunction);
  }

  /** The slices for paid and unpaid time, and those for the pay types. */
  getPayTypeChartData([{ paid, unpaid }, payTypes]: [VaqMinutesSummary, readonly ChartSlice[]]): ChartSlice[][] {
    return [
      this.slicesOf([
        { label: this.translation.instant('vaq.ta.page.employee.timesheet.paid'), value: paid },
        { label: this.translation.instant('vaq.ta.page.employee.timesheet.unpaid'), value: unpaid },
      ]),
      this.slicesOf(payTypes),
    ];
  }

  getLaborMetricChartsData(
    details: readonly VaqWorkDetail[],
    choices: VaqLaborMetricData['choices'] | undefined,
    code?: string,
  ) {
    const totals = new Map<string, ChartSlice>();
    for (const detail of details) {
      for (const choice of Object.values(laborMetricMapOfEntry(detail)).flat()) {
        if (typeof choice !== 'object' || !choice?.id) continue;
        // An entry with several choices adds its full duration to each of them, so the totals
        // together can exceed the time worked.
        const value = (totals.get(choice.id)?.value ?? 0) + (detail.duration ?? 0);
        totals.set(choice.id, { name: `${choice.description} - ${choice.code}`, value });
      }
    }
    // A choice without recorded time has no total, and the empty array makes flatMap leave it out.
    const slices = this.slicesOf((choices?.[code ?? ''] ?? []).flatMap(({ id }) => totals.get(id) ?? []));
    // The selector depends on the totals of all metrics, not on the chosen one, so the user can
    // still switch when the chosen metric has no slices.
    return {
      slices,
      showLaborMetricSelector: [...totals.values()].some(({ value }) => value > 0),
      showLaborMetricPlaceHolder: !slices.length,
    };
  }

  private amalgamateData(slices: ChartSlice[]): ChartSlice[] {
    if (slices.length <= OWN_SLICES) return slices;
    // Sorts a copy, as sort would otherwise reorder the array that was passed in.
    const sorted = [...slices].sort(sortingFunction);
    const others = this.translation.instant('vaq.ta.page.employee.timesheet.laborMetric.others');
    const value = sorted.slice(OWN_SLICES).reduce((sum, slice) => sum + slice.value, 0);
    return [...sorted.slice(0, OWN_SLICES), { name: others, label: others, value }];
  }
}
