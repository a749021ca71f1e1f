import { Component, Input, computed, inject } from '@angular/core';
import { FormControl, Validators } from '@angular/forms';
import { TranslationService } from '@frame/language';
import { Store } from '@ngrx/store';
import {
  DecideScheduleChangeRequest,
  SCHEDULE_COMMENT_LIMIT,
  injectSendForm,
  selectCurrentSchedPersonaId,
  type VaqRequestDecision,
  type VaqShift,
  type VaqTeamManagership,
} from '@tovira/time';
import { ActionMenuService, PlaForms, PlaSharedModule } from '@tovira/ui';
import { VaqScheduleModalComponent } from '../shared/modals';
import { VaqShiftTexts } from '../shared/shift-texts';
import {
  REQUEST_STATUSES,
  REQUEST_TYPE_KEYS,
  selectChangeRequests,
  toScheduleChangeRequestType,
  waitsFor,
} from './change-requests';

type Choice = [action: VaqRequestDecision['action'], key: string];

const WITHDRAW: Choice = ['CANCEL', 'vaq.sched.mobile.page.request.action.withdraw'];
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
  imports: [PlaForms, PlaSharedModule, VaqScheduleModalComponent],
  template: `
    <vaq-schedule-modal
      [heading]="'vaq.sched.mobile.page.request.details' | translate"
      [action]="choices().length ? ('vaq.sched.mobile.page.request.actions' | translate) : null"
      (act)="showActionOptions()">
      @if (request(); as request) {
        @if (request.status === 'PENDING' && (isManagerApprovalRequired || request.stage === 'MANAGER')) {
          <div class="pla-surface person">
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
          <div class="pla-surface pla-padded">
            <pla-form-item>
              <zuv-label>{{ 'vaq.sched.page.request.scheduleChange.comment' | translate }}</zuv-label>
              <zuv-textarea [formControl]="comments" />
            </pla-form-item>
          </div>
        }
      } @else {
        <pla-list-placeholder>{{ 'vaq.sched.controls.table.empty' | translate }}</pla-list-placeholder>
      }
    </vaq-schedule-modal>
  `,
  styleUrl: '../shared/person-row.css',
})
export class VaqChangeRequestDetailComponent {
  static readonly label = 'vaq.sched.mobile.page.request.details';

  private readonly store = inject(Store);
  private readonly translation = inject(TranslationService);
  private readonly menus = inject(ActionMenuService);
  private readonly texts = inject(VaqShiftTexts);
  private readonly send = injectSendForm();
  private readonly personaId = this.store.selectSignal(selectCurrentSchedPersonaId);
  private readonly requests = this.store.selectSignal(selectChangeRequests);

  @Input({ required: true }) requestId!: string;
  @Input({ required: true }) approvalId!: string;
  @Input() teamManagerships: VaqTeamManagership[] = [];
  @Input() isManagerApprovalRequired?: boolean;
  @Input() timezone?: string;

  protected readonly comments = new FormControl('', {
    nonNullable: true,
    validators: Validators.maxLength(SCHEDULE_COMMENT_LIMIT),
  });
  protected readonly request = computed(() => this.requests().find(({ id }) => id === this.requestId));
  protected readonly commentHistory = computed(() => this.request()?.notes ?? []);

  /** The request, the shift that is given, and who takes it. */
  protected readonly detailLists = computed(() => {
    const { type, status, stage, scheduleTeam, submitter, receiver, changes } = this.request()!;
    const text = (key: string) => this.translation.instant(key);
    const shiftText = (shift?: VaqShift) =>
      shift &&
      [this.texts.getShiftDateTime(shift, this.timezone), this.texts.getLaborMetrics(shift.lmMap)]
        .filter(Boolean)
        .join(' · ');
    const waitingFor = {
      SUBMITTER: submitter.preferredName,
      RECEIVER: receiver?.preferredName,
      MANAGER: text('vaq.sched.mobile.page.request.manager'),
    }[stage];
    return [
      [
        {
          key: 'vaq.sched.mobile.page.request.type',
          value: text(REQUEST_TYPE_KEYS[toScheduleChangeRequestType(type)]),
        },
        { key: 'pellora.Status', value: text(REQUEST_STATUSES[status].key) },
        { key: 'vaq.sched.mobile.page.request.waitingFor', value: status === 'PENDING' && waitingFor },
        { key: 'vaq.sched.mobile.page.request.team', value: scheduleTeam.name },
      ],
      [
        { key: 'vaq.sched.mobile.page.request.submitter', value: submitter.preferredName },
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

  protected readonly choices = computed(() => {
    const request = this.request();
    if (request?.status !== 'PENDING') return [];
    return [
      ...(waitsFor(request, this.personaId(), this.teamManagerships) ? CHOICES_BY_STAGE[request.stage] : []),
      ...(request.submitter.id === this.personaId() ? [WITHDRAW] : []),
    ];
  });

  async showActionOptions(): Promise<void> {
    if (this.comments.invalid) return;
    const action = await this.menus.show({
      menuOptions: this.choices().map(([uid, key]) => ({ uid, title: this.translation.instant(key) })),
    });
    if (!action) return;
    const { requestId, approvalId } = this;
    this.send(DecideScheduleChangeRequest({ requestId, approvalId, action, comment: this.comments.value.trim() }));
  }
}
