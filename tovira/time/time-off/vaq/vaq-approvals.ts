/*
 * Shows managers the time off requests of their teams, grouped by month, with a banner that leads
 * to the inbox. The page component loads the first page when the page opens and again when the
 * current company changes, and further pages as the list asks for them. It keeps no rows itself:
 * load dispatches an action, and the requests, paging and errors come back through selectors. Each
 * row is drawn by the list item component, which opens the employee's time off.
 */
import { Component, computed, effect, inject, input, untracked } from '@angular/core';
import { ZuvBanner } from '@bindings/generated/elements';
import { NavigationDataService } from '@frame/navigation';
import { Store } from '@ngrx/store';
import { injectPageSize } from '@tovira/core/page-size';
import { PlaSharedModule } from '@tovira/ui';
import { PageLoads, loadWithPage } from '../../pages/page-loads';
import { VaqCompanyRowComponent } from '../../vaq/companies/vaq-company-row.component';
import { selectCurrentToaCompanyId } from '../../vaq/companies/vaq-component-companies.slice';
import { VaqPersonAvatarComponent } from '../../vaq/personas/vaq-person-avatar.component';
import { vaqNameOf } from '../../vaq/vaq-api';
import { RequestStatusComponent } from '../request-status.component';
import { VaqTimeOffAmountComponent } from './vaq-amounts';
import { VaqApprovalsFilter } from './vaq-filters';
import { STATUS_NAMES } from './vaq-requests';
import type { VaqRequest } from './vaq-toa-api';
import { groupedBy } from './vaq-toa-context';
import { LoadVaqTeamRequests, VaqTeamTimeOffPageOpened } from './vaq-toa.actions';
import * as Select from './vaq-toa.selectors';

/** Opens the employee's time off, with the balances that a decision depends on. */
@Component({
  selector: 'vaq-time-off-team-requests-list-item',
  imports: [PlaSharedModule, RequestStatusComponent, VaqPersonAvatarComponent, VaqTimeOffAmountComponent],
  template: `
    @let shown = request();
    <zuv-list-item (zuvListItemClicked)="openEmployee()">
      <vaq-person-avatar slot="left" [employee]="shown.persona.employee" />
      <p class="zuv-line-primary">{{ nameOf(shown.persona.employee) }}</p>
      <p class="zuv-line-tertiary">{{ shown | plaDateRange }}</p>
      <p class="zuv-line-tertiary">
        {{ shown.policy.name }} · <vaq-time-off-amount [value]="shown.amount" [policy]="shown.policy" />
      </p>
      <pla-time-off-status slot="right" [status]="statusNames[shown.status] ?? shown.status" />
      <zuv-icon slot="right" name="menu-caret-right" flipRtl />
    </zuv-list-item>
  `,
  styles: ':host { display: block; }',
})
export class VaqTimeOffTeamRequestsListItemComponent {
  private readonly navigation = inject(NavigationDataService);

  readonly request = input.required<VaqRequest>();

  protected readonly nameOf = vaqNameOf;
  /**
   * The template looks the status up here and passes on the raw one if it has no name; the status
   * component then chooses text and tone.
   */
  protected readonly statusNames = STATUS_NAMES;

  protected openEmployee(): void {
    // The route expects the ids under other names than the request has. Without an employee both
    // are undefined.
    const { eeId: eeid, coId: coid } = this.request().persona.employee ?? {};
    this.navigation.forward('TimeOffPage', { queryParams: { eeid, coid } });
  }
}

