/*
 * Stacks a label, the projected number and an optional caption in a centred column. The number's
 * size depends on the screen width, the text size and `--pla-figure-size`. At the default of
 * 1.375rem both bounds of the clamp are equal, so the correction for large text affects just sizes
 * above 1.5rem.
 */
import { Component, input } from '@angular/core';

/** The most important number on a page, in large type, with a label above and a note below. */
@Component({
  selector: 'pla-figure',
  template: `
    <span>{{ label() }}</span>
    <strong><ng-content /></strong>
    @if (caption()) {
      <span>{{ caption() }}</span>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      gap: var(--zuv_ref_spacing_02);
      padding: 12px var(--zuv_ref_spacing_08);
      text-align: center;
      overflow-wrap: anywhere;
    }

    span {
      color: var(--pla-quiet);
      font-size: 0.875rem;
    }

    /* In columns, the numbers are on one line, even if only one label needs a second line. */
    span:first-child {
      flex: auto;
    }

    strong {
      /*
       * "ch" grows with the phone's text size. Figures that are large already grow less, because a number that breaks
       * across lines is easily misread.
       */
      --size: var(--pla-figure-size, 1.375rem);

      font-size: min(16vw, clamp(min(var(--size), 1.5rem), var(--size) - 2.5 * (1ch - 0.57rem), var(--size)));
      font-variant-numeric: tabular-nums;
      font-weight: 600;
      line-height: 1.25;
      /* Breaks the text into "66 Std." and "0 Min.", not "66 Std. 0" and "Min.". */
      text-wrap: balance;
      /* Breaks an amount only if it is wider than the screen. */
      overflow-wrap: break-word;
    }
  `,
})
export class FigureComponent {
  /**
   * Its element is rendered even without a text, because this first child takes up the spare
   * height and so keeps the numbers of adjacent columns level.
   */
  readonly label = input<string | null>();
  /**
   * If empty, the element is left out, so the column adds no gap below the number.
   */
  readonly caption = input<string | null>();
}
