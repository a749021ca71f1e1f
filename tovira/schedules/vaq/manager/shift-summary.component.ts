/*
 * Shows a single shift, found in the store by day id and shift id, and lets a manager edit or
 * delete it. Nothing is copied into the component: the loaded days give the day, the day gives the
 * placed shift, and the detail rows and skills are computed from that. Broken rules take a
 * separate path, from the two severity signals through one merged list to the shortened list in
 * the template. On init it asks for the team members as of the shift's day, because the skills are
 * looked up through them. Deleting goes through a submission that the form also receives, while
 * editing opens another form.
 */
import { Component, Input, computed, inject, signal, type OnInit } from '@angular/core';
import { TranslationService } from '@frame/language';
import { DialogService } from '@frame/ui/dialog.service';
import { Store } from '@ngrx/store';
import {
  DeleteShift,
  DeleteShiftFailure,
  DeleteShiftSuccess,
  injectVaqSubmission,
  LoadTeamMembersForScheduleTeam,
  VaqTimeHelperService,
  type VaqComplianceRule,
} from '@tovira/time/vaq';
import { FormOpener, PlaForms, PlaSharedModule, deleteAction, editAction, viewAllAction } from '@tovira/ui';
import { minutesOf } from '../core/schedule-dates';
import { VaqShiftTexts, laborMetricEntriesOf, type LaborMetricEntry } from '../shared/shift-texts';
import { placedShiftsOf, selectShiftViolationRules } from './schedule-day.selectors';
import * as Selectors from './team-schedule.selectors';

/**
 * How many violations are listed before the manager asks for the rest.
 */
const LISTED_VIOLATIONS = 2;

/** Warnings have no `errorType`. */
type Violation = Pick<VaqComplianceRule, 'type' | 'hours'> & { errorType?: 'ERROR' };

/** One shift for its manager: the rules that it violates, its details, and buttons to change it. */
@Component({
  selector: 'vaq-shift-summary',
  imports: [PlaForms, PlaSharedModule],
  template: `
    <pla-form
      hideSubmitButton
      [title]="'vaq.sched.mobile.page.schedule.shift.details' | translate"
      [subtitle]="day()?.date | plaDate: 'materialDate'"
      [submission]="deletion"
      [actions]="canAddShifts && placed() ? actions : null">
      @if (placed(); as placed) {
        @if (complianceViolations().length; as count) {
          <pla-section-heading
            [label]="('vaq.sched.page.schedule.filters.warnings.complianceIssues' | translate) + ' (' + count + ')'"
            [actions]="showViewAll() ? viewAll : null" />
          <div class="pla-surface pla-divided">
            @for (violation of violationsForList(); track $index) {
              <div class="pla-row person">
                @if (violation.errorType) {
                  <zuv-icon
                    name="error-filled"
                    color="var(--zuv_sys_color_text_important_onLight)"
                    role="img"
                    [attr.aria-label]="'vaq.sched.page.schedule.compliance.error' | translate" />
                } @else {
                  <zuv-icon
                    name="warning"
                    color="var(--zuv_sys_color_text_warning_onLight)"
                    role="img"
                    [attr.aria-label]="'vaq.sched.page.schedule.compliance.warning' | translate" />
                }
                <p>{{ getComplianceViolationMessages(violation) }}</p>
              </div>
            }
          </div>
        }
        <div class="pla-surface pla-divided">
          @for (pair of details(); track pair.key) {
            <pla-detail [label]="pair.key | translate">{{ pair.value }}</pla-detail>
          }
          @if (displayPreference(); as preference) {
            @for (entry of entriesOf(placed.shift.lmMap); track entry.key) {
              <pla-detail [label]="vaqTimeHelperService.getSchedLaborMetricTitle(entry.key, entry.id) | translate">{{
                getShiftDescription(entry, preference)
              }}</pla-detail>
            }
          }
        </div>
        @if (placed.persona) {
          <pla-section-heading [label]="'vaq.sched.page.schedule.skills' | translate" />
          <div class="pla-surface pla-divided">
            @for (skill of skills(); track skill.id) {
              <div class="pla-row person">{{ skill.name }}</div>
            } @empty {
              <pla-list-placeholder icon="">{{
                'vaq.sched.page.schedule.skills.none' | translate
              }}</pla-list-placeholder>
            }
          </div>
        }
      } @else {
        <pla-list-placeholder>{{ 'vaq.sched.controls.table.empty' | translate }}</pla-list-placeholder>
      }
    </pla-form>
  `,
  styleUrl: '../shared/person-row.css',
})
export class VaqShiftSummaryComponent implements OnInit {
  private readonly store = inject(Store);
  private readonly translation = inject(TranslationService);
  private readonly dialogs = inject(DialogService);
  private readonly texts = inject(VaqShiftTexts);
  private readonly forms = inject(FormOpener);
  private readonly days = this.store.selectSignal(Selectors.selectTeamScheduleDays);
  private readonly week = this.store.selectSignal(Selectors.selectWeekOfWrites);
  private readonly timeZone = this.store.selectSignal(Selectors.selectTeamTimeZone);
  private readonly ruleTypes = this.store.selectSignal(Selectors.selectComplianceRuleTypes);
  private readonly members = this.store.selectSignal(Selectors.getTeamMembersForScheduleTeam);
  private readonly allSkills = this.store.selectSignal(Selectors.selectScheduleSkills);
  /**
   * Starts as false and is set to true by `viewAllIssues()`; nothing here sets it back, so an
   * opened list stays open as long as this component lives.
   */
  private readonly showsAll = signal(false);
  /**
   * One signal for each severity, each with its own selector from the factory. The order matters:
   * errors come before warnings in the merged list, so the shortened list drops warnings first.
   * The ids are read inside the callback because the inputs are not set yet when this field is
   * initialised.
   */
  private readonly brokenRules = (['ERROR', 'WARNING'] as const).map(errorType => {
    const rulesOf = selectShiftViolationRules();
    return this.store.selectSignal(state => rulesOf(state, { dayId: this.dayId, shiftId: this.id, errorType }));
  });

