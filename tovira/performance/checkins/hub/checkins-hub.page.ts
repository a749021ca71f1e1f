/*
 * Builds the start page for one-on-one meetings from six paged queries: three sections of people
 * with a meeting each, and three lists of action items. Ionic calls ionViewWillEnter on every
 * entry, also on the way back from another page, and that starts all six again. Each query waits
 * for the user's id first, because the requests or the filtering of their results depend on it.
 * Everything shown is derived from the queries through signals and observables, so nothing has to
 * be updated by hand after a load.
 */
import { Component, computed, inject } from '@angular/core';
import { TranslationService } from '@frame/language';
import { NavigationDataService } from '@frame/navigation';
import { AddButtonComponent, PlaSharedModule } from '@tovira/ui';
import { combineLatest, map, switchMap, type Observable } from 'rxjs';
import { bannerOf, bannerTextKey, openItemsText } from '../../action-items/action-item-counts';
import { ALL_ITEMS, ActionItemService } from '../../action-items/action-item.service';
import {
  ActionItemDueSection,
  isOpen,
  type ActionItem,
  type ActionItemsVariables,
} from '../../action-items/action-items-api';
import { PagedQuery, TimeDisplayService, type ListedPerson } from '../../core';
import { PerformanceFirstNamePipe, PerformanceFullNamePipe } from '../../shared/performance.pipes';
import { injectCheckinsUserId } from '../checkins-access';
import type { Checkin, CheckinsViewType } from '../checkins-api';
import { CheckinsService } from '../checkins.service';

const PAGE_SIZE = 25;
/** The team is loaded at once: other people are listed below it, so scrolling never reaches the end of the team. */
const TEAM_SIZE = 500;

/**
 * Statuses other than these two have no entry, so a lookup can give undefined.
 */
const BANNER_ICONS: Partial<Record<ActionItemDueSection, string>> = {
  OVERDUE: 'alert-circle-sharp',
  COMPLETED: 'checkbox-checked',
};

/**
 * Emits nothing until each flag has emitted once; after that [false, true, false] gives true, and
 * only all false gives false.
 */
const anyOf = (...flags: Observable<boolean>[]) => combineLatest(flags).pipe(map(all => all.includes(true)));

/** The people with whom the user meets, and the state of their action items. */
@Component({
  imports: [AddButtonComponent, PerformanceFirstNamePipe, PerformanceFullNamePipe, PlaSharedModule],
  templateUrl: './checkins-hub.page.html',
})
export class CheckinsHubPage {
  private readonly checkinsService = inject(CheckinsService);
  private readonly actionItemService = inject(ActionItemService);
  private readonly nav = inject(NavigationDataService);
  private readonly translation = inject(TranslationService);
  private readonly firstName = inject(PerformanceFirstNamePipe);
  private readonly currentPersonId$ = injectCheckinsUserId();
  protected readonly timeDisplayService = inject(TimeDisplayService);

  private readonly myManager = this.section('MY_MANAGER', 'mobile.perf.checkins.section.myManager');
  private readonly myTeam = this.section('MY_SUBORDINATES', 'mobile.perf.checkins.section.myTeam');
  protected readonly everyoneElse = this.section('EVERYONE_ELSE', 'mobile.perf.checkins.section.everyoneElse');
  protected readonly sections = [this.myManager, this.myTeam, this.everyoneElse];

  /**
   * These fields read the lists as soon as they are initialised, so the sections must stay
   * declared above them.
   */
  private readonly myManagerCheckinsLoading$ = this.myManager.list.loading$;
  private readonly myTeamCheckinsLoading$ = this.myTeam.list.loading$;
  private readonly everyoneElseCheckinsLoading$ = this.everyoneElse.list.loading$;
  protected readonly showLoading$ = anyOf(
    this.myManagerCheckinsLoading$,
    this.myTeamCheckinsLoading$,
    this.everyoneElseCheckinsLoading$,
  );
  /**
   * Only this section is requested in pages of 25, so it alone decides whether scrolling can load
   * more.
   */
  protected readonly hasMore$ = this.everyoneElse.list.hasMore$;
  protected readonly checkinsHubIsEmpty$ = combineLatest(this.sections.map(({ list }) => list.isEmpty$)).pipe(
    map(all => all.every(Boolean)),
  );
  /** All three sections have been loaded once; they stay visible while they are refreshed. */
  protected readonly isLoaded = computed(() => this.sections.every(({ list }) => list.isLoaded()));
  /**
   * The first error in the order of the sections. Failed action items are reported separately, so
   * they do not count as a failure of the page.
   */
  protected readonly error = computed(() => this.sections.map(({ list }) => list.error()).find(Boolean));

