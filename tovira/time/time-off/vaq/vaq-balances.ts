import { Component, computed, inject, input, signal } from '@angular/core';
import { Store } from '@ngrx/store';
import { makeUniqueId } from '@tovira/core/people';
import { FormOpener, PlaSharedModule } from '@tovira/ui';
import { injectChooseOne } from '../../pages/choose-one';
import { selectSelectedVaqPersonaId } from '../../vaq/personas/vaq-personas.slice';
import { VaqTimeOffAmountComponent } from './vaq-amounts';
import { VaqBalancesFilter } from './vaq-filters';
import type { VaqBalanceType, VaqPersonaBalance } from './vaq-toa-api';
import {
  VaqTimeOffContextComponent,
  injectIsManager,
  injectOpenedEmployee,
  loadForPersona,
  viewAllOfPersona,
} from './vaq-toa-context';
import { LoadVaqPersonaBalances, LoadVaqPolicies } from './vaq-toa.actions';
import * as Select from './vaq-toa.selectors';

const findPrimaryBalanceType = (types: VaqBalanceType[]) => types.find(({ primary }) => primary);

/** The selected persona's balances, loaded with the page. */
export function injectBalances() {
  const store = inject(Store);
  const entry = store.selectSignal(Select.selectVaqBalanceEntry);
  const contextError = store.selectSignal(Select.selectVaqToaContextError);
  const error = computed(() => entry()?.error ?? contextError());
  const loading = computed(() => !error() && (entry()?.loading || !entry()?.currentDateLoaded));
  return {
    error,
    loading,
    load: loadForPersona(personaId => store.dispatch(LoadVaqPersonaBalances({ personaId })), loading),
  };
}

/** The top of the hub: the main balance of one policy, and the way to a request. The summary below loads the balances. */
@Component({
  selector: 'vaq-policy-balance-header',
  imports: [PlaSharedModule, VaqTimeOffAmountComponent],
  template: `
    @if (personaId()) {
      @if (hasError()) {
        <p>{{ 'mobile.time.timeoff.error.loadPolicies' | translate }}</p>
        <div class="pla-buttons">
          <zuv-button isDark (zuvMenuTrigger)="reloadData()">{{ 'mobile.common.tryAgain' | translate }}</zuv-button>
        </div>
      } @else if (balances()) {
        @if (selectedBalance(); as balance) {
          @if (findPrimaryBalanceType(balance.balanceTypes); as type) {
            <button type="button" data-automation="select-policy" (click)="selectPolicy()">
              <pla-figure [label]="'vaq.toa.' + type.description | translate">
                <vaq-time-off-amount [value]="balance[type.code]" [policy]="balance.policy" />
              </pla-figure>
              <span>{{ balance.policy.name }} <zuv-icon name="menu-caret-down" isDark aria-hidden="true" /></span>
            </button>
          }
        } @else {
          <p class="pla-note">{{ 'vaq.toa.domain.balances.empty' | translate }}</p>
        }
        @if (!employee || isManager()) {
          <div *plaRequiredFlags="['VAQ_MYSELF_TIME_OFF_EDIT']" class="pla-buttons">
            <zuv-button isDark (zuvMenuTrigger)="goToRequestTimeOff()">{{
              'pellora.RequestTimeOff' | translate
            }}</zuv-button>
          </div>
        }
      }
    }
  `,
  styleUrl: '../plan-summary.css',
  styles: `
    button {
      padding: 0;
      border: 0;
      background: none;
      color: inherit;
      font: inherit;
      cursor: pointer;
    }
    span {
      display: inline-flex;
      align-items: center;
      gap: var(--zuv_ref_spacing_04);
      font-weight: 600;
    }
  `,
})
export class VaqPolicyBalanceHeaderComponent {
  private readonly store = inject(Store);
  private readonly forms = inject(FormOpener);
  private readonly chooseOne = injectChooseOne();
  private readonly chosenId = signal<string | null>(null);
  private readonly loadPolicies = loadForPersona(personaId => this.store.dispatch(LoadVaqPolicies({ personaId })));

  protected readonly employee = injectOpenedEmployee();
  protected readonly isManager = injectIsManager();
  protected readonly personaId = this.store.selectSignal(selectSelectedVaqPersonaId);
  protected readonly hasError = this.store.selectSignal(Select.selectVaqPoliciesError);
  protected readonly balances = this.store.selectSignal(Select.selectVaqCurrentBalances);
  private readonly shown = computed(
    () => this.balances()?.filter(({ policy }) => policy.visibilityType !== 'REQUEST_ONLY') ?? [],
  );
  protected readonly selectedBalance = computed(
    () => this.shown().find(({ policy }) => policy.id === this.chosenId()) ?? this.shown().at(0),
  );
  protected readonly findPrimaryBalanceType = findPrimaryBalanceType;