  /**
   * The ids are plain fields and not signals, so the computed values below read them when they run
   * but are not rerun by a change of an id alone.
   */
  @Input({ required: true }) id!: string;
  @Input({ required: true }) dayId!: string;
  @Input() canAddShifts = false;

  /**
   * Shared between the template and `deleteShift()`: the form receives it as its submission, and
   * the confirmed deletion is sent through it.
   */
  protected readonly deletion = injectVaqSubmission('sched');
  protected readonly actions = [editAction(() => this.editShift()), deleteAction(() => this.deleteShift())];
  protected readonly vaqTimeHelperService = inject(VaqTimeHelperService);
  protected readonly entriesOf = laborMetricEntriesOf;
  protected readonly displayPreference = this.store.selectSignal(
    Selectors.getCurrentScheduleTeamLaborMetricDisplayPreference,
  );
  protected readonly day = computed(() => this.days()?.find(({ id }) => id === this.dayId));
  /**
   * Undefined when the day is not loaded or no longer has this shift, for example after a deletion
   * and the reload that follows. The template then shows its placeholder and offers no actions.
   */
  protected readonly placed = computed(() => placedShiftsOf(this.day()).find(({ shift }) => shift.id === this.id));
  /**
   * Keeps just the fields that a row needs. `errorType` is added for errors and left out for
   * warnings, since spreading `false` adds nothing; the template picks the icon by whether it is
   * there.
   */
  protected readonly complianceViolations = computed(() =>
    this.brokenRules
      .flatMap(rules => rules())
      .map(({ type, hours, errorType }): Violation => ({ type, hours, ...(errorType === 'ERROR' && { errorType }) })),
  );
  /**
   * An end of `undefined` makes `slice` return the whole list. With one error and three warnings,
   * the list first holds the error and one warning, and all four after `viewAllIssues()`.
   */
  protected readonly violationsForList = computed(() =>
    this.complianceViolations().slice(0, this.showsAll() ? undefined : LISTED_VIOLATIONS),
  );
  /**
   * Compares the two lengths, so the button appears just when something is hidden: 2 < 4 shows it,
   * while 4 < 4 after expanding, or 2 < 2 with exactly two violations, does not.
   */
  protected readonly showViewAll = computed(() => this.violationsForList().length < this.complianceViolations().length);
  protected readonly viewAll = [viewAllAction(() => this.viewAllIssues())];
  protected readonly details = computed(() => {
    const { shift, persona } = this.placed()!;
    return [
      {
        key: 'vaq.sched.mobile.page.schedule.shift.assignee',
        value: persona?.employee.preferredName ?? this.translation.instant('vaq.sched.page.schedule.shift.unassigned'),
      },
      { key: 'vaq.sched.page.schedule.shift.time', value: this.texts.getShiftDateTime(shift, this.timeZone()) },
      {
        key: 'pellora.ScheduledHours',
        value: this.vaqTimeHelperService.getHourMinutesForTotalMinutes(minutesOf(shift)),
      },
      {
        key: 'vaq.sched.page.schedule.shift.inCharge',
        value: this.translation.instant(shift.inCharge ? 'pellora.Yes' : 'pellora.No'),
      },
      ...(shift.note ? [{ key: 'vaq.sched.page.schedule.shift.note', value: shift.note }] : []),
    ];
  });
  /**
   * Goes from the shift's assignee to the team member with the same `eeId`, and from there to the
   * skills whose ids that member has. The order is that of the skill list, not of the member's
   * ids. The result is empty until the members are loaded, and the template reads it just for an
   * assigned shift.
   */
  protected readonly skills = computed(() => {
    const assignee = this.members()?.find(
      ({ persona }) => persona?.employee.eeId === this.placed()?.persona?.employee.eeId,
    );
    return this.allSkills().filter(({ id }) => assignee?.skillIds?.includes(id));
  });

