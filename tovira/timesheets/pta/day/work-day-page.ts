import { computed, inject, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { NavigationDataService } from '@frame/navigation';
import { Store } from '@ngrx/store';
import { LoadingPage } from '@tovira/time';
import { PtaTimesheetDayPageEntered, selectPtaUserLocale, workDayOf, type PtaWorkSummary } from '@tovira/time/pta';
import { FormOpener } from '@tovira/ui';
import { ShownTimesheet, injectTimesheetRights } from '../shown-timesheet';

/** A page about the work day that its query names. It lists `PageLoads` among its providers. */
export abstract class WorkDayPage extends LoadingPage {
  protected readonly store = inject(Store);
  protected readonly navigation = inject(NavigationDataService);
  protected readonly rights = injectTimesheetRights();
  protected readonly forms = inject(FormOpener);
  private readonly route = inject(ActivatedRoute);
  protected readonly shown = new ShownTimesheet(() => this.route).keepLoaded(PtaTimesheetDayPageEntered());
  protected readonly workSummary = this.shown.workSummary;
  protected readonly currencyFormat = this.store.selectSignal(selectPtaUserLocale);
  protected readonly workDay = computed(() => {
    const day = this.workSummary();
    return day && workDayOf(day);
  });

  /** The name of the action that the user has chosen while a write was under way. */
  protected readonly waitingAction = signal<string | null>(null);

  /** Acts on the day as it is after the writes under way. Until then the action of this name is busy. */
  protected async withDay(act: (day: PtaWorkSummary) => unknown, name: string | null = null): Promise<void> {
    this.waitingAction.set(name);
    const day = (await this.shown.settled()) && this.workSummary();
    this.waitingAction.set(null);
    if (day) await act(day);
  }
}
