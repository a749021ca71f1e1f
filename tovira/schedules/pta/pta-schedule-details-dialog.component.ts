import { Component, ElementRef, inject, model, viewChild } from '@angular/core';
import { ZuvDialog, ZuvDialogText, ZuvGrid, ZuvGridContainer } from '@bindings/generated/elements';
import { PtaDateHelperApi, type PtaScheduleShift } from '@tovira/time';
import { PlaSharedModule } from '@tovira/ui';
import { injectPresent, type DialogRef } from './present';

const ROWS = [
  ['job', 'pta.form.mob_schedule.field_myschedule_tab_myschedule_job'],
  ['team', 'pta.form.mob_schedule.field_myschedule_tab_myschedule_team'],
  ['dept', 'pta.form.mob_schedule.field_myschedule_tab_myschedule_department'],
  ['project', 'pta.form.mob_schedule.field_myschedule_tab_myschedule_project'],
  ['docket', 'pta.form.mob_schedule.field_myschedule_tab_myschedule_docket'],
  ['activity', 'pta.form.mob_schedule.field_myschedule_tab_myschedule_activity'],
] as const;

/** The work details of one entry. */
@Component({
  selector: 'pta-schedule-details-dialog',
  imports: [PlaSharedModule, ZuvDialog, ZuvDialogText, ZuvGrid, ZuvGridContainer],
  template: `
    @if (schedule(); as entry) {
      <zuv-dialog
        #dialog
        [trapFocus]="true"
        [header]="dates.toLocalZoneFromUtc(entry.workDate) | plaDate: 'EEE MMM d'"
        [closeAriaLabel]="'mobile.common.close' | translate">
        <zuv-dialog-text [okString]="'pta.mob_ok' | translate">
          <zuv-grid-container>
            <zuv-grid size="full-bleed" [noTopPadding]="true" [noBottomPadding]="true">
              <div class="zuv-col-fluid">
                @for (detail of entry.details; track $index) {
                  <dl>
                    @for (row of rows; track row[0]) {
                      <dt>{{ limitLength(row[1] | translate) }}</dt>
                      <dd>{{ detail[row[0]]?.locName || '–' }}</dd>
                    }
                  </dl>
                }
              </div>
            </zuv-grid>
          </zuv-grid-container>
        </zuv-dialog-text>
      </zuv-dialog>
    }
  `,
  styles: `
    dl {
      display: grid;
      grid-template-columns: auto 1fr;
      gap: var(--zuv_ref_spacing_08) var(--zuv_ref_spacing_16);
      margin: 0;
      padding-block: var(--zuv_ref_spacing_08);
    }

    dl + dl {
      border-top: var(--pla-line);
    }

    dt {
      color: var(--pla-quiet);
    }

    dd {
      margin: 0;
      overflow-wrap: anywhere;
    }
  `,
})
export class PtaScheduleDetailsDialogComponent {
  private readonly present = injectPresent();
  private readonly dialog = viewChild<unknown, DialogRef>('dialog', { read: ElementRef });
  private readonly maxLength = 13;
  protected readonly dates = inject(PtaDateHelperApi);
  protected readonly rows = ROWS;

  readonly schedule = model<PtaScheduleShift>();

  /** Opens nothing for an entry without details, such as an absence. */
  async openDialog(schedule = this.schedule()): Promise<void> {
    this.schedule.set(schedule);
    if (schedule?.details?.length) await this.present(this.dialog);
  }

  protected limitLength(text: string | undefined): string | undefined {
    if (!text) return undefined;
    return text.length > this.maxLength ? `${text.slice(0, this.maxLength)}...` : text;
  }
}
