/*
 * Shows a team's schedule for a week and lets the manager create, post and open things from it.
 * The team and date in the address go to the store through start(), and the template reads the
 * results back as signals. Costs, coverage and target hours run through perDay and perWeek into
 * one shape, which the week summary takes as it is. The day at the top of the page is kept in the
 * store too: scrolling() reports it, and an effect scrolls to it when something else has changed
 * it. The field focus keeps these two from answering each other.
 */
import {
  Component,
  ElementRef,
  afterRenderEffect,
  computed,
  effect,
  inject,
  untracked,
  viewChild,
  viewChildren,
  type Signal,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ZuvBanner } from '@bindings/generated/elements';
import { FeatureFlagsService } from '@frame/feature-flags';
import { TranslationService } from '@frame/language';
import { NavigationDataService, injectQuery } from '@frame/navigation';
import { keepCurrent } from '@frame/state/shown-data';
import type { ScrollCustomEvent } from '@ionic/core/components';
import { Store } from '@ngrx/store';
import { injectIsChanging } from '@tovira/core/state/write-queue';
import { loadWithPage } from '@tovira/time';
import {
  ChangeScheduleStatusWithoutPLS,
  CreateSchedule,
  InitVaqTeamSchedule,
  LoadScheduleTeamData,
  LoadScheduleTemplates,
  RefreshTeamSchedule,
  ScheduleTemplateSelected,
  SetTeamScheduleDateRange,
  SetTeamScheduleFocus,
  TeamSchedulePageNavigated,
} from '@tovira/time/vaq';
import { ActionMenuService, FormOpener, PlaCurrencyPipe, PlaNumberPipe, PlaSharedModule } from '@tovira/ui';
import { OptionSelectorService, SelectorMode } from '@tovira/ui/option-selector';
import { filter, map, take, type Observable } from 'rxjs';
import { calendarDatesOf } from '../core/schedule-dates';
import { optionsSourceOf, selectActions } from '../shared/option-sources';
import * as Days from './schedule-day.selectors';
import { VaqScheduleShiftDisplayComponent } from './shift-display.component';
import { injectTeamChangeRequests } from './team-change-requests';
import * as Selectors from './team-schedule.selectors';
import type { SummaryValue } from './week-summary.component';

/** Pixels between two days, as in the style sheet. */
const DAY_GAP = 24;

/**
 * Undefined stands for figures that aren't there yet, which perDay and perWeek pass on, so that it
 * isn't mistaken for a total of 0.
 */
type Figures = Observable<Days.DayFigure[] | undefined>;
type TextOf = (actual: number, required: number) => string;

/**
 * The mode follows the most serious message, and isBusy marks an action whose request is still
 * under way.
 */
interface PageBanner {
  mode: string;
  messages: string[];
  actions: { label: string; isBusy?: boolean; action: () => unknown }[];
}

const valueOf = (actual: number, required: number, textOf: TextOf): SummaryValue => ({
  actual,
  required,
  text: textOf(actual, required),
});
/**
 * Keeps the date next to the value, so that a figure can be matched to its day without relying on
 * the order.
 */
const perDay = (figures$: Figures, textOf: TextOf) =>
  figures$.pipe(
    map(days => days?.map(({ date, actual, required }) => ({ date, value: valueOf(actual, required, textOf) }))),
  );
/**
 * Adds up the numbers and formats the sums, as the finished texts can't be added. With coverage of
 * 1 of 4 and 3 of 4 on two days, the week reads "4 / 8".
 */
const perWeek = (figures$: Figures, textOf: TextOf) =>
  figures$.pipe(
    map(days => {
      // The 0 merely satisfies the type when there are no days; the next line then returns
      // undefined and not a total.
      const sum = (field: 'actual' | 'required') => days?.reduce((total, day) => total + day[field], 0) ?? 0;
      return days && valueOf(sum('actual'), sum('required'), textOf);
    }),
  );
/**
 * An element that isn't rendered, such as an absent banner, takes no room and counts as 0.
 */
const heightOf = (element?: ElementRef<HTMLElement>) => element?.nativeElement.offsetHeight ?? 0;

