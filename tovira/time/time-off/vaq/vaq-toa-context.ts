import { Component, computed, effect, inject, untracked, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FeatureFlagsService } from '@frame/feature-flags';
import { NavigationDataService, type PageId } from '@frame/navigation';
import { Store, type Action, type MemoizedSelector } from '@ngrx/store';
import { injectPageSize } from '@tovira/core/page-size';
import { noPages, type Paged } from '@tovira/core/state/paged';
import { viewAllAction, type AppBarAction } from '@tovira/ui';
import { PageLoads, loadWithPage } from '../../pages/page-loads';
import { selectSelectedVaqPersonaId } from '../../vaq/personas/vaq-personas.slice';
import { VaqCompanyRowComponent } from '../../vaq/companies/vaq-company-row.component';
import { injectOpenedEmployee } from '../opened-employee';
import { VaqTimeOffPageOpened, type Page } from './vaq-toa.actions';
import { selectVaqToaContextError } from './vaq-toa.selectors';

/** Whether a manager looks at an employee whose time off they may change. */
export function injectIsManager(): Signal<boolean> {
  const employee = injectOpenedEmployee();
  const mayEdit = toSignal(inject(FeatureFlagsService).hasAny(['VAQ_TEAM_EMPLOYEE_TIME_OFF_EDIT']));
  return computed(() => !!employee() && !!mayEdit());
}

/** The action of a section's heading that opens its whole list, for the same employee. */
export function viewAllOfPersona(page: PageId): AppBarAction[] {
  const navigation = inject(NavigationDataService);
  const employee = injectOpenedEmployee();
  return [
    {
      ...viewAllAction(() => navigation.forward(page, { queryParams: employee() })),
      daKey: `view-all-vaq-${page}`,
    },
  ];
}

/**
 * Loads with the page, and again when another persona is selected. Returns the retry, which also requests the persona
 * if it is missing.
 */
export function loadForPersona(load: (personaId: string) => void, isRunning?: Signal<unknown>): () => void {
  const store = inject(Store);
  const page = inject(PageLoads);
  const personaId = store.selectSignal(selectSelectedVaqPersonaId);
  const contextError = store.selectSignal(selectVaqToaContextError);
  let loadedFor: string | undefined;
  const start = () => {
    loadedFor = personaId();
    if (loadedFor) load(loadedFor);
  };
  loadWithPage(start, isRunning);
  effect(() => {
    if (personaId() !== loadedFor && page.inView()) untracked(start);
  });
  return () => (contextError() ? page.reload() : start());
}

/** A list of the selected persona, with the inputs and outputs of `pla-infinite-list`. */
export function injectPersonaList<T>(
  selector: MemoizedSelector<object, Paged<T> | undefined>,
  loadPage: (page: Page & { personaId: string }) => Action,
) {
  const store = inject(Store);
  const per_page = injectPageSize();
  const stored = store.selectSignal(selector);
  const personaId = store.selectSignal(selectSelectedVaqPersonaId);
  const contextError = store.selectSignal(selectVaqToaContextError);
  const state = computed(() => {
    const list = stored() ?? noPages<T>();
    const error = list.error ?? contextError();
    return {
      items: list.value,
      error,
      loading: !error && (list.loading || !list.loaded),
      hasMore: !!list.next,
    };
  });
  return {
    state,
    load: loadForPersona(
      id => store.dispatch(loadPage({ personaId: id, page: 1, per_page })),
      computed(() => state().loading),
    ),
    loadMore() {
      const page = stored()?.next;
      if (page) store.dispatch(loadPage({ personaId: personaId()!, page, per_page }));
    },
  };
}

/** Keeps the order in which the groups first appear. */
export function groupedBy<T>(rows: readonly T[], keyOf: (row: T) => string): { key: string; rows: T[] }[] {
  return [...new Set(rows.map(keyOf))].map(key => ({ key, rows: rows.filter(row => keyOf(row) === key) }));
}

/** The first element of every page: selects whose time off it shows, and lets users switch the company. */
@Component({
  selector: 'vaq-time-off-context',
  imports: [VaqCompanyRowComponent],
  template: `
    @if (!employee()) {
      <vaq-company-row product="toa" />
    }
  `,
})
export class VaqTimeOffContextComponent {
  protected readonly employee = injectOpenedEmployee();

  constructor() {
    const store = inject(Store);
    let opened = this.employee();
    const open = () => store.dispatch(VaqTimeOffPageOpened({ employee: (opened = this.employee()) }));
    loadWithPage(open);
    effect(() => {
      if (this.employee() !== opened) untracked(open);
    });
  }
}
