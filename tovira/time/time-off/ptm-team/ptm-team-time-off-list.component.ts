/*
 * Lists the team's requests of the kind named in the route, page by page and filtered by name, and
 * lets the manager check several for one decision. The rows live in the store, while the name, the
 * checks and the state of "Select all" are signals of this component. "Select all" works as a loop
 * through the store: an effect checks the rows that are there, asks for the next page and runs
 * again when the list changes, until no page is left or one fails.
 */
import { Component, computed, effect, inject, signal, untracked } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { ZuvCheckbox } from '@bindings/generated/elements';
import { NavigationDataService } from '@frame/navigation';
import { isCurrent } from '@frame/state/loadable';
import { Store } from '@ngrx/store';
import { PlaSharedModule, type AppBarAction } from '@tovira/ui';
import { loadWithPage } from '../../pages/page-loads';
import { REQUEST_TYPES } from '../ptm/ptm-time-off-api';
import {
  KIND_TEXTS,
  PtmTeamTimeOffDecisionComponent,
  PtmTeamTimeOffHeaderComponent,
  PtmTeamTimeOffListItemComponent,
} from './ptm-team-time-off-parts';
import { LoadPtmTeamRequests, selectPtmTeamList } from './ptm-team-time-off.slice';

/** All requests of one kind. The manager can decide on several pending ones at once. */
@Component({
  selector: 'ptm-team-time-off-list',
  host: { class: 'ion-page' },
  imports: [
    PlaSharedModule,
    PtmTeamTimeOffDecisionComponent,
    PtmTeamTimeOffHeaderComponent,
    PtmTeamTimeOffListItemComponent,
    ZuvCheckbox,
  ],
  template: `
    @let state = list();
    <ion-header>
      <ptm-team-time-off-header />
      <pla-search-bar
        placeHolderKey="mobile.time.teamTimeOff.searchByName"
        [query]="name()"
        [filterEnabled]="false"
        (inputChanged)="onSearchInput($event.detail.value)"
        (keyup.enter)="hideKeyboard($event)" />
    </ion-header>
    <ion-content>
      <pla-section>
        <pla-section-heading
          [label]="texts.title | translate"
          [actions]="canDecide && state.value.length ? selectAll : []" />
        <pla-infinite-list
          lines="full"
          [searched]="name()"
          emptyIcon="airplane-sharp"
          [lblEmptyToken]="name() ? 'mobile.core.noRequestsFound' : texts.empty"
          [state]="state"
          [hasMore]="state.next"
          (loadMore)="load(state.next!)"
          (refreshData)="load(1)">
          @for (request of state.value; track request.id) {
            <div class="row" role="listitem">
              @if (canDecide) {
                <zuv-checkbox
                  [checked]="checked().has(request.id)"
                  (zuvCheckboxChanged)="check(request.id, $event.detail.checked === true)">
                  <span class="pla-sr-only"
                    >{{ request.employeeInfo.employeeName }}, {{ request.fromDate | plaDate }}</span
                  >
                </zuv-checkbox>
              }
              <zuv-list-item (zuvListItemClicked)="selectRequest(request.id)">
                <ptm-team-time-off-list-item [listItemInfo]="request" />
                <zuv-icon slot="right" name="menu-caret-right" flipRtl />
              </zuv-list-item>
            </div>
          }
        </pla-infinite-list>
      </pla-section>
    </ion-content>
    @if (canDecide && state.value.length) {
      <ptm-team-time-off-decision
        [requestIds]="checkedIds()"
        [disabled]="isSelectingAll() || !isCurrent(state)"
        [leaveFor]="['/team-time-off']" />
    }
  `,
  styles: `
    .row {
      display: flex;
      align-items: center;
    }

    zuv-checkbox {
      flex: none;
      width: auto;
      margin-inline-start: var(--zuv_ref_spacing_08);
    }

    zuv-list-item {
      flex: 1;
      min-width: 0;
    }
  `,
})
export class PtmTeamTimeOffListComponent {
  private readonly store = inject(Store);
  private readonly navigation = inject(NavigationDataService);
  private readonly wanted = inject(ActivatedRoute).snapshot.paramMap.get('type');
  /**
   * A missing or unknown type in the route falls back to new requests, so the texts below exist
   * for whatever the URL contains.
   */
  private readonly type = Object.values(REQUEST_TYPES).find(type => type === this.wanted) ?? REQUEST_TYPES.NEW;

