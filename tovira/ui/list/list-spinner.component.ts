/*
 * Centres a small, endlessly turning progress circle with a translated label for screen readers. A
 * surrounding component can set the padding through `--pla-spinner-padding`, as the end of a paged
 * list does.
 */
import { Component, booleanAttribute, input } from '@angular/core';
import { ZuvProgressCircular } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';

/** A spinner in place of content that is loading. */
@Component({
  selector: 'pla-list-spinner',
  imports: [TranslatePipe, ZuvProgressCircular],
  template: `
    <div [class.pla-surface]="wrapInCard()">
      <zuv-progress-circular size="small" indeterminate [attr.aria-label]="'mobile.app.loading' | translate" />
    </div>
  `,
  styles: `
    :host {
      display: block;
      max-width: var(--pla-column);
      margin-inline: auto;
    }

    div {
      display: grid;
      place-items: center;
      padding: var(--pla-spinner-padding, var(--zuv_ref_spacing_32));
    }
  `,
})
export class ListSpinnerComponent {
  /**
   * Adds the `pla-surface` class around the circle; the padding is the same either way.
   */
  readonly wrapInCard = input(false, { transform: booleanAttribute });
}
