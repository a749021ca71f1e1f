/*
 * Renders a list of actions as `zuv-button` elements. `splitActions` turns the two inputs
 * `actions` and `isSending` into signals, and the template draws one button per primary action
 * plus a "more" button if the secondary list isn't empty. Taps on a primary button go to
 * `AppBarActionService.actionClicked`, taps on "more" to its `showActionSheet`. While `areResting`
 * is true, the buttons are disabled except a busy one, which stays enabled but drops its taps.
 */
import { Component, inject, input } from '@angular/core';
import { ZuvButton, ZuvIcon, ZuvProgressCircular } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';
import { LabelledPipe } from '../formats/labelled.pipe';
import { LocalizedStringPipe } from '../localized-string/localized-string.pipe';
import { splitActions, type AppBarAction, type AppBarActions } from './app-bar-action';
import { AppBarActionService } from './app-bar-action.service';

/** In a section, these don't say of what: for screen readers, the section's heading follows. */
const BRIEF = new Set<string | undefined>(['pellora.Add', 'pellora.Edit', 'pellora.ViewAll']);

/** Actions as the design system's buttons: one for each primary action, and "more" for a menu of the others. */
@Component({
  selector: 'pla-action-buttons',
  imports: [LocalizedStringPipe, TranslatePipe, ZuvButton, ZuvIcon, ZuvProgressCircular],
  template: `
    @for (action of shown.primary(); track appBarActionSvc.trackByAction($index, action)) {
      @let title = appBarActionSvc.getActionTitle(action);
      <zuv-button
        emphasis="low"
        noMinWidth
        [iconOnly]="!action.label"
        [parentIcon]="action.label ? action.icon : undefined"
        [attr.aria-label]="(action.accessibleLabel | plaLocalizedString) || nameOf(action)"
        [attr.title]="title"
        [attr.aria-busy]="action.isBusy"
        [disabled]="shown.areResting() && !action.isBusy"
        [attr.data-automation]="inNavHeader() ? appBarActionSvc.actionAutomationKey(action) : action.daKey"
        (zuvMenuTrigger)="shown.areResting() || appBarActionSvc.actionClicked(action)">
        @if (action.isBusy) {
          <zuv-progress-circular indeterminate size="small" aria-hidden="true" />
        }
        @if (action.label) {
          <span>{{ title }}</span>
        } @else if (action.icon) {
          <zuv-icon slot="icon-only" [name]="action.icon" />
        }
      </zuv-button>
    }
    @if (shown.secondary().length) {
      <zuv-button
        emphasis="low"
        iconOnly
        [disabled]="shown.areResting()"
        [attr.aria-label]="'mobile.common.more' | translate"
        (zuvMenuTrigger)="showMore()">
        <zuv-icon slot="icon-only" name="menu-overflow" />
      </zuv-button>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: end;
      gap: var(--zuv_ref_spacing_04);
    }
  `,
})
export class ActionButtonsComponent {
  protected readonly appBarActionSvc = inject(AppBarActionService);
  private readonly labelled = inject(LabelledPipe);

  readonly actions = input<AppBarActions>();
  /** The heading of the section. */
  readonly heading = input<string | null>();
  /** In a `zuv-nav-header`, automation finds the buttons by their text. */
  readonly inNavHeader = input(false);
  /** Whether another change of the same record is being sent. */
  readonly isSending = input(false);

  /**
   * Takes the input signals themselves, not their values, so the lists follow later changes. It
   * must stay below the two inputs, because fields are initialized in order. With one primary and
   * one other action, both become buttons; with one primary and two others, the two go into the
   * menu.
   */
  protected readonly shown = splitActions(this.actions, this.isSending);

  /**
   * The template falls back to this name if `accessibleLabel` gives no text. Only a label with one
   * of the `BRIEF` translation keys is combined with the heading: a label with a literal `value`
   * and no key keeps its plain title, as does every action if there is no heading.
   */
  protected nameOf(action: AppBarAction): string | null {
    const title = this.appBarActionSvc.getActionTitle(action);
    const heading = this.heading();
    return title && heading && BRIEF.has(action.label?.translationKey)
      ? this.labelled.transform(title, heading)
      : title;
  }

  protected showMore(): void {
    // Reads the list at the moment of the tap, and doesn't wait for the menu to close.
    void this.appBarActionSvc.showActionSheet(this.shown.secondary());
  }
}
