import { computed, inject, signal } from '@angular/core';
import { NavigationDataService, injectPage } from '@frame/navigation';
import { Store } from '@ngrx/store';
import { LoadingPage } from '@tovira/time';
import { PtaTimesheetDayPageEntered, selectPtaUserLocale, workDayOf, type PtaWorkSummary } from '@tovira/time/pta';
import { FormOpener, PlaDatePipe } from '@tovira/ui';
import { ShownTimesheet, injectTimesheetRights } from '../shown-timesheet';

/** The base class of pages about the work day in their query. They list `PageLoads` among their providers. */
export abstract class WorkDayPage extends LoadingPage {
  protected readonly store = inject(Store);
  protected readonly navigation = inject(NavigationDataService);
  protected readonly rights = injectTimesheetRights();
  protected readonly forms = inject(FormOpener);
  protected readonly page = injectPage();
  protected readonly dates = inject(PlaDatePipe);
  protected readonly shown = new ShownTimesheet().keepLoaded(PtaTimesheetDayPageEntered());
  protected readonly workSummary = this.shown.workSummary;
  protected readonly currencyFormat = this.store.selectSignal(selectPtaUserLocale);
  protected readonly workDay = computed(() => {
    const day = this.workSummary();
    return day && workDayOf(day);
  });

  /** The query of a page about this day. */
  protected readonly dayQuery = computed((): Record<string, string> => {
    const day = this.workSummary();
    return day ? this.shown.queryOf(day) : {};
  });

  /** The date of a time that isn't on the work day, as it follows the time: " (Dec 29)". */
  protected otherDate(time: string): string {
    return time.startsWith(this.workDay()!) ? '' : ` (${this.dates.transform(time, 'MMM d', 'UTC')})`;
  }

  /** The name of the action that the user chose while a change was being saved. */
  protected readonly waitingAction = signal<string | null>(null);

  /**
   * Waits for changes that are being saved, then opens a form for the updated day, unless the user has left the page or
   * chosen another action. The action with this name is busy until then.
   */
  protected async openForDay(open: (day: PtaWorkSummary) => unknown, name: string): Promise<void> {
    this.waitingAction.set(name);
    const day = (await this.shown.settled()) && this.workSummary();
    if (this.waitingAction() !== name) return;
    this.waitingAction.set(null);
    if (day && this.page.isShown()) await open(day);
  }
}
