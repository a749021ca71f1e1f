/*
 * Shows the translated label of a single action as the message text and runs that action's handler
 * on a tap, while the button itself has a fixed "try again" text.
 */
import { Component, input } from '@angular/core';
import { ZuvButton } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';
import type { PlaceholderAction } from './list-placeholder.component';

/** A card with an error message and a button to try again. */
@Component({
  selector: 'pla-list-item-action',
  imports: [TranslatePipe, ZuvButton],
  template: `
    <div class="pla-surface pla-padded" data-automation="list-item-action-component">
      <p data-automation="list-item-action-label">{{ action().label.translationKey | translate }}</p>
      <zuv-button
        class="action"
        emphasis="mid"
        data-automation="list-item-action-button"
        (zuvMenuTrigger)="action().handler?.()">
        {{ 'mobile.common.tryAgain' | translate }}
      </zuv-button>
    </div>
  `,
})
export class ListItemActionComponent {
  /**
   * Only `label.translationKey` and `handler` are read here; `value`, `interpolateParams` and
   * `daKey` have no effect.
   */
  readonly action = input.required<PlaceholderAction>();
}
