/*
 * Turns lists of values into stacked horizontal bars drawn with SVG. `sharesOf` gives the start
 * and size of a value as fractions, `bars` adds its colour and texts, and the template writes the
 * fractions as percentages, so the bar fits any width. The same parts feed the legend, which keeps
 * its colours in step with the bar.
 */
import { Component, computed, input } from '@angular/core';
import { COLOR_SCHEME, colorAt, nameOf, sharesOf, type ChartDatum, type ValueFormat } from './chart-data';
import { LegendRowComponent } from './legend-row.component';

/** One bar for each series, divided by its values, and a legend. */
@Component({
  selector: 'pla-bar-chart',
  imports: [LegendRowComponent],
  host: { '[attr.title]': 'null' },
  template: `
    @for (parts of bars(); track $index) {
      <svg role="img" [attr.aria-hidden]="!title() || null">
        @if (title()) {
          <svg:title>{{ title() }}</svg:title>
        }
        @if (desc()) {
          <svg:desc>{{ desc() }}</svg:desc>
        }
        @for (part of parts; track $index) {
          <rect
            height="100%"
            [attr.x]="part.start * 100 + '%'"
            [attr.width]="part.share * 100 + '%'"
            [style.fill]="part.color" />
        }
      </svg>
      <div class="legend" role="list">
        @for (part of parts; track $index) {
          <pla-legend-row role="listitem" [color]="part.color" [label]="part.label" [subLabel]="part.subLabel" />
        }
      </div>
    }
  `,
  styleUrl: './legend.css',
  styles: `
    svg {
      display: block;
      width: 100%;
      height: 1.25rem;
      border-radius: var(--zuv_ref_radius_full);
      background: var(--zuv_sys_color_surface_lightDarker);
    }

    .legend:not(:last-child) {
      margin-bottom: var(--zuv_ref_spacing_24);
    }
  `,
})
export class BarChartComponent {
  /**
   * Null draws nothing, while an empty series still draws the bar's background.
   */
  readonly data = input<readonly (readonly ChartDatum[])[] | null>();
  /** For screen readers. */
  readonly title = input<string | null>();
  readonly desc = input<string | null>();
  readonly subLabelFormatting = input<ValueFormat>(String);
  /**
   * Colours repeat when a series is longer than the scheme: with the default eight, the ninth
   * value gets the first colour again.
   */
  readonly scheme = input(COLOR_SCHEME);

  /**
   * Values 1 and 3 become a part from 0 % to 25 % and one from 25 % to 100 %. A value of zero or
   * less has no width but keeps its legend row. `sharesOf` preserves order and length, so `index`
   * finds the matching datum.
   */
  protected readonly bars = computed(() =>
    (this.data() ?? []).map(series =>
      sharesOf(series).map((place, index) => ({
        ...place,
        color: colorAt(this.scheme(), index),
        label: nameOf(series[index]),
        subLabel: series[index].subLabel ?? this.subLabelFormatting()(series[index].value),
      })),
    ),
  );
}
