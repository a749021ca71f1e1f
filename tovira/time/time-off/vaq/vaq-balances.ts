/*
 * Shows a persona's time-off balances in three forms: the hub's header with one main amount, a
 * summary with one amount per policy, and a full list with all amounts that are present. The
 * summary and the full list load through injectBalances, while the header loads the policies and
 * otherwise reads what the store holds. Amounts sit in a balance under the code of their type, so
 * each view goes through balanceTypes to find them. The header also starts a request for time off.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FeatureFlagsService } from '@frame/feature-flags';
import { Store } from '@ngrx/store';
import { makeUniqueId } from '@tovira/core/people';
import { FormOpener, PlaSharedModule } from '@tovira/ui';
import { injectChooseOne } from '../../pages/choose-one';
import { selectSelectedVaqPersonaId } from '../../vaq/personas/vaq-personas.slice';
import { injectOpenedEmployee } from '../opened-employee';
import { TimeOffHeadComponent } from '../time-off-head.component';
import { VaqTimeOffAmountComponent } from './vaq-amounts';
import { VaqBalancesFilter } from './vaq-filters';
import type { VaqPersonaBalance } from './vaq-toa-api';
import { VaqTimeOffContextComponent, injectIsManager, loadForPersona, viewAllOfPersona } from './vaq-toa-context';
import { LoadVaqPersonaBalances, LoadVaqPolicies } from './vaq-toa.actions';
import * as Select from './vaq-toa.selectors';

/** The first type that has an amount. */
const findPrimaryBalanceType = ({ balanceTypes = [], ...amounts }: VaqPersonaBalance) =>
  balanceTypes.find(({ code }) => amounts[code] !== undefined);

/** The selected persona's balances, loaded with the page. */
export function injectBalances() {
  // Needs an injection context, as it calls inject().
  const store = inject(Store);
  const entry = store.selectSignal(Select.selectVaqBalanceEntry);
  const contextError = store.selectSignal(Select.selectVaqToaContextError);
  // The error of the balances goes before the one of the context, which is shown when the entry
  // has none or doesn't exist yet.
  const error = computed(() => entry()?.error ?? contextError());
  // An error ends the loading state, so that the two are never shown together. Without an error, a
  // missing entry counts as loading, and so does one that isn't loading but lacks
  // currentDateLoaded. The list therefore doesn't appear empty before the first request has begun.
  const loading = computed(() => !error() && (entry()?.loading || !entry()?.currentDateLoaded));
  return {
    error,
    loading,
    load: loadForPersona(personaId => store.dispatch(LoadVaqPersonaBalances({ personaId })), loading),
  };
}

/**
 * The top of the hub: the main balance of one policy, and the button to request time off. The summary below it loads
 * the balances.
 */
@Component({
  selector: 'vaq-policy-balance-header',
  imports: [PlaSharedModule, TimeOffHeadComponent, VaqTimeOffAmountComponent],
  template: `
    @let balance = selectedBalance();
    @let type = balance && findPrimaryBalanceType(balance);
    <pla-time-off-head
      lblErrorToken="mobile.time.timeoff.error.loadPolicies"
      [loading]="!isLoaded()"
      [error]="error()"
      [hasFigure]="!!type"
      [lblFigureToken]="'vaq.toa.' + type?.description"
      [choice]="balance?.policy?.name"
      [mayRequest]="mayRequest()"
      [hasPlans]="!isLoaded() || requestablePolicies()?.length !== 0"
      (reload)="reloadData()"
      (choose)="selectPolicy()"
      (request)="goToRequestTimeOff()">
      @if (balance && type) {
        <vaq-time-off-amount [value]="balance[type.code]!" [policy]="balance.policy" />
      }
    </pla-time-off-head>
    @if (balances() && !balance) {
      <p class="pla-note">{{ 'vaq.toa.domain.balances.empty' | translate }}</p>
    }
  `,
})
export class VaqPolicyBalanceHeaderComponent {
  private readonly store = inject(Store);
  private readonly forms = inject(FormOpener);
  private readonly chooseOne = injectChooseOne();
  /**
   * Lives in this component alone and starts as null, which makes selectedBalance fall back to the
   * first policy.
   */
  private readonly chosenId = signal<string | null>(null);
  /**
   * The header fetches the policies itself, because it needs them for the request button and the
   * summary loads just the balances.
   */
  private readonly loadPolicies = loadForPersona(personaId => this.store.dispatch(LoadVaqPolicies({ personaId })));