/** A team's week for its manager. */
@Component({
  selector: 'vaq-team-schedule',
  imports: [PlaSharedModule, VaqScheduleShiftDisplayComponent, ZuvBanner],
  templateUrl: './team-schedule.component.html',
  styleUrls: ['../shared/schedule-days.css', './team-schedule.component.css'],
})
export class VaqTeamScheduleComponent {
  private readonly store = inject(Store);
  private readonly translation = inject(TranslationService);
  private readonly navigation = inject(NavigationDataService);
  private readonly menus = inject(ActionMenuService);
  private readonly selector = inject(OptionSelectorService);
  private readonly currency = inject(PlaCurrencyPipe);
  private readonly numbers = inject(PlaNumberPipe);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly forms = inject(FormOpener);
  private readonly changeRequests = injectTeamChangeRequests();
  private readonly teamId = injectQuery('teamId');
  /** Any day of the week to show; without it, this week is shown. */
  private readonly date = injectQuery('date');

  private readonly scheduleBanner = viewChild<ElementRef<HTMLElement>>('scheduleBanner');
  private readonly coverageHours = viewChild<ElementRef<HTMLElement>>('coverageHours');
  private readonly scheduleDays = viewChildren<ElementRef<HTMLElement>>('scheduleDay');
  /** The day that was last reported as the top one. */
  private focus?: number;

  /**
   * These three repeat selectors that are also read as signals below. The streams are for the
   * option list and the week summary, which take observables.
   */
  private readonly teamScheduleFilters$ = this.store.select(Selectors.selectVaqTeamScheduleFilters);
  private readonly getSelectedTeam$ = this.store.select(Selectors.selectSelectedScheduleTeam);
  private readonly scheduleTeamTemplates$ = this.store.select(Selectors.selectScheduleTemplates);
  private readonly filters = this.store.selectSignal(Selectors.selectVaqTeamScheduleFilters);
  private readonly team = this.store.selectSignal(Selectors.selectSelectedScheduleTeam);
  private readonly week = this.store.selectSignal(Selectors.selectShownTeamWeek);
  private readonly templates = this.store.selectSignal(Selectors.selectScheduleTemplates);
  private readonly schedulesAvailableForCopy = this.store.selectSignal(Selectors.selectSchedulesAvailableForCopy);
  private readonly cost = this.store.selectSignal(Selectors.selectTeamScheduleCost);
  private readonly detailsError = this.store.selectSignal(Selectors.selectTeamDetailsError);
  private readonly areDetailsLoading = this.store.selectSignal(Selectors.getTeamMembersForScheduleTeamLoading);
  /**
   * May differ from the field focus, and that difference is what tells the effect in the
   * constructor to scroll.
   */
  private readonly storedFocus = this.store.selectSignal(Selectors.selectTeamScheduleFocus);
  /**
   * One selector for each type, so that one that remembers just its last arguments isn't disturbed
   * by the other type. The banner takes the counts apart by position, errors first, so the order
   * here has to stay.
   */
  private readonly issueCounts = (['ERROR', 'WARNING'] as const).map(errorType => {
    const count = Days.countDayViolations();
    return this.store.selectSignal(state => count(state, { errorType }));
  });
  /**
   * Filled by getCurrentDayShiftsDetail as days are asked for, and kept as long as the component
   * lives.
   */
  private readonly shiftsByDay = new Map<string, Signal<Days.ShiftDisplay[] | undefined>>();

  /**
   * False until the flag has been read, so the button may appear late but doesn't vanish again at
   * the start.
   */
  protected readonly canDisplayAddShiftButton = toSignal(inject(FeatureFlagsService).isOn('VAQ_TEAM_SCHEDULE_VIEW'), {
    initialValue: false,
  });
  protected readonly schedule = this.store.selectSignal(Selectors.selectCurrentTeamSchedule);
  protected readonly isLoading = this.store.selectSignal(Selectors.selectTeamScheduleLoading);
  protected readonly error = this.store.selectSignal(Selectors.selectTeamScheduleError);
  protected readonly isStatusChanging = this.store.selectSignal(Selectors.selectIsScheduleStatusChanging);
  private readonly isChanging = injectIsChanging(this.store.selectSignal(Selectors.selectScheduleRecord));
  protected readonly hasTeam = computed(() => !!this.team().id);

