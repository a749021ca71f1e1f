import { Component, ElementRef, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormRecord, type FormControl } from '@angular/forms';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { laborMetricMapOf, type LaborMetricFormValues } from '../../vaq/labor-metrics/labor-metric-cascade';
import { VaqLaborMetricModule } from '../../vaq/labor-metrics/labor-metric-group.component';
import { selectCurrentTaPersonaId } from '../../vaq/personas/vaq-personas.slice';
import { injectPunching } from './vaq-punching';
import { CreateVaqPunchSuccess, selectVaqTimeClockData } from './vaq-time-clock.slice';

/** The modal in which an employee says what their time is booked on from now. */
@Component({
  selector: 'vaq-time-clock-transfer-form',
  imports: [PlaForms, PlaSharedModule, VaqLaborMetricModule],
  template: `
    <pla-form
      [title]="'vaq.ta.page.employee.punchClock.transfer.title' | translate"
      [disableSubmit]="punching.isBusy()">
      <form [formGroup]="laborMetricFormGroup" (ngSubmit)="save()">
        <vaq-labor-metric-group
          [currentPersonaId]="personaId"
          [timesheetConfigGroup]="data.timesheetConfigGroup"
          [laborMericMap]="data.lmMap" />
      </form>
    </pla-form>
  `,
})
export class VaqTimeClockTransferFormComponent {
  protected readonly personaId = inject(Store).selectSignal(selectCurrentTaPersonaId)()!;
  protected readonly data = inject(Store).selectSignal(selectVaqTimeClockData)()!;
  protected readonly punching = injectPunching();
  protected readonly laborMetricFormGroup = new FormRecord<FormControl<LaborMetricFormValues[string]>>({});

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    inject(Actions)
      .pipe(ofType(CreateVaqPunchSuccess), takeUntilDestroyed())
      .subscribe(() => void host.closest('ion-modal')?.dismiss());
  }

  protected save(): void {
    if (this.laborMetricFormGroup.valid)
      this.punching.performTransfer(laborMetricMapOf(this.laborMetricFormGroup.getRawValue()));
  }
}
