/*
 * Computes everything a line chart draws in one signal, `chart`, which is null when there are no
 * finite values. It first drops unusable points, then settles the range of both axes, and from
 * these builds `xOf` and `yOf`, which turn data into percentages. Ticks, dots, paths and spoken
 * descriptions all go through these functions, so they share one scale. Bounds given as inputs
 * take precedence over those found in the data.
 */
import { Component, booleanAttribute, computed, inject, input } from '@angular/core';
import { LanguageService, TranslatePipe } from '@frame/language';
import { dateFormatter } from '../formats/formatters';
import { LabelledPipe } from '../formats/labelled.pipe';
import { ListPlaceholderComponent } from '../list/list-placeholder.component';
import { ListSpinnerComponent } from '../list/list-spinner.component';
import { COLOR_SCHEME, colorAt } from './chart-data';
import { LegendRowComponent } from './legend-row.component';

/** Dates and numbers are placed to scale; texts are spaced evenly. */
type LineX = Date | number | string;

interface LineSeries {
  name: string;
  series: readonly { name: LineX; value: number }[];
}

/**
 * With 10 positions, every third one is labelled, which gives four ticks; with 5, every second,
 * which gives three.
 */
const MOST_X_TICKS = 4;

/** Round values, about four steps apart, from below `min` to above `max`. */
function ticksBetween(min: number, max: number): number[] {
  // For equal bounds the size of the value stands in for the range, or 1 if it is zero, because
  // the logarithm below needs a positive number.
  const rough = (max - min || Math.abs(max) || 1) / 4;
  const power = 10 ** Math.floor(Math.log10(rough));
  // From 0 to 87, `rough` is 21.75 and `power` 10. The factor 2 gives only 20, so the step is 50
  // and the ticks are 0, 50 and 100.
  const step = power * ([1, 2, 5].find(factor => factor * power >= rough) ?? 10);
  const first = Math.floor(min / step);
  // One more tick than steps, and at least two: 0 to 0 gives 0 and 0.5.
  const count = Math.max(Math.ceil(max / step) - first, 1) + 1;
  // Rounding to 12 digits removes floating-point noise, such as 0.30000000000000004 for three
  // steps of 0.1.
  return Array.from({ length: count }, (_, index) => Number(((first + index) * step).toPrecision(12)));
}

/**
 * A line chart of values over time. Positions are percentages, so it fits any width while its texts keep their size.
 */
@Component({
  selector: 'pla-historical-line, pla-line-chart',
  imports: [LegendRowComponent, ListPlaceholderComponent, ListSpinnerComponent, TranslatePipe],
  templateUrl: './line-chart.component.html',
  styleUrls: ['./legend.css', './line-chart.component.css'],
})
export class LineChartComponent {
  private readonly languages = inject(LanguageService);
  private readonly labelled = inject(LabelledPipe);

  readonly graphData = input<readonly LineSeries[] | null>();
  /** "initial" and "fetching" show a spinner, "error" shows an error message. */
  readonly dataState = input<string | null>();
  readonly graphDimension = input<readonly [width: number, height: number]>();
  readonly colorScheme = input(COLOR_SCHEME);
  /** Shades the area below each line. */
  readonly gradient = input(false, { transform: booleanAttribute });
  readonly showXAxis = input(true, { transform: booleanAttribute });
  readonly showYAxis = input(true, { transform: booleanAttribute });
  /** By default, there is a legend if there is more than one line. */
  readonly showLegend = input<boolean>();
  readonly showXAxisLabel = input(false, { transform: booleanAttribute });
  readonly showYAxisLabel = input(false, { transform: booleanAttribute });
  readonly tooltipDisabled = input(false, { transform: booleanAttribute });
  readonly xAxisLabel = input<string | null>();
  readonly yAxisLabel = input<string | null>();
  readonly xScaleMin = input<Date | number>();
  readonly xScaleMax = input<Date | number>();
  readonly yScaleMin = input<number>();
  readonly yScaleMax = input<number>();