  /**
   * Fields are set from top to bottom, and summaries passes these streams and text functions on by
   * value, so they have to stay above it.
   */
  private readonly costs$ = this.store.select(Days.selectCostFigures);
  private readonly coverage$ = this.store.select(Days.selectCoverageFigures);
  private readonly targetHours$ = this.store.select(Days.selectTargetHoursFigures);
  /**
   * Leaves out the required amount. The currency is looked up when a text is made, because the
   * cost isn't loaded yet when this field is set.
   */
  private readonly costText: TextOf = actual => this.currency.format(actual, this.cost()?.currencyCode);
  private readonly coverageText: TextOf = (actual, required) => `${actual} / ${required}`;
  /**
   * At most one decimal, none for whole hours, and no thousands separator: 37.5 and 1200 give
   * "37.5 / 1200" in English.
   */
  private readonly getTargetHoursLabel: TextOf = (actual, required) =>
    [actual, required].map(hours => this.numbers.transform(hours, '1.0-1', { useGrouping: false })).join(' / ');
  /**
   * The entries are handed whole to the week summary, so their keys have to match what it takes.
   * Falling short of the required value is a warning for coverage and hours, but not for costs.
   */
  protected readonly summaries = {
    scheduleCost: {
      summaryType: 'COST' as const,
      headerValue: 'vaq.sched.page.settings.setup.scheduleTeams.scheduleCost',
      totalValue$: perWeek(this.costs$, this.costText),
      perDayValue$: perDay(this.costs$, this.costText),
      warningActualLessThanRequired: false,
    },
    coverage: {
      summaryType: 'COVERAGE' as const,
      headerValue: 'vaq.sched.page.settings.setup.scheduleTeams.coverage.title',
      totalValue$: perWeek(this.coverage$, this.coverageText),
      perDayValue$: perDay(this.coverage$, this.coverageText),
      warningActualLessThanRequired: true,
    },
    targetHours: {
      summaryType: 'TARGET_HOURS' as const,
      headerValue: 'vaq.sched.page.settings.setup.scheduleTeams.targetHours.title',
      totalValue$: perWeek(this.targetHours$, this.getTargetHoursLabel),
      perDayValue$: perDay(this.targetHours$, this.getTargetHoursLabel),
      warningActualLessThanRequired: true,
    },
  };
  protected readonly kinds = ['scheduleCost', 'coverage', 'targetHours'] as const;

  /**
   * Null without messages, which hides no action, since both conditions that add an action also
   * add a message. A draft with 2 warnings and no errors gets two messages, the mode "warning" and
   * the action to post.
   */
  protected readonly banner = computed((): PageBanner | null => {
    const text = (key: string, values?: Record<string, number>) => this.translation.instant(key, values);
    const [errors, warnings] = this.issueCounts.map(count => count());
    const schedule = this.schedule();
    const isDraft = schedule?.status === 'DRAFT';
    const areRequestsWaiting = this.changeRequests.areWaiting();
    const messages = [
      ...(errors + warnings
        ? [text('vaq.sched.mobile.page.schedule.banner.issues', { count: errors + warnings })]
        : []),
      ...(isDraft ? [text('vaq.sched.mobile.page.schedule.banner.draft')] : []),
      ...(areRequestsWaiting ? [text('vaq.sched.mobile.page.schedule.banner.requestsWaiting')] : []),
    ];
    const post = (scheduleId: string) =>
      this.store.dispatch(ChangeScheduleStatusWithoutPLS({ scheduleId, postStatus: 'POSTED' }));
    const actions = [
      ...(isDraft
        ? [
            {
              label: text('vaq.sched.page.schedule.status.post'),
              isBusy: this.isStatusChanging() || this.isChanging(),
              // Being a draft implies that there is a schedule. TypeScript follows this through
              // isDraft because both are constants.
              action: () => post(schedule.id),
            },
          ]
        : []),
      ...(areRequestsWaiting
        ? [{ label: text('vaq.sched.mobile.page.request.list.view'), action: this.changeRequests.open }]
        : []),
    ];
    return messages.length ? { mode: errors ? 'important' : warnings ? 'warning' : 'info', messages, actions } : null;
  });