  /**
   * The open items are counted per person on the device, so both open lists have to be complete; a
   * single page would give counts that are too low.
   */
  private readonly mine = this.actionItems(me => ({ assignee: me, completed: false, size: ALL_ITEMS }), true);
  private readonly theirs = this.actionItems(me => ({ subject: me, completed: false, size: ALL_ITEMS }), true);
  /**
   * One row is enough, because only the total is read from this list.
   */
  private readonly completed = this.actionItems(me => ({ assignee: me, completed: true, size: 1 }));
  private readonly actionItemLists = [this.mine, this.theirs, this.completed];
  private readonly myOpenActionItemList = computed(() => this.mine.rows().filter(isOpen));
  private readonly othersOpenActionItemList = computed(() => this.theirs.rows().filter(isOpen));
  protected readonly actionItemsHaveFailed = computed(() => this.actionItemLists.some(list => list.error()));
  protected readonly actionItemsAreLoaded = computed(() => this.actionItemLists.every(list => list.isLoaded()));

  /**
   * Status, count and text all come from this one result, so they cannot contradict each other.
   */
  private readonly banner = computed(() => bannerOf(this.myOpenActionItemList(), this.completed.total()));
  protected readonly actionItemsBannerStatusType = computed(() => this.banner().status);
  protected readonly BANNER_ICONS = BANNER_ICONS;
  protected readonly actionItemsBannerItemCount = computed(() => this.banner().count);
  protected readonly bannerText = computed(() => bannerTextKey(this.banner()));

  ionViewWillEnter(): void {
    this.load();
  }

  protected load(): void {
    for (const { list } of this.sections) list.load();
    this.loadActionItems();
  }

  protected loadActionItems(): void {
    for (const list of this.actionItemLists) list.load();
  }

  /**
   * The roles are crossed on purpose: the first count is what the user has to do concerning this
   * person, the second what this person has to do concerning the user. If the user is assigned two
   * open items about the person, and the person one about the user, the counts are 2 and 1. Items
   * that involve somebody else on the other side are left out.
   */
  protected getActionItemCountSubtext(person: ListedPerson): string {
    const count = (items: ActionItem[], role: 'subject' | 'assignee') =>
      items.filter(item => item[role] === person.uuid).length;
    return openItemsText(
      {
        name: this.translation.instant('mobile.perf.actionItems.edit.me'),
        count: count(this.myOpenActionItemList(), 'subject'),
      },
      { name: this.firstName.transform(person), count: count(this.othersOpenActionItemList(), 'assignee') },
    );
  }

  protected onClickActionItemBanner(): void {
    // Any status but COMPLETED leads to the user's own items, including a status that has no icon.
    if (this.actionItemsBannerStatusType() !== ActionItemDueSection.COMPLETED) this.nav.forward('MyActionItemsPage');
    else this.nav.forward('CompletedActionItemsPage', { queryParams: { navigatedFromCheckinsHub: true } });
  }

  protected openMeetings({ uuid }: ListedPerson): void {
    this.nav.forward('MyMeetingsWithPersonPage', { params: { participantId: uuid } });
  }

  protected addMeeting(): void {
    this.nav.forward('MeetingPersonSearchPage');
  }

  /**
   * Combines a paged query with the rows derived from it. The view type decides two things besides
   * the request: the page size, and whether people without a meeting are kept.
   */
  private section(viewType: CheckinsViewType, heading: string) {
    const teamSection = viewType !== 'EVERYONE_ELSE';
    const list = new PagedQuery<Checkin>(
      number =>
        this.currentPersonId$.pipe(
          switchMap(me =>
            this.checkinsService.watchMyCheckins(viewType, number, teamSection ? TEAM_SIZE : PAGE_SIZE).pipe(
              map(({ _embedded, page }) => ({
                rows: _embedded?.checkInList ?? [],
                // The gateway lists everybody in the meetings, including the user.
                people: _embedded?.people?.filter(({ uuid }) => uuid !== me) ?? [],
                page,
              })),
            ),
          ),
        ),
      teamSection,
    );
    // Pairs each person with the first loaded meeting that includes them, so the order of the
    // gateway's answer decides which one is shown. If A and B are listed but only A has a meeting,
    // the manager and team sections show both, B with an undefined checkin, while the section for
    // everyone else shows only A.
    const rows = computed(() =>
      list
        .people()
        .map(person => ({
          person,
          checkin: list.rows().find(({ participants }) => participants?.includes(person.uuid)),
        }))
        .filter(({ checkin }) => teamSection || checkin),
    );
    return { viewType, heading, list, rows };
  }

  /**
   * The variables are a function because the user's id is known only once it has been emitted. The
   * page is spread in last, so it wins over one set in the variables.
   */
  private actionItems(variables: (myId: string) => ActionItemsVariables, loadsAll = false): PagedQuery<ActionItem> {
    return new PagedQuery(
      page => this.currentPersonId$.pipe(switchMap(me => this.actionItemService.watch({ ...variables(me), page }))),
      loadsAll,
    );
  }
}
