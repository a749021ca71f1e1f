/*
 * Shows the time clock page for ptm users: an app bar with an optional transfer action, the punch
 * panel, and the recent activity limited to five entries. The component keeps no loaded data
 * itself. It dispatches page actions, the effects answer them with load actions, and the results
 * come back through one state signal, from which the app bar's actions are derived too.
 */
import { Component, computed, inject } from '@angular/core';
import type { RefresherCustomEvent } from '@ionic/core/components';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { FormOpener, PlaSharedModule, type AppBarAction } from '@tovira/ui';
import { take } from 'rxjs';
import { loadWithPage } from '../../pages/page-loads';
import { viewAll } from '../../time-off/view-all';
import {
  NavigatedToPtmTimeClockPage,
  TimeClockPullToRefresh,
  TimeClockRefreshComplete,
} from '../time-clock-page.actions';
import { PtmTimeClockPunchPanelComponent } from './ptm-time-clock-punch-panel.component';
import { PtmTimeClockRecentActivityComponent } from './ptm-time-clock-recent-activity';
import { selectPtmTimeClock } from './ptm-time-clock.slice';

/** What the time clock page shows to users of ptm. */
@Component({
  selector: 'ptm-time-clock',
  host: { class: 'ion-page' },
  imports: [PlaSharedModule, PtmTimeClockPunchPanelComponent, PtmTimeClockRecentActivityComponent],
  template: `
    <ion-header>
      <pla-app-bar defaultHref="/home" [pageTitle]="'mobile.home.timeClock' | translate" [actions]="actions()" />
    </ion-header>
    <ion-content>
      <pla-hub (doRefresh)="refresh($event)">
        <pla-hub-primary><ptm-time-clock-punch-panel /></pla-hub-primary>
        <pla-hub-secondary>
          <pla-section-heading
            [label]="'mobile.time.recentActivity' | translate"
            [actions]="state().recentActivity.value.length ? viewAll : []" />
          <ptm-time-clock-recent-activity [limit]="5" />
        </pla-hub-secondary>
      </pla-hub>
    </ion-content>
  `,
})
export class PtmTimeClockComponent {
  private readonly store = inject(Store);
  private readonly forms = inject(FormOpener);
  /**
   * take(1) ends each subscription after one completion, so refresh() can subscribe anew at every
   * pull.
   */
  private readonly refreshed$ = inject(Actions).pipe(ofType(TimeClockRefreshComplete), take(1));

  protected readonly state = this.store.selectSignal(selectPtmTimeClock);
  protected readonly viewAll = viewAll('TimeClockRecentActivityPage');

  private readonly transfer: AppBarAction = {
    icon: 'swap',
    description: { translationKey: 'mobile.time.transfer' },
    isPrimary: true,
    handler: () =>
      this.forms.open(() =>
        import('./ptm-time-clock-transfer-form.component').then(file => file.PtmTimeClockTransferFormComponent),
      ),
  };
  /**
   * Offered once the employee has loaded with punching enabled. The setup summary can merely veto
   * it: while the summary is null or doesn't mention transfers, `undefined !== false` holds and
   * the action shows.
   */
  protected readonly actions = computed(() => {
    const { activeEmployee, setupSummary } = this.state();
    return activeEmployee.value?.isPunchEnabled && setupSummary.value?.isTransferAllowed !== false
      ? [this.transfer]
      : [];
  });

  constructor() {
    loadWithPage(
      () => this.store.dispatch(NavigatedToPtmTimeClockPage()),
      computed(() => this.state().recentActivity.loading),
    );
  }

  protected refresh({ target }: RefresherCustomEvent): void {
    // Subscribe before dispatching: actions aren't replayed, so a completion sent earlier would be
    // missed and the refresher would keep spinning.
    this.refreshed$.subscribe(() => void target.complete());
    this.store.dispatch(TimeClockPullToRefresh());
  }
}