  constructor() {
    loadWithPage(() => this.start());
    // Loading covers the schedule and the team's details, as handleRefresh asks for both.
    keepCurrent(
      () => ({
        loaded: !!this.schedule(),
        loading: this.isLoading() || this.areDetailsLoading(),
        error: this.detailsError(),
      }),
      () => this.handleRefresh(),
    );
    // Follows later changes of the address while the page stays open. Nothing is started if the
    // store already has a request for this team and date, so the first load isn't repeated.
    effect(() => {
      const isRequested = Selectors.selectIsRequested(this.teamId(), this.date() ?? undefined);
      // Just the two query values may trigger the effect. Were the store or anything in start()
      // tracked, a change there could start the load again.
      untracked(() => {
        if (!this.store.selectSignal(isRequested)()) this.start();
      });
    });
    // Runs after rendering, because it measures and scrolls elements that must be in the page by
    // then.
    afterRenderEffect(() => {
      const [focus, days] = [this.storedFocus(), this.scheduleDays()];
      // Without days, as while another week loads, the position is forgotten, so that the next
      // days are treated like a page that has just opened.
      if (!days.length) this.focus = undefined;
      // An equal focus means that the user's own scrolling set it. While requests load, a banner
      // may still appear and push the days down, so scrolling waits for that.
      if (focus === this.focus || !days.length || this.changeRequests.areLoading()) return;
      const isFirst = this.focus === undefined;
      this.focus = focus;
      // When the page opens, stays at the top if the focused day is the first one or a banner there shows pending
      // requests.
      if (isFirst && (!focus || this.changeRequests.areWaiting())) return;
      void this.scrollTo(days.at(focus)?.nativeElement);
    });
  }

  /**
   * Walks down the page and adds heights until it is past the scroll position. With 100 pixels
   * above the days and days of 200, they begin at 100, 324 and 548; at 330 two have been passed,
   * so the focus is index 1. At 50 none has, and nothing is reported.
   */
  scrolling({ detail: { scrollTop: top } }: ScrollCustomEvent): void {
    const days = this.scheduleDays();
    let edge = heightOf(this.scheduleBanner()) + heightOf(this.coverageHours());
    let passed = 0;
    while (edge <= top && passed < days.length) edge += heightOf(days[passed++]) + DAY_GAP;
    const focus = passed - 1;
    // At the end of the page a later day that was chosen keeps the focus, though an earlier one is
    // at the top.
    if (!passed || focus === this.focus || (focus < this.storedFocus() && this.isAtEnd())) return;
    // Set before the dispatch, so that the effect finds both values equal. Otherwise it would pull
    // the page to the start of the day while the user is still scrolling.
    this.focus = focus;
    this.store.dispatch(SetTeamScheduleFocus({ focus }));
  }

  /**
   * A blank schedule can be chosen in any case, the other two ways just when there is something to
   * take from. The menu's values are the functions themselves, so the choice is simply called.
   */
  async createSchedule(): Promise<void> {
    const ways = [
      { title: 'vaq.sched.page.schedule.create.blank', uid: () => this.createBlankSchedule() },
      ...(this.templates().length
        ? [{ title: 'vaq.sched.page.schedule.create.template', uid: () => this.showTemplateSelector() }]
        : []),
      ...(this.schedulesAvailableForCopy().length
        ? [{ title: 'vaq.sched.page.schedule.create.copy', uid: () => this.showCopyModal() }]
        : []),
    ];
    const create = await this.menus.show({
      title: this.translation.instant('vaq.sched.page.schedule.create.title'),
      menuOptions: ways.map(({ title, uid }) => ({ title: this.translation.instant(title), uid })),
    });
    // Closing the menu without a choice leaves nothing to call.
    create?.();
  }

  /**
   * Does nothing while no week is known, since the new schedule takes its team and dates from it.
   */
  createBlankSchedule(): void {
    const week = this.week();
    if (week) this.store.dispatch(CreateSchedule({ scheduleTeamId: week.scheduleTeamId, ...calendarDatesOf(week) }));
  }

  /**
   * The list reads its items, loading state and error from the store, so it fills by itself when a
   * load finishes while it is open.
   */
  showTemplateSelector(): void {
    this.selector.show({
      mode: SelectorMode.SINGLE_SELECT,
      title: { translationKey: 'vaq.sched.page.schedule.create.template' },
      enableSearch: true,
      searchPlaceholder: { translationKey: 'vaq.sched.page.scheduleTemplate.search' },
      optionsSource: optionsSourceOf({
        items: () =>
          this.scheduleTeamTemplates$.pipe(
            map(templates => templates.map(({ id, name }) => ({ label: { value: name }, value: id }))),
          ),
        loading: () => this.store.select(Selectors.selectScheduleTemplatesLoading),
        error: () => this.store.select(Selectors.selectScheduleTemplatesError),
        // Waits for a team with an id and then takes just that one. Without take(1), the
        // subscription would stay and load templates again whenever the team changed.
        refreshData: () =>
          this.getSelectedTeam$
            .pipe(
              map(({ id }) => id),
              filter(Boolean),
              take(1),
            )
            .subscribe(scheduleTeamId => this.store.dispatch(LoadScheduleTemplates({ scheduleTeamId }))),
      }),
      actions: selectActions<string>('mobile.time.teamTimeOff.select', ({ value }) =>
        this.store.dispatch(ScheduleTemplateSelected({ templateId: value })),
      ),
    });
  }

