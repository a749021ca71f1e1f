/*
 * Shows one shift of the user's own schedule and lets the user ask for a change to it. The time
 * component prints the hours and the booked labor metrics from its inputs and the store; the
 * details component looks up the day, the team's settings and the posted state for its own inputs.
 * A tap on the button leads from the allowed request types through a menu to a request form, and a
 * sent request closes the details.
 */
import { Component, Input, inject, input, type OnInit, type Signal } from '@angular/core';
import { TranslationService } from '@frame/language';
import { keepCurrent } from '@frame/state/shown-data';
import { DialogService } from '@frame/ui/dialog.service';
import { Store } from '@ngrx/store';
import {
  LoadEmployeeScheduleTeamData,
  LoadEmployeeScheduleTeamExtras,
  VaqTimeHelperService,
  type VaqScheduleChangeRequestType,
  type VaqScheduleLaborMetric,
  type VaqScheduleTeamConfig,
  type VaqShift,
  type VaqTeamManagership,
} from '@tovira/time/vaq';
import { ActionMenuService, FormOpener, FormSubmission, PlaForms, PlaSharedModule } from '@tovira/ui';
import { selectConfigOfTeam, selectLaborMetricsOfTeam, selectScheduleTeamConfigs } from '../core/schedule.selectors';
import { hasBegun } from '../core/schedule-dates';
import { REQUEST_TYPE_KEYS, allowedRequestTypes } from '../requests/change-requests';
import { VaqShiftTexts, laborMetricEntriesOf, type LaborMetricEntry } from '../shared/shift-texts';
import {
  selectEmployeeTimeZone,
  selectIsScheduleOfTeamPosted,
  selectLmDisplayType,
  selectPersonaScheduleDays,
} from './employee-schedule.selectors';

/** The times of a shift, and what it is booked on. */
@Component({
  selector: 'vaq-shift-time',
  imports: [PlaSharedModule],
  host: { class: 'pla-divided' },
  template: `
    @let timezone = timezone$ | async;
    @let lmDisplayType = lmDisplayType$ | async;
    @if (timezone && lmDisplayType) {
      <pla-detail
        [label]="
          ('vaq.sched.domain.dataImport.startTime' | translate) +
          ' - ' +
          ('vaq.sched.domain.dataImport.endTime' | translate)
        ">
        <strong>{{ texts.getTimeText(shift().startTime, shift().endTime, shiftDate(), timezone) }}</strong>
      </pla-detail>
    }
    @if (laborMetricsSettings()) {
      @for (entry of entriesOf(shift().lmMap); track entry.key) {
        <pla-detail [label]="vaqTimeHelperService.getSchedLaborMetricTitle(entry.key, entry.id) | translate">
          @if (lmDisplayType) {
            {{ getLaborMetricSublabel(entry, lmDisplayType) }}
          }
        </pla-detail>
      }
    }
  `,
  styles: ':host { display: block; }',
})
export class VaqShiftTimeComponent {
  private readonly store = inject(Store);

  readonly shift = input.required<VaqShift>();
  readonly shiftDate = input.required<string>();
  /**
   * Works only as a switch: the metrics shown come from the shift itself, and any list, even an
   * empty one, turns them on. Null or undefined hides them.
   */
  readonly laborMetricsSettings = input<VaqScheduleLaborMetric[] | null>();

  protected readonly vaqTimeHelperService = inject(VaqTimeHelperService);
  protected readonly texts = inject(VaqShiftTexts);
  protected readonly entriesOf = laborMetricEntriesOf;
  protected readonly timezone$ = this.store.select(selectEmployeeTimeZone);
  /**
   * Falsy until the persona data is loaded. The template holds back the hours until then, and
   * until the time zone is known, too.
   */
  protected readonly lmDisplayType$ = this.store.select(selectLmDisplayType);

  protected getLaborMetricSublabel(entry: LaborMetricEntry, displayType: string): string {
    return this.vaqTimeHelperService.laborMetricDisplayFilter(entry, displayType);
  }
}

