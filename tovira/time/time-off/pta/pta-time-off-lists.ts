/*
 * Lists time-off requests for two audiences: the employee's own, in full or as a short section,
 * and those of a manager's team, grouped by month. Each list component gets its state and its load
 * functions from one shared helper, which dispatches to the store and reads the named list back.
 * Rows hold no request state and only navigate to a detail page by id. The team list puts its rows
 * into month groups before it renders them.
 */
import { Component, computed, inject, input } from '@angular/core';
import { NavigationDataService } from '@frame/navigation';
import { Store } from '@ngrx/store';
import { PlaSharedModule } from '@tovira/ui';
import { loadWithPage } from '../../pages/page-loads';
import { PtaSharedModule, PtaTimeOffPageEntered } from '../../pta';
import { SUMMARY_ROWS, viewAll } from '../view-all';
import { PtaTimeOffRequestMonthPipe, PtaTimeOffRequestStatus } from './pta-request-status';
import { typesOf, type PtaRequestEntry, type PtaTimeOffRequest } from './pta-time-off-api';
import { LoadPtaTimeOffRequests, selectPtaRequestList, type PtaRequestListName } from './pta-time-off.slice';

/** Loads a list with its page. */
function injectRequests(list: PtaRequestListName) {
  const store = inject(Store);
  const state = store.selectSignal(selectPtaRequestList(list));
  // Index 0 starts the list again, and any other index asks for the rows from there on.
  const loadFrom = (index: number) => store.dispatch(LoadPtaTimeOffRequests({ list, index }));
  // The page's load also dispatches the page entry, while a later reload or a further page fetches
  // requests only.
  loadWithPage(
    () => {
      store.dispatch(PtaTimeOffPageEntered());
      loadFrom(0);
    },
    computed(() => state().loading),
  );
  // `loadMore` may be called only while `next` has a value, which the assertion takes for granted.
  // The full lists keep to this by binding `next` to `hasMore`, and the summary does not offer
  // more rows at all.
  return { state, reloadRequests: () => loadFrom(0), loadMore: () => loadFrom(state().next!) };
}

/**
 * The tertiary line names each type once, so a request with three days of vacation and one of
 * unpaid leave shows two names.
 */
@Component({
  selector: 'pta-time-off-requests-list-item',
  imports: [PlaSharedModule],
  template: `
    <zuv-list-item (zuvListItemClicked)="open()">
      <p class="zuv-line-primary">{{ status.dateFromTo(request()) | plaDateRange }}</p>
      <p class="zuv-line-tertiary">{{ typesOf(request()) }}</p>
      <pla-status slot="right" [tone]="status.statusTone(request())">{{
        status.statusLabel(request()) | translate
      }}</pla-status>
      <zuv-icon slot="right" name="menu-caret-right" flipRtl />
    </zuv-list-item>
  `,
  styles: ':host { display: block; }',
})
export class PtaTimeOffRequestsListItemComponent {
  private readonly navigation = inject(NavigationDataService);

  readonly request = input.required<PtaTimeOffRequest>();

  protected readonly status = PtaTimeOffRequestStatus;
  protected readonly typesOf = typesOf;

  protected open(): void {
    // Opens the employee's page for the request, while the team row opens the manager's. Only the
    // id travels, as a string.
    this.navigation.forward('PtaRequestsDetailUserPage', { params: { id: String(this.request().id) } });
  }
}

@Component({
  selector: 'pta-time-off-requests-list',
  imports: [PlaSharedModule, PtaTimeOffRequestsListItemComponent],
  template: `
    @let state = requests.state();
    <pla-infinite-list
      lines="full"
      lblEmptyToken="pta.pto.no_requests_found"
      lblErrorToken="pta.pto.error_requests_load"
      emptyIcon="airplane-sharp"
      [items]="state.items"
      [state]="state"
      [hasMore]="state.next"
      (loadMore)="requests.loadMore()"
      (refreshData)="requests.reloadRequests()">
      @for (entry of state.items; track entry.id) {
        <pta-time-off-requests-list-item [request]="entry.value" />
      }
    </pla-infinite-list>
  `,
})
export class PtaTimeOffRequestsListComponent {
  /**
   * The summary uses the same list name, so both show the same state in the store, and a load by
   * either one updates the other.
   */
  protected readonly requests = injectRequests('nonFilteredRequests');
}

/**
 * The heading offers the full list only if there are requests. The rows are cut when they are
 * rendered, so the store keeps the whole page that was loaded.
 */
@Component({
  selector: 'pta-time-off-requests-list-summary',
  imports: [PlaSharedModule, PtaTimeOffRequestsListItemComponent],
  template: `
    @let state = requests.state();
    <pla-section-heading [label]="'pellora.Requests' | translate" [actions]="state.value.length ? viewAll : []" />
    <pla-infinite-list
      messageWrapInCard
      lines="full"
      lblEmptyToken="pta.pto.no_requests_found"
      lblErrorToken="pta.pto.error_requests_load"
      [items]="state.items"
      [state]="state"
      (reload)="requests.reloadRequests()">
      @for (entry of state.items.slice(0, SUMMARY_ROWS); track entry.id) {
        <pta-time-off-requests-list-item [request]="entry.value" />
      }
    </pla-infinite-list>
  `,
})
export class PtaTimeOffRequestsListSummaryComponent {
  protected readonly requests = injectRequests('nonFilteredRequests');
  protected readonly viewAll = viewAll('RequestsListPage');
  protected readonly SUMMARY_ROWS = SUMMARY_ROWS;
}

/**
 * The name and the avatar are looked up by `employee.name`, which is optional because a user's own
 * requests come without an employee.
 */
