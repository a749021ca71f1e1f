/*
 * Shows a broadcast message with its subject, sender and text, as a module that the communication
 * area loads lazily. `shown` holds the item together with its loading and error state; the
 * template only reads these and asks for a reload when the list is refreshed.
 */
import { Component, NgModule } from '@angular/core';
import { ROUTES, type Routes } from '@angular/router';
import { PlaSharedModule } from '@tovira/ui';
import { InboxComponentsModule } from './inbox-components.module';
import { ShownInboxItem } from './shown-item';

/**
 * Without a subject the heading falls back to the item's description. The body is interpolated, so
 * markup in it appears as plain text, and `pre-line` keeps its line breaks.
 */
@Component({
  selector: 'pell-community-broadcast-inbox-details',
  imports: [InboxComponentsModule, PlaSharedModule],
  template: `
    <pla-inbox-item-frame [shown]="shown">
      <pla-infinite-list
        lines="full"
        [items]="shown.item()"
        [loading]="shown.isLoading()"
        [error]="shown.error()"
        (refreshData)="shown.reload()">
        @if (shown.item(); as item) {
          <pla-inbox-detail-heading
            [item]="item"
            [heading]="item.additionalProperties?.subject"
            [subject]="item.byEmployeeName" />
          <p class="body">{{ item.additionalProperties?.body }}</p>
        }
      </pla-infinite-list>
    </pla-inbox-item-frame>
  `,
  styles: `
    .body {
      margin: 0;
      padding: var(--pla-gap);
      line-height: 1.5;
      white-space: pre-line;
      overflow-wrap: anywhere;
    }
  `,
})
export class CommunityBroadcastInboxDetailsPage {
  protected readonly shown = new ShownInboxItem('communityBroadcastDetails');
}

/**
 * The path is empty because the area's entry for this page already matches the address.
 */
const routes: Routes = [{ path: '', component: CommunityBroadcastInboxDetailsPage }];

/** The store feature comes with the app's start, its effects with the area. */
@NgModule({ providers: [{ provide: ROUTES, multi: true, useValue: routes }] })
export class CommunityBroadcastInboxDetailsPageModule {}
