/*
 * Defines the filters for balances, transactions and approvals, together with the sources of their
 * options. Each filter is a loop through the store: its current values come from a selector, and
 * save() dispatches the new choice as an action. A filter's name ties the parts together, as it is
 * the key in currentValues and in the values given to save(). The services are provided in root,
 * so they are shared and outlive the pages that use them.
 */
import { Injectable, inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { FilterDefinitionBase, type FilterValues } from '@tovira/ui/filter-bar';
import { SelectorMode } from '@tovira/ui/option-selector';
import type { OptionsSource } from '@tovira/ui/option-selector';
import { filter, map, of, take } from 'rxjs';
import { selectSelectedVaqPersonaId } from '../../vaq/personas/vaq-personas.slice';
import type { VaqTeam } from '../../vaq/vaq-api';
import type { VaqTransactionType } from './vaq-toa-api';
import * as Toa from './vaq-toa.actions';
import * as Select from './vaq-toa.selectors';

/**
 * The Record type demands a key for each transaction type, so a new type won't compile without one
 * here. The order is also that of the options in the type filter.
 */
export const TRANSACTION_TYPES: Record<VaqTransactionType, string> = {
  ACCRUAL: 'vaq.toa.domain.transactionType.accrual',
  TAKEN: 'vaq.toa.domain.transactionType.taken',
  MANUAL: 'vaq.toa.domain.transactionType.manual',
};

/**
 * Counts next year too, so the list reaches back three years from the current one.
 */
const YEARS_OFFERED = 5;

@Injectable({ providedIn: 'root' })
export class VaqPolicyFilterOptions implements OptionsSource<string> {
  private readonly store = inject(Store);
  /**
   * Read inside items() and not at construction, so a subclass that overrides this field changes
   * the options without replacing items().
   */
  protected readonly balances$ = this.store.select(Select.selectVaqShownBalances);

  items = () =>
    this.balances$.pipe(
      map(balances => (balances ?? []).map(({ policy }) => ({ label: { value: policy.name }, value: policy.id }))),
    );
  loading = () => this.store.select(Select.selectVaqBalancesLoading);
  error = () => this.store.select(Select.selectVaqBalancesError);
  /**
   * The options arrive in one piece, so there are no further pages to load.
   */
  hasMore = () => of(false);
  loadMore = () => undefined;

  /**
   * Waits for a selected persona if there is none yet. The take(1) ends the subscription after one
   * load; without it, each later change of persona would load again.
   */
  refreshData(): void {
    this.store
      .select(selectSelectedVaqPersonaId)
      .pipe(filter(Boolean), take(1))
      .subscribe(personaId => this.store.dispatch(Toa.LoadVaqPersonaBalances({ personaId })));
  }
}

/** Transactions are also listed for policies whose balance isn't shown. */
@Injectable({ providedIn: 'root' })
class VaqTransactionPolicyOptions extends VaqPolicyFilterOptions {
  /**
   * Replaces the source alone; labels, states and reload are inherited.
   */
  protected override readonly balances$ = inject(Store).select(Select.selectVaqCurrentBalances);
}

/**
 * Marks delegated teams in the label, so 'Night' becomes 'Night (Delegated)', while the value
 * stays the team's id.
 */
export const convertTeamsToFilterOptions = (teams: readonly VaqTeam[]) =>
  teams.map(({ id, name, delegatedTeam }) => ({
    label: { value: delegatedTeam ? `${name} (Delegated)` : name },
    value: id,
  }));

/** The teams for time off. Timesheets have other ones. */
@Injectable({ providedIn: 'root' })
export class VaqTeamFilterOptions implements OptionsSource<string> {
  private readonly store = inject(Store);
  /**
   * Holds value, loading and error together, and the members below each pick one of them.
   */
  private readonly teams$ = this.store.select(Select.selectVaqTeams);

  items = () => this.teams$.pipe(map(({ value }) => convertTeamsToFilterOptions(value)));
  loading = () => this.teams$.pipe(map(({ loading }) => loading));
  error = () => this.teams$.pipe(map(({ error }) => error));
  hasMore = () => of(false);
  loadMore = () => undefined;
  refreshData = () => this.store.dispatch(Toa.RefreshVaqTeams());
}

/**
 * Shared by the filters for balances and transactions, which pass different sources. Both have to
 * use the name 'policy' for their current values and in save().
 */
const policyFilter = (dataSource: OptionsSource<string>) => ({
  name: 'policy',
  label: { translationKey: 'vaq.toa.page.timeOff.history.labels.timeOffType' },
  type: SelectorMode.MULTI_SELECT,
  clearable: true,
  dataSource,
});

@Injectable({ providedIn: 'root' })
export class VaqBalancesFilter extends FilterDefinitionBase {
  private readonly store = inject(Store);
  private readonly personaId = this.store.selectSignal(selectSelectedVaqPersonaId);

  constructor() {
    // Injects the store again because the field above can't be used yet: fields are set after
    // super() returns, and super() already needs this stream.
    const fromObservable = inject(Store)
      .select(Select.selectVaqBalancesFilter)
      .pipe(map(chosen => chosen?.policyIds));
    super({ filters: [policyFilter(inject(VaqPolicyFilterOptions))], currentValues: { policy: { fromObservable } } });
  }

  /**
   * An empty choice is saved as a filter without policyIds and not as an empty list of ids.
   * Without a selected persona nothing is saved.
   */
  save({ policy }: FilterValues): void {
    const personaId = this.personaId();
    if (personaId)
      this.store.dispatch(Toa.SetVaqBalancesFilter({ personaId, filter: policy?.length ? { policyIds: policy } : {} }));
  }
}

@Injectable({ providedIn: 'root' })
export class VaqBalanceTransactionsFilter extends FilterDefinitionBase {
  private readonly store = inject(Store);
  private readonly personaId = this.store.selectSignal(selectSelectedVaqPersonaId);

  constructor() {
    const chosen$ = inject(Store).select(Select.selectVaqTransactionsFilter);
    // Runs from next year backwards: in 2025 it gives 2026, 2025, 2024, 2023 and 2022. It is
    // worked out once, when the service is created.
    const years = Array.from({ length: YEARS_OFFERED }, (_, back) => new Date().getFullYear() + 1 - back);
    super({
      filters: [
        policyFilter(inject(VaqTransactionPolicyOptions)),
        {
          name: 'type',
          label: { translationKey: 'vaq.toa.domain.transactionType' },
          type: SelectorMode.MULTI_SELECT,
          clearable: true,
          options: Object.entries(TRANSACTION_TYPES).map(([value, translationKey]) => ({
            value,
            label: { translationKey },
          })),
        },
        {
          name: 'year',
          label: { translationKey: 'pellora.Year' },
          type: SelectorMode.SINGLE_SELECT,
          clearable: true,
          options: years.map(value => ({ value, label: { value: String(value) } })),
        },
      ],
      currentValues: {
        policy: { fromObservable: chosen$.pipe(map(({ policyIds }) => policyIds)) },
        type: { fromObservable: chosen$.pipe(map(({ transactionTypes }) => transactionTypes)) },
        year: { fromObservable: chosen$.pipe(map(({ year }) => (year ? [year] : []))) },
      },
    });
  }

  save({ policy, type, year }: FilterValues): void {
    const personaId = this.personaId();
    // The year arrives as a list even though just one can be chosen, so [2024] becomes 2024 and an
    // empty list becomes null. The key is always sent, since mergeFilters keeps the old year when
    // it is absent and clears it on null.
    const filter = { policyIds: policy, transactionTypes: type, year: year[0] ?? null };
    if (personaId) this.store.dispatch(Toa.SetVaqBalanceTransactionsFilter({ personaId, filter }));
  }
}

@Injectable({ providedIn: 'root' })
export class VaqApprovalsFilter extends FilterDefinitionBase {
  private readonly store = inject(Store);

  constructor() {
    const fromObservable = inject(Store)
      .select(Select.selectVaqTeamRequestsFilter)
      .pipe(map(({ teamIds }) => teamIds));
    super({
      filters: [
        {
          name: 'team',
          label: { translationKey: 'vaq.toa.domain.team' },
          type: SelectorMode.MULTI_SELECT,
          clearable: true,
          dataSource: inject(VaqTeamFilterOptions),
        },
      ],
      currentValues: { team: { fromObservable } },
    });
  }

  /**
   * Needs no persona, unlike the other two filters, as the choice of teams isn't stored for one.
   */
  save({ team }: FilterValues): void {
    this.store.dispatch(Toa.SetVaqTeamRequestsFilter({ filter: { teamIds: team } }));
  }
}
