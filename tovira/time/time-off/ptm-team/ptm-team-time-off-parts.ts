/*
 * Holds what the team's time-off pages share: the texts for each kind of request, the header, the
 * content of a row and the footer for approving or denying. The footer gets the ids from its page,
 * asks for confirmation, dispatches the decision and waits for its outcome in the stream of
 * actions. It then either leaves the page or reloads it. Which requests are being decided is kept
 * in the store, so the buttons are blocked wherever one of them is shown.
 */
import { Component, computed, inject, input } from '@angular/core';
import { answerIn, isOutcomeOf } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { PageHistory, injectPage } from '@frame/navigation';
import { DialogService } from '@frame/ui/dialog.service';
import { oneAtATime } from '@frame/ui/overlays';
import { Actions } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { makeUniqueId } from '@tovira/core/people';
import { FooterButtonsComponent, PlaSharedModule } from '@tovira/ui';
import { PlaNumberPipe } from '@tovira/ui/formats/number.pipe';
import { filter, take } from 'rxjs';
import { CheckingChangeComponent } from '../../pages/checking-change.component';
import { PageLoads } from '../../pages/page-loads';
import { PtmHoursPipe } from '../../ptm/ptm-hours.pipe';
import { typesOf, type PtmRequestKind, type PtmTeamRequest } from '../ptm/ptm-time-off-api';
import { RequestStatusComponent } from '../request-status.component';
import { ApprovePtmRequests, DenyPtmRequests, selectPtmDeciding } from './ptm-team-time-off.slice';

/**
 * The Record type makes the compiler ask for texts as soon as a kind is added.
 */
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
        {{ amount().key | translate: { value: (amount().total | ptmHours) } }} {{ typesOf(request) }}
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
  protected readonly typesOf = typesOf;
  private readonly numbers = inject(PlaNumberPipe);

  /**
   * The avatar gets an id only if both parts are known. Otherwise it has just the initials to go
   * by.
   */
  protected readonly employeeId = computed(() => {
    const { eeid, coid } = this.listItemInfo().employeeInfo;
    return eeid && coid ? makeUniqueId(eeid, coid) : undefined;
  });

  /**
   * The policy decides whether the row counts days or hours. Without a policy it counts hours.
   */
  protected readonly amount = computed(() => {
    const { policyRule, totalDays, totalHours } = this.listItemInfo();
    const [total, one, several] = policyRule?.showPtoInDays
      ? [totalDays, 'mobile.time.dayWithValue', 'mobile.time.daysWithValue']
      : [totalHours, 'mobile.time.hourWithValue', 'mobile.time.hoursWithValue'];
    // Anything up to 1 takes the singular text, so half a day and one day share it. Above 1 it is
    // the plural, unless isSingular objects: languages differ here, and French, for one, uses the
    // singular for 1.5.
    return { key: total > 1 && !this.numbers.isSingular(total) ? several : one, total };
  });
}

type Decision = 'approve' | 'deny';

/**
 * Keeps the action and the texts of a decision together, so that decide needs no branches for the
 * two.
 */
const DECISIONS = {
  approve: {
    request: ApprovePtmRequests,
    questionOne: 'mobile.time.teamTimeOff.approveOneQuestion',
    questionSeveral: 'mobile.time.teamTimeOff.approveSeveralQuestion',
    confirm: 'mobile.time.teamTimeOff.approve',
  },
  deny: {
    request: DenyPtmRequests,
    questionOne: 'mobile.time.teamTimeOff.denyOneQuestion',
    questionSeveral: 'mobile.time.teamTimeOff.denySeveralQuestion',
    confirm: 'mobile.time.teamTimeOff.deny',
  },
};

/** The footer of a page on which a manager decides on requests. After a success, the page is left. */
@Component({
  selector: 'ptm-team-time-off-decision',
  imports: [CheckingChangeComponent, FooterButtonsComponent, PlaSharedModule],
  template: `
    @if (isSending()) {
      <pla-checking-change />
    }
    <pla-footer-buttons>
      <zuv-button expand emphasis="mid" [disabled]="isBusy()" (zuvMenuTrigger)="deny()">{{
        'mobile.time.teamTimeOff.deny' | translate
      }}</zuv-button>
      <zuv-button expand [disabled]="isBusy()" (zuvMenuTrigger)="approve()">{{
        'mobile.time.teamTimeOff.approve' | translate
      }}</zuv-button>
    </pla-footer-buttons>
  `,
})
export class PtmTeamTimeOffDecisionComponent {
  private readonly store = inject(Store);
  private readonly actions = inject(Actions);
  private readonly dialogs = inject(DialogService);
  private readonly translation = inject(TranslationService);
  private readonly loads = inject(PageLoads);
  private readonly page = injectPage();
  private readonly history = inject(PageHistory);
  private readonly deciding = this.store.selectSignal(selectPtmDeciding);

  readonly requestIds = input.required<number[]>();
  readonly disabled = input(false);
  /** The URLs from which users may have come. Without one of them before this page, the last is opened. */
  readonly leaveFor = input.required<string[]>();

  /**
   * One shared id is enough: with 4 and 5 being decided, a footer for 5 and 6 is blocked. Without
   * any ids this is false, so the buttons stay enabled and decide can say that nothing is
   * selected.
   */
  protected readonly isSending = computed(() => this.requestIds().some(id => this.deciding().includes(id)));
  protected readonly isBusy = computed(() => this.disabled() || this.isSending());
  /**
   * The promise of decide lasts until the question is answered, so the wrapper covers the time in
   * which the dialog is open.
   */
  protected readonly approve = oneAtATime(() => this.decide('approve'));
  protected readonly deny = oneAtATime(() => this.decide('deny'));

  /**
   * After a success the URLs in leaveFor are tried in order. From the detail of a new request,
   * that is '/team-time-off-requests-list/new' if the history leads back to it, and
   * '/team-time-off' otherwise. After an error the page stays and loads its data again.
   */
  private async decide(decision: Decision): Promise<void> {
    // Read once, before the question: the checks may change while the dialog is open, and the
    // requests sent must be those the manager was asked about.
    const requestIds = this.requestIds();
    const count = requestIds.length;
    if (!count) return this.dialogs.show(this.translation.instant('mobile.common.noneSelected'));
    const { request, questionOne, questionSeveral, confirm } = DECISIONS[decision];
    const question = { header: count > 1 ? questionSeveral : questionOne, confirm };
    // The busy check comes first, so no question appears for requests that are already being
    // decided.
    if (this.isBusy() || !(await this.dialogs.confirm(question, { count }))) return;

    const write = request({ requestIds });
    // Subscribed before the dispatch below, because the stream doesn't repeat past actions and a
    // quick outcome would be missed. The filter lets through only the outcome of this very action,
    // and take(1) ends the subscription after it.
    this.actions
      .pipe(
        filter(outcome => isOutcomeOf(write, outcome)),
        take(1),
      )
      .subscribe(outcome => {
        // Another manager may have been first.
        if ('error' in answerIn(outcome)) this.loads.reload();
        else this.page.leave(this.leaveFor().find(url => this.history.leadsBackTo(url)) ?? this.leaveFor().at(-1)!);
      });
    this.store.dispatch(write);
  }
}
