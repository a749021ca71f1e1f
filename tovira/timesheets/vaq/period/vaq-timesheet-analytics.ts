/*
 * Draws a period's time as doughnuts on slides, for one employee or for a team. The two form
 * components gather totals, entry details and metrics from the store and pass them as inputs to
 * the shared slides component, which turns them into charts through the slice service. The chosen
 * labor metric and the active slide are local to the slides component. Choosing another metric
 * recalculates the labor slices from the same details, without a new request.
 */
import { Component, computed, effect, inject, input, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl } from '@angular/forms';
import { ZuvCarousel, ZuvSlide } from '@bindings/generated/elements';
import { Store } from '@ngrx/store';
import type { VaqLaborMetric, VaqLaborMetricData, VaqWorkDetail } from '@tovira/time/vaq';
import { PlaCharts, PlaForms, PlaSharedModule } from '@tovira/ui';
import { SelectorMode } from '@tovira/ui/option-selector';
import { injectEmployeeName } from '../core/employee-name';
import { totalsBy } from '../core/totals';
import { VaqHelperService } from '../core/vaq-helper.service';
import * as Select from '../core/vaq-timesheet.selectors';
import { VaqChartSlices, type ChartSlice } from './chart-slices';

/** The slides of both views. Without `payTypeCharts` there is no slide for pay types. */
@Component({
  selector: 'vaq-analytics-slides',
  imports: [PlaCharts, PlaForms, PlaSharedModule, ZuvCarousel, ZuvSlide],
  template: `
    <zuv-carousel #carousel pager navButtons alignNavBottom (zuvSlideWillChange)="follow(carousel)">
      @for (slide of slides(); track slide.title; let index = $index) {
        <zuv-slide>
          <div>
            <h2>{{ slide.title | translate }}</h2>
            @if ($last && labor().showLaborMetricSelector) {
              <pla-form-item>
                <pla-select
                  [formControl]="selectedLaborMetric"
                  [label]="'vaq.ta.domain.laborMetric.entity' | translate"
                  [config]="metricOptions()" />
              </pla-form-item>
            }
            @for (results of slide.charts; track $index) {
              <pla-donut-chart
                legend
                tooltipDisabled
                [results]="results"
                [active]="isSlideActive(index)"
                [subLabelFormatting]="charts.donutSubLabelFormatting" />
            } @empty {
              <pla-list-placeholder icon="stats-chart-sharp">{{
                'vaq.ta.page.employee.timesheet.summary.noDataAvailable' | translate
              }}</pla-list-placeholder>
            }
          </div>
        </zuv-slide>
      }
    </zuv-carousel>
  `,
  styles: `
    :host {
      display: block;
    }
    div {
      align-self: start;
      width: 100%;
      padding-inline: var(--zuv_ref_spacing_02);
      text-align: start;
    }
    h2 {
      margin: 0 0 var(--pla-gap);
      font-size: 1.125rem;
      font-weight: 600;
    }
  `,
})
export class VaqAnalyticsSlidesComponent {
  readonly timeCodeTotals = input.required<readonly ChartSlice[]>();
  /**
   * Undefined and empty differ: undefined removes the slide, while charts without slices leave it
   * in place with the placeholder for missing data.
   */
  readonly payTypeCharts = input<ChartSlice[][]>();
  readonly details = input.required<readonly VaqWorkDetail[]>();
  /**
   * Choices by metric code. They limit the labor doughnut to the selected metric, because the
   * totals from the details cover the choices of all metrics together.
   */
  readonly choices = input<VaqLaborMetricData['choices']>();
  readonly laborMetrics = input.required<readonly VaqLaborMetric[]>();

  protected readonly charts = inject(VaqChartSlices);
  /** The code of the metric. */
  protected readonly selectedLaborMetric = new FormControl('', { nonNullable: true });
  private readonly selectedLaborMetric$ = this.selectedLaborMetric.valueChanges;
  /**
   * Undefined until the control first changes, as valueChanges does not emit the initial value.
   * toSignal subscribes at once, so the value set later by the effect in the constructor is not
   * missed.
   */
  private readonly selectedCode = toSignal(this.selectedLaborMetric$);
  /**
   * Starts with the first slide, whose charts are therefore active before the carousel has
   * reported a change.
   */
  private readonly activeIndex = signal(0);

  /**
   * Slices are built per choice, so metrics with another type of value cannot be charted and are
   * not offered.
   */
  private readonly chartable = computed(() =>
    this.laborMetrics().filter(({ valueTypeNameKey }) => valueTypeNameKey === 'domain.laborMetric.valueType.choice'),
  );
  protected readonly metricOptions = computed(() => ({
    mode: SelectorMode.SINGLE_SELECT,
    options: this.chartable().map(({ code, nameKey }) => ({
      value: code,
      label: { translationKey: `vaq.ta.${nameKey}` },
    })),
  }));
  /**
   * Calculated once for the slide and the selector, and again when the details, the choices or the
   * selected code change.
   */
  protected readonly labor = computed(() =>
    this.charts.getLaborMetricChartsData(this.details(), this.choices(), this.selectedCode()),
  );
  /** A doughnut without slices would keep its old ones, so it is left out. */
  protected readonly slides = computed(() =>
    [
      {
        title: 'vaq.ta.page.employee.timesheet.analytics.timeCodes',
        charts: [this.charts.slicesOf(this.timeCodeTotals())],
      },
      { title: 'vaq.ta.page.employee.timesheet.analytics.payTypes', charts: this.payTypeCharts() },
      { title: 'vaq.ta.page.employee.timesheet.analytics.laborMetrics', charts: [this.labor().slices] },
    ].flatMap(({ title, charts }) => (charts ? { title, charts: charts.filter(slices => slices.length) } : [])),
  );

