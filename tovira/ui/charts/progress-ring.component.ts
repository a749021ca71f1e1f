/*
 * Draws a percentage as an arc over a full circle, with the number and a label as text in the
 * middle. The same input feeds two computed values: a clamped one that sets the length of the arc,
 * and an unclamped one that becomes the text. The SVG is hidden from screen readers, so they get
 * the percentage from the text alone.
 */
import { Component, booleanAttribute, computed, inject, input } from '@angular/core';
import { LanguageService } from '@frame/language';

/** A percentage as a ring, with the number and a word inside. To make it tappable, put it inside a button. */
@Component({
  selector: 'pla-charts-progress-ring',
  template: `
    <svg viewBox="-50 -50 100 100" aria-hidden="true">
      <circle r="45" />
      <circle
        class="done"
        r="45"
        pathLength="100"
        transform="rotate(-90)"
        [style.stroke-dashoffset]="100 - filled()"
        [style.opacity]="filled() ? 1 : 0" />
    </svg>
    <strong>{{ text() }}</strong>
    <span>{{ label() }}</span>
  `,
  styles: `
    :host {
      position: relative;
      display: grid;
      place-content: center;
      width: var(--pla-ring-size, 8rem);
      height: var(--pla-ring-size, 8rem);
      margin-inline: auto;
      text-align: center;
    }

    svg {
      position: absolute;
      inset: 0;
    }

    circle {
      fill: none;
      stroke: var(--pla-tint);
      stroke-width: 9;
    }

    .done {
      stroke: var(--ion-color-primary);
      stroke-dasharray: 100 200;
      stroke-linecap: round;
      transition: stroke-dashoffset var(--pla-ease);
    }

    strong {
      font-size: calc(var(--pla-ring-size, 8rem) * 0.22);
      line-height: 1.1;
    }

    span {
      color: var(--pla-quiet);
      font-size: 0.8125rem;
    }
  `,
})
export class ProgressRingComponent {
  private readonly languages = inject(LanguageService);

  /** In percent. */
  readonly value = input<number | null>();
  readonly label = input<string | null>();
  /** The ring's animation starts when this becomes true. */
  readonly active = input(true, { transform: booleanAttribute });

  /**
   * The circle's `pathLength` is 100, so a percentage is also a length on it: 30 gives a dash
   * offset of 70 and leaves 30 visible. Clamping keeps values such as 120 or -5 within the ring,
   * and `|| 0` turns null and NaN into 0. At 0 the arc is made transparent, because its round cap
   * could still show as a dot.
   */
  protected readonly filled = computed(() => (this.active() ? Math.min(Math.max(this.value() || 0, 0), 100) : 0));
  /**
   * Neither clamped nor tied to `active`: 120 reads as 120% beside a full ring, and the number is
   * there before the animation starts. The percent style multiplies by 100, hence the division.
   */
  protected readonly text = computed(() =>
    ((this.value() || 0) / 100).toLocaleString(this.languages.getCurrentLanguage(), { style: 'percent' }),
  );
}
