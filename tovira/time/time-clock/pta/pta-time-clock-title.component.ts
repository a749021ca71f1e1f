/*
 * Shows the app bar of the time clock and turns a choice from its action sheet into a clock
 * action. The permissions in the store decide which entries the sheet has. Clocking on or off is
 * dispatched at once, while a transfer first opens a selector, which loads its table through the
 * store and dispatches the chosen record on saving. This component sends no request itself; the
 * effects react to its actions.
 */
import { Component, computed, inject, input } from '@angular/core';
import { ToastController } from '@frame/ui/overlays';
import { Actions, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { AppBarActionService, PlaSharedModule, type AppBarAction } from '@tovira/ui';
import {
  OptionSelectorService,
  SelectorActionRole,
  SelectorMode,
  type SelectorOption,
} from '@tovira/ui/option-selector';
import { BehaviorSubject, first, map, of } from 'rxjs';
import * as Pta from '../../pta';
import type { PtaTransferType } from './pta-time-clock-api';
import { PtaClock, PtaTransferClock, selectPtaClock } from './pta-time-clock.slice';

/**
 * Pairs each transfer type with the table its records are stored in and the action that loads
 * them. The `Record` type makes the compiler ask for an entry when a transfer type is added.
 */
const LOOKUPS: Record<PtaTransferType, [Pta.PtaTransferTable, () => Action]> = {
  JOB: ['jobs', Pta.LoadPtaTransferJobs],
  DEPARTMENT: ['departments', Pta.LoadPtaTransferDepartments],
  DOCKET: ['dockets', Pta.LoadPtaTransferDockets],
  PROJECT: ['projects', Pta.LoadPtaTransferProjects],
  TIMECODE: ['timecodes', Pta.LoadPtaTransferTimecodes],
};

/** The clock's app bar, with the transfers that the user's permissions allow. */
@Component({
  selector: 'pta-time-clock-title',
  imports: [PlaSharedModule],
  template: `<pla-app-bar
    defaultHref="/home"
    [pageTitle]="'mobile.home.timeClock' | translate"
    [actions]="barActions()" />`,
})
export class PtaTimeClockTitleComponent {
  private readonly store = inject(Store);
  private readonly actions = inject(Actions);
  private readonly sheets = inject(AppBarActionService);
  private readonly toasts = inject(ToastController);
  private readonly selector = inject(OptionSelectorService);
  private readonly clock = this.store.selectSignal(selectPtaClock);
  /**
   * One signal per clock status, in the order of `clockStatuses`. `granted` finds the permission
   * of a status by its index, so this list must not be filtered or sorted on its own.
   */
  private readonly clockPermissions = Pta.clockStatuses.map(({ permission }) =>
    this.store.selectSignal(Pta.selectPtaPermission(Pta.PtaFormName.HOME_CLOCKS, permission, 'IS_ACT')),
  );
  private readonly granted = computed(() => Pta.clockStatuses.filter((_, index) => this.clockPermissions[index]()));

  /**
   * The page sets this while it still requires the location, which removes the transfer button
   * from the bar.
   */
  readonly disableTransfer = input(false);

  private readonly transfer: AppBarAction = {
    icon: 'swap',
    description: { translationKey: Pta.lblTransfer },
    isPrimary: true,
    handler: async () => {
      // The message about a refused clock would cover the lower entries.
      await (await this.toasts.getTop())?.dismiss();
      // Built at the tap and not in advance, so the sheet reflects the permissions at that moment.
      const choices = this.granted().map(status => this.createButtonForActionSheet(status));
      await this.sheets.showActionSheet(choices, this.sheets.getActionTitle(this.transfer));
    },
  };
  /** Empty until the status is loaded, which says whether a clock needs the position. */
  protected readonly barActions = computed(() =>
    this.clock().status && !this.disableTransfer() && this.granted().some(({ changeLabel }) => changeLabel)
      ? [this.transfer]
      : [],
  );

  /**
   * A status without a `changeLabel` appears under its normal label. Such entries don't make the
   * transfer button appear, as `barActions` looks for a granted status that has a `changeLabel`.
   */
  private createButtonForActionSheet({ type, label, changeLabel = label }: Pta.PtaClockStatus): AppBarAction {
    return {
      label: { translationKey: changeLabel },
      // ON and OFF are passed as forced types, because the user has picked one explicitly; without
      // it, the effect would derive the type from the current status. Other types need a record
      // first.
      handler: () =>
        type === 'ON' || type === 'OFF'
          ? this.store.dispatch(PtaClock({ forcedClockType: type }))
          : this.chooseTransfer(type as PtaTransferType, changeLabel),
    };
  }

  private chooseTransfer(clockType: PtaTransferType, titleKey: string): void {
    this.selector.show(
      {
        mode: SelectorMode.SINGLE_SELECT,
        title: { translationKey: titleKey },
        optionsSource: this.getOptionsSourceForClockType(clockType),
        enableSearch: true,
        forceClientSearch: true,
        searchPlaceholder: { translationKey: Pta.lblSearchDefault },
        actions: [
          { label: { translationKey: 'pta.mob_cancel' }, role: SelectorActionRole.Cancel },
          {
            label: { translationKey: Pta.lblSave },
            isPrimary: true,
            // `value` is the record's `name`, not the `locName` that the user sees. The effect
            // puts it in the request field that belongs to `clockType`, such as `jobName` for JOB.
            handler: ([{ value }]: SelectorOption<string>[]) =>
              this.store.dispatch(PtaTransferClock({ clockType, value })),
          },
        ],
      },
      true,
    );
  }

  private getOptionsSourceForClockType(clockType: PtaTransferType) {
    const [table, load] = LOOKUPS[clockType];
    const state = new BehaviorSubject<'loading' | 'loaded' | 'failed'>('loading');
    const refreshData = () => {
      state.next('loading');
      // The actions for a loaded page and a failed one are shared by the five tables, so the
      // answer is picked by its table. `first` ends the subscription after that answer, and only a
      // failure has `error` in its payload.
      this.actions
        .pipe(
          ofType(Pta.PtaTransferPageLoaded, Pta.LoadPtaTransferPageFail),
          first(({ payload }) => payload.table === table),
        )
        .subscribe(({ payload }) => state.next('error' in payload ? 'failed' : 'loaded'));
      // Has to come after the subscription above: `Actions` doesn't replay, so an answer that
      // arrived during the dispatch would be missed and the state would stay 'loading'.
      this.store.dispatch(load());
    };
    refreshData();
    // Reads from the store, so records from an earlier visit are available while the new load is
    // running.
    const records$ = this.store.select(Pta.selectPtaTransferRecords(table));
    return {
      items: () =>
        records$.pipe(map(records => records.map(({ name, locName }) => ({ label: { value: locName }, value: name })))),
      loading: () => state.pipe(map(now => now === 'loading')),
      error: () => state.pipe(map(now => now === 'failed')),
      hasMore: () => of(false),
      loadMore: refreshData,
      refreshData,
    };
  }
}