  protected readonly goToRequestTimeOff = () =>
    this.forms.open(
      () => import('./vaq-time-off-request-form.component').then(file => file.VaqTimeOffRequestFormComponent),
      {
        personaId: this.personaId(),
        employeeId: this.employee && makeUniqueId(this.employee.eeid, this.employee.coid),
        initialPolicyId: this.selectedBalance()?.policy.id,
      },
    );

  protected reloadData(): void {
    this.loadPolicies();
    this.store.dispatch(LoadVaqPersonaBalances({ personaId: this.personaId()! }));
  }

  protected selectPolicy(): void {
    const options = this.shown().map(({ policy }) => ({ value: policy.id, label: { value: policy.name } }));
    this.chooseOne('vaq.toa.page.timeOff.history.labels.timeOffType', options, this.selectedBalance()?.policy.id, id =>
      this.chosenId.set(id),
    );
  }
}

@Component({
  selector: 'vaq-time-off-balances-list-summary',
  imports: [PlaSharedModule, VaqTimeOffAmountComponent],
  template: `
    <pla-section-heading [label]="'mobile.core.balances' | translate" [actions]="balances()?.length ? viewAll : []" />
    <pla-infinite-list
      messageWrapInCard
      lines="full"
      lblEmptyToken="vaq.toa.domain.balances.empty"
      emptyIcon="airplane-sharp"
      [items]="balances()"
      [loading]="state.loading()"
      [error]="state.error()"
      (reload)="state.load()">
      @for (balance of balances(); track balance.policy.id) {
        @if (findPrimaryBalanceType(balance.balanceTypes); as type) {
          <pla-detail role="listitem" inline [label]="balance.policy.name"
            ><vaq-time-off-amount [value]="balance[type.code]" [policy]="balance.policy"
          /></pla-detail>
        }
      }
    </pla-infinite-list>
  `,
})
export class VaqTimeOffBalancesListSummaryComponent {
  protected readonly state = injectBalances();
  protected readonly balances = inject(Store).selectSignal(Select.selectVaqCurrentBalances);
  protected readonly viewAll = viewAllOfPersona('BalancesPage');
  protected readonly findPrimaryBalanceType = findPrimaryBalanceType;
}

@Component({
  selector: 'vaq-policy-balance-types',
  imports: [PlaSharedModule, VaqTimeOffAmountComponent],
  template: `
    <pla-section-heading [label]="balance().policy.name" />
    <div class="pla-surface pla-divided">
      @for (entry of balancesToDisplay(); track entry.key) {
        <pla-detail inline [label]="entry.key | translate"
          ><vaq-time-off-amount [value]="entry.value" [policy]="balance().policy"
        /></pla-detail>
      }
    </div>
  `,
})
export class VaqPolicyBalanceTypesComponent {
  readonly balance = input.required<VaqPersonaBalance>();

  protected readonly balancesToDisplay = computed(() =>
    this.balance().balanceTypes.map(({ code, description }) => ({
      key: `vaq.toa.${description}`,
      value: this.balance()[code],
    })),
  );
}

@Component({
  selector: 'vaq-time-off-balances-header',
  imports: [PlaSharedModule, VaqTimeOffContextComponent],
  template: `
    @if (withAppBar()) {
      <pla-app-bar
        defaultHref="/time-off"
        [pageTitle]="'mobile.core.balances' | translate"
        [employeeId]="employeeId()" />
    }
    <vaq-time-off-context />
  `,
})
export class VaqTimeOffBalancesHeaderComponent {
  /** False where another product has given the page its bar. */
  readonly withAppBar = input(true);
  readonly employeeId = input<string | null>();
}

@Component({
  selector: 'vaq-time-off-balances-list',
  imports: [PlaSharedModule, VaqPolicyBalanceTypesComponent],
  template: `
    <pla-filter-bar [filterGroup]="filter" />
    <pla-infinite-list
      lblEmptyToken="vaq.toa.domain.balances.empty"
      emptyIcon="airplane-sharp"
      [wrapInCard]="false"
      [items]="balances()"
      [loading]="state.loading()"
      [error]="state.error()"
      (reload)="state.load()">
      @for (balance of balances(); track balance.policy.id) {
        <vaq-policy-balance-types [balance]="balance" />
      }
    </pla-infinite-list>
  `,
})
export class VaqTimeOffBalancesListComponent {
  protected readonly state = injectBalances();
  protected readonly balances = inject(Store).selectSignal(Select.selectVaqFilteredBalances);
  protected readonly filter = inject(VaqBalancesFilter);
}
