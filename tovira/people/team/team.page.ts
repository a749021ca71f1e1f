/*
 * Gives a manager the team's start page: a way to the members and links to the enabled team pages.
 * The member data comes from the shared team service, and the links are built once and then
 * filtered whenever the enabled state of a page changes. The link for time off also carries a
 * label with the number of pending requests, taken from the store state that the providers here
 * set up.
 */
import { Component, inject, makeEnvironmentProviders } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { TranslationService } from '@frame/language';
import { keepCurrent } from '@frame/state/shown-data';
import { NavigationDataService, PagesService, type DynamicPage, type PageId } from '@frame/navigation';
import { provideEffects } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { PageOpenerService } from '@tovira/core/links/page-opener.service';
import { MyselfDataService, TeamDataService } from '@tovira/core/people';
import { selectPtmPendingRequestCount } from '@tovira/time';
import { PtmTeamRequestsEffects, providePtm } from '@tovira/time/ptm';
import timeTexts from '@tovira/time/texts.en.json';
import { PlaSharedModule } from '@tovira/ui';
import { provideTexts } from '@tovira/ui/area-kit';
import { combineLatest, map, of, type Observable } from 'rxjs';

/** The pages on which a manager can do something for the team; only the enabled ones are shown. */
const MANAGER_PAGES: PageId[] = [
  'TeamMembersPage',
  'TeamTimeOffPage',
  'TeamTimesheetsPage',
  'TeamSchedulePage',
  'PtaMyStaffPage',
  'TeamGoalListPage',
  'CheckinsHubPage',
  'TeamInsights',
  'TeamNewsListPage',
  'OpportunitiesListPage',
  'OrgChartPage',
];

/** What the page needs besides its area: the number of time-off requests that wait for approval in ptm. */
export const provideTeamPage = () =>
  makeEnvironmentProviders([providePtm(), provideEffects(PtmTeamRequestsEffects), provideTexts(timeTexts)]);

@Component({
  selector: 'pla-team-page',
  imports: [PlaSharedModule],
  templateUrl: './team.page.html',
  styles: `
    .members {
      width: 100%;
      padding: var(--zuv_ref_spacing_16);
      background: none;
      color: inherit;
      font: inherit;
      cursor: pointer;
      display: grid;
      justify-items: center;
      gap: var(--zuv_ref_spacing_08);
    }
    img[slot='left'] {
      height: 24px;
    }
    .members:focus-visible {
      outline: 3px solid currentColor;
      outline-offset: -3px;
    }
    [slot='left'] {
      width: 1.5rem;
      color: var(--ion-color-primary);
    }
  `,
})
export class TeamPage {
  private readonly pages = inject(PagesService);
  private readonly navigation = inject(NavigationDataService);
  private readonly opener = inject(PageOpenerService);
  private readonly translation = inject(TranslationService);
  private readonly pendingTimeOff$ = inject(Store).select(selectPtmPendingRequestCount);
  /**
   * Undefined until the id has been emitted, which is why gotoLink has a fallback.
   */
  private readonly myEeid = toSignal(inject(MyselfDataService).getMyEeid());
  protected readonly team = inject(TeamDataService);

  /**
   * With requireSync the signal has no undefined value, but creating it throws if the stream does
   * not emit at once on subscription. The same holds for the count.
   */
  protected readonly members = toSignal(this.team.getTeamMembers(), { requireSync: true });
  protected readonly count = toSignal(this.team.getTeamMemberCount(), { requireSync: true });
  protected readonly loading = toSignal(this.team.getTeamMembersAreLoading());
  protected readonly error = toSignal(this.team.getTeamMemberLoadError());

  constructor() {
    // A count of 0 is reported as not loaded, just like a count that has not come yet.
    keepCurrent(
      () => ({ loaded: !!this.count(), loading: !!this.loading(), error: this.error() }),
      () => this.team.refresh(),
    );
  }

  /**
   * Keeps the order of MANAGER_PAGES, which the filter below relies on. This initializer calls
   * getTeamSmartLabelsById at once, so the fields which that method reads must be declared above
   * it.
   */
  private readonly links = MANAGER_PAGES.map(id => ({
    ...this.pages.getPageByPageName(id)!,
    smartLabel$: this.getTeamSmartLabelsById(id),
  }));
  /**
   * The flags are matched to the links by position: enabled[1] decides about links[1], the
   * time-off page. combineLatest waits until each page has reported its state, so the signal is
   * undefined until then, and one page that never reports would hold back all links.
   */
  protected readonly teamLinks = toSignal(
    combineLatest(MANAGER_PAGES.map(id => this.pages.isPageEnabled(id))).pipe(
      map(enabled => this.links.filter((_link, index) => enabled[index])),
    ),
  );

  /**
   * Ionic calls this on every entry, also when the user comes back to a page that was kept alive
   * and whose constructor does not run again.
   */
  ionViewWillEnter(): void {
    this.team.refresh();
  }

  protected gotoTeamMembers(): void {
    this.navigation.forward('TeamMembersPage');
  }

  /**
   * The insights page needs to be told whose team to show, so it is opened with the user's own id
   * as a parameter; the other links need no more than their page id.
   */
  protected gotoLink({ id }: DynamicPage): void {
    if (id === 'TeamInsights') this.navigation.forward(id, { params: { eeid: this.myEeid() ?? '' } });
    else this.opener.open(id);
  }

  /**
   * Pages other than time off get a constant empty label. For time off, a count of 3 gives the
   * translated text with 3 filled in, and a count of 0 gives an empty label rather than "0
   * requests".
   */
  private getTeamSmartLabelsById(id: PageId): Observable<string> {
    if (id !== 'TeamTimeOffPage') return of('');
    return this.pendingTimeOff$.pipe(
      map(count => (count ? this.translation.instant('mobile.team.pendingRequests', { count }) : '')),
    );
  }
}
