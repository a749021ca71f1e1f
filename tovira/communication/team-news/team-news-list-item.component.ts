/*
 * Draws one row of a team news list from the entry it is given, and reports a tap to its parent.
 * It holds no state and does no navigation, so the parent decides what a tap opens. The line with
 * the due date is left out when the entry has none.
 */
import { Component, NgModule, input, output } from '@angular/core';
import { PlaSharedModule, isoDay } from '@tovira/ui';
import type { TeamNews } from './team-news-api';

@Component({
  selector: 'pla-team-news-list-item',
  imports: [PlaSharedModule],
  template: `
    @let news = teamNews();
    <zuv-list-item (zuvListItemClicked)="itemClicked.emit()">
      <pla-person-avatar
        slot="left"
        aria-hidden="true"
        [employeeId]="news.employeeId"
        [initials]="news.employeeInitials" />
      <h2 class="zuv-line-primary">{{ news.shortTitle }}</h2>
      <h3 class="zuv-line-tertiary">{{ news.employeeName }}</h3>
      @if (news.dueDate) {
        <p class="zuv-line-tertiary">
          {{ 'mobile.team.news.due' | translate: { date: isoDay(news.dueDate) | plaDate } }}
        </p>
      }
      <small slot="right">{{ news.date | plaDate }}</small>
      <zuv-icon slot="right" name="menu-caret-right" flipRtl />
    </zuv-list-item>
  `,
  styles: `
    :host {
      display: block;
    }
    h2,
    h3 {
      margin: 0;
      font-weight: 400;
    }
    small {
      color: var(--pla-quiet);
      white-space: nowrap;
    }
  `,
})
export class TeamNewsListItemComponent {
  readonly teamNews = input.required<TeamNews>();
  /**
   * Carries no value, since the parent already knows which entry it bound to the row; the list
   * page passes that entry's id to open.
   */
  readonly itemClicked = output();
  /**
   * Makes the imported function reachable from the template, where it prepares the due date for
   * plaDate.
   */
  protected readonly isoDay = isoDay;
}

/** Holds the component of one team news item. @public */
@NgModule({ imports: [TeamNewsListItemComponent], exports: [TeamNewsListItemComponent] })
export class TeamNewsListItemModule {}
