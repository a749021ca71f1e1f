/*
 * Draws one entry of a chart's legend: a rounded square in the given colour, and beside it the
 * label above the sublabel. The host sets no role itself, so the charts that use it add
 * `role="listitem"`.
 */
import { Component, input } from '@angular/core';

@Component({
  selector: 'pla-legend-row',
  template: `
    <svg viewBox="0 0 14 14" aria-hidden="true"><rect width="14" height="14" rx="4" [style.fill]="color()" /></svg>
    <div>
      <strong data-automation="legend-label">{{ label() }}</strong>
      <span data-automation="legend-sublabel">{{ subLabel() }}</span>
    </div>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: 0.625rem;
      min-width: 0;
    }

    svg {
      flex: none;
      width: 0.875rem;
    }

    div {
      display: grid;
      font-size: 0.875rem;
      text-align: start;
      overflow-wrap: anywhere;
    }

    span {
      font-variant-numeric: tabular-nums;
    }
  `,
})
export class LegendRowComponent {
  /**
   * Any CSS colour, including a `var(...)` like those in `COLOR_SCHEME`.
   */
  readonly color = input<string>();
  readonly label = input<string | null>();
  readonly subLabel = input<string | null>();
}