/** The pending requests of a manager's teams. Managers decide on them in the inbox. */
@Component({
  selector: 'vaq-team-time-off-approvals',
  host: { class: 'ion-page' },
  imports: [PlaSharedModule, VaqCompanyRowComponent, VaqTimeOffTeamRequestsListItemComponent, ZuvBanner],
  template: `
    <ion-header>
      <pla-app-bar defaultHref="/home" [pageTitle]="'mobile.time.teamTimeOff.title' | translate" />
      <vaq-company-row product="toa" />
    </ion-header>
    <ion-content>
      <pla-filter-bar [filterGroup]="filter" />
      @if (state().pendingCount; as count) {
        <pla-content-area>
          <zuv-banner type="info" inline noMaxWidth>
            {{ 'vaq.toa.domain.teamTimeOffApprovals.banner' | translate: { count } }}
            <zuv-button slot="right" emphasis="low" (zuvMenuTrigger)="bannerAction()">{{
              'vaq.toa.controls.form.action.view' | translate
            }}</zuv-button>
          </zuv-banner>
        </pla-content-area>
      }
      <pla-infinite-list
        lines="inset"
        lblEmptyToken="vaq.toa.domain.teamTimeOffApprovals.empty"
        lblErrorToken="vaq.toa.domain.teamTimeOffApprovals.error.load"
        emptyIcon="airplane-sharp"
        [wrapInCard]="false"
        [items]="requests()"
        [loading]="loading()"
        [error]="error()"
        [hasMore]="state().next !== null"
        (loadMore)="load(state().next!)"
        (refreshData)="refreshData()">
        @for (month of requestsByMonth(); track month.key) {
          <pla-section-heading [label]="month.key + '-01' | plaDate: 'MMMM y'" />
          <div class="pla-surface pla-divided" role="list">
            @for (request of month.rows; track request.id ?? $index) {
              <vaq-time-off-team-requests-list-item [request]="request" />
            }
          </div>
        }
      </pla-infinite-list>
    </ion-content>
  `,
  styles: 'zuv-banner { margin: var(--zuv_ref_spacing_08) var(--pla-gap) 0; }',
})
export class VaqTeamTimeOffApprovalsComponent {
  private readonly store = inject(Store);
  private readonly navigation = inject(NavigationDataService);
  /**
   * Read once, so that the pages of a list are all asked for in the same size. With differing
   * sizes, page numbers would not join up and rows could be skipped or repeated.
   */
  private readonly per_page = injectPageSize();
  private readonly page = inject(PageLoads);
  private readonly contextError = this.store.selectSignal(Select.selectVaqToaContextError);

  protected readonly filter = inject(VaqApprovalsFilter);
  protected readonly state = this.store.selectSignal(Select.selectVaqTeamRequestsState);
  protected readonly requests = this.store.selectSignal(Select.selectVaqOtherPersonasRequests);
  /**
   * Takes year and month from the start date, so 2031-03-10 falls under 2031-03. The template adds
   * -01 to make that a full date for the heading. This relies on dates that begin with the year
   * and a two-digit month.
   */
  protected readonly requestsByMonth = computed(() =>
    groupedBy(this.requests(), ({ startDate }) => startDate.slice(0, 7)),
  );
  /**
   * The list's own error comes first; the one from the context is shown only if the list has none.
   */
  protected readonly error = computed(() => this.state().error ?? this.contextError());
  /**
   * Also true before the first load has begun, so that the list doesn't appear empty for a moment.
   * An error ends it, because the list could otherwise wait for a load that won't finish.
   */
  protected readonly loading = computed(() => !this.error() && (this.state().loading || !this.state().loaded));

  constructor() {
    const page = this.page;
    const companyId = this.store.selectSignal(selectCurrentToaCompanyId);
    // Undefined until the first load, which differs even from a company id of null. So the first
    // load is due also when no company is set.
    let loadedFor: string | null;
    const start = () => {
      // Noted before the load, so that the effect below doesn't load the same company a second
      // time.
      loadedFor = companyId();
      this.load(1);
    };
    loadWithPage(() => this.store.dispatch(VaqTeamTimeOffPageOpened()));
    loadWithPage(start);
    effect(() => {
      // Loads anew only for another company and only while the page is in view; loadedFor keeps
      // the old id until then, so a change made elsewhere is caught up on return. Without
      // untracked, signals read while loading would become dependencies of the effect and could
      // trigger it again.
      if (companyId() !== loadedFor && page.inView()) untracked(start);
    });
  }

  /**
   * An error of the context lies outside the list's state, so in that case the whole page reloads.
   * Otherwise the list starts again from page 1.
   */
  protected refreshData(): void {
    if (this.contextError()) this.page.reload();
    else this.load(1);
  }

  /**
   * Pages count from 1. The template passes on the state's `next`, which is not null whenever the
   * list has more to load.
   */
  protected load(page: number): void {
    this.store.dispatch(LoadVaqTeamRequests({ page, per_page: this.per_page }));
  }

  protected bannerAction(): void {
    this.navigation.forward('InboxPage');
  }
}
