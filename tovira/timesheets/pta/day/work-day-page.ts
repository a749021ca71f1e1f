import { computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { NavigationDataService } from '@frame/navigation';
import { Store } from '@ngrx/store';
import { IonActivatedRouteService } from '@tovira/core/root/ion-activated-route.service';
import {
  LoadingPage,
  PtaTimesheetDayPageEntered,
  selectPtaUserLocale,
  workDayOf,
  type PtaWorkSummary,
} from '@tovira/time';
import { FormOpener } from '@tovira/ui';
import { ShownTimesheet, injectTimesheetRights } from '../shown-timesheet';

/** A page about the work day that its query names. It lists `PageLoads` among its providers. */
export abstract class WorkDayPage extends LoadingPage {
  protected readonly store = inject(Store);
  protected readonly navigation = inject(NavigationDataService);
  protected readonly rights = injectTimesheetRights();
  protected readonly forms = inject(FormOpener);
  protected readonly shown = new ShownTimesheet(
    toSignal(inject(IonActivatedRouteService).getActivatedRoute(this)),
  ).keepLoaded(PtaTimesheetDayPageEntered());
  protected readonly workSummary = this.shown.workSummary;
  protected readonly currencyFormat = this.store.selectSignal(selectPtaUserLocale);
  protected readonly workDay = computed(() => {
    const day = this.workSummary();
    return day && workDayOf(day);
  });

  /** Acts on the day as it is after the writes under way. */
  protected async withDay(act: (day: PtaWorkSummary) => unknown): Promise<void> {
    const day = (await this.shown.settled()) && this.workSummary();
    if (day) await act(day);
  }
}