  /**
   * The import is inside the function, so the form's code is fetched when it is first opened and
   * not with the page. The same goes for the other forms below.
   */
  showCopyModal(): void {
    void this.forms.open(() => import('./copy-schedule.component').then(file => file.VaqCopyScheduleComponent));
  }

  addShift(dayId: string): void {
    void this.forms.open(() => import('./shift-form.component').then(file => file.VaqShiftFormComponent), { dayId });
  }

  /**
   * canAddShifts is read at this moment and passed as a plain value, so a summary that is already
   * open doesn't follow the flag.
   */
  viewShift({ id }: Days.ShiftDisplay, dayId: string): void {
    void this.forms.open(() => import('./shift-summary.component').then(file => file.VaqShiftSummaryComponent), {
      id,
      dayId,
      canAddShifts: this.canDisplayAddShiftButton(),
    });
  }

  /**
   * The values and dates are passed as streams, so an open summary keeps up with changes in the
   * store.
   */
  showWeekViewModal(kind: (typeof this.kinds)[number]): void {
    void this.forms.open(() => import('./week-summary.component').then(file => file.VaqWeekSummaryComponent), {
      ...this.summaries[kind],
      startEndDates$: this.teamScheduleFilters$,
    });
  }

  /**
   * Reads the filters and the team before the first dispatch, so that the actions can't change
   * them halfway. Without a complete range the page is initialised anew, and without a team there
   * are no team data to load.
   */
  handleRefresh(): void {
    const [{ from, to }, { id: scheduleTeamId }] = [this.filters(), this.team()];
    this.store.dispatch(RefreshTeamSchedule());
    this.store.dispatch(SetTeamScheduleDateRange({ from, to }));
    if (!from || !to) this.store.dispatch(InitVaqTeamSchedule({ params: null }));
    if (scheduleTeamId) this.store.dispatch(LoadScheduleTeamData({ scheduleTeamId }));
  }

  /**
   * Turns null, which a missing query value may give, into undefined, as the check in the
   * constructor does. The two must agree, or the same address would look like another request.
   */
  protected start(): void {
    const [teamId, date] = [this.teamId() ?? undefined, this.date() ?? undefined];
    this.store.dispatch(TeamSchedulePageNavigated({ params: { teamId, date } }));
  }

  /** With the query, the page finds the day again after a reload. */
  protected openDay(dayId: string, date: string): void {
    // The team comes from the store, because the page's own address may not name one.
    const queryParams = { teamId: this.team().id, date };
    this.navigation.forward('VaqScheduleDayPage', { params: { dayId }, queryParams });
  }

  /**
   * A new selector and signal for each call would throw away what was computed before, so they are
   * made once for each day. Unloaded shifts give an empty list.
   */
  protected getCurrentDayShiftsDetail(id: string): Days.ShiftDisplay[] {
    if (!this.shiftsByDay.has(id)) {
      const shiftsOf = Days.selectScheduleDayShifts();
      this.shiftsByDay.set(
        id,
        this.store.selectSignal(state => shiftsOf(state, { id })),
      );
    }
    return this.shiftsByDay.get(id)!() ?? [];
  }

  private async scrollTo(day?: HTMLElement): Promise<void> {
    // Without a day, or outside an ion-content, there is nothing to scroll and the method ends
    // quietly.
    const scroller = day && (await this.host.closest('ion-content')?.getScrollElement());
    if (!scroller) return;
    // The distance is measured from the present position, so it works in both directions. A day
    // 256.4 pixels below the edge moves the page by 258: rounding up and adding one makes sure
    // that scrolling() counts this day as passed, and not just the one before it.
    scroller.scrollTop += Math.ceil(day.getBoundingClientRect().top - scroller.getBoundingClientRect().top) + 1;
  }

  /** The last days can't scroll to the top, but still count as focused when tapped. */
  private isAtEnd(): boolean {
    const [end, edge] = [this.host, this.host.closest('ion-content')].map(
      element => element?.getBoundingClientRect().bottom ?? 0,
    );
    // One pixel of tolerance for fractional positions: a bottom at 812.6 still counts as the end
    // when the visible area ends at 812.
    return end <= edge + 1;
  }
}
