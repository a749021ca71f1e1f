import {
  Component,
  ElementRef,
  afterRenderEffect,
  computed,
  inject,
  viewChild,
  viewChildren,
  type Signal,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ZuvBanner } from '@bindings/generated/elements';
import { FeatureFlagsService } from '@frame/feature-flags';
import { TranslationService } from '@frame/language';
import { NavigationDataService } from '@frame/navigation';
import { oneAtATime } from '@frame/ui/overlays';
import type { ScrollCustomEvent } from '@ionic/core/components';
import { Store } from '@ngrx/store';
import * as Time from '@tovira/time';
import { OverlayService, PlaCurrencyPipe, PlaSharedModule, roundDecimal } from '@tovira/ui';
import { OptionSelectorService, SelectorMode } from '@tovira/ui/option-selector';
import { filter, map, take, type Observable } from 'rxjs';
import { injectModals } from '../shared/modals';
import { optionsSourceOf, selectActions } from '../shared/option-sources';
import * as Days from './schedule-day.selectors';
import { VaqScheduleShiftDisplayComponent } from './shift-display.component';
import * as Selectors from './team-schedule.selectors';
import { ScheduleSummaryType, VaqWeekSummaryComponent, type SummaryValue } from './week-summary.component';

/** Pixels between two days; the style sheet says the same. */
const DAY_GAP = 24;

type Figures = Observable<Days.DayFigure[] | undefined>;
type TextOf = (actual: number, required: number) => string;

interface PageBanner {
  mode: string;
  messages: string[];
  actions: { label: string; action: () => unknown }[];
}

const valueOf = (actual: number, required: number, textOf: TextOf): SummaryValue => ({
  actual,
  required,
  text: textOf(actual, required),
});
const perDay = (figures$: Figures, textOf: TextOf) =>
  figures$.pipe(
    map(days => days?.map(({ date, actual, required }) => ({ date, value: valueOf(actual, required, textOf) }))),
  );
