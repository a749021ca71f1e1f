/*
 * Leads the user from a search for a work address to the editor of its local taxes. A chosen
 * address becomes the action that opens the editor, and closing the editor is reported by an
 * action too. Searching and loading taxes are separate effects that turn each response into a
 * success or fail action, so the dialogs talk to the server only through the store.
 */
import { inject, Injectable } from '@angular/core';
import type { LocalizedString } from '@frame/contracts';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { FormOpener, SearchModalService } from '@tovira/ui';
import { exhaustMap, filter, map, of } from 'rxjs';
import { TaxCalculationApi } from '../contracts';
import { injectModelLoadOn } from './inject-model-load-on';
import * as Model from './model-my-pay.actions';
import { ModelMyPayStore } from './model-my-pay.slice';

@Injectable()
export class LocalTaxEffects {
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly taxApi = inject(TaxCalculationApi);
  private readonly forms = inject(FormOpener);
  private readonly searchModal = inject(SearchModalService);
  /**
   * Must stay above the effects that call it, as class fields are initialized in order.
   */
  private readonly loadOn = injectModelLoadOn();

  /**
   * `exhaustMap` ignores further requests while the search is open, so two modals can't be
   * stacked. Closing it without a choice gives null, which the filter stops.
   */
  readonly openSearch$ = createEffect(() =>
    this.actions.pipe(
      ofType(Model.OpenWorkAddressSearch),
      exhaustMap(({ localizedString, stateAbbreviation }) => this.chooseAddress(localizedString, stateAbbreviation)),
      filter(Boolean),
      map(choice => Model.OpenLocalTaxEditor(choice)),
    ),
  );

  /**
   * A newer search cancels the one under way, so a slow answer to an earlier text can't replace
   * the current one.
   */
  readonly search$ = this.loadOn(
    Model.SearchAddresses,
    ({ stateAbbreviation, search }) => this.taxApi.searchAddresses(stateAbbreviation, search),
    addresses => Model.SearchAddressesSuccess({ addresses }),
    error => Model.SearchAddressesFail({ error }),
  );

  /**
   * The closed action follows once the promise from `edit` resolves, whatever its result. Until
   * then another request to open the editor is ignored.
   */
  readonly openEditor$ = createEffect(() =>
    this.actions.pipe(
      ofType(Model.OpenLocalTaxEditor),
      exhaustMap(({ selectedState, selectedAddress }) => this.edit(selectedState, selectedAddress)),
      map(() => Model.LocalTaxEditorClosed()),
    ),
  );

  readonly loadAddressTaxes$ = this.loadOn(
    Model.LoadAddressTaxes,
    ({ address }) => this.taxApi.getAddressTaxes(address),
    taxes => Model.LoadAddressTaxesSuccess({ taxes }),
    error => Model.LoadAddressTaxesFail({ error }),
  );

  private async chooseAddress(placeHolder: LocalizedString, stateAbbreviation: string) {
    const addresses$ = this.store.select(ModelMyPayStore.selectAddresses);
    let search = '';
    let selectedAddress: string | undefined;
    // Remembers the last text, as the default is read anew on each call. After a search for
    // "Main", a refresh calls `ask()` without a text and searches for "Main" again.
    const ask = (text = search) =>
      this.store.dispatch(Model.SearchAddresses({ stateAbbreviation, search: (search = text) }));
    await this.searchModal.show({
      placeHolder,
      onSearch: ask,
      // Only notes the choice. The method goes on when the promise of `show` resolves, so the last
      // selected title counts.
      onSelect: ({ title }) => (selectedAddress = title),
      searchResults: {
        items: () => addresses$.pipe(map(({ value }) => value.map(title => ({ title, icon: 'location-sharp' })))),
        loading: () => addresses$.pipe(map(({ loading }) => loading)),
        error: () => addresses$.pipe(map(({ error }) => error)),
        hasMore: () => of(false),
        loadMore: () => ask(),
        refreshData: () => ask(),
      },
    });
    return selectedAddress ? { selectedState: stateAbbreviation, selectedAddress } : null;
  }

  private edit(selectedState: string, selectedAddress: string): Promise<unknown> {
    // The dynamic import loads the editor page only when it is first opened.
    const load = () => import('../local/edit-local-taxes.page').then(file => file.ModelMyPayEditLocalTaxesPage);
    return this.forms.open(load, { selectedState, selectedAddress });
  }
}
