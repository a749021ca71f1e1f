/*
 * Feeds the head of the hub with the selected type and that type's balance for today. Loading the
 * types fills the selection in the store, a change of selection triggers the balance load, and the
 * balance is then looked up by type and day. Choosing another type only dispatches the choice, so
 * it takes the same path. The request form is opened with the selected type.
 */
import { Component, computed, effect, inject, signal, untracked } from '@angular/core';
import { keepCurrent } from '@frame/state/shown-data';
import { Store } from '@ngrx/store';
import { FormOpener, PlaSharedModule, isoDay } from '@tovira/ui';
import { injectChooseOne } from '../../pages/choose-one';
import { loadWithPage } from '../../pages/page-loads';
import { PtaFormName, selectPtaPermission } from '../../pta';
import { TimeOffHeadComponent } from '../time-off-head.component';
import { PtaTimeOffElement } from './pta-time-off-api';
import * as Pta from './pta-time-off.slice';

/** The top of the hub: the balance of one type, if the user may see it, and the button to request time off. */
@Component({
  selector: 'pta-time-off-display-header',
  imports: [PlaSharedModule, TimeOffHeadComponent],
  template: `
    @let shown = balance();
    @let type = selectedType();
    <pla-time-off-head
      [loading]="!types().loaded || (!!type && mayView() && !shown?.loaded)"
      [error]="types().error || (mayView() && shown?.error)"
      [lblErrorToken]="types().error ? 'pta.pto.error_types_load' : 'pta.pto.error_balance_for_types_load'"
      [hasFigure]="!!type && mayView()"
      [unit]="shown?.value?.balTypeName ?? ('pta.pto.na_balance_type' | translate)"
      [choice]="type?.locName"
      [mayRequest]="!!type"
      [hasPlans]="!types().loaded || !!type"
      (reload)="types().error ? reloadTypes() : reloadBalances()"
      (choose)="selectType()"
      (request)="showRequestTimeOff()"
      >{{ shown?.value?.empbalValue ?? '0' }}</pla-time-off-head
    >
  `,
})
export class PtaTimeOffDisplayHeaderComponent {
  private readonly store = inject(Store);
  private readonly forms = inject(FormOpener);
  private readonly chooseOne = injectChooseOne();
  private readonly allTypes = this.store.selectSignal(Pta.selectPtaTimeOffTypes);
  private readonly typeBalances = this.store.selectSignal(Pta.selectPtaTypeBalances);
  /**
   * Part of the key under which the balance is looked up, so it has to be the same day that the
   * last load asked for.
   */
  private readonly today = signal(isoDay());

  /**
   * Without this permission the head waits for the types alone, and shows no figure.
   */
  protected readonly mayView = this.store.selectSignal(
    selectPtaPermission(PtaFormName.TIME_OFF_CALENDAR, PtaTimeOffElement.BALANCES, 'IS_ACT_OR_VIEW'),
  );
  protected readonly types = this.store.selectSignal(Pta.selectPtaTypesState);
  protected readonly selectedType = this.store.selectSignal(Pta.selectPtaSelectedType);
  protected readonly balance = keepCurrent(
    computed(() => {
      // Undefined without a selected type, and also while the store has no entry for this type and
      // day.
      const type = this.selectedType();
      return type && this.typeBalances()[Pta.typeBalanceKey({ type, start: this.today() })];
    }),
    () => this.reloadBalances(),
    { isNew: true },
  );

  protected readonly showRequestTimeOff = () =>
    this.forms.open(
      () => import('./pta-time-off-request-form.component').then(file => file.PtaTimeOffRequestFormComponent),
      { lastType: this.selectedType() },
    );

  /**
   * Only the selected type triggers the effect. `reloadBalances` also reads and sets `today`, and
   * without `untracked` that signal would become a dependency of the effect that changes it.
   */
  constructor() {
    loadWithPage(
      () => this.reloadTypes(),
      computed(() => this.types().loading),
    );
    // Loading the types creates new objects, so the balance reloads with the page too.
    effect(() => this.selectedType() && untracked(() => this.reloadBalances()));
  }

  protected reloadTypes(): void {
    this.store.dispatch(Pta.LoadPtaTimeOffTypes());
  }

  protected reloadBalances(): void {
    const type = this.selectedType();
    // Set before the dispatch, so a page left open past midnight asks for the new day and looks
    // under the new day's key.
    this.today.set(isoDay());
    if (type) this.store.dispatch(Pta.LoadPtaTypeBalance({ type, start: this.today() }));
  }

  protected selectType(): void {
    // The name identifies a type, while `locName` is text for display and is passed as a plain
    // value, not as a translation key.
    const options = this.allTypes().map(({ name, locName }) => ({ value: name, label: { value: locName } }));
    this.chooseOne('vaq.toa.page.timeOff.history.labels.timeOffType', options, this.selectedType()?.name, name =>
      this.store.dispatch(Pta.PtaTimeOffTypeSelected({ name })),
    );
  }
}
