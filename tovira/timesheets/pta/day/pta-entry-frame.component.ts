/*
 * Lays out an entry page: an app bar, a banner for a refused change, and a list that wraps the
 * rows projected by the parent. The frame keeps no state, so the parent passes one object for the
 * whole page and answers the reload event.
 */
import { Component, input, output } from '@angular/core';
import { PtaSharedModule } from '@tovira/time/pta';
import { BannerComponent, PlaSharedModule, type AppBarAction, type BannerData, type Subtitle } from '@tovira/ui';

/** The page around the rows of one clock, elapsed time or work detail. */
@Component({
  selector: 'pta-entry-frame',
  imports: [BannerComponent, PlaSharedModule, PtaSharedModule],
  template: `
    <pta-error-detection>
      <ion-header>
        <pla-app-bar
          [defaultHref]="page().defaultHref"
          [pageTitle]="titleKey() | translate"
          [subtitle]="page().subtitle"
          [actions]="page().actions" />
      </ion-header>
      <ion-content>
        <pla-banner [data]="page().refusal" />
        <pla-infinite-list
          lblEmptyToken="pta.timesheets.entry_gone"
          lblErrorToken="pta.timesheets.load_failed"
          [wrapInCard]="false"
          [items]="page().entry"
          [state]="page()"
          (reload)="reload.emit()">
          <div class="pla-surface pla-divided"><ng-content /></div>
        </pla-infinite-list>
      </ion-content>
    </pta-error-detection>
  `,
  styles: ':host { display: contents; }',
})
export class PtaEntryFrameComponent {
  readonly titleKey = input.required<string>();
  /**
   * The list takes this whole object as its state, so loading and error must keep these names. The
   * entry is only handed on as the list's items, which is why its type stays open.
   */
  readonly page = input.required<{
    entry: unknown;
    loading: boolean;
    error: unknown;
    subtitle: Subtitle;
    defaultHref: string;
    actions: AppBarAction[];
    refusal: BannerData | null;
  }>();
  readonly reload = output();
}
