import { Directive, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { LoadingPage } from '../../pages/page-loads';
import { TimeOffService } from '../time-off.service';

/** Shared by the hub, the requests and the balances: whose time off they show, and for which products. */
@Directive()
export abstract class TimeOffPageBase extends LoadingPage {
  protected readonly timeOff = inject(TimeOffService);
  protected readonly route = inject(ActivatedRoute);
  private readonly query = toSignal(this.route.queryParamMap);

  /**
   * "<eeid>|<coid>" of the employee whose time off a manager opened with the query `eeid` and `coid`. Only vaq supports
   * this.
   */
  protected readonly employeeId = computed(() => {
    const [eeid, coid] = [this.query()?.get('eeid'), this.query()?.get('coid')];
    return eeid && coid ? `${eeid}|${coid}` : null;
  });
  protected readonly product = computed(() => (this.employeeId() ? undefined : this.timeOff.product()));
  protected readonly showsCore = computed(() => !this.employeeId() && this.timeOff.showsCore());
  protected readonly showsVaq = this.timeOff.showsVaq;
}