const perWeek = (figures$: Figures, textOf: TextOf) =>
  figures$.pipe(
    map(days => {
      const sum = (field: 'actual' | 'required') => days?.reduce((total, day) => total + day[field], 0) ?? 0;
      return days && valueOf(sum('actual'), sum('required'), textOf);
    }),
  );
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
  private readonly sheets = inject(OverlayService);
  private readonly selector = inject(OptionSelectorService);
  private readonly currency = inject(PlaCurrencyPipe);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly openModal = injectModals();

  private readonly scheduleBanner = viewChild<ElementRef<HTMLElement>>('scheduleBanner');
  private readonly coverageHours = viewChild<ElementRef<HTMLElement>>('coverageHours');
  private readonly scheduleDays = viewChildren<ElementRef<HTMLElement>>('scheduleDay');
  /** The day that was last reported as the top one. */
  private focus = 0;
  /** Where a tap on a day has scrolled to. The last days cannot reach the top, and are still the ones meant. */
  private scrolledTo?: number;

  private readonly teamScheduleFilters$ = this.store.select(Selectors.selectVaqTeamScheduleFilters);
  private readonly getSelectedTeam$ = this.store.select(Selectors.selectSelectedScheduleTeam);
  private readonly scheduleTeamTemplates$ = this.store.select(Selectors.selectScheduleTemplates);
  private readonly filters = this.store.selectSignal(Selectors.selectVaqTeamScheduleFilters);
  private readonly team = this.store.selectSignal(Selectors.selectSelectedScheduleTeam);
  private readonly templates = this.store.selectSignal(Selectors.selectScheduleTemplates);
  private readonly schedulesAvailableForCopy = this.store.selectSignal(Selectors.selectSchedulesAvailableForCopy);
  private readonly cost = this.store.selectSignal(Selectors.selectTeamScheduleCost);
  private readonly detailsError = this.store.selectSignal(Selectors.selectTeamDetailsError);
  private readonly storedFocus = this.store.selectSignal(Selectors.selectTeamScheduleFocus);
  private readonly issueCounts = (['ERROR', 'WARNING'] as const).map(errorType => {
    const count = Days.countDayViolations();
    return this.store.selectSignal(state => count(state, { errorType }));
  });
  private readonly shiftsByDay = new Map<string, Signal<Days.ShiftDisplay[] | undefined>>();

  protected readonly canDisplayAddShiftButton = toSignal(inject(FeatureFlagsService).isOn('VAQ_TEAM_SCHEDULE_VIEW'), {
    initialValue: false,
  });
  protected readonly schedule = this.store.selectSignal(Selectors.selectCurrentTeamSchedule);
  protected readonly isLoading = this.store.selectSignal(Selectors.selectTeamScheduleLoading);
  protected readonly error = this.store.selectSignal(Selectors.selectTeamScheduleError);
  protected readonly hasTeam = computed(() => !!this.team().id);

  private readonly costs$ = this.store.select(Days.selectCostFigures);
  private readonly coverage$ = this.store.select(Days.selectCoverageFigures);
  private readonly targetHours$ = this.store.select(Days.selectTargetHoursFigures);
  private readonly costText: TextOf = actual => this.currency.format(actual, this.cost()?.currencyCode) ?? '';
  private readonly coverageText: TextOf = (actual, required) => `${actual} / ${required}`;
  private readonly getTargetHoursLabel: TextOf = (actual, required) =>
    `${roundDecimal(actual, 1)} / ${roundDecimal(required, 1)}`;
  protected readonly summaries = {
    scheduleCost: {
      summaryType: ScheduleSummaryType.COST,
      headerValue: 'vaq.sched.page.settings.setup.scheduleTeams.scheduleCost',
      totalValue$: perWeek(this.costs$, this.costText),
      perDayValue$: perDay(this.costs$, this.costText),
      warningActualLessThanRequired: false,
    },
    coverage: {
      summaryType: ScheduleSummaryType.COVERAGE,
      headerValue: 'vaq.sched.page.settings.setup.scheduleTeams.coverage.title',
      totalValue$: perWeek(this.coverage$, this.coverageText),
      perDayValue$: perDay(this.coverage$, this.coverageText),
      warningActualLessThanRequired: true,
    },
    targetHours: {
      summaryType: ScheduleSummaryType.TARGET_HOURS,
      headerValue: 'vaq.sched.page.settings.setup.scheduleTeams.targetHours.title',
      totalValue$: perWeek(this.targetHours$, this.getTargetHoursLabel),
      perDayValue$: perDay(this.targetHours$, this.getTargetHoursLabel),
      warningActualLessThanRequired: true,
    },
  };
  protected readonly kinds = ['scheduleCost', 'coverage', 'targetHours'] as const;

  protected readonly banner = computed((): PageBanner | null => {
    const text = (key: string, values?: Record<string, number>) => this.translation.instant(key, values);
    if (this.detailsError()) {
      const actions = [{ label: text('mobile.common.tryAgain'), action: () => this.handleRefresh() }];
      return { mode: 'important', messages: [text('vaq.sched.mobile.page.schedule.banner.incomplete')], actions };
    }
    const [errors, warnings] = this.issueCounts.map(count => count());
    const isDraft = this.schedule()?.status === 'DRAFT';
    const messages = [
      ...(errors + warnings
        ? [text('vaq.sched.mobile.page.schedule.banner.issues', { count: errors + warnings })]
        : []),
      ...(isDraft ? [text('vaq.sched.mobile.page.schedule.banner.draft')] : []),
    ];
    const post = () => this.store.dispatch(Time.ChangeScheduleStatusWithoutPLS({ postStatus: 'POSTED' }));
    const actions = isDraft ? [{ label: text('vaq.sched.page.schedule.status.post'), action: post }] : [];
    return messages.length ? { mode: errors ? 'important' : warnings ? 'warning' : 'info', messages, actions } : null;
  });

  constructor() {
    Time.loadWithPage(() => this.start());
    afterRenderEffect(() => {
      const [focus, days] = [this.storedFocus(), this.scheduleDays()];
      if (focus === this.focus) return;
      this.focus = focus;
      void this.scrollTo(days.at(focus)?.nativeElement);
    });
  }

  scrolling({ detail: { scrollTop: top } }: ScrollCustomEvent): void {
    if (top === this.scrolledTo) return;
    const days = this.scheduleDays();
    let edge = heightOf(this.scheduleBanner()) + heightOf(this.coverageHours());
    let passed = 0;
    while (edge <= top && passed < days.length) edge += heightOf(days[passed++]) + DAY_GAP;
    if (!passed || passed - 1 === this.focus) return;
    this.focus = passed - 1;
    this.store.dispatch(Time.SetTeamScheduleFocus({ focus: this.focus }));
  }

  readonly createSchedule = oneAtATime(async () => {
    const button = (key: string, handler: () => void) => ({ text: this.translation.instant(key), handler });
    const sheet = await this.sheets.create({
      buttons: [
        button('vaq.sched.page.schedule.create.blank', () => this.createBlankSchedule()),
        { text: this.translation.instant('vaq.sched.controls.form.action.cancel'), role: 'cancel' },
        ...(this.templates().length
          ? [button('vaq.sched.page.schedule.create.template', () => this.showTemplateSelector())]
          : []),
        ...(this.schedulesAvailableForCopy().length
          ? [button('vaq.sched.page.schedule.create.copy', () => this.showCopyModal())]
          : []),
      ],
    });
    await sheet.present();
  });

  createBlankSchedule(): void {
    this.store.dispatch(Time.CreateSchedule({}));
  }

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
        refreshData: () =>
          this.getSelectedTeam$
            .pipe(
              map(({ id }) => id),
              filter(Boolean),
              take(1),
            )
            .subscribe(scheduleTeamId => this.store.dispatch(Time.LoadScheduleTemplates({ scheduleTeamId }))),
      }),
      actions: selectActions<string>('mobile.time.teamTimeOff.select', ({ value }) =>
        this.store.dispatch(Time.ScheduleTemplateSelected({ templateId: value })),
      ),
    });
  }

  showCopyModal(): void {
    void this.openModal(
      import('./copy-schedule.component').then(file => file.VaqCopyScheduleComponent),
      {},
      'tmb-form',
    );
  }

  addShift(dayId: string): void {
    void this.openModal(
      import('./shift-form.component').then(file => file.VaqShiftFormComponent),
      { dayId },
      'tmb-form',
    );
  }

  viewShift({ id }: Days.ShiftDisplay, dayId: string): void {
    void this.openModal(
      import('./shift-summary.component').then(file => file.VaqShiftSummaryComponent),
      { id, dayId, canAddShifts: this.canDisplayAddShiftButton() },
    );
  }

  showWeekViewModal(kind: (typeof this.kinds)[number]): void {
    void this.openModal(VaqWeekSummaryComponent, {
      ...this.summaries[kind],
      startEndDates$: this.teamScheduleFilters$,
    });
  }

  handleRefresh(): void {
    const [{ from, to }, { id: scheduleTeamId }] = [this.filters(), this.team()];
    this.store.dispatch(Time.RefreshTeamSchedule());
    this.store.dispatch(Time.SetTeamScheduleDateRange({ from, to }));
    if (!from || !to) this.store.dispatch(Time.InitVaqTeamSchedule({ params: null }));
    if (scheduleTeamId) this.store.dispatch(Time.LoadScheduleTeamData({ scheduleTeamId }));
  }

  protected start(): void {
    this.store.dispatch(Time.TeamSchedulePageNavigated({ params: null }));
  }

  protected openDay(dayId: string): void {
    this.navigation.forward('VaqScheduleDayPage', { params: { dayId } });
  }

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
    const scroller = day && (await this.host.closest('ion-content')?.getScrollElement());
    if (!scroller) return;
    scroller.scrollTop += Math.ceil(day.getBoundingClientRect().top - scroller.getBoundingClientRect().top) + 1;
    this.scrolledTo = scroller.scrollTop;
  }
}
