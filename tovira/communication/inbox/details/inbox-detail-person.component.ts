/*
 * Draws one row for a person, group or system, with an avatar, a name and up to two smaller lines.
 * It doesn't decide what a tap does: it only reports one, and the parent acts on it.
 */
import { Component, computed, input, output } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { injectPersonIdOf } from '../../person-ids';

@Component({
  selector: 'pla-inbox-detail-person',
  imports: [PlaSharedModule],
  template: `
    <zuv-list-item
      [attr.tabindex]="isTappable() ? null : -1"
      (zuvListItemClicked)="isTappable() && personClicked.emit()">
      <pla-person-avatar
        slot="left"
        aria-hidden="true"
        [employeeId]="personId(employeeId())"
        [initials]="name() | plaInitials" />
      <p class="zuv-line-primary">{{ name() }}</p>
      <p class="zuv-line-tertiary">{{ label() }}</p>
      @if (subLabel()) {
        <p class="zuv-line-tertiary">{{ subLabel() }}</p>
      }
      @if (isTappable()) {
        <zuv-icon slot="right" name="menu-caret-right" flipRtl />
      }
    </zuv-list-item>
  `,
  styles: ':host { display: block; }',
})
export class InboxDetailPersonComponent {
  readonly name = input.required<string>();
  readonly label = input<string>();
  readonly subLabel = input<string>();
  /** Groups and systems have none. */
  readonly employeeId = input<string>();
  /** Whether a tap does something for a row without an employee. */
  readonly hasMore = input(false);
  /**
   * Carries no value: the parent binds it for each row and so knows whose it is.
   */
  readonly personClicked = output();

  protected readonly personId = injectPersonIdOf();
  /**
   * Decides the caret, the tab stop and whether a click is passed on, so that a row never looks
   * tappable without reacting.
   */
  protected readonly isTappable = computed(() => !!this.employeeId() || this.hasMore());
}
