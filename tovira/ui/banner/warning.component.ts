/*
 * Renders an icon and a text side by side in a shaded box. The icon is hidden from screen readers,
 * so the label has to say everything.
 */
import { Component, input } from '@angular/core';
import { ZuvIcon } from '@bindings/generated/elements';

/** A quiet line of warning. */
@Component({
  selector: 'pla-warning',
  imports: [ZuvIcon],
  template: `
    <zuv-icon name="information-circle-outline" aria-hidden="true" />
    <p data-automation="warning-label">{{ label() }}</p>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: 0.75rem;
      margin-bottom: var(--zuv_ref_spacing_16);
      padding: 0.75rem var(--zuv_ref_spacing_16);
      border-radius: var(--zuv_sys_radius_container);
      background: var(--zuv_sys_color_surface_lightDarker);
    }

    p {
      flex: 1;
      margin: 0;
      font-size: 0.875rem;
    }
  `,
})
export class WarningComponent {
  /**
   * The box is drawn even if this is null or empty, so a parent that has no warning must leave the
   * component out.
   */
  readonly label = input<string | null>();
}
