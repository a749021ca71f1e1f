/*
 * Draws actions as plain `button` elements, split by `splitActions` into buttons and a menu. While
 * `areResting` is true, the buttons are only marked `aria-disabled` and the click expressions drop
 * the taps, so the buttons keep the focus, which the `disabled` attribute would prevent. Other
 * taps reach `AppBarActionService`, which runs the action or opens the menu.
 */
import { Component, inject, input } from '@angular/core';
import { ZuvIcon, ZuvProgressCircular } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';
import { splitActions, type AppBarActions } from './app-bar-action';
import { AppBarActionService } from './app-bar-action.service';

/** The actions in the coloured bar of a page or form: buttons, and a "more" menu for the others. */
@Component({
  selector: 'pla-bar-actions',
  imports: [TranslatePipe, ZuvIcon, ZuvProgressCircular],
  template: `
    @for (action of shown.primary(); track appBarActionSvc.trackByAction($index, action)) {
      <button
        type="button"
        class="pla-bar-action"
        [class.has-icon]="action.icon"
        [attr.aria-busy]="action.isBusy"
        [attr.aria-disabled]="shown.areResting() || null"
        [attr.aria-label]="appBarActionSvc.getActionTitle(action)"
        [attr.data-automation]="appBarActionSvc.actionAutomationKey(action)"
        (click)="shown.areResting() || appBarActionSvc.actionClicked(action)">
        @if (action.isBusy) {
          <zuv-progress-circular indeterminate size="small" aria-hidden="true" />
        } @else if (action.icon) {
          <zuv-icon [name]="action.icon" color="currentColor" />
        }
        @if (action.label) {
          <span>{{ appBarActionSvc.getDefaultActionText(action) }}</span>
        }
      </button>
    }
    @if (shown.secondary().length) {
      <button
        type="button"
        class="pla-bar-action"
        aria-haspopup="dialog"
        [attr.aria-disabled]="shown.areResting() || null"
        [attr.aria-label]="'mobile.common.more' | translate"
        (click)="shown.areResting() || showMore()">
        <zuv-icon name="menu-overflow" color="currentColor" />
      </button>
    }
  `,
  styleUrl: './bar-actions.component.css',
})
export class BarActionsComponent {
  protected readonly appBarActionSvc = inject(AppBarActionService);

  readonly actions = input<AppBarActions>();
  /**
   * Null and undefined are treated alike: the service passes both on as no title.
   */
  readonly menuTitle = input<string | null>();
  /** Whether the form in whose header they are is being sent. */
  readonly isSending = input(false);

  /**
   * Must follow the inputs it reads, as fields are initialized in order. Of three actions with one
   * primary, one becomes a button and two go into the menu; of two with one primary, both become
   * buttons, and `secondary()` is empty.
   */
  protected readonly shown = splitActions(this.actions, this.isSending);

  protected showMore(): void {
    // The template calls this only if no action is resting. The promise is dropped, since the
    // service itself runs the chosen action.
    void this.appBarActionSvc.showActionSheet(this.shown.secondary(), this.menuTitle());
  }
}
