/*
 * Shows one indicator out of a list and lets the user step through the others. The paginator
 * reports a page, the template stores it in `index`, and the figure, rating, text and chart all
 * follow from `index` and `indicators` through computed signals. With one row per page, a page is
 * the same as an indicator. Pages count from 1 and `index` from 0, which is why the template
 * subtracts one.
 */
import { Component, computed, input, model } from '@angular/core';
import { ZuvBadge, ZuvPaginator } from '@bindings/generated/elements';
import { PlaCharts, PlaSharedModule, localDay, type StatusTone } from '@tovira/ui';
import { InsightValuePipe } from './insight-value.pipe';
import { InsightDataState, type Indicator, type InsightRating } from './insights-api';
import { METRIC_TEXTS } from './metrics';

/**
 * Typed as a record over the enum, so a new rating does not compile until it has a label and a
 * tone here.
 */
const RATINGS: Record<InsightRating, { label: string; tone: StatusTone }> = {
  bad: { label: 'mobile.insights.rating.bad', tone: 'danger' },
  good: { label: 'mobile.insights.rating.good', tone: 'info' },
  excellent: { label: 'mobile.insights.rating.excellent', tone: 'success' },
};

/** Steps through indicators one at a time: value, rating, what it means and how it has developed. */
@Component({
  selector: 'pla-indicator-pager',
  imports: [InsightValuePipe, PlaCharts, PlaSharedModule, ZuvBadge, ZuvPaginator],
  template: `
    <zuv-paginator
      rowsPerPage="1"
      [rowsOptions]="[1]"
      [totalItems]="indicators().length"
      [hasRowCount]="false"
      [hasPageSelection]="false"
      [hasStartEndButtons]="false"
      (zuvPageChanged)="index.set($event.detail.pageInfo.currentPage - 1)" />
    @if (shown(); as shown) {
      @let name = metricTexts[shown.metric].name | translate;
      <div class="pla-surface pla-padded summary" aria-live="polite">
        <pla-figure [label]="name">{{ shown.value | insightValue: shown.metric }}</pla-figure>
        @if (shown.rating && ratings[shown.rating]; as rating) {
          <pla-status [tone]="rating.tone">{{ rating.label | translate }}</pla-status>
        }
        @if (shown.text; as text) {
          <zuv-badge icon="bulb-sharp">{{ text.insightId | translate: textValues() }}</zuv-badge>
        }
      </div>
      <div class="pla-surface pla-padded">
        <pla-historical-line
          showXAxisLabel
          [showLegend]="false"
          [xAxisLabel]="'mobile.insights.month' | translate"
          [graphData]="[{ name, series: history() }]"
          [dataState]="dataState" />
      </div>
    }
  `,
  styles: `
    zuv-paginator {
      margin: var(--zuv_ref_spacing_08) var(--pla-gap) 0;
    }
    .summary {
      --pla-figure-size: 2rem;
      display: grid;
      justify-items: center;
      gap: var(--zuv_ref_spacing_08);
    }
    zuv-badge {
      white-space: normal;
    }
  `,
})
export class IndicatorPagerComponent {
  readonly indicators = input.required<Indicator[]>();
  /**
   * A model, so a parent can read the position or set it. It keeps its value when `indicators`
   * changes.
   */
  readonly index = model(0);

  /** The pager is shown only once its data has been loaded. */
  protected readonly dataState = InsightDataState.Success;
  protected readonly ratings = RATINGS;
  protected readonly metricTexts = METRIC_TEXTS;
  /**
   * With three indicators, page 3 sets `index` to 2 and `at(2)` gives the last one. An index past
   * the end, or an empty list, gives undefined, and the template then leaves out both surfaces.
   */
  protected readonly shown = computed(() => this.indicators().at(this.index()));
  /**
   * Turns the months into chart points in the order they come in, and gives an empty series while
   * no indicator is shown.
   */
  protected readonly history = computed(
    () => this.shown()?.history.map(({ date, value }) => ({ name: localDay(date), value })) ?? [],
  );
  protected readonly textValues = computed(() => {
    // Fills the placeholders by position: the values 12 and 'Sales' become `value1` 12, `value2`
    // 'Sales' and `value3` null. Values after the third are dropped.
    const [value1, value2 = null, value3 = null] = this.shown()?.text?.values ?? [];
    return { value1, value2, value3 };
  });
}
