/*
 * Shows the page title with buttons for the details, the calculation and a menu. The first two
 * only tell the parent, through outputs without a value, so the parent decides what happens. The
 * menu button opens an action sheet with the actions that the parent has passed in.
 */
import { Component, inject, input, output } from '@angular/core';
import { AppBarActionService, PlaSharedModule, type AppBarActions } from '@tovira/ui';

/** In the web host, this replaces the app bar and the buttons below the page. */
@Component({
  selector: 'pla-model-my-pay-header',
  imports: [PlaSharedModule],
  template: `
    <h1>{{ 'pellora.ModelMyPay' | translate }}</h1>
    <zuv-button emphasis="low" (zuvMenuTrigger)="viewDetailClick.emit()">{{
      'pellora.ViewDetails' | translate
    }}</zuv-button>
    <div role="group">
      <zuv-button (zuvMenuTrigger)="calculateClick.emit()">{{ 'pellora.Calculate' | translate }}</zuv-button>
      <zuv-button
        iconOnly
        emphasis="low"
        [disabled]="!actions()"
        [attr.aria-label]="'mobile.common.more' | translate"
        (zuvMenuTrigger)="showMenu()"
        ><zuv-icon slot="icon-only" name="expand-more"
      /></zuv-button>
    </div>
  `,
  styles: `
    :host,
    div {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: var(--zuv_ref_spacing_08);
    }
    h1 {
      flex: 1 1 10rem;
      margin: var(--pla-gap);
    }
  `,
})
export class ModelMyPayHeaderComponent {
  private readonly actionService = inject(AppBarActionService);

  /**
   * An empty list becomes null just like a missing one, so "!actions()" is enough for the template
   * to disable the menu button. An empty array would be truthy and leave the button enabled with
   * nothing to show.
   */
  readonly actions = input(null, { transform: (actions: AppBarActions) => (actions?.length ? actions : null) });
  readonly calculateClick = output();
  readonly viewDetailClick = output();

  showMenu(): void {
    const actions = this.actions();
    if (actions) void this.actionService.showActionSheet(actions);
  }
}
