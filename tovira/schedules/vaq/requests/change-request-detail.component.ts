/*
 * Shows one change request from the store and lets the user decide on it. The stage of the request
 * and the user's part in it give the list of choices; approval becomes the form's main button and
 * the rest become buttons beside it. Each of them ends in `decide`, which sends the action with
 * the comment and leaves success and failure to the submission. The configuration of the request's
 * team is loaded if it is missing, as it tells whether a manager must approve.
 */
import { Component, Input, computed, inject, viewChild, type OnInit } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { TranslationService } from '@frame/language';
import { Store } from '@ngrx/store';
import {
  DecideScheduleChangeRequest,
  DecideScheduleChangeRequestFailure,
  DecideScheduleChangeRequestSuccess,
  injectVaqSubmission,
  LoadEmployeeScheduleTeamData,
  SCHEDULE_COMMENT_LIMIT,
  selectCurrentSchedPersonaId,
  type VaqRequestDecision,
  type VaqShift,
  type VaqTeamManagership,
} from '@tovira/time/vaq';
import { FormComponent, PlaForms, PlaSharedModule } from '@tovira/ui';
import { selectScheduleTeamConfigs } from '../core/schedule.selectors';
import { VaqShiftTexts } from '../shared/shift-texts';
import {
  REQUEST_STATUSES,
  REQUEST_TYPE_KEYS,
  isSubmittedBy,
  selectChangeRequests,
  toScheduleChangeRequestType,
  waitsFor,
} from './change-requests';

/**
 * The key is the label of the button that sends the action.
 */
type Choice = [action: VaqRequestDecision['action'], key: string];

const WITHDRAW: Choice = ['CANCEL', 'vaq.sched.mobile.page.request.action.withdraw'];
/**
 * What the person can do for whom the request waits. The submitter has no `DENY` here, because
 * `choices` offers them `WITHDRAW` at every stage of a pending request.
 */
const CHOICES_BY_STAGE: Record<string, Choice[]> = {
  SUBMITTER: [['APPROVE', 'vaq.sched.mobile.page.request.action.accept']],
  RECEIVER: [
    ['APPROVE', 'vaq.sched.mobile.page.request.action.accept'],
    ['DENY', 'vaq.sched.mobile.page.request.action.decline'],
  ],
  MANAGER: [
    ['APPROVE', 'pellora.Approve'],
    ['DENY', 'vaq.sched.mobile.page.request.action.deny'],
  ],
};

@Component({
  selector: 'vaq-change-request-detail',
  imports: [PlaForms, PlaSharedModule],
  template: `
    <pla-form
      [title]="'vaq.sched.mobile.page.request.details' | translate"
      [subtitle]="request()?.submitter?.preferredName"
      [submission]="submission"
      [submitLabel]="approval() ?? '' | translate"
      [hideSubmitButton]="!approval()">
      @if (request(); as request) {
        @if (needsManager()) {
          <div class="pla-surface pla-padded person">
            <zuv-icon name="info" />{{ 'vaq.sched.page.request.scheduleChange.managerApprovalRequired' | translate }}
          </div>
        }
        @for (pairs of detailLists(); track $index) {
          <div class="pla-surface pla-divided">
            @for (pair of pairs; track pair.key) {
              <pla-detail [label]="pair.key | translate">{{ pair.value }}</pla-detail>
            }
          </div>
        }
        @if (commentHistory().length) {
          <pla-section-heading [label]="'vaq.sched.page.request.scheduleChange.notes' | translate" />
          <div class="pla-surface pla-divided">
            @for (note of commentHistory(); track $index) {
              <pla-detail [label]="note.name + ' · ' + (note.date | plaDate: null : timezone)">{{
                note.content
              }}</pla-detail>
            }
          </div>
        }
        @if (choices().length) {
          <form [formGroup]="form" (ngSubmit)="decide('APPROVE')">
            <pla-form-item>
              <zuv-label>{{ 'vaq.sched.page.request.scheduleChange.comment' | translate }}</zuv-label>
              <zuv-textarea formControlName="comment" />
            </pla-form-item>
          </form>
        }
      } @else {
        <pla-list-placeholder>{{ 'vaq.sched.controls.table.empty' | translate }}</pla-list-placeholder>
      }
      @for (choice of otherChoices(); track choice[0]) {
        <zuv-button
          slot="actions"
          emphasis="mid"
          expand
          [disabled]="submission.busy()"
          (zuvMenuTrigger)="decide(choice[0])">
          {{ choice[1] | translate }}
        </zuv-button>
      }
    </pla-form>
  `,
  styleUrl: '../shared/person-row.css',
})
export class VaqChangeRequestDetailComponent implements OnInit {
  private readonly store = inject(Store);
  private readonly translation = inject(TranslationService);
  private readonly texts = inject(VaqShiftTexts);
  private readonly formComponent = viewChild.required(FormComponent);
  private readonly personaId = this.store.selectSignal(selectCurrentSchedPersonaId);
  private readonly requests = this.store.selectSignal(selectChangeRequests);
  private readonly configs = this.store.selectSignal(selectScheduleTeamConfigs);

  @Input({ required: true }) requestId!: string;
  @Input({ required: true }) approvalId!: string;
  @Input() teamManagerships: VaqTeamManagership[] = [];
  /** Whether it is in the team on the screen. Counts until the configuration of the request's own team is loaded. */
  @Input() isManagerApprovalRequired?: boolean;
  @Input() timezone?: string;

