/*
 * Shows the user's change requests in up to four groups and opens the detail form of the one that
 * is clicked. Creating the component dispatches a load, and the store answers through two
 * selectors: the approvals, which are steps of requests, and the requests themselves. Each
 * approval is looked up among the requests by id, which decides its group and supplies its lines
 * of text. New values from either selector regroup the lists.
 */
import { Component, Input, computed, inject } from '@angular/core';
import { Store } from '@ngrx/store';
import {
  LoadRequestApprovals,
  selectCurrentSchedPersonaId,
  type VaqChangeRequestRecord,
  type VaqRequestApproval,
  type VaqTeamManagership,
} from '@tovira/time/vaq';
import { FormOpener, PlaForms, PlaSharedModule } from '@tovira/ui';
import { VaqShiftTexts } from '../shared/shift-texts';
import {
  REQUEST_STATUSES,
  REQUEST_TYPE_KEYS,
  selectChangeRequestList,
  selectRequestApprovals,
  selectRequestApprovalsLoading,
  toScheduleChangeRequestType,
  waitsFor,
} from './change-requests';

/**
 * The order of the entries is the order of the groups on the page. Each text key also identifies
 * its group: `listOf` returns it and the template tracks by it, so no two entries may share one.
 */
const LISTS = {
  answer: 'vaq.sched.mobile.page.request.list.yourAnswer',
  approval: 'vaq.sched.mobile.page.request.list.yourApproval',
  others: 'vaq.sched.mobile.page.request.list.others',
  closed: 'vaq.sched.mobile.page.request.list.closed',
};

/** The change requests that involve the user, grouped by who has to decide. */
@Component({
  selector: 'vaq-change-requests',
  imports: [PlaForms, PlaSharedModule],
  template: `
    @let loading = requestApprovalsLoading$ | async;
    <pla-form hideSubmitButton [title]="'vaq.sched.controls.menu.changeRequests' | translate">
      <pla-infinite-list
        lblEmptyToken="vaq.sched.mobile.page.request.list.empty"
        emptyIcon="swap"
        [wrapInCard]="false"
        [items]="lists()"
        [loading]="loading"
        [error]="list().error"
        (reload)="load()">
        @for (group of lists(); track group.header) {
          <pla-section-heading [label]="group.header | translate" />
          <div class="pla-surface pla-divided" role="list">
            @for (approval of group.approvals; track approval.id) {
              @let row = getRequestDetails(approval.request.id);
              <zuv-list-item (zuvListItemClicked)="viewRequest(approval.request.id, approval.id)">
                @if (row) {
                  <p class="zuv-line-primary">{{ row.name }}</p>
                  <p class="zuv-line-secondary">{{ row.time }}</p>
                  <p class="zuv-line-tertiary">
                    {{ row.type | translate }}{{ group.isClosed ? ' - ' + (row.status | translate) : '' }}
                  </p>
                }
                <zuv-icon slot="right" name="menu-caret-right" flipRtl />
              </zuv-list-item>
            }
          </div>
        }
      </pla-infinite-list>
    </pla-form>
  `,
})
export class VaqChangeRequestsComponent {
  private readonly store = inject(Store);
  private readonly texts = inject(VaqShiftTexts);
  private readonly forms = inject(FormOpener);
  private readonly personaId = this.store.selectSignal(selectCurrentSchedPersonaId);
  private readonly approvals = this.store.selectSignal(selectRequestApprovals);

  @Input() teamManagerships: VaqTeamManagership[] = [];
  @Input() isManagerApprovalRequired?: boolean;
  @Input() timezone?: string;

  protected readonly list = this.store.selectSignal(selectChangeRequestList);
  protected readonly requestApprovalsLoading$ = this.store.select(selectRequestApprovalsLoading);
  /** Only lists that have entries, newest first. */
  protected readonly lists = computed(() => {
    // The approvals arrive sorted by request id, so they are sorted again by time. The copy
    // matters because `sort` works in place and would reorder the array that the selector has
    // memoized.
    const newestFirst = [...this.approvals()].sort(
      (one, other) => Date.parse(other.timestamp) - Date.parse(one.timestamp),
    );
    return Object.values(LISTS)
      .map(header => ({
        header,
        isClosed: header === LISTS.closed,
        approvals: newestFirst.filter(approval => this.listOf(approval) === header),
      }))
      .filter(({ approvals }) => approvals.length);
  });

  constructor() {
    this.load();
  }

  viewRequest(requestId: string, approvalId: string): void {
    // Reads the inputs at the moment of the click. The detail component is imported only then, so
    // it stays out of this component's bundle.
    const { teamManagerships, isManagerApprovalRequired, timezone } = this;
    void this.forms.open(
      () => import('./change-request-detail.component').then(file => file.VaqChangeRequestDetailComponent),
      { requestId, approvalId, teamManagerships, isManagerApprovalRequired, timezone },
    );
  }

  getRequestDetails(requestId: string) {
    const request = this.requestOf(requestId);
    if (!request) return undefined;
    // Only the first change is shown. A swap has a second one for the co-worker's shift, which
    // this line leaves out.
    const shift = request.changes.at(0)?.scheduleDayPart;
    // A person without a preferred name contributes an empty array, which `flatMap` drops together
    // with the arrow: two names give "A → B", a request without a receiver just "A".
    return {
      name: [request.submitter, request.receiver].flatMap(person => person?.preferredName ?? []).join(' → '),
      time: shift ? this.texts.getShiftDateTime(shift, this.timezone) : '',
      type: REQUEST_TYPE_KEYS[toScheduleChangeRequestType(request.type)],
      status: REQUEST_STATUSES[request.status].key,
    };
  }

  /**
   * Runs once on creation and again whenever the list asks for a reload.
   */
  protected load(): void {
    this.store.dispatch(LoadRequestApprovals());
  }

  private requestOf(requestId: string): VaqChangeRequestRecord | undefined {
    return this.list().value.requests.find(({ id }) => id === requestId);
  }

  private listOf(approval: VaqRequestApproval): string {
    const request = this.requestOf(approval.request.id);
    // The request's own status wins over that of the step: a step still PENDING under an APPROVED
    // request is closed. The step's status counts only if the request isn't in the list.
    if ((request ?? approval).status !== 'PENDING') return LISTS.closed;
    // A pending step whose request can't be found lands here too, since nobody can be named as the
    // one to decide.
    if (!request || !waitsFor(request, this.personaId(), this.teamManagerships)) return LISTS.others;
    return request.stage === 'MANAGER' ? LISTS.approval : LISTS.answer;
  }
}
