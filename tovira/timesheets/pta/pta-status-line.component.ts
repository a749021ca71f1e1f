/*
 * Shows a line of projected text behind an icon whose shape and colour follow from `kind`.
 */
import { Component, input } from '@angular/core';
import { ZuvIcon } from '@bindings/generated/elements';

/**
 * The keys are also the permitted values of `kind` and the CSS classes of the icon. `error` and
 * `rejected` have no colour rule of their own and keep that of `.icon`; the rules for `pending`
 * and `done` must stay below it to override it.
 */
const ICONS = {
  error: 'error-filled',
  done: 'checkmark-circle-sharp',
  pending: 'status-pending',
  rejected: 'status-rejected',
};

/** An icon with its meaning as content. */
@Component({
  selector: 'pta-status-line',
  imports: [ZuvIcon],
  template: `<p>
    <span class="icon" aria-hidden="true" [class]="kind()"
      ><zuv-icon color="currentColor" [name]="icons[kind()]" /></span
    ><span><ng-content /></span>
  </p>`,
  styles: `
    :host {
      display: block;
    }

    p {
      display: flex;
      align-items: flex-start;
      gap: var(--zuv_ref_spacing_08);
      margin: var(--zuv_ref_spacing_04) 0;
      font-size: 0.875rem;
      line-height: 1.3;
      white-space: normal;
    }

    zuv-icon {
      width: 1.125rem;
      height: 1.125rem;
    }

    .icon {
      display: flex;
      align-items: center;
      height: 1lh;
      color: var(--zuv_sys_color_text_important_onLight);
    }

    .pending {
      color: var(--pla-quiet);
    }

    .done {
      color: var(--zuv_sys_color_text_success_onLight);
    }
  `,
})
export class PtaStatusLineComponent {
  readonly kind = input.required<keyof typeof ICONS>();

  protected readonly icons = ICONS;
}
