import { Component, Input, inject, input, type OnInit, type Signal } from '@angular/core';
import { TranslationService } from '@frame/language';
import { oneAtATime } from '@frame/ui/overlays';
import { Store } from '@ngrx/store';
import * as Time from '@tovira/time';
import { OverlayService, PlaSharedModule } from '@tovira/ui';
import { selectConfigOfTeam, selectLaborMetricsOfTeam } from '../core/schedule.selectors';
import { REQUEST_TYPE_KEYS, allowedRequestTypes } from '../requests/change-requests';
import { VaqShiftChangeRequestComponent } from '../requests/request-forms';
import { VaqScheduleModalComponent, injectClose, injectModals } from '../shared/modals';
import { VaqShiftTexts, laborMetricEntriesOf, type LaborMetricEntry } from '../shared/shift-texts';
import {
  selectEmployeeTimeZone,
  selectIsScheduleOfTeamPosted,
  selectLmDisplayType,
  selectPersonaScheduleDays,
} from './employee-schedule.selectors';

/** When a shift is worked, and what it is booked on. */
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

  readonly shift = input.required<Time.VaqShift>();
  readonly shiftDate = input.required<string>();
  readonly laborMetricsSettings = input<Time.VaqScheduleLaborMetric[] | null>();

  protected readonly vaqTimeHelperService = inject(Time.VaqTimeHelperService);
  protected readonly texts = inject(VaqShiftTexts);
  protected readonly entriesOf = laborMetricEntriesOf;
  protected readonly timezone$ = this.store.select(selectEmployeeTimeZone);
  protected readonly lmDisplayType$ = this.store.select(selectLmDisplayType);

  protected getLaborMetricSublabel(entry: LaborMetricEntry, displayType: string): string {
    return this.vaqTimeHelperService.laborMetricDisplayFilter(entry, displayType);
  }
}

/** One of the user's shifts, and the way to ask for a change of it. */
@Component({
  selector: 'vaq-my-shift-details',
  imports: [PlaSharedModule, VaqScheduleModalComponent, VaqShiftTimeComponent],
  template: `
    <vaq-schedule-modal [heading]="date | plaDate: 'materialDate'">
      <div class="pla-surface pla-divided">
        <vaq-shift-time [shift]="shift" [shiftDate]="date" [laborMetricsSettings]="laborMetricsSettings()" />
        <pla-detail [label]="'vaq.sched.page.schedule.shift.inCharge' | translate">{{
          getShiftInCharge(shift.inCharge) | translate
        }}</pla-detail>
        @if (shift.note) {
          <pla-detail [label]="'vaq.sched.page.schedule.shift.note' | translate">{{ shift.note }}</pla-detail>
        }
      </div>
      <div class="pla-buttons">
        <zuv-button [disabled]="!teamConfig()" (zuvMenuTrigger)="showActionOptions()">{{
          'vaq.sched.mobile.page.request.create' | translate
        }}</zuv-button>
      </div>
    </vaq-schedule-modal>
  `,
})
export class VaqMyShiftDetailsComponent implements OnInit {
  static readonly label = 'vaq.sched.mobile.page.schedule.shift.details';

  private readonly store = inject(Store);
  private readonly translation = inject(TranslationService);
  private readonly sheets = inject(OverlayService);
  private readonly openModal = injectModals();
  private readonly close = injectClose();
  private readonly days = this.store.selectSignal(selectPersonaScheduleDays);
  private isSchedulePosted!: Signal<boolean>;
  private sheet?: HTMLIonActionSheetElement;

  @Input({ required: true }) shift!: Time.VaqShift;
  @Input({ required: true }) dayId!: string;
  @Input({ required: true }) teamId!: string;
  @Input() teamManagerships: Time.VaqTeamManagership[] = [];
  @Input() isManagerApprovalRequired?: boolean;

  protected date = '';
  protected teamConfig!: Signal<Time.VaqScheduleTeamConfig | null | undefined>;
  protected laborMetricsSettings!: Signal<Time.VaqScheduleLaborMetric[] | null | undefined>;

  ngOnInit(): void {
    const scheduleTeamId = this.teamId;
    this.date = this.days()?.find(({ id }) => id === this.dayId)?.date ?? this.shift.date;
    this.teamConfig = this.store.selectSignal(selectConfigOfTeam(scheduleTeamId));
    this.laborMetricsSettings = this.store.selectSignal(selectLaborMetricsOfTeam(scheduleTeamId));
    this.isSchedulePosted = this.store.selectSignal(selectIsScheduleOfTeamPosted(scheduleTeamId));
    // While all teams are shown, none has had these loaded.
    if (!this.teamConfig()) this.store.dispatch(Time.LoadEmployeeScheduleTeamData({ scheduleTeamId }));
    if (!this.laborMetricsSettings()) this.store.dispatch(Time.LoadEmployeeScheduleTeamExtras({ scheduleTeamId }));
  }

  readonly showActionOptions = oneAtATime(async () => {
    const requests = allowedRequestTypes(this.teamConfig(), this.isSchedulePosted()).map(type => ({
      text: this.translation.instant(REQUEST_TYPE_KEYS[type]),
      handler: () => void this.requestShiftChange(type, this.shift),
    }));
    const cancel = {
      text: this.translation.instant('vaq.sched.controls.form.action.cancel'),
      role: 'cancel',
      handler: () => this.dismissActionSheet(),
    };
    this.sheet = await this.sheets.create({ buttons: [...requests, cancel] });
    await this.sheet.present();
  });

  /** Once the request is sent, the user is taken back to the week, where it shows as pending. */
  async requestShiftChange(requestType: Time.VaqScheduleChangeRequestType, shift: Time.VaqShift): Promise<void> {
    const form = await this.openModal(
      VaqShiftChangeRequestComponent,
      { requestType, shift, teamId: this.teamId },
      'tmb-form',
    );
    void form?.onWillDismiss().then(({ data: isSent }) => isSent && this.close());
  }

  dismissActionSheet(): void {
    void this.sheet?.dismiss();
  }

  protected getShiftInCharge(inCharge: boolean): string {
    return inCharge ? 'pellora.Yes' : 'pellora.No';
  }
}