  /**
   * Runs here and not in the constructor because `day()` needs `dayId`. It reads the day and the
   * week once: if either is missing, no members are requested.
   */
  ngOnInit(): void {
    // Their skills come with the members, and somebody may join or leave the team until that day.
    const [day, week] = [this.day(), this.week()];
    if (day && week)
      this.store.dispatch(LoadTeamMembersForScheduleTeam({ scheduleTeamId: week.scheduleTeamId, asOfDate: day.date }));
  }

  /**
   * The form's code is imported on demand. Its inputs come from a function, so whether the shift
   * is unassigned is decided when `FormOpener` calls that function.
   */
  editShift(): void {
    const load = () => import('./shift-form.component').then(file => file.VaqShiftFormComponent);
    void this.forms.open(load, () => ({
      dayId: this.dayId,
      shiftId: this.id,
      isUnassignedShift: !this.placed()?.persona,
    }));
  }

  viewAllIssues(): void {
    this.showsAll.set(true);
  }

  protected async deleteShift(): Promise<void> {
    // Built before the question is asked, so the deletion keeps the week from the moment of the
    // tap, even if the store moves to another week while the dialog is open. Declining sends
    // nothing.
    const deletion = DeleteShift({ shiftId: this.id, week: this.week()! });
    const question = { header: 'vaq.sched.page.schedule.shift.deleteQuestion', confirm: 'pellora.Delete' };
    if (await this.dialogs.confirm(question))
      await this.deletion.send(deletion, DeleteShiftSuccess, DeleteShiftFailure);
  }

  /**
   * A rule type that is not among the loaded ones, or has no message key, gets the general text.
   * Missing hours become empty text, but 0 is kept because `??` replaces just null and undefined.
   */
  protected getComplianceViolationMessages({ type, hours }: Violation): string {
    const key =
      this.ruleTypes().find(({ code }) => code === type)?.messageKey ?? 'vaq.sched.page.schedule.compliance.other';
    return this.translation.instant(key, { hours: hours ?? '' });
  }

  protected getShiftDescription(entry: LaborMetricEntry, preference: string): string {
    return this.vaqTimeHelperService.laborMetricDisplayFilter(entry, preference);
  }
}
