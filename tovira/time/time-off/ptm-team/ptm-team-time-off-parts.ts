import { Component, computed, inject, input } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { isUnanswered, mayShowAfterReload } from '@frame/http/request-timeout.interceptor';
import { TranslationService } from '@frame/language';
import { DialogService } from '@frame/ui/dialog.service';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { makeUniqueId } from '@tovira/core/people';
import { FooterButtonsComponent, PlaSharedModule } from '@tovira/ui';
import { filter } from 'rxjs';
import { PageLoads } from '../../pages/page-loads';
import { PtmHoursPipe } from '../../ptm/ptm-hours.pipe';
import type { PtmRequestKind, PtmTeamRequest } from '../ptm/ptm-time-off-api';
import { RequestStatusComponent } from '../request-status.component';
import {
  ApprovePtmRequests,
  ApprovePtmRequestsFail,
  DenyPtmRequests,
  DenyPtmRequestsFail,
  selectPtmDeciding,
} from './ptm-team-time-off.slice';

export const KIND_TEXTS: Record<PtmRequestKind, { title: string; empty: string }> = {
  new: { title: 'mobile.time.teamTimeOff.new', empty: 'mobile.time.teamTimeOff.noNewRequestMessage' },
  'modified-pending': {
    title: 'mobile.time.teamTimeOff.modifiedPending',
    empty: 'mobile.time.teamTimeOff.noModifiedRequestMessage',
  },
  'cancel-pending': {
    title: 'mobile.time.teamTimeOff.cancelPending',
    empty: 'mobile.time.teamTimeOff.noCancelRequestMessage',
  },
  history: { title: 'mobile.time.teamTimeOff.history', empty: 'mobile.core.noRequestsFound' },
};

@Component({
  selector: 'ptm-team-time-off-header',
  imports: [PlaSharedModule],
  template: `<pla-app-bar defaultHref="/home" [pageTitle]="'mobile.time.teamTimeOff.title' | translate" />`,
})
export class PtmTeamTimeOffHeaderComponent {}

/** The content of a row: the employee and the lines of their request. */
@Component({
  selector: 'ptm-team-time-off-list-item',
  imports: [PlaSharedModule, PtmHoursPipe, RequestStatusComponent],
  template: `
    @let request = listItemInfo();
    <pla-person-avatar
      aria-hidden="true"
      size="s"
      [employeeId]="employeeId()"
      [initials]="request.employeeInfo.employeeName | plaInitials" />
    <div>
      <p class="zuv-line-primary">{{ request.employeeInfo.employeeName }}</p>
      <p class="zuv-line-tertiary">
        {{ amount().key | translate: { value: (amount().total | ptmHours) } }} {{ request.requestType.description }}
      </p>
      <p class="zuv-line-tertiary">
        {{
          request.fromDate === request.toDate
            ? (request.fromDate | plaDate)
            : ([request.fromDate, request.toDate] | plaDateRange)
        }}
      </p>
      <pla-time-off-status [status]="request.requestStatus" />
    </div>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: var(--zuv_ref_spacing_16);
      padding-block: var(--zuv_ref_spacing_08);
    }

    div {
      display: grid;
      flex: 1;
      gap: var(--zuv_ref_spacing_02);
      min-width: 0;
    }

    p {
      margin: 0;
    }

    p + p {
      color: var(--pla-quiet);
      font-size: 0.875rem;
      line-height: 1.35;
    }
  `,
})
export class PtmTeamTimeOffListItemComponent {
  readonly listItemInfo = input.required<PtmTeamRequest>();

  protected readonly employeeId = computed(() => {
    const { eeid, coid } = this.listItemInfo().employeeInfo;
    return makeUniqueId(eeid, coid);
  });

  protected readonly amount = computed(() => {
    const { policyRule, totalDays, totalHours } = this.listItemInfo();
    const [total, one, several] = policyRule.showPtoInDays
      ? [totalDays, 'mobile.time.dayWithValue', 'mobile.time.daysWithValue']
      : [totalHours, 'mobile.time.hourWithValue', 'mobile.time.hoursWithValue'];
    return { key: total > 1 ? several : one, total };
  });
}

/** The footer of a page on which a manager decides on requests. */
@Component({
  selector: 'ptm-team-time-off-decision',
  imports: [FooterButtonsComponent, PlaSharedModule],
  template: `
    <pla-footer-buttons>
      <zuv-button expand emphasis="mid" [disabled]="deciding()" (zuvMenuTrigger)="decide(deny)">{{
        'mobile.time.teamTimeOff.deny' | translate
      }}</zuv-button>
      <zuv-button expand [disabled]="deciding()" (zuvMenuTrigger)="decide(approve)">{{
        'mobile.time.teamTimeOff.approve' | translate
      }}</zuv-button>
    </pla-footer-buttons>
  `,
})
export class PtmTeamTimeOffDecisionComponent {
  private readonly store = inject(Store);
  private readonly dialogs = inject(DialogService);
  private readonly translation = inject(TranslationService);

  readonly requestIds = input.required<number[]>();

  protected readonly deciding = this.store.selectSignal(selectPtmDeciding);
  protected readonly approve = ApprovePtmRequests;
  protected readonly deny = DenyPtmRequests;

  constructor() {
    // The decision may have reached the server anyway, or another manager was first. Offline, reloading would only
    // clear the page.
    const page = inject(PageLoads);
    inject(Actions)
      .pipe(
        ofType(ApprovePtmRequestsFail, DenyPtmRequestsFail),
        filter(({ payload }) => !isUnanswered(payload) || mayShowAfterReload(payload)),
        takeUntilDestroyed(),
      )
      .subscribe(() => page.reload());
  }

  protected decide(decision: typeof ApprovePtmRequests | typeof DenyPtmRequests): void {
    const requestIds = this.requestIds();
    if (!requestIds.length) return this.dialogs.show(this.translation.instant('mobile.common.noneSelected'));
    if (!this.deciding()) this.store.dispatch(decision({ requestIds }));
  }
}
