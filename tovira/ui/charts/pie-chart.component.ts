/*
 * Draws a pie or doughnut from values, with optional labels on both sides. `ring` fixes the
 * circle's geometry, `slices` converts the shares from `sharesOf` into lengths along that circle,
 * and `labelled` places the texts without overlap. The view box depends on those placed labels,
 * because a crowded side needs more room below. The accessible description is built from the same
 * slices.
 */
import { Component, booleanAttribute, computed, inject, input } from '@angular/core';
import { LabelledPipe } from '../formats/labelled.pipe';
import { COLOR_SCHEME, colorAt, nameOf, sharesOf, type ChartDatum, type ValueFormat } from './chart-data';
import { PieLabelComponent, pointAt, type Point } from './pie-label.component';

/**
 * In units of the view box, not pixels; the drawing scales with the width it gets.
 */
const RADIUS = 70;
const LABEL_RADIUS = RADIUS * 1.5;
/**
 * The least vertical distance between the centres of two labels on the same side.
 */
const LABEL_HEIGHT = 28;

/** Slices are dashes in a circle's stroke, so that a single slice of 100 % needs no special case. */
@Component({
  selector: 'pla-pie-chart',
  imports: [PieLabelComponent],
  template: `
    <svg
      role="img"
      [attr.aria-label]="description()"
      [attr.viewBox]="viewBox()"
      [style.max-width.px]="view()?.[0] ?? (labels() ? 440 : 200)">
      <circle class="track" [attr.r]="ring().radius" [attr.stroke-width]="ring().width" />
      @for (slice of slices(); track $index) {
        <circle
          class="slice"
          transform="rotate(-90)"
          [attr.r]="ring().radius"
          [attr.stroke-width]="ring().width"
          [attr.stroke-dasharray]="slice.length + ' ' + ring().length"
          [attr.stroke-dashoffset]="-slice.start"
          [style.stroke]="slice.color">
          @if (!tooltipDisabled()) {
            <svg:title>{{ slice.text }}</svg:title>
          }
        </circle>
      }
      @for (slice of labelled(); track $index) {
        <g
          pla-charts-pie-label
          [label]="slice.label"
          [subLabel]="slice.subLabel"
          [color]="slice.color"
          [angle]="slice.angle"
          [radius]="radius"
          [position]="slice.position" />
      }
    </svg>
  `,
  styles: `
    :host,
    svg {
      display: block;
      margin-inline: auto;
    }

    circle {
      fill: none;
    }

    .track {
      stroke: var(--zuv_sys_color_surface_lightDarker);
    }
  `,
})
export class PieChartComponent {
  private readonly labelledText = inject(LabelledPipe);

  readonly results = input<readonly ChartDatum[]>([]);
  readonly doughnut = input(false, { transform: booleanAttribute });
  /** The width of a doughnut's ring, as a fraction of the radius. */
  readonly arcWidth = input(0.25);
  /**
   * The width limits how wide the drawing gets; without it, the limit is 440 px with labels and
   * 200 px without.
   */
  readonly view = input<readonly [width: number, height: number]>();
  readonly labels = input(false, { transform: booleanAttribute });
  readonly maxLabelLength = input(10);
  readonly subLabelFormatting = input<ValueFormat>(String);
  readonly scheme = input(COLOR_SCHEME);
  readonly tooltipDisabled = input(false, { transform: booleanAttribute });

  protected readonly radius = RADIUS;
  /**
   * A stroke lies half on each side of its circle, so the circle is drawn half a width inside
   * `RADIUS`. A doughnut with an `arcWidth` of 0.5 has width 35 and radius 52.5, covering 35 to
   * 70; a full pie has width 70 and radius 35, covering 0 to 70.
   */
  protected readonly ring = computed(() => {
    const width = RADIUS * (this.doughnut() ? this.arcWidth() : 1);
    const radius = RADIUS - width / 2;
    return { width, radius, length: 2 * Math.PI * radius };
  });

  /**
   * Lengths are in units along the ring, while `angle` is the middle of the slice in radians,
   * clockwise from the top. A slice covering the second half has the angle 1.5π and points left.
   */
  protected readonly slices = computed(() => {
    const { length } = this.ring();
    return sharesOf(this.results()).map(({ start, share }, index) => {
      const datum = this.results()[index];
      const name = nameOf(datum);
      const subLabel = datum.subLabel ?? this.subLabelFormatting()(datum.value);
      // At most half of the slice is given up for the gap, so that a tiny one stays visible. A
      // slice of 100 % has no neighbour and closes the ring.
      const gap = share < 1 ? Math.min(1, (share * length) / 2) : 0;
      return {
        share,
        name,
        subLabel,
        text: this.labelledText.transform(name, subLabel),
        color: colorAt(this.scheme(), index),
        start: start * length,
        length: share * length - gap,
        angle: (start + share / 2) * 2 * Math.PI,
      };
    });
  });

  /** The labels of each side from the top, each pushed below the one before it. */
  protected readonly labelled = computed(() => {
    if (!this.labels()) return [];
    const most = this.maxLabelLength();
    // The position of the last label on the left and on the right. -Infinity lets the first label
    // of a side keep its natural height.
    const lowest = [-Infinity, -Infinity];
    // A larger cosine is higher up, so this order runs from top to bottom. `filter` returns a new
    // array, which keeps `sort` from reordering the cached slices.
    return this.slices()
      .filter(({ share }) => share > 0)
      .sort((a, b) => Math.cos(b.angle) - Math.cos(a.angle))
      .map(slice => {
        const side = slice.angle < Math.PI ? 1 : 0;
        // If two labels on one side belong at 10 and 20, the second moves to 38.
        const y = (lowest[side] = Math.max(pointAt(slice.angle, RADIUS * 1.25)[1], lowest[side] + LABEL_HEIGHT));
        const position: Point = [side ? LABEL_RADIUS : -LABEL_RADIUS, y];
        // Only the label is shortened; the tooltip and the description keep the full name.
        return { ...slice, position, label: slice.name.length > most ? `${slice.name.slice(0, most)}...` : slice.name };
      });
  });

  /**
   * Labels widen the box to 400 units. Its lower edge is at least `LABEL_RADIUS`, or 105, and
   * follows the lowest label: one centred at 120 ends at 134, which makes the box 239 high.
   */
  protected readonly viewBox = computed(() => {
    if (!this.labels()) return `${-RADIUS} ${-RADIUS} ${2 * RADIUS} ${2 * RADIUS}`;
    const bottom = Math.max(LABEL_RADIUS, ...this.labelled().map(({ position }) => position[1] + LABEL_HEIGHT / 2));
    return `-200 ${-LABEL_RADIUS} 400 ${LABEL_RADIUS + bottom}`;
  });

  protected readonly description = computed(() =>
    this.slices()
      .map(({ text }) => text)
      .join(', '),
  );
}
