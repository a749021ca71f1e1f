import { Component, computed, effect, inject, signal, untracked } from '@angular/core';
import { Store } from '@ngrx/store';
import { FormOpener, PlaSharedModule, isoDay } from '@tovira/ui';
import { injectChooseOne } from '../../pages/choose-one';
import { loadWithPage } from '../../pages/page-loads';
import { PtaCommonModule, PtaFormName } from '../../pta';
import { PtaTimeOffElement } from './pta-time-off-api';
import * as Pta from './pta-time-off.slice';

/** The top of the hub: the balance of one type, for those who may see it, and the way to a request. */
@Component({
  selector: 'pta-time-off-display-header',
  imports: [PlaSharedModule, PtaCommonModule],
  template: `
    @if (types().error) {
      <div class="pla-surface">
        <pla-list-placeholder showRetry (retry)="reloadTypes()">{{
          'pta.pto.error_types_load' | translate
        }}</pla-list-placeholder>
      </div>
    } @else if (selectedType(); as type) {
      <ng-container *ptaIf="[formName, element, 'IS_ACT_OR_VIEW']">
        @if (balance()?.error) {
          <div class="pla-surface">
            <pla-list-placeholder showRetry (retry)="reloadBalances()">{{
              'pta.pto.error_balance_for_types_load' | translate
            }}</pla-list-placeholder>
          </div>
        } @else if (balance()?.loaded) {
          @let shown = balance()?.value;
          <pla-figure [label]="'mobile.core.pto.available' | translate">
            {{ shown?.empbalValue ?? '0' }}
            <small>{{ shown?.balTypeName ?? ('pta.pto.na_balance_type' | translate) }}</small>
          </pla-figure>
        } @else {
          <pla-list-spinner />
        }
      </ng-container>
      <zuv-button
        isDark
        emphasis="low"
        childIcon="menu-caret-down"
        data-automation="select-type"
        (zuvMenuTrigger)="selectType()"
        >{{ type.locName }}</zuv-button
      >
      <div class="pla-buttons">
        <zuv-button isDark (zuvMenuTrigger)="showRequestTimeOff()">{{
          'pta.mob_request_time_off' | translate
        }}</zuv-button>
      </div>
    } @else if (types().loaded) {
      <h2 class="pla-note">{{ 'mobile.core.noRequestPlans' | translate }}</h2>
    } @else {
      <pla-list-spinner />
    }
  `,
  styleUrl: '../plan-summary.css',
})
export class PtaTimeOffDisplayHeaderComponent {
  private readonly store = inject(Store);
  private readonly forms = inject(FormOpener);
  private readonly chooseOne = injectChooseOne();
  private readonly allTypes = this.store.selectSignal(Pta.selectPtaTimeOffTypes);
  private readonly typeBalances = this.store.selectSignal(Pta.selectPtaTypeBalances);
  private readonly today = signal(isoDay());

  protected readonly formName = PtaFormName.TIME_OFF_CALENDAR;
  protected readonly element = PtaTimeOffElement.BALANCES;
  protected readonly types = this.store.selectSignal(Pta.selectPtaTypesState);
  protected readonly selectedType = this.store.selectSignal(Pta.selectPtaSelectedType);
  protected readonly balance = computed(() => {
    const type = this.selectedType();
    return type && this.typeBalances()[Pta.typeBalanceKey({ type, start: this.today() })];
  });

  protected readonly showRequestTimeOff = () =>
    this.forms.open(
      () => import('./pta-time-off-request-form.component').then(file => file.PtaTimeOffRequestFormComponent),
      { lastType: this.selectedType() },
    );

  constructor() {
    loadWithPage(
      () => this.reloadTypes(),
      computed(() => this.types().loading),
    );
    // A load of the types brings new records, so each load of the page also renews the balance.
    effect(() => this.selectedType() && untracked(() => this.reloadBalances()));
  }

  protected reloadTypes(): void {
    this.store.dispatch(Pta.LoadPtaTimeOffTypes());
  }

  protected reloadBalances(): void {
    const type = this.selectedType();
    this.today.set(isoDay());
    if (type) this.store.dispatch(Pta.LoadPtaTypeBalance({ type, start: this.today() }));
  }

  protected selectType(): void {
    const options = this.allTypes().map(({ name, locName }) => ({ value: name, label: { value: locName } }));
    this.chooseOne('pta.pto.type', options, this.selectedType()?.name, name =>
      this.store.dispatch(Pta.PtaTimeOffTypeSelected({ name })),
    );
  }
}