  constructor() {
    // The metrics may arrive after the component is created, so the first one is selected as soon
    // as there is one. The control's value is not a signal: the effect runs again when the metrics
    // change, not when the user chooses, and it leaves an existing choice alone.
    effect(() => {
      const first = this.chartable().at(0);
      if (first && !this.selectedLaborMetric.value) this.selectedLaborMetric.setValue(first.code);
    });
  }

  /**
   * The index is the slide's position in slides(), so it shifts when the pay type slide is left
   * out: labor metrics are at 2 with it and at 1 without it.
   */
  protected isSlideActive(index: number): boolean {
    return this.activeIndex() === index;
  }

  protected async follow(carousel: ZuvCarousel): Promise<void> {
    // The carousel answers with a promise, so the index changes shortly after the event and the
    // previous slide stays active until then.
    this.activeIndex.set(await carousel.getActiveIndex());
  }
}

/** One employee's period in charts. */
@Component({
  selector: 'vaq-timesheet-analytics',
  imports: [PlaForms, PlaSharedModule, VaqAnalyticsSlidesComponent],
  template: `
    <pla-form
      hideSubmitButton
      [displayFormActions]="false"
      [title]="'vaq.ta.page.employee.timesheet.analytics' | translate"
      [subtitle]="[employeeName(), period() | plaDateRange]">
      <vaq-analytics-slides
        [timeCodeTotals]="timeCodeTotals()"
        [payTypeCharts]="payTypeCharts()"
        [details]="details()"
        [choices]="choices()"
        [laborMetrics]="laborMetrics()" />
    </pla-form>
  `,
})
export class VaqTimesheetAnalyticsComponent {
  private readonly store = inject(Store);
  private readonly charts = inject(VaqChartSlices);
  private readonly summary = this.store.selectSignal(Select.selectMinutesSummary);
  private readonly payTypes = this.store.selectSignal(Select.selectPayTypeSummaries);
  /**
   * Holds the labor metric settings from which the metrics to offer are taken.
   */
  private readonly configGroup = this.store.selectSignal(Select.selectConfigGroup);
  protected readonly employeeName = injectEmployeeName();

  protected readonly period = this.store.selectSignal(Select.selectPeriod);
  protected readonly timeCodeTotals = this.store.selectSignal(Select.selectTimeCodeTotals);
  protected readonly details = this.store.selectSignal(Select.selectDetails);
  protected readonly choices = this.store.selectSignal(Select.selectLaborMetricChoices);
  /**
   * Gives two groups, paid against unpaid and then the pay types, so the slide shows up to two
   * doughnuts. With 2400 paid and 0 unpaid minutes the first has a single slice, and a group
   * without time is left out.
   */
  protected readonly payTypeCharts = computed(() => this.charts.getPayTypeChartData([this.summary(), this.payTypes()]));
  /**
   * The list is empty until the configuration is there. The effect in the slides component then
   * selects its first metric.
   */
  protected readonly laborMetrics = computed(
    () => this.configGroup()?.laborMetricSettings.map(({ laborMetric }) => laborMetric) ?? [],
  );
}

/** A team's period in charts. */
@Component({
  selector: 'vaq-timesheet-charts',
  imports: [PlaForms, PlaSharedModule, VaqAnalyticsSlidesComponent],
  template: `
    <pla-form
      hideSubmitButton
      [displayFormActions]="false"
      [title]="'vaq.ta.page.employee.timesheet.analytics' | translate"
      [subtitle]="team() | plaDateRange">
      <vaq-analytics-slides
        [timeCodeTotals]="timeCodeTotals()"
        [details]="details()"
        [choices]="team()?.laborMetricChoices"
        [laborMetrics]="laborMetrics() ?? []" />
    </pla-form>
  `,
})
export class VaqTimesheetChartsComponent {
  /**
   * Supplies the details and the choices. No pay type charts are passed for a team, so its
   * carousel has two slides.
   */
  protected readonly team = inject(Store).selectSignal(Select.selectTeamTimesheet);
  protected readonly laborMetrics = inject(Store).selectSignal(Select.selectAllLaborMetrics);
  /**
   * The empty list keeps the required input valid while the team's data is missing, and the slides
   * then show their placeholder.
   */
  protected readonly details = computed(() => this.team()?.details ?? []);
  /**
   * Summed here from the team's details, whereas the employee's form reads finished totals from
   * the store.
   */
  protected readonly timeCodeTotals = computed(() => totalsBy('timeCode', this.details()));

  constructor() {
    // Requests the metrics that selectAllLaborMetrics reads. No persona is passed here, unlike in
    // the header's call before it opens the changes.
    inject(VaqHelperService).VaqApiLoadAllLaborMetrics();
  }
}
