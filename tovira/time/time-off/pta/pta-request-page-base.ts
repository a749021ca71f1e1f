import { Directive, computed, inject, linkedSignal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { TranslationService } from '@frame/language';
import { isCurrent, isGone } from '@frame/state/loadable';
import { DialogService } from '@frame/ui/dialog.service';
import { Store } from '@ngrx/store';
import { PtaFormName, PtaTimeOffPageEntered, selectPtaPermission } from '../../pta';
import { PtaTimeOffRequestStatus } from './pta-request-status';
import type { PtaTimeOffDay, PtaTimeOffStatus } from './pta-time-off-api';
import * as Pta from './pta-time-off.slice';

/** Shared by the employee's and the manager's page of a request, where its days can be ticked. */
@Directive()
export abstract class PtaRequestPageBase {
  protected readonly store = inject(Store);
  protected readonly dialogs = inject(DialogService);
  protected readonly translation = inject(TranslationService);
  protected readonly id = Number(inject(ActivatedRoute).snapshot.paramMap.get('id'));
  private readonly entry = this.store.selectSignal(Pta.selectPtaRequestById({ id: this.id }));

  protected abstract readonly SELECTABLE_STATUS: readonly PtaTimeOffStatus[];
  /** The element on which the user must be allowed to act. */
  protected abstract readonly element: string;

  protected readonly status = PtaTimeOffRequestStatus;
  protected readonly state = this.store.selectSignal(Pta.selectPtaOpenRequestState({ id: this.id }));
  protected readonly writing = this.store.selectSignal(Pta.selectPtaTimeOffWriting({ id: this.id }));
  /** The days known from a list or an earlier load may have been decided since. */
  protected readonly isBusy = computed(() => this.writing() || !isCurrent(this.state()));
  protected readonly request = computed(() => (isGone(this.state().error) ? undefined : this.entry()?.value));
  private readonly days = computed(() => this.entry()?.value.days ?? []);
  protected readonly selectableDays = computed(() =>
    this.days().filter(({ status }) => this.SELECTABLE_STATUS.includes(status)),
  );
  private readonly mayAct = computed(() =>
    this.store.selectSignal(selectPtaPermission(PtaFormName.TIME_OFF_CALENDAR, this.element, 'IS_ACT')),
  );
  protected readonly readOnly = computed(() => !this.mayAct()() || !this.selectableDays().length);

  /** At first, all days are ticked. What the user has ticked or left out stays as it is when the request reloads, except for days with a new status. */
  protected readonly checkBoxes = linkedSignal<readonly PtaTimeOffDay[], Record<number, boolean | undefined>>({
    source: this.days,
    computation: (days, before) =>
      Object.fromEntries(
        days.map(({ id, status }) => {
          const isSame = before?.source.some(day => day.id === id && day.status === status);
          return [id, isSame ? before?.value[id] : this.SELECTABLE_STATUS.includes(status)];
        }),
      ),
  });
  private readonly selectedIds = computed(() =>
    this.selectableDays()
      .map(({ id }) => id)
      .filter(id => this.checkBoxes()[id]),
  );

  constructor() {
    this.load();
  }

  protected load(): void {
    this.store.dispatch(PtaTimeOffPageEntered());
    this.store.dispatch(Pta.OpenPtaTimeOffRequest({ id: this.id }));
  }

  /**
   * The ticked days, for a question about them. Send these and not those that are ticked when the user confirms: the
   * request may have reloaded. Undefined if nothing can be sent now; without a ticked day, the user is told so.
   */
  protected chosenDays(): number[] | undefined {
    if (this.isBusy()) return undefined;
    const ids = this.selectedIds();
    if (ids.length) return ids;
    this.dialogs.show(this.translation.instant('pta.pto.request_no_day'));
    return undefined;
  }
}
