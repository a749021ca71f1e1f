/*
 * Draws the icon button for a filter drawer; it only reports a press, and the parent supplies the
 * count and opens the drawer.
 */
import { Component, input, output } from '@angular/core';
import { ZuvButton, ZuvIcon } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';

/** Opens a filter drawer, and shows how many filters are applied. */
@Component({
  selector: 'bs-pa-filter-button',
  imports: [TranslatePipe, ZuvButton, ZuvIcon],
  template: `
    <zuv-button
      emphasis="low"
      iconOnly
      [attr.aria-label]="
        (count()
          ? 'cxhr.positionStructure.filterDrawer.appliedCount'
          : 'cxhr.positionStructure.filterDrawerComponent.filterHeading'
        ) | translate: { count: count() }
      "
      (zuvMenuTrigger)="pressed.emit()">
      <zuv-icon
        slot="icon-only"
        name="filter"
        badgeColor="action"
        badgePosition="middle"
        [hasBadge]="count() > 0"
        [badgeValue]="'' + count()" />
    </zuv-button>
  `,
})
export class FilterButtonComponent {
  /**
   * Zero hides the badge and gives the button its plain heading as label; 3 shows a badge with "3"
   * and a label that names the count.
   */
  readonly count = input(0);
  readonly pressed = output();
}
