/*
 * Shows a detail page with a few fixed rows and the time at which they were loaded. Pulling the
 * page down calls refresh, which stands for a reload: the rows stay as they are and only loadedAt
 * moves on. The time is a signal, so setting it updates the last row.
 */
import { Component, signal } from '@angular/core';
import { ZuvGrid, ZuvGridContainer, ZuvList } from '@bindings/generated/elements';
import type { RefresherCustomEvent } from '@ionic/core/components';
import { PlaSharedModule } from '@tovira/ui';
import { SAMPLE_HOST } from '../../samples';

@Component({
  selector: 'pla-detail-page',
  imports: [PlaSharedModule, ZuvGrid, ZuvGridContainer, ZuvList],
  host: SAMPLE_HOST,
  template: `
    <ion-header><pla-app-bar defaultHref="/playground/recipes" pageTitle="Detail Page Example" /></ion-header>
    <ion-content>
      <pla-hub (doRefresh)="refresh($event)">
        <pla-content-area
          ><zuv-grid-container>
            <zuv-grid>
              <div class="zuv-col-sm-4 zuv-col-md-8 zuv-col-lg-12">
                <zuv-list class="pla-surface" noNegativeMargin noTopPadding>
                  @for (row of rows; track row.label) {
                    <zuv-list-item tabindex="-1">
                      <p class="zuv-line-secondary">{{ row.label }}</p>
                      <p class="zuv-line-primary">{{ row.value }}</p>
                    </zuv-list-item>
                  }
                  <zuv-list-item tabindex="-1">
                    <p class="zuv-line-secondary">Loaded at</p>
                    <p class="zuv-line-primary">{{ loadedAt() | plaTime }}</p>
                  </zuv-list-item>
                </zuv-list>
              </div>
            </zuv-grid>
          </zuv-grid-container></pla-content-area
        >
      </pla-hub>
    </ion-content>
  `,
  styles: 'zuv-list.pla-surface { margin: 0; }',
})
export class DetailRecipePage {
  protected readonly loadedAt = signal(new Date());
  /**
   * The labels are the track keys of the loop, so each must be unique.
   */
  protected readonly rows = [
    { label: 'Name', value: 'Robin Example' },
    { label: 'Job', value: 'Shift Lead' },
    { label: 'Office', value: 'Main Campus' },
  ];

  protected refresh({ target }: RefresherCustomEvent): void {
    // Needs a new Date object: a signal compares by identity and would not notice a change made
    // inside the old one.
    this.loadedAt.set(new Date());
    // Tells the refresher that the work is done; without it the refresher would stay in its
    // refreshing state. It comes last so that the new time is set before the refresher closes.
    // Nothing here depends on the end of the closing animation, so the promise is not awaited.
    void target.complete();
  }
}