  protected readonly submission = injectVaqSubmission('sched');
  /**
   * `nonNullable` keeps the value a string, so `decide` can trim it without a check for null.
   */
  protected readonly form = new FormGroup({
    comment: new FormControl('', { nonNullable: true, validators: Validators.maxLength(SCHEDULE_COMMENT_LIMIT) }),
  });
  /**
   * `requestId` is a plain input and not a signal, so this is computed again only when the
   * requests in the store change. The id has to be set before the first read and stay the same.
   */
  protected readonly request = computed(() => this.requests().find(({ id }) => id === this.requestId));
  protected readonly commentHistory = computed(() => this.request()?.notes ?? []);

  /** The request, the shift that is given away, and who takes it. */
  protected readonly detailLists = computed(() => {
    // The template reads this list only where a request was found, which the `!` relies on.
    const { type, status, stage, scheduleTeam, submitter, receiver, changes } = this.request()!;
    const text = (key: string) => this.translation.instant(key);
    // Without a shift the result is undefined and its row disappears. Empty parts are removed
    // before joining, so no separator is left over.
    const shiftText = (shift?: VaqShift) =>
      shift &&
      [this.texts.getShiftDateTime(shift, this.timezone), this.texts.getLaborMetrics(shift.lmMap)]
        .filter(Boolean)
        .join(' · ');
    const waitingFor = {
      SUBMITTER: submitter?.preferredName,
      RECEIVER: receiver?.preferredName,
      MANAGER: text('vaq.sched.mobile.page.request.manager'),
    }[stage];
    // The first change is the shift given, the second the shift obtained. With a single change,
    // `at(1)` is undefined and the last group only names the receiver, or says that the shift
    // becomes unassigned. A request that is no longer pending yields `false` for `waitingFor`, and
    // the filter at the end removes that row as well.
    return [
      [
        {
          key: 'vaq.sched.mobile.page.request.type',
          value: text(REQUEST_TYPE_KEYS[toScheduleChangeRequestType(type)]),
        },
        { key: 'pellora.Status', value: text(REQUEST_STATUSES[status].key) },
        { key: 'vaq.sched.mobile.page.request.waitingFor', value: status === 'PENDING' && waitingFor },
        { key: 'vaq.sched.mobile.page.request.team', value: scheduleTeam?.name },
      ],
      [
        { key: 'vaq.sched.mobile.page.request.submitter', value: submitter?.preferredName },
        { key: 'vaq.sched.mobile.page.request.list.shiftGiven', value: shiftText(changes.at(0)?.scheduleDayPart) },
      ],
      [
        {
          key: 'vaq.sched.mobile.page.request.list.description.receiver',
          value: receiver?.preferredName ?? text('vaq.sched.page.schedule.unassignedShifts'),
        },
        { key: 'vaq.sched.mobile.page.request.list.shiftObtained', value: shiftText(changes.at(1)?.scheduleDayPart) },
      ],
    ].map(pairs => pairs.filter(({ value }) => value));
  });

  /**
   * A manager for whom the request waits gets `APPROVE` and `DENY`; if they also submitted it,
   * `WITHDRAW` is added. Once the request is decided, or if it is not found, the list is empty and
   * the comment field and the buttons disappear.
   */
  protected readonly choices = computed(() => {
    const request = this.request();
    if (request?.status !== 'PENDING') return [];
    return [
      ...(waitsFor(request, this.personaId(), this.teamManagerships) ? CHOICES_BY_STAGE[request.stage] : []),
      ...(isSubmittedBy(request, this.personaId()) ? [WITHDRAW] : []),
    ];
  });

  /** Shown to everybody except the manager who has to decide. */
  protected readonly needsManager = computed(() => {
    const { status, stage, scheduleTeam } = this.request()!;
    if (status !== 'PENDING') return false;
    // At this stage, having an approval button means that the user is the one who decides.
    if (stage === 'MANAGER') return !this.approval();
    const config = this.configs()[scheduleTeam?.id ?? '']?.value;
    // `??` lets a `false` from the configuration win over a `true` from the input; the input
    // counts only while the setting is undefined or null.
    return config?.managerApprovalRequiredForShiftSwapEnabled ?? this.isManagerApprovalRequired;
  });

  /** The text of the main button, if there is one. */
  protected readonly approval = computed(() => this.choices().find(([action]) => action === 'APPROVE')?.[1]);

  protected readonly otherChoices = computed(() => this.choices().filter(([action]) => action !== 'APPROVE'));

  /**
   * Runs once, after the inputs are set. If the request is not in the store by then, no
   * configuration is requested here.
   */
  ngOnInit(): void {
    const scheduleTeamId = this.request()?.scheduleTeam?.id;
    if (scheduleTeamId && !this.configs()[scheduleTeamId]?.value)
      this.store.dispatch(LoadEmployeeScheduleTeamData({ scheduleTeamId }));
  }

  protected decide(action: VaqRequestDecision['action']): void {
    // Ends every kind of decision, a withdrawal as much as an approval.
    if (this.formComponent().showErrors()) return;
    const { requestId, approvalId } = this;
    // A comment of spaces only is sent as an empty string. The length limit applies to the text
    // before trimming.
    const comment = this.form.getRawValue().comment.trim();
    const { stage, changes } = this.request()!;
    const shift = changes.at(0)?.scheduleDayPart;
    // Set before sending, so that the submission already knows which shift it concerns; undefined
    // if the request has no first shift.
    this.submission.about = shift && this.texts.getShiftDateTime(shift, this.timezone);
    void this.submission.send(
      DecideScheduleChangeRequest({ requestId, approvalId, action, comment, byManager: stage === 'MANAGER' }),
      DecideScheduleChangeRequestSuccess,
      DecideScheduleChangeRequestFailure,
    );
  }
}
