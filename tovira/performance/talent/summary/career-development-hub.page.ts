/*
 * Prepares what one employee's summary page shows, starting from the employeeId$ inherited from
 * TalentPage. The goals, competencies and notes come from the store, which load() fills by
 * dispatching three actions, and are narrowed into small streams for the template. The latest
 * meeting takes another path: the constructor subscribes once, followMeeting() looks up both
 * people and the permission, and the results are pushed into subjects that forgetMeeting() resets.
 * Header actions are computed from signals over the same state. refresh() restarts both paths and
 * ends the pull gesture when the four loading flags are down.
 */
import { Component, DestroyRef, computed, inject } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { FeatureFlagsService } from '@frame/feature-flags';
import { TranslationService } from '@frame/language';
import { NavigationDataService } from '@frame/navigation';
import { isGone } from '@frame/state/loadable';
import type { RefresherCustomEvent } from '@ionic/core/components';
import { extractIds } from '@tovira/core/people';
import { PlaSharedModule, type AppBarAction } from '@tovira/ui';
import {
  BehaviorSubject,
  EMPTY,
  catchError,
  combineLatest,
  distinctUntilChanged,
  filter,
  first,
  forkJoin,
  map,
  merge,
  of,
  switchMap,
  tap,
  type Observable,
} from 'rxjs';
import { openItemsText } from '../../action-items/action-item-counts';
import { ActionItemService } from '../../action-items/action-item.service';
import type { Checkin } from '../../checkins/checkins-api';
import { CheckinsService } from '../../checkins/checkins.service';
import {
  CHECK_IN_PERMISSION,
  PerformancePermissionService,
  PerformanceUserService,
  TimeDisplayService,
} from '../../core';
import { CareerDevelopmentHeaderComponent } from '../common/career-development-header.component';
import { NoteRightsService } from '../common/note-rights.service';
import { TalentDialogsService } from '../common/talent-dialogs.service';
import { TalentPage, type TalentParams } from '../common/talent-page';
import { CompetencyListItemComponent } from '../competencies/competency-list-item.component';
import { GoalListItemComponent } from '../goals/goal-list-item.component';
import { NoteListItemComponent } from '../notes/note-list-item.component';
import { LoadCompetencies, LoadGoals, LoadNotes } from '../store/talent.actions';
import { selectCompetencyList, selectGoalList, selectNoteList } from '../store/talent.slice';

/**
 * The label carries a translation key, not finished text.
 */
const entry = (translationKey: string, handler: () => void): AppBarAction => ({ label: { translationKey }, handler });
const action = (...parameters: Parameters<typeof entry>) => ({ ...entry(...parameters), isPrimary: true });

/** What to know before a talk with an employee: the latest meeting, goals, competencies and notes. */
@Component({
  selector: 'pla-career-development-hub',
  imports: [
    PlaSharedModule,
    CareerDevelopmentHeaderComponent,
    CompetencyListItemComponent,
    GoalListItemComponent,
    NoteListItemComponent,
  ],
  templateUrl: './career-development-hub.page.html',
})
export class CareerDevelopmentHubPage extends TalentPage {
  protected readonly timeDisplayService = inject(TimeDisplayService);
  private readonly userService = inject(PerformanceUserService);
  private readonly permissions = inject(PerformancePermissionService);
  private readonly checkinsService = inject(CheckinsService);
  private readonly actionItemService = inject(ActionItemService);
  private readonly rights = inject(NoteRightsService);
  private readonly translate = inject(TranslationService);
  private readonly nav = inject(NavigationDataService);
  private readonly dialogs = inject(TalentDialogsService);
  private readonly destroyRef = inject(DestroyRef);

  /**
   * With five goals the section gets the first three, while the count streams below still report 5
   * because they read the uncut list.
   */
  readonly ITEM_LIMIT_PER_SECTION = 3;
  protected readonly isGone = isGone;

  /**
   * Encoding matters because an employee id contains a bar: "7|BRK" becomes /person/7%7CBRK.
   */
  readonly defaultUrl$ = this.employeeId$.pipe(map(id => `/person/${encodeURIComponent(id)}`));
  /**
   * May emit an empty answer when there is no such employee. openItemsWith() relies on that,
   * whereas employee$ drops it and so stays silent.
   */
  private readonly record$ = this.employeeId$.pipe(switchMap(id => this.employees.getEmployeeById(id)));
  readonly employee$ = this.record$.pipe(filter(Boolean));

  private readonly goals$ = this.select(({ employeeId }) => selectGoalList(employeeId));
  readonly employeeGoals$ = this.goals$.pipe(map(({ value }) => value.slice(0, this.ITEM_LIMIT_PER_SECTION)));
  readonly employeeGoalsCount$ = this.goals$.pipe(map(({ value }) => value.length));
  readonly employeeGoalsHasError$ = this.goals$.pipe(map(({ error }) => error));
  readonly employeeGoalLoading$ = this.goals$.pipe(map(({ loading }) => loading));
  readonly employeeGoalListShouldRefresh$ = this.employeeGoalLoading$;