/** One of the user's shifts, with a button to request a change. */
@Component({
  selector: 'vaq-my-shift-details',
  imports: [PlaForms, PlaSharedModule, VaqShiftTimeComponent],
  template: `
    <pla-form hideSubmitButton [title]="date | plaDate: 'materialDate'">
      <div class="pla-surface pla-divided">
        <vaq-shift-time [shift]="shift" [shiftDate]="date" [laborMetricsSettings]="laborMetricsSettings()" />
        <pla-detail [label]="'vaq.sched.page.schedule.shift.inCharge' | translate">{{
          getShiftInCharge(shift.inCharge) | translate
        }}</pla-detail>
        @if (shift.note) {
          <pla-detail [label]="'vaq.sched.page.schedule.shift.note' | translate">{{ shift.note }}</pla-detail>
        }
      </div>
      @if (!hasBegun(shift)) {
        <zuv-button slot="actions" expand [disabled]="!teamConfig()" (zuvMenuTrigger)="showActionOptions()">{{
          'vaq.sched.mobile.page.request.create' | translate
        }}</zuv-button>
      }
    </pla-form>
  `,
})
export class VaqMyShiftDetailsComponent implements OnInit {
  private readonly store = inject(Store);
  private readonly translation = inject(TranslationService);
  private readonly dialogs = inject(DialogService);
  private readonly menus = inject(ActionMenuService);
  private readonly forms = inject(FormOpener);
  private readonly submission = new FormSubmission();
  private readonly days = this.store.selectSignal(selectPersonaScheduleDays);
  /**
   * Set in ngOnInit, because the selector needs the team id and inputs have no value while fields
   * are initialized.
   */
  private isSchedulePosted!: Signal<boolean>;

  @Input({ required: true }) shift!: VaqShift;
  @Input({ required: true }) dayId!: string;
  @Input({ required: true }) teamId!: string;
  // For request forms that depend on the team. Today's read it from the store.
  @Input() teamManagerships: VaqTeamManagership[] = [];
  @Input() isManagerApprovalRequired?: boolean;

  protected readonly hasBegun = hasBegun;
  protected date = '';
  protected teamConfig!: Signal<VaqScheduleTeamConfig | null | undefined>;
  protected laborMetricsSettings!: Signal<VaqScheduleLaborMetric[] | null | undefined>;

  /**
   * The team id is read inside the callbacks and not here, because the inputs aren't set yet when
   * the constructor runs.
   */
  constructor() {
    const configs = this.store.selectSignal(selectScheduleTeamConfigs);
    keepCurrent(
      () => configs()[this.teamId],
      () => this.store.dispatch(LoadEmployeeScheduleTeamData({ scheduleTeamId: this.teamId })),
    );
  }

  ngOnInit(): void {
    const scheduleTeamId = this.teamId;
    // Prefers the date of the day in the loaded week. If the week isn't loaded or doesn't have
    // this day, the shift's own date stands in, and an empty text if that is missing, too.
    this.date = this.days()?.find(({ id }) => id === this.dayId)?.date ?? this.shift.date ?? '';
    // These signals are bound to the team id of this moment; a later change of the input would not
    // move them to another team.
    this.teamConfig = this.store.selectSignal(selectConfigOfTeam(scheduleTeamId));
    this.laborMetricsSettings = this.store.selectSignal(selectLaborMetricsOfTeam(scheduleTeamId));
    this.isSchedulePosted = this.store.selectSignal(selectIsScheduleOfTeamPosted(scheduleTeamId));
    // These aren't loaded yet while all teams are shown.
    if (!this.teamConfig()) this.store.dispatch(LoadEmployeeScheduleTeamData({ scheduleTeamId }));
    // Checked apart from the config, because either can be there without the other. An empty list
    // counts as loaded and isn't requested again.
    if (!this.laborMetricsSettings()) this.store.dispatch(LoadEmployeeScheduleTeamExtras({ scheduleTeamId }));
  }

  /**
   * Asks for the kind of change and then opens its form. What is allowed is worked out at the tap,
   * from the config and the posted state at that time; with no allowed type, a message takes the
   * place of an empty menu.
   */
  async showActionOptions(): Promise<void> {
    const types = allowedRequestTypes(this.teamConfig(), this.isSchedulePosted());
    if (!types.length) return this.dialogs.show(this.translation.instant('vaq.sched.mobile.page.request.noneAllowed'));
    const type = await this.menus.show({
      title: this.translation.instant('vaq.sched.mobile.page.request.create'),
      menuOptions: types.map(uid => ({
        uid,
        title: this.translation.instant(REQUEST_TYPE_KEYS[uid]),
      })),
    });
    // The uid of a menu entry is the request type itself, so the answer needs no lookup. Closing
    // the menu without a choice ends here.
    if (type) await this.requestShiftChange(type, this.shift);
  }

  /** After sending the request, returns to the week, where it is shown as pending. */
  async requestShiftChange(requestType: VaqScheduleChangeRequestType, shift: VaqShift): Promise<void> {
    // Imported on demand, so the request forms aren't loaded with the details. A form left without
    // a result keeps the details open.
    const load = () => import('../requests/request-forms').then(file => file.VaqShiftChangeRequestComponent);
    if (await this.forms.open(load, { requestType, shift, teamId: this.teamId })) await this.submission.close();
  }

  /**
   * Gives a translation key for the template's pipe. A missing flag reads as No.
   */
  protected getShiftInCharge(inCharge?: boolean): string {
    return inCharge ? 'pellora.Yes' : 'pellora.No';
  }
}
