import { Component, ViewEncapsulation } from '@angular/core';

/**
 * The top of a hub or a detail page with the most important information, in the app bar's colour. Cards inside it stay
 * white.
 */
@Component({
  selector: 'pla-display-header, pla-hub-primary',
  template: '<div class="pla-display-column"><ng-content /></div>',
  encapsulation: ViewEncapsulation.None,
  styles: `
    :is(pla-display-header, pla-hub-primary) {
      --pla-quiet: color-mix(in srgb, var(--pla-on-header) 85%, transparent);
      --zuv-progress-color: var(--pla-on-header);
      --zuv_sys_color_progressIndicatorTrack: color-mix(in srgb, var(--pla-on-header) 25%, transparent);

      display: grid;
      flex: 1;
      align-content: center;
      background: var(--pla-header);
      color: var(--pla-on-header);
    }

    .pla-display-column {
      box-sizing: border-box;
      width: 100%;
      min-width: 0;
      max-width: var(--pla-column);
      margin-inline: auto;
      padding-block: var(--zuv_ref_spacing_08) var(--zuv_ref_spacing_16);
      text-align: center;

      > :is(h1, h2, h3) {
        margin: var(--zuv_ref_spacing_08) var(--pla-gap) var(--zuv_ref_spacing_04);
        font-size: 1.5rem;
        font-weight: 600;
        overflow-wrap: anywhere;
      }

      > p {
        margin: var(--zuv_ref_spacing_04) var(--pla-gap) var(--zuv_ref_spacing_08);
        color: var(--pla-quiet);
        line-height: 1.4;
      }

      > :is(pla-person-avatar, pla-icon-photo) {
        margin: var(--zuv_ref_spacing_08) auto 12px;
      }

      > pla-figure {
        --pla-figure-size: 2.5rem;
      }

      /* The main actions. */
      .pla-buttons > zuv-button[size='large'] {
        --zuv-button-min-height: 3.5rem;

        flex: 1 1 9rem;
        max-width: 24rem;

        &[emphasis='high']:not([disabled]) {
          --button-fill: var(--zuv_sys_color_surface_light);
          --button-text: var(--zuv_sys_color_text_highEmphasis_onLight);
        }
      }

      :is(.pla-surface, ion-card) {
        --pla-quiet: var(--zuv_sys_color_text_lowEmphasis_onLight);
        --zuv-progress-color: initial;
        --zuv_sys_color_progressIndicatorTrack: initial;

        text-align: start;
      }

      .pla-display-column {
        padding-block: 0;
      }
    }
  `,
})
export class DisplayHeaderComponent {}

/** The part below a hub's coloured top. */
@Component({
  selector: 'pla-hub-secondary',
  template: '<ng-content />',
  styles: `
    :host {
      display: block;
      width: 100%;
      max-width: var(--pla-column);
      margin-inline: auto;
    }
  `,
})
export class HubSecondaryComponent {}