  protected readonly chart = computed(() => {
    // A line that loses all its points stays in the list, so that the later lines keep their
    // colours.
    const data = (this.graphData() ?? []).map(line => ({
      ...line,
      series: line.series.filter(({ value }) => Number.isFinite(value)),
    }));
    const points = data.flatMap(({ series }) => series);
    if (!points.length) return null;

    // Texts are numbered by first appearance across all lines, and these numbers serve as their
    // positions on the axis.
    const texts = [...new Set(points.map(({ name }) => name))];
    const numberOf = (x: LineX) => (typeof x === 'string' ? texts.indexOf(x) : Number(x));
    // Keyed by number because two `Date` objects for the same moment are different keys to a `Set`
    // or `Map`.
    const xs = [...new Map(points.map(({ name }) => [numberOf(name), name]))].sort(([a], [b]) => a - b);
    const [left, right] = [Number(this.xScaleMin() ?? xs[0][0]), Number(this.xScaleMax() ?? xs.at(-1)![0])];
    const isInRange = ({ name }: { name: LineX }) => numberOf(name) >= left && numberOf(name) <= right;
    // Only points within the horizontal range decide the vertical scale. If none lies within it,
    // all points do, since `Math.max` of nothing is -Infinity.
    const values = (points.some(isInRange) ? points.filter(isInRange) : points).map(({ value }) => value);
    // Unless `yScaleMin` is set, the scale includes zero, even if all values are far above it.
    const ticks = ticksBetween(this.yScaleMin() ?? Math.min(0, ...values), this.yScaleMax() ?? Math.max(...values));
    // A given bound is used exactly, without rounding to a tick: with a `yScaleMax` of 87, the
    // tick at 100 is filtered out below.
    const [bottom, top] = [this.yScaleMin() ?? ticks[0], this.yScaleMax() ?? ticks.at(-1)!];
    // A single position has no range to divide by and goes in the middle.
    const xOf = (x: LineX) => (right === left ? 50 : (100 * (numberOf(x) - left)) / (right - left));
    // Measured from the top, as in SVG: on a scale from 0 to 100, the value 25 is at 75.
    const yOf = (value: number) => (top === bottom ? 50 : (100 * (top - value)) / (top - bottom));

    const language = this.languages.getCurrentLanguage();
    // In milliseconds: dates spanning more than 120 days are labelled with month and year, shorter
    // spans with month and day.
    const isLong = right - left > 120 * 24 * 60 * 60 * 1000;
    const textOf = (x: LineX) =>
      x instanceof Date
        ? dateFormatter(
            language,
            isLong ? { month: 'short', year: 'numeric' } : { month: 'short', day: 'numeric' },
          ).format(x)
        : String(x);
    const shownXs = xs.filter(([, name]) => isInRange({ name }));
    // Rounded up to stay within the maximum. The filter for `xTicks` counts back from the end, so
    // the last position gets a label.
    const everyNth = Math.ceil(shownXs.length / MOST_X_TICKS);

    return {
      yTicks: ticks
        .filter(tick => tick >= bottom && tick <= top)
        .map(tick => ({
          y: yOf(tick),
          text: tick.toLocaleString(language, { notation: 'compact', maximumFractionDigits: 2 }),
        })),
      xTicks: shownXs
        .filter((_, index) => (shownXs.length - 1 - index) % everyNth === 0)
        .map(([, x]) => ({ x: xOf(x), text: textOf(x) })),
      lines: data.map(({ name, series }, index) => {
        // Sorted because the path joins the dots in this order, and a series may arrive unsorted.
        const dots = series
          .map(({ name: x, value }) => ({
            x: xOf(x),
            y: yOf(value),
            text: this.labelled.transform(textOf(x), value.toLocaleString(language)),
          }))
          .sort((a, b) => a.x - b.x);
        const shownDots = dots.filter(({ x, y }) => Math.min(x, y) >= 0 && Math.max(x, y) <= 100);
        // Includes the dots outside the scale, so that a line runs on to the edge instead of
        // ending at its last visible dot.
        const path = dots.map(({ x, y }) => `${x},${y}`).join(' ');
        return {
          name,
          dots: shownDots,
          path,
          /** Whether a part of the line is outside the scale. */
          isCut: shownDots.length < dots.length,
          area: dots.length ? `${dots[0].x},100 ${path} ${dots.at(-1)!.x},100` : '',
          color: colorAt(this.colorScheme(), index),
          description: `${name}. ${dots.map(({ text }) => text).join(', ')}`,
        };
      }),
    };
  });
}
