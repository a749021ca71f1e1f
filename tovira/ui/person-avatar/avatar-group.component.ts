/*
 * Shows a group of people as a row of overlapping avatars, followed by a "+n" label for those
 * without one. Both computed values depend on the same limit: the list is cut to it, and the label
 * counts what the total has beyond the avatars drawn. The avatars are hidden from screen readers,
 * while the label has a translated text for them.
 */
import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@frame/language';
import { PersonAvatarComponent, type AvatarEmployee } from './person-avatar.component';

const MOST_FACES = 8;

/** The avatars of a group of people in a row, and the number of further people. */
@Component({
  selector: 'pla-avatar-group',
  imports: [PersonAvatarComponent, TranslatePipe],
  template: `
    @for (employee of shown(); track employee.id) {
      <pla-person-avatar aria-hidden="true" [employee]="employee" />
    }
    @if (others(); as count) {
      <span role="img" [attr.aria-label]="'mobile.common.moreCount' | translate: { count }">+{{ count }}</span>
    }
  `,
  styles: `
    :host {
      display: flex;
      padding-inline-start: var(--zuv_ref_spacing_04);
    }

    pla-person-avatar,
    span {
      /* More than this would cover wide initials such as "MW". */
      margin-inline-start: calc(-1 * var(--zuv_ref_spacing_04));
      box-shadow: 0 0 0 2px var(--zuv_sys_color_surface_light);
      animation: appear var(--pla-ease);
    }

    span {
      display: grid;
      place-items: center;
      min-width: 40px;
      border-radius: 20px;
      background: var(--zuv_sys_color_surface_lightDarker);
      color: var(--ion-text-color);
      font-size: 0.8125rem;
      font-weight: 600;
    }

    @keyframes appear {
      from {
        opacity: 0;
        transform: scale(0.6);
      }
    }
  `,
})
export class AvatarGroupComponent {
  readonly employees = input<readonly AvatarEmployee[] | null>();
  /** The size of the whole group, which may be more than the list contains. */
  readonly totalCount = input<number | null>();

  /**
   * A missing or null list gives an empty row.
   */
  protected readonly shown = computed(() => this.employees()?.slice(0, MOST_FACES) ?? []);
  protected readonly others = computed(() => {
    const total = this.totalCount() ?? 0;
    // Subtracts the avatars really drawn, not the limit: a total of 12 gives "+4" next to eight
    // avatars, but "+7" if the list has only five. Zero hides the label.
    return total > MOST_FACES ? total - this.shown().length : 0;
  });
}
