import { Directive, input } from '@angular/core';

type ExpandedState = 'expanded' | 'collapsed';

/** Turns an arrow by 180 degrees while its panel is expanded. */
@Directive({
  selector: '[indicatorRotate]',
  host: {
    style: 'transition: transform var(--pla-ease)',
    '[style.transform]': 'indicatorRotate() === "expanded" ? "rotate(180deg)" : "rotate(0deg)"',
  },
})
export class IndicatorRotateDirective {
  readonly indicatorRotate = input.required<ExpandedState>();
}

/**
 * Expands and collapses an element with a single child. While collapsed, its content is hidden from the keyboard and
 * screen readers.
 */
@Directive({
  selector: '[bodyExpansion]',
  host: { class: 'pla-expanding', '[class.expanded]': 'bodyExpansion() === "expanded"' },
})
export class BodyExpansionDirective {
  readonly bodyExpansion = input.required<ExpandedState>();
}
