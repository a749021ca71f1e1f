/*
 * Collects the labor metrics for a transfer and sends them as a punch. The metric group works on
 * the shared record of controls, and `save` turns its values into one map. That map feeds both the
 * text about the submission and the punch that `punching` builds. The submission gets the slice's
 * success and failure actions along with that punch.
 */
import { Component, inject } from '@angular/core';
import { FormRecord, type FormControl } from '@angular/forms';
import { Store } from '@ngrx/store';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { laborMetricMapOf, type LaborMetricFormValues } from '../../vaq/labor-metrics/labor-metric-cascade';
import { VaqLaborMetricModule } from '../../vaq/labor-metrics/labor-metric-group.component';
import { selectCurrentTaPersonaId } from '../../vaq/personas/vaq-personas.slice';
import { injectVaqSubmission } from '../../vaq/vaq-form-submission';
import { VaqTimeHelperService } from '../../vaq/vaq-time-helper.service';
import { injectPunching } from './vaq-punching';
import { CreateVaqPunchFail, CreateVaqPunchSuccess, selectVaqTimeClockData } from './vaq-time-clock.slice';

/** The modal in which employees choose what their time is booked on from now on. */
@Component({
  selector: 'vaq-time-clock-transfer-form',
  imports: [PlaForms, PlaSharedModule, VaqLaborMetricModule],
  template: `
    <pla-form
      [title]="'vaq.ta.page.employee.punchClock.transfer.title' | translate"
      [submission]="submission"
      [disableSubmit]="!metrics.isLoaded()">
      <form [formGroup]="laborMetricFormGroup" (ngSubmit)="save()">
        <vaq-labor-metric-group
          #metrics
          [currentPersonaId]="personaId"
          [timesheetConfigGroup]="data.timesheetConfigGroup"
          [laborMericMap]="data.lmMap" />
      </form>
    </pla-form>
  `,
})
export class VaqTimeClockTransferFormComponent {
  private readonly vaqTimeHelperService = inject(VaqTimeHelperService);
  /**
   * Read once, when the form is created: a later switch of persona doesn't reach a form that is
   * already open. The `!` relies on a persona having been chosen by then.
   */
  protected readonly personaId = inject(Store).selectSignal(selectCurrentTaPersonaId)()!;
  protected readonly data = inject(Store).selectSignal(selectVaqTimeClockData)()!;
  protected readonly punching = injectPunching();
  protected readonly submission = injectVaqSubmission('ta');
  /**
   * Starts without controls, and an empty record counts as valid. Validity alone therefore can't
   * hold back a submit before the metrics have loaded; `disableSubmit` in the template does that.
   */
  protected readonly laborMetricFormGroup = new FormRecord<FormControl<LaborMetricFormValues[string]>>({});

  protected save(): void {
    if (!this.laborMetricFormGroup.valid) return;
    // Unlike `value`, the raw value also includes controls that are disabled.
    const lmMap = laborMetricMapOf(this.laborMetricFormGroup.getRawValue());
    this.submission.about = this.vaqTimeHelperService.laborMetricsText(lmMap);
    void this.submission.send(this.punching.transferTo(lmMap), CreateVaqPunchSuccess, CreateVaqPunchFail);
  }
}
