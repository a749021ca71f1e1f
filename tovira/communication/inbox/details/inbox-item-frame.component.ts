import { Component, computed, input } from '@angular/core';
import { DecisionButtonComponent, FooterButtonsComponent, PlaSharedModule } from '@tovira/ui';
import type { ShownInboxItem } from './shown-item';

/** The frame of the detail pages: the item's actions at the bottom, and a message if the URL names no item. */
@Component({
  selector: 'pla-inbox-item-frame',
  imports: [DecisionButtonComponent, FooterButtonsComponent, PlaSharedModule],
  template: `
    <ion-header>
      <pla-app-bar
        defaultHref="/inbox"
        [pageTitle]="'mobile.tabs.inbox' | translate"
        [actions]="shown().submitted() ? [] : others()" />
    </ion-header>
    <ion-content>
      @if (shown().selfHref()) {
        <ng-content />
      } @else {
        <pla-list-placeholder>{{ 'mobile.inbox.noItem' | translate }}</pla-list-placeholder>
      }
    </ion-content>
    @if (answers().length) {
      <pla-footer-buttons>
        @for (answer of answers(); track answer.label?.value) {
          <pla-decision-button
            [emphasis]="$last ? 'high' : 'mid'"
            [disabled]="!!shown().submitted()"
            [isSent]="shown().submitted() === answer.label?.value"
            (decide)="answer.handler?.()"
            >{{ answer.label?.value }}</pla-decision-button
          >
        }
      </pla-footer-buttons>
    }
  `,
  styles: ':host { display: contents; }',
})
export class InboxItemFrameComponent {
  readonly shown = input.required<ShownInboxItem>();

  /** The server sends the main action first; at the bottom of the page it comes last. */
  protected readonly answers = computed(() =>
    this.shown()
      .actions()
      .filter(({ isPrimary }) => isPrimary)
      .reverse(),
  );
  protected readonly others = computed(() =>
    this.shown()
      .actions()
      .filter(({ isPrimary }) => !isPrimary),
  );
}
