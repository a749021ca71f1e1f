/*
 * Draws the actions of a news item as buttons. The actions service decides which there are, and
 * the place passed in sets their size. An action with a label shows its icon beside the text; one
 * without shows the icon alone, and its description serves as the accessible name.
 */
import { Component, inject, input, type OnInit } from '@angular/core';
import { AppBarActionService, PlaSharedModule, type AppBarAction } from '@tovira/ui';
import type { NewsInfoItem } from './news-api';
import { NewsInfoActionsService } from './news-info-actions.service';
import { NewsInfoActionType } from './news-model';

@Component({
  selector: 'news-info-item-actions',
  imports: [PlaSharedModule],
  template: `
    @for (action of actions; track $index) {
      @let description = action.description | plaLocalizedString;
      <zuv-button
        [description]="item().title"
        [attr.aria-label]="description"
        [attr.data-automation]="appBarActionSvc.actionAutomationKey(action)"
        [size]="actionType() === 'DETAIL' ? 'large' : 'medium'"
        [emphasis]="action.label ? 'high' : 'low'"
        [iconOnly]="!action.label"
        [parentIcon]="action.label ? action.icon : undefined"
        (zuvMenuTrigger)="appBarActionSvc.actionClicked(action)">
        @if (action.label) {
          <span>{{ action.label | plaLocalizedString }}</span>
        } @else if (action.icon) {
          <zuv-icon slot="icon-only" [name]="action.icon" />
        }
      </zuv-button>
    }
  `,
  styles: ':host { display: flex; flex-wrap: wrap; gap: var(--zuv_ref_spacing_08); }',
})
export class NewsInfoItemActionsComponent implements OnInit {
  private readonly newsInfoActionsSvc = inject(NewsInfoActionsService);
  protected readonly appBarActionSvc = inject(AppBarActionService);

  readonly item = input.required<NewsInfoItem>();
  /**
   * Any place but the detail page gives medium buttons without a label, and so does this default.
   */
  readonly actionType = input(NewsInfoActionType.NAVHEADER);

  protected actions: AppBarAction[] = [];

  /**
   * The inputs are read here and not in a field initialiser, because Angular throws when a
   * required input is read before it is set.
   */
  ngOnInit(): void {
    this.actions = this.newsInfoActionsSvc.getActions(this.item(), this.actionType());
  }
}