  protected readonly texts = KIND_TEXTS[this.type];
  protected readonly canDecide = this.type !== REQUEST_TYPES.HISTORY;
  /**
   * The key 'list' must be the same as in the action that load dispatches, or the rows would end
   * up in another list.
   */
  protected readonly list = this.store.selectSignal(selectPtmTeamList('list'));
  protected readonly isCurrent = isCurrent;
  protected readonly name = signal('');
  /**
   * The set is replaced and never changed in place, because a signal notifies its readers only
   * when it gets a different object.
   */
  protected readonly checked = signal<ReadonlySet<number>>(new Set());
  /** Only visible rows: a search may hide some that were checked. */
  protected readonly checkedIds = computed(() =>
    this.list()
      .value.map(({ id }) => id)
      .filter(id => this.checked().has(id)),
  );

  /** "Select all" includes the requests that aren't loaded yet. */
  protected readonly isSelectingAll = signal(false);
  /** The rows that "Select all" has already checked, as the user may have unchecked some since. */
  private readonly selectedByAll = new Set<number>();
  protected readonly selectAll: AppBarAction[] = [
    {
      label: { translationKey: 'pellora.SelectAll' },
      isPrimary: true,
      // Forgetting the rows of an earlier run lets this one check again what the user has
      // unchecked in the meantime.
      handler: () => {
        this.selectedByAll.clear();
        this.isSelectingAll.set(true);
      },
    },
  ];

  constructor() {
    loadWithPage(() => this.load(1));
    // Suppose rows 1 and 2 are loaded and there is a next page: both are checked and that page is
    // requested. If the user unchecks 1 during the wait, the next run finds it in selectedByAll
    // and leaves it alone, and checks only the rows that are new.
    effect(() => {
      const { value, next, loading, error } = this.list();
      if (!this.isSelectingAll() || loading) return;
      // load reads the name, which would otherwise become a dependency and run the effect at each
      // change of the search.
      untracked(() => {
        for (const { id } of value) {
          if (!this.selectedByAll.has(id)) this.check(id, true);
          this.selectedByAll.add(id);
        }
        // An error ends the run, as the same page would otherwise be requested over and over. What
        // has been checked until then stays checked.
        if (next && !error) this.load(next);
        else this.isSelectingAll.set(false);
      });
    });
  }

  /**
   * The name is trimmed only for the request. The search bar keeps what was typed, including a
   * space before the next word.
   */
  protected load(page: number): void {
    this.store.dispatch(LoadPtmTeamRequests({ list: 'list', type: this.type, name: this.name().trim(), page }));
  }

  protected onSearchInput(name: string): void {
    // Must come before the new load: a run still going on would check the results of the new
    // search, which the user never asked for. The name has to be set before load too, as load
    // reads it from the signal.
    this.isSelectingAll.set(false);
    this.name.set(name);
    this.load(1);
  }

  /**
   * On touch devices, taking the focus from the field closes the on-screen keyboard.
   */
  protected hideKeyboard({ target }: Event): void {
    (target as HTMLElement).blur();
  }

  protected check(id: number, isChecked: boolean): void {
    // Checking an id twice has no effect, since a set holds it once.
    this.checked.update(ids => new Set(isChecked ? [...ids, id] : [...ids].filter(other => other !== id)));
  }

  protected selectRequest(id: number): void {
    this.navigation.forward('TeamTimeOffDetailPage', { params: { id: String(id) } });
  }
}
