import { Component, computed, inject } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { FeatureFlagsService } from '@frame/feature-flags';
import { TranslationService } from '@frame/language';
import { AlertController, oneAtATime } from '@frame/ui/overlays';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import {
  AddNoteToScheduleDaySuccess,
  AddNoteToScheduleDayWithoutPLS,
  SCHEDULE_COMMENT_LIMIT,
  TeamSchedulePageNavigated,
  VaqPersonAvatarComponent,
  VaqTimeHelperService,
} from '@tovira/time';
import { PlaSharedModule, type AppBarAction } from '@tovira/ui';
import { injectModals } from '../shared/modals';
import * as Days from './schedule-day.selectors';
import { VaqScheduleShiftDisplayComponent } from './shift-display.component';
import { VaqShiftFormComponent } from './shift-form.component';
import { VaqShiftSummaryComponent } from './shift-summary.component';
import {
  selectCurrentTeamSchedule,
  selectTeamScheduleError,
  selectTeamScheduleLoading,
} from './team-schedule.selectors';

/** One day of a team's schedule. */
@Component({
  selector: 'vaq-schedule-day-page',
  imports: [PlaSharedModule, VaqPersonAvatarComponent, VaqScheduleShiftDisplayComponent],
  templateUrl: './schedule-day.page.html',
})
export class VaqScheduleDayPage {
  private readonly store = inject(Store);
  private readonly translation = inject(TranslationService);
  private readonly alerts = inject(AlertController);
  private readonly vaqTimeHelperService = inject(VaqTimeHelperService);
  private readonly openModal = injectModals();
  private readonly dayId = String(inject(ActivatedRoute).snapshot.params['dayId']);
  private readonly schedule = this.store.selectSignal(selectCurrentTeamSchedule);
  private readonly shifts = this.ofThisDay(Days.selectScheduleDayShifts());

  protected readonly canDisplayAddShiftButton = toSignal(inject(FeatureFlagsService).isOn('VAQ_TEAM_SCHEDULE_VIEW'), {
    initialValue: false,
  });
  protected readonly isLoading = this.store.selectSignal(selectTeamScheduleLoading);
  protected readonly error = this.store.selectSignal(selectTeamScheduleError);
  protected readonly scheduleDay = this.store.selectSignal(Days.selectScheduleDay(this.dayId));
  protected readonly currentDayCoverageLabel = this.ofThisDay(Days.selectDayCoverageLabel());
  protected readonly getTotalMinsOnDay = this.ofThisDay(Days.selectScheduledMinutesOfDay());
  protected readonly unscheduledEmployees = this.ofThisDay(Days.selectUnscheduledEmployeesOfDay());
  protected readonly assignedShifts = computed(() => this.shifts()?.filter(({ eeid }) => eeid));
  protected readonly unassignedShifts = computed(() => this.shifts()?.filter(({ eeid }) => !eeid));
  protected readonly commentKey = computed(() =>
    this.scheduleDay()?.note
      ? 'vaq.sched.page.request.scheduleChange.comment.edit'
      : 'vaq.sched.page.request.scheduleChange.comment.add',
  );
  protected readonly commentActions = computed((): AppBarAction[] => [
    { label: { translationKey: this.commentKey() }, isPrimary: true, handler: () => this.showCommentPrompt() },
  ]);
  protected readonly shiftActions = this.addAction(() => this.addShift());
  protected readonly unassignedActions = this.addAction(
    () => this.addUnassignedShift(),
    'vaq.sched.page.schedule.shift.addUnassignedShift',
  );

  /** What the user wrote last, until it is saved. */
  private unsavedComment?: string;

  constructor() {
    inject(Actions)
      .pipe(ofType(AddNoteToScheduleDaySuccess), takeUntilDestroyed())
      .subscribe(() => (this.unsavedComment = undefined));
    // Opened by its address, without the week's page below it.
    if (!this.scheduleDay()) this.load();
  }

  addShift(): void {
    void this.openModal(VaqShiftFormComponent, { dayId: this.dayId }, 'tmb-form');
  }

  addUnassignedShift(): void {
    void this.openModal(VaqShiftFormComponent, { dayId: this.dayId, isUnassignedShift: true }, 'tmb-form');
  }

  addEmployeeShift(assigneeEeid: string): void {
    if (this.canDisplayAddShiftButton())
      void this.openModal(VaqShiftFormComponent, { dayId: this.dayId, assigneeEeid }, 'tmb-form');
  }

  viewShift({ id }: Days.ShiftDisplay): void {
    void this.openModal(VaqShiftSummaryComponent, {
      id,
      dayId: this.dayId,
      canAddShifts: this.canDisplayAddShiftButton(),
    });
  }

  readonly showCommentPrompt = oneAtATime(async () => {
    const header = this.translation.instant(this.commentKey());
    const submit = (values: { comment: string }) => {
      const isValid = !!values.comment.trim() && values.comment.length <= SCHEDULE_COMMENT_LIMIT;
      if (isValid) this.submitComment(values);
      return isValid;
    };
    const alert = await this.alerts.create({
      header,
      inputs: [
        {
          name: 'comment',
          type: 'text',
          value: this.unsavedComment ?? this.scheduleDay()?.note ?? '',
          attributes: { maxlength: SCHEDULE_COMMENT_LIMIT, 'aria-label': header },
        },
      ],
      buttons: [
        { text: this.translation.instant('mobile.time.submit'), handler: submit },
        { text: this.translation.instant('vaq.sched.controls.form.action.cancel'), role: 'cancel' },
      ],
    });
    await alert.present();
  });

  submitComment({ comment }: { comment: string }): void {
    const scheduleId = this.schedule()?.id;
    this.unsavedComment = comment;
    if (scheduleId) this.store.dispatch(AddNoteToScheduleDayWithoutPLS({ scheduleId, dayId: this.dayId, comment }));
  }

  protected load(): void {
    this.store.dispatch(TeamSchedulePageNavigated({ params: null }));
  }

  protected getTotalHours(minutes = 0): string {
    return this.vaqTimeHelperService.getHourMinutesForTotalMinutes(minutes);
  }

  protected getEmployee(eeid: string) {
    return this.scheduleDay()?.personaSchedules.find(({ persona }) => persona?.employee.eeId === eeid)?.persona
      ?.employee;
  }

  private ofThisDay<Result>(selector: (state: object, props: { id: string }) => Result) {
    return this.store.selectSignal(state => selector(state, { id: this.dayId }));
  }

  private addAction(handler: () => void, accessibleKey?: string) {
    const action: AppBarAction = {
      label: { translationKey: 'vaq.sched.page.schedule.shift.addShift' },
      accessibleLabel: accessibleKey ? { translationKey: accessibleKey } : undefined,
      isPrimary: true,
      handler,
    };
    return computed(() => (this.canDisplayAddShiftButton() ? [action] : []));
  }
}
