/*
 * Shows a manager one request of the team with its days, comment and alerts. Until the request is
 * history, it also shows the balances that an approval would leave, and the footer for deciding.
 * The id from the route goes into a single load action, and the request and the balances come back
 * through separate selectors, each with its own loading state. The footer is disabled while the
 * request isn't current.
 */
import { Component, computed, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { isCurrent } from '@frame/state/loadable';
import { Store } from '@ngrx/store';
import { PlaSharedModule } from '@tovira/ui';
import { loadWithPage } from '../../pages/page-loads';
import { PtmAmountPipe, sumHours } from '../ptm/ptm-amounts';
import { REQUEST_TYPES, type PtmBalance, type PtmTeamRequest } from '../ptm/ptm-time-off-api';
import {
  PtmTeamTimeOffDecisionComponent,
  PtmTeamTimeOffHeaderComponent,
  PtmTeamTimeOffListItemComponent,
} from './ptm-team-time-off-parts';
import {
  LoadPtmTeamRequest,
  selectPtmTeamBalances,
  selectPtmTeamBalancesState,
  selectPtmTeamRequestDetail,
} from './ptm-team-time-off.slice';

/** The employee's balances in hours if the request is approved. An approved cancellation returns the hours. */
export function balancesAfterApproval(
  { kind, employeeInfo, requestType, totalHours, requestDetails }: PtmTeamRequest,
  balances: PtmBalance[],
) {
  // For 8 hours and a balance of 40, a cancellation gives 48 and any other kind 32.
  const sign = kind === REQUEST_TYPES.CANCEL_PENDING ? 1 : -1;
  // Types are told apart by description, because a day's type may have no pay code.
  const hasSeveralTypes = new Set(requestDetails.map(day => day.requestType.description)).size > 1;
  const hoursOf = ({ payCodeId, payCodeDescription }: PtmBalance) => {
    // With a single type, the total of the request is charged to the balance with its pay code,
    // and the other balances stay as they are.
    if (!hasSeveralTypes) return payCodeId === requestType.payCodeId ? totalHours : 0;
    // With several types, each balance is charged only for its own days. Those without a pay code
    // are matched by description. A day of 8 hours vacation and one of 4 hours sick leave turn
    // balances of 40 and 20 into 32 and 16.
    const days = requestDetails.filter(({ requestType: type }) =>
      type.payCodeId === undefined ? type.description === payCodeDescription : type.payCodeId === payCodeId,
    );
    return sumHours(days.map(({ requestedHours: hours }) => ({ hours })));
  };
  // The ids are compared as strings, so that 7 and '7' match. Balances of other employees are left
  // out.
  return balances
    .filter(({ empId }) => String(empId) === String(employeeInfo.empId))
    .map(balance => ({
      description: balance.payCodeDescription,
      adjustedBalance: balance.hours + sign * hoursOf(balance),
    }));
}

/** One request of the team, with what a manager needs to decide it. */
@Component({
  selector: 'ptm-team-time-off-detail',
  host: { class: 'ion-page' },
  imports: [
    PlaSharedModule,
    PtmAmountPipe,
    PtmTeamTimeOffDecisionComponent,
    PtmTeamTimeOffHeaderComponent,
    PtmTeamTimeOffListItemComponent,
  ],
  template: `
    @let request = detail().loaded ? detail().value : null;
    <ion-header><ptm-team-time-off-header /></ion-header>
    <ion-content>
      <pla-infinite-list [wrapInCard]="false" [items]="request" [state]="detail()" (reload)="load()">
        @if (request) {
          @let policy = request.policyRule;
          <div class="pla-surface pla-divided">
            <zuv-list-item tabindex="-1"><ptm-team-time-off-list-item [listItemInfo]="request" /></zuv-list-item>
            @if (request.comment) {
              <pla-detail [label]="'pellora.Comment' | translate">{{ request.comment }}</pla-detail>
            }
          </div>

          <pla-section-heading
            [label]="
              (policy?.showPtoInDays
                ? 'mobile.time.teamTimeOff.daysRequested'
                : 'mobile.time.teamTimeOff.hoursRequested'
              ) | translate
            " />
          <div class="pla-surface pla-divided" role="list">
            @for (day of request.requestDetails; track $index) {
              <zuv-list-item tabindex="-1">
                <p class="zuv-line-primary">{{ day.date | plaDate: 'materialDate' }}</p>
                <p class="zuv-line-tertiary">
                  {{ day.requestedHours | ptmAmount: policy }}
                  {{ day.requestType.description }}
                </p>
              </zuv-list-item>
            }
          </div>

          @if (waits()) {
            <pla-section-heading [label]="'mobile.time.teamTimeOff.balanceAfterApproval' | translate" />
            <pla-infinite-list
              messageWrapInCard
              lines="full"
              data-automation="balances-after"
              lblEmptyToken="mobile.core.pto.noPlans"
              [items]="balances()"
              [state]="balancesState()"
              (reload)="load()">
              @for (balance of balances(); track $index) {
                <pla-detail role="listitem" inline [label]="balance.description">{{
                  balance.adjustedBalance | ptmAmount: policy
                }}</pla-detail>
              }
            </pla-infinite-list>
          }

          @if (request.alerts?.length) {
            <pla-section-heading [label]="'mobile.time.teamTimeOff.warningDivider' | translate" />
            <div class="pla-surface pla-divided">
              @for (alert of request.alerts; track $index) {
                <pla-detail [label]="alert.title">{{ alert.description }}</pla-detail>
              }
            </div>
          }
        }
      </pla-infinite-list>
    </ion-content>
    @if (request && waits()) {
      <ptm-team-time-off-decision
        [requestIds]="[request.id]"
        [disabled]="!isCurrent(detail())"
        [leaveFor]="['/team-time-off-requests-list/' + request.kind, '/team-time-off']" />
    }
  `,
})
export class PtmTeamTimeOffDetailComponent {
  private readonly store = inject(Store);
  /**
   * Read once from the snapshot: an instance of this page stays with one request.
   */
  private readonly id = inject(ActivatedRoute).snapshot.paramMap.get('id') ?? '';
  private readonly allBalances = this.store.selectSignal(selectPtmTeamBalances);

  protected readonly detail = this.store.selectSignal(selectPtmTeamRequestDetail);
  protected readonly balancesState = this.store.selectSignal(selectPtmTeamBalancesState);
  /**
   * Also true before anything has loaded, since undefined isn't HISTORY. The template therefore
   * checks the request as well before it shows the footer.
   */
  protected readonly waits = computed(() => this.detail().value?.kind !== REQUEST_TYPES.HISTORY);
  /** Never taken from an earlier load: the manager may have approved another request since. */
  protected readonly balances = computed(() => {
    // An empty list hides the old figures while the balances are loading or have failed. The state
    // passed along with it lets the list tell this from an employee without plans.
    const request = this.detail().value;
    return request && isCurrent(this.balancesState()) ? balancesAfterApproval(request, this.allBalances()) : [];
  });
  /**
   * Templates can only call members of the class, so the imported function is exposed here.
   */
  protected readonly isCurrent = isCurrent;

  constructor() {
    loadWithPage(() => this.load());
  }

  /**
   * Nothing else is dispatched for the balances here, so the retry of either list in the template
   * goes through this action.
   */
  protected load(): void {
    this.store.dispatch(LoadPtmTeamRequest({ id: this.id }));
  }
}