@Component({
  selector: 'pta-time-off-team-requests-list-item',
  imports: [PlaSharedModule, PtaSharedModule],
  host: { class: 'list-item' },
  template: `
    @let request = approvalRequest().value;
    <zuv-list-item (zuvListItemClicked)="showRequestDetails()">
      <pta-employee-avatar slot="left" size="s" [empName]="request.employee?.name" />
      <p class="zuv-line-primary"><pta-employee-full-name [empName]="request.employee?.name" /></p>
      <p class="zuv-line-tertiary" data-automation="date">{{ status.dateFromTo(request) | plaDateRange }}</p>
      @let ownLabel = status.statusLabel(request);
      @if (ownLabel !== statusLabel()) {
        <p class="zuv-line-tertiary">{{ ownLabel | translate }}</p>
      }
      <div slot="right">
        <pla-status data-automation="status" [tone]="status.statusTone(request)">{{
          statusLabel() | translate
        }}</pla-status>
        <small class="datestamp">{{
          'pta.pto.submitted_on' | translate: { date: status.submitDate(request) | plaDate: 'MMM d' }
        }}</small>
      </div>
      <zuv-icon slot="right" name="menu-caret-right" flipRtl />
    </zuv-list-item>
  `,
  styles: `
    :host {
      display: block;
    }

    div {
      display: grid;
      justify-items: end;
      gap: var(--zuv_ref_spacing_04);
    }

    .datestamp {
      color: var(--pla-quiet);
    }
  `,
})
export class PtaTimeOffTeamRequestsListItemComponent {
  private readonly navigation = inject(NavigationDataService);

  readonly approvalRequest = input.required<PtaRequestEntry>();

  protected readonly status = PtaTimeOffRequestStatus;
  /**
   * The status on the right reads simply as pending for whatever `isPending` accepts. The template
   * compares it with the request's own label and adds a line for that label only if the two
   * differ, so no detail is lost. For other requests the two labels are equal and the extra line
   * is left out.
   */
  protected readonly statusLabel = computed(() => {
    const { value } = this.approvalRequest();
    return this.status.isPending(value) ? this.status.STATUS_LABELS.PENDING : this.status.statusLabel(value);
  });

  protected showRequestDetails(): void {
    this.navigation.forward('PtaRequestsDetailManagerPage', { params: { id: String(this.approvalRequest().id) } });
  }
}

/** Groups requests that begin in the same month, keeping the order of the list. */
function groupByMonth(entries: readonly PtaRequestEntry[]): PtaRequestEntry[][] {
  // "2025-03-14" becomes "2025-03", so the same month of two years stays apart. The first day
  // decides, which relies on `days` not being empty: a request from 30 March to 2 April counts as
  // March.
  const monthOf = (entry?: PtaRequestEntry) => entry?.value.days[0].date.slice(0, 7);
  const months: PtaRequestEntry[][] = [];
  entries.forEach((entry, index) => {
    // Compares neighbours only, so the order of the list is kept, but a month can occur twice:
    // March, March, April, March gives groups of two, one and one. The first entry has no
    // predecessor, so its month differs from undefined and it opens a group. That is why `at(-1)`
    // finds a group whenever the months match.
    if (monthOf(entry) === monthOf(entries[index - 1])) months.at(-1)!.push(entry);
    else months.push([entry]);
  });
  return months;
}

/**
 * Groups are tracked by their index because a month is not a unique key. Each group gets a card of
 * its own, so the list's own card and list wrappers are switched off.
 */
@Component({
  selector: 'pta-time-off-team-requests-list',
  imports: [PlaSharedModule, PtaTimeOffRequestMonthPipe, PtaTimeOffTeamRequestsListItemComponent],
  template: `
    @let state = requests.state();
    <pla-infinite-list
      lines="inset"
      lblEmptyToken="pta.pto.no_requests_found"
      lblErrorToken="pta.pto.error_requests_load"
      emptyIcon="airplane-sharp"
      [wrapInCard]="false"
      [wrapInList]="false"
      [items]="state.items"
      [state]="state"
      [hasMore]="state.next"
      (loadMore)="requests.loadMore()"
      (refreshData)="requests.reloadRequests()">
      @for (group of groups(); track $index; let isLastGroup = $last) {
        @if (grouped()) {
          <pla-section-heading [label]="group[0].value | ptaTimeOffRequestMonth" />
        }
        <div class="pla-surface pla-divided" role="list">
          @for (entry of group; track entry.id) {
            <pta-time-off-team-requests-list-item
              [class.last-in-month]="$last && !isLastGroup"
              [approvalRequest]="entry" />
          }
        </div>
      }
    </pla-infinite-list>
  `,
})
export class PtaTimeOffTeamRequestsListComponent {
  /** Whether to group the requests by month. */
  readonly grouped = input(true);

  protected readonly requests = injectRequests('teamRequests');
  /**
   * Without grouping, the whole list is one group and the template needs no second branch. An
   * empty list then gives one empty group, while grouping gives none. The heading reads
   * `group[0]`, which is sound because it is rendered only when grouping, and a month group has at
   * least one entry.
   */
  protected readonly groups = computed(() => {
    const { items } = this.requests.state();
    return this.grouped() ? groupByMonth(items) : [items];
  });
}

/** This product's content for the team pages. */
@Component({
  selector: 'pta-team-time-off',
  host: { class: 'ion-page' },
  imports: [PlaSharedModule, PtaSharedModule, PtaTimeOffTeamRequestsListComponent],
  template: `
    <pta-error-detection>
      <ion-header
        ><pla-app-bar defaultHref="/home" [pageTitle]="'mobile.time.teamTimeOff.title' | translate"
      /></ion-header>
      <ion-content><pta-time-off-team-requests-list /></ion-content>
    </pta-error-detection>
  `,
})
export class PtaTeamTimeOffComponent {}
