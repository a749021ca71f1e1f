/*
 * Shows projected text as a label whose colours depend on its tone. The tone is written to the
 * host's `data-tone` attribute, on which the style rules select. The map from status to tone is
 * separate: a page looks up the tone there and passes it in, as the label itself knows no
 * statuses.
 */
import { Component, input } from '@angular/core';

/**
 * A new tone also needs a `:host([data-tone=...])` rule. Without one it looks like `neutral`,
 * which has no rule and keeps the base colours.
 */
export type StatusTone = 'neutral' | 'info' | 'success' | 'warning' | 'danger';

/**
 * The colour of each status, the same on all pages: orange for "waiting for a decision", blue for "in progress", grey
 * for "finished".
 */
export const STATUS_TONES = {
  pending: 'warning',
  open: 'info',
  submitted: 'info',
  inProgress: 'info',
  approved: 'success',
  done: 'success',
  denied: 'danger',
  failed: 'danger',
  cancelled: 'neutral',
  draft: 'neutral',
  inactive: 'neutral',
} as const satisfies Record<string, StatusTone>;

/** A record's status as a coloured label. */
@Component({
  selector: 'pla-status',
  template: '<ng-content />',
  host: { '[attr.data-tone]': 'tone()' },
  styles: `
    :host {
      display: inline-block;
      padding: var(--zuv_ref_spacing_02) 10px;
      border-radius: 1rem;
      background: var(--zuv_sys_color_chipBg_enabled);
      color: var(--ion-text-color);
      font-size: 0.8125rem;
      font-weight: 600;
      line-height: 1.5;
      /* With large text, it rather becomes wider than a row's text than to break a word. */
      overflow-wrap: normal;
    }

    :host([data-tone='info']) {
      background: var(--zuv_sys_color_surface_info);
      color: var(--zuv_sys_color_text_info_onLight);
    }

    :host([data-tone='success']) {
      background: var(--zuv_sys_color_surface_success);
      color: var(--zuv_sys_color_text_success_onLight);
    }

    :host([data-tone='warning']) {
      background: var(--zuv_sys_color_surface_warning);
      color: var(--zuv_sys_color_text_warning_onLight);
    }

    :host([data-tone='danger']) {
      background: var(--zuv_sys_color_surface_important);
      color: var(--zuv_sys_color_text_important_onLight);
    }
  `,
})
export class StatusComponent {
  /**
   * Without a tone, the label is grey, just as for `cancelled` or `draft`.
   */
  readonly tone = input<StatusTone>('neutral');
}
