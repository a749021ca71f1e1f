import { Directive, computed, inject } from '@angular/core';
import { makeUniqueId } from '@tovira/core/people/employee-id';
import { LoadingPage } from '../../pages/page-loads';
import { injectOpenedEmployee } from '../opened-employee';
import { TimeOffService } from '../time-off.service';

/** Shared by the hub, the requests and the balances: whose time off they show, and for which products. */
@Directive()
export abstract class TimeOffPageBase extends LoadingPage {
  protected readonly timeOff = inject(TimeOffService);
  private readonly employee = injectOpenedEmployee();

  /** Null on the user's own pages. */
  protected readonly employeeId = computed(() => {
    const employee = this.employee();
    return employee ? makeUniqueId(employee.eeid, employee.coid) : null;
  });
  protected readonly product = computed(() => (this.employeeId() ? undefined : this.timeOff.product()));
  protected readonly showsCore = computed(() => !this.employeeId() && this.timeOff.showsCore());
  /** A manager of vaq employees may have no time off of their own there. */
  protected readonly showsVaq = computed(() =>
    this.employeeId() ? this.timeOff.showsVaq() : this.timeOff.showsOwnVaq(),
  );
}