  private readonly competencies$ = this.select(({ employeeId }) => selectCompetencyList(employeeId));
  readonly employeeCompetencies$ = this.competencies$.pipe(
    map(({ value }) => value.slice(0, this.ITEM_LIMIT_PER_SECTION)),
  );
  readonly employeeCompetenciesCount$ = this.competencies$.pipe(map(({ value }) => value.length));
  readonly competenciesHasError$ = this.competencies$.pipe(map(({ error }) => error));
  readonly competenciesLoading$ = this.competencies$.pipe(map(({ loading }) => loading));
  readonly competenciesListShouldRefresh$ = this.competenciesLoading$;

  protected readonly notes$ = this.select(({ employeeId }) => selectNoteList(employeeId));
  readonly notesLoading$ = this.notes$.pipe(map(({ loading }) => loading));

  /** The gateway refuses all three lists of an employee who doesn't exist, or whose records the user may not see. */
  protected readonly refusal = toSignal(
    combineLatest([this.goals$, this.competencies$, this.notes$]).pipe(
      map(lists => (lists.every(({ error }) => isGone(error)) ? lists[0].error : null)),
    ),
  );

  /**
   * isMyself() is read whenever the id or the flag emits; a change in it alone does not make this
   * stream emit again.
   */
  readonly canReadCheckins$ = combineLatest([
    this.employeeId$,
    inject(FeatureFlagsService).isOn('PERFORMANCE_CHECKINS'),
  ]).pipe(map(([id, isOn]) => !!id && isOn && !this.isMyself()));
  readonly currentUserUuid$ = this.userService.getCurrentUser().pipe(map(({ id }) => id));
  /** Null until it is known that the two can meet. */
  readonly employeeUuid$ = new BehaviorSubject<string | null>(null);
  /** Undefined until it is known; null when they have not met. */
  readonly employeeMeeting$ = new BehaviorSubject<Checkin | null | undefined>(undefined);
  readonly employeeMeetingLoading$ = new BehaviorSubject(false);
  readonly actionItemCountSubtext$ = new BehaviorSubject('');
  protected readonly meetingFailed$ = new BehaviorSubject<unknown>(null);
  /**
   * Starts with a value so that combineLatest in the constructor can run before any refresh. Each
   * later next() makes it fetch the meeting again.
   */
  private readonly meetingRefreshed$ = new BehaviorSubject<void>(undefined);

  /**
   * Until the rights of the current employee are known the list is empty, so canAddNote starts out
   * false and the header has no entry for adding a note.
   */
  private readonly noteTypes = toSignal(this.employeeId$.pipe(switchMap(id => this.rights.usableTypes(id))), {
    initialValue: [],
  });
  protected readonly canAddNote = computed(() => this.noteTypes().length > 0);
  private readonly employeeUuid = toSignal(this.employeeUuid$);
  /**
   * Reads a field that is declared below it. That works because computed() runs its function on
   * first read, after all field initialisers. Refusal needs all three lists to be gone: if
   * competencies load and the other two are refused, the actions stay.
   */
  protected readonly headerActions = computed(() => (this.refusal() ? [] : this.actionsOfHeader()));
  private readonly actionsOfHeader = computed(() => [
    ...(this.canAddNote() ? [entry('mobile.common.addNote', () => this.addNote())] : []),
    ...(this.employeeUuid()
      ? [entry('mobile.perf.checkins.startOneOnOneMeeting', () => this.viewMeeting({ a: 'add' }))]
      : []),
    entry('pellora.Goals', () => this.viewAllGoals()),
    entry('pellora.Competencies', () => this.viewAllCompetencies()),
    entry('pellora.Notes', () => this.viewAllNotes()),
  ]);
  protected readonly actions = {
    goals: [action('pellora.ViewAll', () => this.viewAllGoals())],
    competencies: [action('pellora.ViewAll', () => this.viewAllCompetencies())],
    notes: [action('pellora.ViewAll', () => this.viewAllNotes())],
  };

  /**
   * Subscribes after the field initialisers, since an id that is available at once makes
   * forgetMeeting() write to the subjects immediately. The outer switchMap drops the requests for
   * the previous employee, so a late answer can't land under the new one.
   */
  constructor() {
    super();
    this.employeeId$
      .pipe(
        // Don't show the last person's meeting under the next person's name.
        tap(() => this.forgetMeeting()),
        switchMap(employeeId =>
          combineLatest([this.canReadCheckins$.pipe(distinctUntilChanged()), this.meetingRefreshed$]).pipe(
            switchMap(([canRead]) => {
              // The earlier meeting is not cleared here, so during a refresh it stays in place
              // until the new answer replaces it.
              if (canRead) return this.followMeeting(employeeId);
              this.forgetMeeting();
              return EMPTY;
            }),
          ),
        ),
        takeUntilDestroyed(),
      )
      .subscribe();
  }

