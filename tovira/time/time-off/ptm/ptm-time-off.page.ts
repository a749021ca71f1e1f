/*
 * Shows one request, found by the id in the route, with its status, comments and an amount for
 * each day. Two loads feed it: the request's detail and the summary, which brings the policy that
 * decides between days and hours. The content appears only when both are there, so loading and
 * errors of the two are combined into one state for the list. The page component itself only puts
 * header and detail together and provides `PageLoads` for them.
 */
import { Component, computed, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { NavigationDataService } from '@frame/navigation';
import { Store } from '@ngrx/store';
import { PlaSharedModule, type AppBarAction } from '@tovira/ui';
import { LoadingPage, PageLoads, loadWithPage } from '../../pages/page-loads';
import { RequestStatusComponent } from '../request-status.component';
import { PtmAmountPipe } from './ptm-amounts';
import { typesOf } from './ptm-time-off-api';
import { injectPtmSummary } from './ptm-time-off-lists';
import { LoadPtmRequestDetail, PtmPolicyRuleSelector, selectPtmRequestDetail } from './ptm-time-off.slice';

/**
 * The app bar of the page, with an action that leads to the balances.
 */
@Component({
  selector: 'ptm-time-off-header',
  imports: [PlaSharedModule],
  template: `<pla-app-bar
    defaultHref="/home"
    [pageTitle]="'mobile.menu.timeOffRequest' | translate"
    [actions]="appBarActions" />`,
})
export class PtmTimeOffHeaderComponent {
  private readonly navigation = inject(NavigationDataService);

  /**
   * The arrow function keeps `this` bound to the component when the app bar calls the handler
   * later.
   */
  protected readonly appBarActions: AppBarAction[] = [
    { label: { translationKey: 'mobile.core.balances' }, handler: () => this.navigation.forward('BalancesPage') },
  ];
}

/** One of the user's requests, day by day. */
@Component({
  selector: 'ptm-time-off-request-detail',
  imports: [PlaSharedModule, PtmAmountPipe, RequestStatusComponent],
  template: `
    @let request = detail().loaded ? detail().value : null;
    @let policy = policyRule();
    <pla-infinite-list
      [wrapInCard]="false"
      [items]="policy && request"
      [loading]="detail().loading || summary.state().loading"
      [error]="error()"
      (reload)="reload()">
      @if (request && policy) {
        <div class="pla-surface pla-divided">
          <zuv-list-item tabindex="-1">
            <p class="zuv-line-primary">{{ [request.fromDate, request.toDate] | plaDateRange }}</p>
            <p class="zuv-line-tertiary">{{ typesOf(request) }} · {{ request.totalHours | ptmAmount: policy }}</p>
            <pla-time-off-status slot="right" [status]="request.requestStatus" />
          </zuv-list-item>
          @if (request.comment) {
            <pla-detail [label]="'pellora.Comment' | translate">{{ request.comment }}</pla-detail>
          }
          @if (request.managerComment) {
            <pla-detail [label]="'mobile.time.timeoff.managerComment' | translate">{{
              request.managerComment
            }}</pla-detail>
          }
        </div>
        <pla-section-heading
          [label]="
            (policy.showPtoInDays ? 'mobile.time.teamTimeOff.daysRequested' : 'mobile.time.teamTimeOff.hoursRequested')
              | translate
          " />
        <div class="pla-surface pla-divided" role="list" data-automation="requested-days">
          @for (day of request.requestDetails; track $index) {
            <zuv-list-item tabindex="-1">
              <p class="zuv-line-primary">{{ day.date | plaDate: 'materialDate' }}</p>
              <p class="zuv-line-tertiary">
                {{ day.requestedHours | ptmAmount: policy }} {{ day.requestType.description }}
              </p>
            </zuv-list-item>
          }
        </div>
      }
    </pla-infinite-list>
  `,
})
export class PtmTimeOffRequestDetailComponent {
  private readonly store = inject(Store);
  /**
   * Taken from the snapshot, so it is read once and stays the same for the life of the component.
   */
  private readonly id = inject(ActivatedRoute).snapshot.paramMap.get('id') ?? '';

  protected readonly typesOf = typesOf;
  /**
   * The page can be opened without the hub having loaded the summary, so it makes sure of the
   * policy itself.
   */
  protected readonly summary = injectPtmSummary();
  protected readonly detail = this.store.selectSignal(selectPtmRequestDetail);
  protected readonly policyRule = this.store.selectSignal(PtmPolicyRuleSelector);
  /**
   * An error of the detail comes first. An error of the summary counts only while there is no
   * policy: if an earlier load left one in the store and a later load fails, the request can still
   * be shown with it. If the detail is fine but no policy ever arrived, the summary's error is
   * shown instead.
   */
  protected readonly error = computed(
    () => this.detail().error ?? (this.policyRule() ? null : this.summary.state().error),
  );

  constructor() {
    // The template uses the detail's value only while `loaded` is true and treats it as null
    // otherwise.
    loadWithPage(() => this.store.dispatch(LoadPtmRequestDetail({ id: this.id })));
  }

  /**
   * The one retry button stands for both loads, so both are started again. `summary.load` does
   * nothing if the summary is already loading, while the detail is requested in any case.
   */
  protected reload(): void {
    this.summary.load();
    this.store.dispatch(LoadPtmRequestDetail({ id: this.id }));
  }
}

/**
 * `PageLoads` is provided here rather than in the detail component, so that the page and its
 * content are given the same instance.
 */
@Component({
  selector: 'ptm-time-off-page',
  imports: [PlaSharedModule, PtmTimeOffHeaderComponent, PtmTimeOffRequestDetailComponent],
  providers: [PageLoads],
  template: `
    <ion-header><ptm-time-off-header /></ion-header>
    <ion-content><ptm-time-off-request-detail /></ion-content>
  `,
})
export class PtmTimeOffPage extends LoadingPage {}