  private readonly employee = injectOpenedEmployee();
  private readonly isManager = injectIsManager();
  private readonly personaId = this.store.selectSignal(selectSelectedVaqPersonaId);
  private readonly contextError = this.store.selectSignal(Select.selectVaqToaContextError);
  /**
   * Has no value before the policies are there. The template compares its length with 0, so an
   * unknown list still counts as having plans and just a loaded, empty one doesn't.
   */
  protected readonly requestablePolicies = this.store.selectSignal(Select.selectVaqRequestablePolicies);
  private readonly policiesError = this.store.selectSignal(Select.selectVaqPoliciesError);
  private readonly balancesError = this.store.selectSignal(Select.selectVaqBalancesError);
  /**
   * Undefined until the flag service answers, which mayRequest treats as a no.
   */
  private readonly mayEdit = toSignal(inject(FeatureFlagsService).hasAny(['VAQ_MYSELF_TIME_OFF_EDIT']));

  /**
   * With several errors at once, the policies come first, then the balances, then the context.
   */
  protected readonly error = computed(() => this.policiesError() ?? this.balancesError() ?? this.contextError());
  /** The form for a request needs the policies. */
  protected readonly isLoaded = computed(
    () => !!this.balances() && (!this.policiesError() || !!this.requestablePolicies()?.length),
  );
  /**
   * Without an opened employee the page is the user's own, and the feature flag decides. For an
   * opened employee the user must be a manager as well.
   */
  protected readonly mayRequest = computed(
    () => this.isLoaded() && !!this.mayEdit() && (!this.employee() || this.isManager()),
  );
  /**
   * Stays without a value until the balances are loaded, which differs from an empty list: the
   * template's note about empty balances needs the latter. isLoaded can use this field although it
   * is declared further down, because a computed runs when it is first read.
   */
  protected readonly balances = this.store.selectSignal(Select.selectVaqShownBalances);
  private readonly shown = computed(() => this.balances() ?? []);
  /**
   * Falls back to the first balance if the chosen policy isn't among those shown. With 'b' chosen
   * and balances for 'a' and 'c', for instance after a change of persona, the result is 'a'. With
   * no balances it is undefined.
   */
  protected readonly selectedBalance = computed(
    () => this.shown().find(({ policy }) => policy.id === this.chosenId()) ?? this.shown().at(0),
  );
  /**
   * A template can reach members of its class but not functions of the module, hence this field.
   */
  protected readonly findPrimaryBalanceType = findPrimaryBalanceType;

  /**
   * Starts the form with the policy that the header shows. Without an opened employee no employee
   * id is passed, just the persona's.
   */
  protected goToRequestTimeOff(): void {
    const employee = this.employee();
    void this.forms.open(
      () => import('./vaq-time-off-request-form.component').then(file => file.VaqTimeOffRequestFormComponent),
      {
        personaId: this.personaId(),
        employeeId: employee && makeUniqueId(employee.eeid, employee.coid),
        initialPolicyId: this.selectedBalance()?.policy.id,
      },
    );
  }

  /**
   * Loads both parts again, as the error shown may come from either. The balances are left out
   * while no persona is selected.
   */
  protected reloadData(): void {
    this.loadPolicies();
    const personaId = this.personaId();
    if (personaId) this.store.dispatch(LoadVaqPersonaBalances({ personaId }));
  }

  /**
   * Offers the shown policies with the current one preselected. The choice sets chosenId, from
   * which selectedBalance and the amount follow.
   */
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
      [items]="balances()"
      [loading]="state.loading()"
      [error]="state.error()"
      (reload)="state.load()">
      @for (balance of balances(); track balance.policy.id) {
        @if (findPrimaryBalanceType(balance); as type) {
          <pla-detail role="listitem" inline [label]="balance.policy.name"
            ><vaq-time-off-amount [value]="balance[type.code]!" [policy]="balance.policy"
          /></pla-detail>
        }
      }
    </pla-infinite-list>
  `,
})
export class VaqTimeOffBalancesListSummaryComponent {
  /**
   * Supplies the loading and error states and the reload; the rows come from the selector below.
   */
  protected readonly state = injectBalances();
  protected readonly balances = inject(Store).selectSignal(Select.selectVaqShownBalances);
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

  /**
   * Keeps the order of balanceTypes and leaves out types without an amount.
   */
  protected readonly balancesToDisplay = computed(() => {
    // Separates the list of types from the rest, so that the rest can be read by a type's code. A
    // balance without types yields no rows.
    const { balanceTypes = [], ...amounts } = this.balance();
    return balanceTypes.flatMap(({ code, description }) => {
      const value = amounts[code];
      // Compares with undefined so that an amount of 0 still gets a row. With types X and Y and
      // the amounts { X: 0 }, X is shown with 0 and Y is left out.
      return value === undefined ? [] : [{ key: `vaq.toa.${description}`, value }];
    });
  });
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
  /** False if another product already shows the page's app bar. */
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
  /**
   * Takes the filtered balances, whereas the summary and the header take the shown ones.
   */
  protected readonly balances = inject(Store).selectSignal(Select.selectVaqFilteredBalances);
  /**
   * Saves a choice to the store and keeps none here, so the list has to follow through its
   * selector.
   */
  protected readonly filter = inject(VaqBalancesFilter);
}