  /**
   * The reloads come before the flags are read. For the meeting, followMeeting() raises its flag
   * synchronously; read earlier, the flag could still be down and the spinner would stop too soon.
   */
  refresh({ target }: RefresherCustomEvent): void {
    this.reload();
    this.refreshEmployeeMeeting();
    const flags = [
      this.employeeGoalLoading$,
      this.competenciesLoading$,
      this.notesLoading$,
      this.employeeMeetingLoading$,
    ];
    // Each stream completes at its first false, and forkJoin emits once when all four have, so
    // complete() runs once. The DestroyRef is passed because this method runs outside an injection
    // context.
    forkJoin(flags.map(loading$ => loading$.pipe(first(loading => !loading))))
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => void target.complete());
  }

  refreshEmployeeMeeting(): void {
    this.meetingRefreshed$.next();
  }

  /**
   * The participant is null until followMeeting() has found the other person; the header offers
   * its meeting entry only after that.
   */
  viewMeeting(queryParams?: Record<string, string>): void {
    this.nav.forward('MyMeetingsWithPersonPage', { params: { participantId: this.employeeUuid$.value }, queryParams });
  }

  viewAllGoals(): void {
    this.nav.forward('EmployeeGoalListPage', { params: { employeeId: this.employeeId() } });
  }

  viewAllCompetencies(): void {
    this.nav.forward('CompetenciesListPage', { params: { employeeId: this.employeeId() } });
  }

  viewAllNotes(): void {
    this.nav.forward('NotesListPage', { params: { employeeId: this.employeeId() } });
  }

  addNote(): void {
    void this.dialogs.createNote({ employeeId: this.employeeId() });
  }

  protected load({ employeeId }: TalentParams): void {
    for (const load of [LoadGoals, LoadCompetencies, LoadNotes]) this.store.dispatch(load({ employeeId }));
  }

  /**
   * Puts all five meeting subjects back to their starting values. The meeting becomes undefined,
   * not null, because null would claim that the two have not met. Lowering the loading flag also
   * lets a waiting refresh() finish.
   */
  private forgetMeeting(): void {
    this.employeeUuid$.next(null);
    this.employeeMeeting$.next(undefined);
    this.actionItemCountSubtext$.next('');
    this.meetingFailed$.next(null);
    this.employeeMeetingLoading$.next(false);
  }

  /**
   * Works through the subjects; what the returned stream emits is of no use to the caller.
   * Unsubscribing from it stops the lookups and any request under way.
   */
  private followMeeting(employeeId: string): Observable<unknown> {
    const { eeid, coid } = extractIds(employeeId);
    this.employeeMeetingLoading$.next(true);
    this.meetingFailed$.next(null);
    return combineLatest([
      this.currentUserUuid$,
      this.userService.getUserByEeidAndCoid(eeid, coid).pipe(
        map(answer => answer.userByEeidAndCoid?.id),
        distinctUntilChanged(),
      ),
      this.permissions.currentUserHasPermission(CHECK_IN_PERMISSION),
    ]).pipe(
      switchMap(([me, other, isAllowed]) => {
        // Covers an unknown user, the employee being the current user, and a missing permission.
        // forgetMeeting() also lowers the loading flag raised above, which would otherwise stay
        // up.
        if (!other || other === me || !isAllowed) {
          this.forgetMeeting();
          return EMPTY;
        }
        // Set before the meeting is fetched, so the header can offer to start one even if that
        // request fails or finds nothing.
        this.employeeUuid$.next(other);
        const meeting$ = this.checkinsService.getCheckinsWithParticipant(other).pipe(
          tap(answer => {
            // Takes the first check-in of the answer. An empty or absent list gives null, which
            // means that they have not met.
            this.employeeMeeting$.next(answer?.checkInList?.[0] ?? null);
            this.employeeMeetingLoading$.next(false);
          }),
        );
        // Both run side by side, so the meeting appears without waiting for the counts.
        return merge(
          meeting$,
          this.openItemsWith(me, other).pipe(tap(text => this.actionItemCountSubtext$.next(text))),
        );
      }),
      catchError((error: unknown) => {
        // Ends this attempt but not the constructor's subscription: EMPTY completes the inner
        // stream, and the next refresh calls followMeeting() again.
        this.meetingFailed$.next(error);
        this.employeeMeetingLoading$.next(false);
        return EMPTY;
      }),
    );
  }

  private openItemsWith(me: string, other: string): Observable<string> {
    return combineLatest([this.actionItemService.getCurrentUserOpenActionItems(), this.record$]).pipe(
      map(([{ _embedded }, employee]) => {
        // Counts one direction at a time. With two items assigned to me about the other person and
        // three the other way round, the results are 2 and 3. An answer without a list counts as
        // 0.
        const count = (assignee: string, subject: string) =>
          _embedded?.actionItemList?.filter(item => item.assignee === assignee && item.subject === subject).length ?? 0;
        // Without an employee record the second part gets an empty name and 0, whatever the items
        // say.
        return openItemsText(
          { name: this.translate.instant('mobile.perf.actionItems.edit.me'), count: count(me, other) },
          { name: employee?.firstName ?? '', count: employee ? count(other, me) : 0 },
        );
      }),
      // The meeting is worth showing without the counts.
      catchError(() => of('')),
    );
  }
}
