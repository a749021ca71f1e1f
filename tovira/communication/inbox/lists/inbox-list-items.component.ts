/*
 * Draws the two kinds of inbox rows, one for a person's request and one for a broadcast, from
 * plain inputs and without touching the store. Both share their styles, show a status only if
 * there is a label for it, and pass a tap on as `itemClicked`, leaving it to the parent to open
 * the item. They differ in where the label comes from: the request row is given a key, while the
 * broadcast row works it out from its flags.
 */
import { Component, computed, input, output } from '@angular/core';
import { PlaSharedModule, type StatusTone } from '@tovira/ui';
import { noticeLabel } from '../inbox-status-labels';
import { injectPersonIdOf } from '../../person-ids';

/**
 * The line clamp works only together with `-webkit-box`, the vertical orientation and the hidden
 * overflow, which `.excerpt` supplies. `.what` merely raises the limit from 2 to 4 lines, and must
 * stay below `.excerpt`, as both weigh the same.
 */
const ROW_STYLES = `
  :host { display: block; }
  pla-status { margin-top: var(--zuv_ref_spacing_04); }
  .first-line { display: flex; flex-wrap: wrap; column-gap: var(--zuv_ref_spacing_08); }
  .when { margin-inline-start: auto; color: var(--pla-quiet); font-size: 0.875rem; white-space: nowrap; }
  .excerpt { display: -webkit-box; overflow: hidden; -webkit-box-orient: vertical; -webkit-line-clamp: 2; }
  .what { -webkit-line-clamp: 4; }
  .sign { display: grid; flex: none; place-items: center; width: 40px; height: 40px; border-radius: 50%; background: var(--pla-tint); color: var(--ion-color-primary); }
`;

@Component({
  selector: 'pla-standard-inbox-list-item',
  imports: [PlaSharedModule],
  template: `
    <zuv-list-item (zuvListItemClicked)="itemClicked.emit()">
      <pla-person-avatar
        slot="left"
        aria-hidden="true"
        [employeeId]="personId(eeid())"
        [initials]="employeeName() | plaInitials" />
      <p class="zuv-line-primary first-line">
        {{ employeeName() }} <span class="when">{{ modified() | plaDate: 'MMM d' }}</span>
      </p>
      <p class="zuv-line-tertiary excerpt what">{{ description() }}</p>
      @if (statusLabel(); as label) {
        <div>
          <pla-status [tone]="color()">{{ label | translate }}</pla-status>
        </div>
      }
      <zuv-icon slot="right" name="menu-caret-right" flipRtl />
    </zuv-list-item>
  `,
  styles: ROW_STYLES,
})
export class StandardInboxListItemComponent {
  /**
   * Used for the avatar alone; the name on the row comes from `employeeName`.
   */
  readonly eeid = input<string>();
  readonly employeeName = input.required<string>();
  readonly description = input.required<string>();
  readonly modified = input.required<string>();
  readonly color = input<StatusTone>('neutral');
  /** The translation key of the item's outcome. */
  readonly statusLabel = input<string>();
  readonly itemClicked = output();

  /**
   * Set in a field initialiser because it injects. The template calls the resulting function with
   * the current `eeid`.
   */
  protected readonly personId = injectPersonIdOf();
}

@Component({
  selector: 'pla-community-broadcast-inbox-list-item',
  imports: [PlaSharedModule],
  template: `
    <zuv-list-item (zuvListItemClicked)="itemClicked.emit()">
      <span slot="left" class="sign"><zuv-icon name="notifications-outline" color="currentColor" /></span>
      <p class="zuv-line-primary first-line">
        {{ subject() }} <span class="when">{{ updatedDate() | plaDate: 'MMM d' }}</span>
      </p>
      <p class="zuv-line-tertiary excerpt">{{ body() }}</p>
      @if (statusLabel(); as label) {
        <div>
          <pla-status [tone]="color()">{{ label | translate }}</pla-status>
        </div>
      }
      <zuv-icon slot="right" name="menu-caret-right" flipRtl />
    </zuv-list-item>
  `,
  styles: ROW_STYLES,
})
export class CommunityBroadcastInboxListItemComponent {
  readonly subject = input<string>();
  readonly body = input<string>();
  readonly updatedDate = input<string>();
  /**
   * The three flags may be undefined, as a broadcast can come without additional properties.
   */
  readonly acknowledgementRequested = input<boolean>();
  readonly acknowledged = input<boolean>();
  readonly dismissed = input<boolean>();
  readonly color = input<StatusTone>('neutral');
  readonly itemClicked = output();

  /**
   * Recomputed when one of the flags changes. An empty result hides the status, so `color` then
   * has no effect.
   */
  protected readonly statusLabel = computed(() =>
    noticeLabel({
      acknowledged: this.acknowledged(),
      dismissed: this.dismissed(),
      acknowledgementRequested: this.acknowledgementRequested(),
    }),
  );
}
