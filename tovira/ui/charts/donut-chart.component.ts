import { Component, booleanAttribute, computed, input, linkedSignal } from '@angular/core';
import { COLOR_SCHEME, colorAt, nameOf, type ChartDatum, type ValueFormat } from './chart-data';
import { LegendRowComponent } from './legend-row.component';
import { PieChartComponent } from './pie-chart.component';

type Results = readonly ChartDatum[] | null | undefined;

/**
 * A doughnut chart with a legend. The text for a slice is its `subLabel`, or else its value formatted by
 * `subLabelFormatting`.
 */
@Component({
  selector: 'pla-donut-chart',
  imports: [LegendRowComponent, PieChartComponent],
  template: `
    <pla-pie-chart
      doughnut
      [attr.aria-hidden]="legend() || null"
      [results]="drawn()"
      [arcWidth]="0.5"
      [maxLabelLength]="16"
      [view]="view()"
      [labels]="labels()"
      [scheme]="scheme()"
      [subLabelFormatting]="subLabelFormatting()"
      [tooltipDisabled]="tooltipDisabled()" />
    @if (legend()) {
      <div class="legend" role="list" [class.inactive]="active() === false">
        @for (datum of drawn(); track $index) {
          <pla-legend-row
            role="listitem"
            [color]="colorAt(scheme(), $index)"
            [label]="nameOf(datum)"
            [subLabel]="datum.subLabel ?? subLabelFormatting()(datum.value)" />
        }
      </div>
    }
  `,
  styleUrl: './legend.css',
})
export class DonutChartComponent {
  /** If the list is missing or empty, the chart keeps showing the previous values. */
  readonly results = input<Results>();
  /** Set to false on slides that aren't visible. */
  readonly active = input<boolean | null>();
  readonly labels = input(false, { transform: booleanAttribute });
  readonly legend = input(false, { transform: booleanAttribute });
  readonly subLabelFormatting = input<ValueFormat>(String);
  /** Leaves out values that aren't above zero. */
  readonly sanitizeValues = input(true, { transform: booleanAttribute });
  readonly tooltipDisabled = input(false, { transform: booleanAttribute });
  readonly scheme = input(COLOR_SCHEME);
  readonly view = input<readonly [width: number, height: number]>();

  private readonly kept = linkedSignal<Results, readonly ChartDatum[]>({
    source: this.results,
    computation: (results, previous) => (results?.length ? results : (previous?.value ?? [])),
  });
  protected readonly drawn = computed(() => this.kept().filter(({ value }) => !this.sanitizeValues() || value > 0));
  protected readonly colorAt = colorAt;
  protected readonly nameOf = nameOf;
}
