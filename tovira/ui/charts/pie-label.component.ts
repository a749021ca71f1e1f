import { Component, computed, input } from '@angular/core';

export type Point = readonly [x: number, y: number];

/** Angles run clockwise from the top. */
export const pointAt = (angle: number, radius: number): Point => [Math.sin(angle) * radius, -Math.cos(angle) * radius];

/** The line from a slice to its label. It has an elbow unless that would be too close to the label. */
function labelLine(inner: Point, label: Point): string {
  const scale = label[1] === 0 || inner[1] === 0 ? 1 : label[1] / inner[1];
  const elbow = [scale * inner[0], scale * inner[1]];
  const isNear = Math.hypot(elbow[0] - label[0], elbow[1] - label[1]) < 50;
  return isNear ? `M${inner}L${label}` : `M${inner}L${elbow}L${label}`;
}

/** The two lines of text beside a slice. */
@Component({
  selector: 'g[pla-charts-pie-label]',
  template: `
    @let x = place()[0];
    <svg:g
      [attr.transform]="'translate(' + (x < 0 ? x - 4 : x + 4) + ',' + place()[1] + ')'"
      [attr.text-anchor]="x < 0 ? 'end' : 'start'">
      <svg:text class="pie-sublabel" dy="-0.1em">{{ subLabel() }}</svg:text>
      <svg:text class="pie-label" dy="0.9em">{{ label() }}</svg:text>
    </svg:g>
    <svg:path class="pie-label-line" fill="none" [style.stroke]="color()" [attr.d]="line()" />
  `,
  styles: `
    text {
      fill: currentColor;
      font-size: 12px;
    }

    .pie-sublabel {
      font-weight: 600;
    }
  `,
})
export class PieLabelComponent {
  readonly label = input('');
  readonly subLabel = input('');
  readonly color = input<string>();
  /** The middle of the slice. */
  readonly angle = input.required<number>();
  readonly radius = input.required<number>();
  readonly position = input.required<Point>();

  /** Places the label closer to the middle, to fit the width of a phone. */
  protected readonly place = computed<Point>(() => [this.position()[0] / 1.25, this.position()[1]]);
  protected readonly line = computed(() => labelLine(pointAt(this.angle(), this.radius()), this.place()));
}
