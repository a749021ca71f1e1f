/*
 * Turns typed text into a list of people and passes picks on to the caller. The trimmed text sits
 * in one signal, which starts from an input and is rewritten by typing; a change to it, or a
 * retry, starts a search that replaces the one still running. Excluded people are then taken out
 * before the list reaches `searchResult$`. The selection is not stored here: picks go out through
 * the two streams the caller passes in, and come back as `selectedPersonList`.
 */
import {
  Component,
  DOCUMENT,
  ElementRef,
  afterNextRender,
  booleanAttribute,
  computed,
  inject,
  input,
  linkedSignal,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { ZuvChip, ZuvChipGroup, ZuvLabel, ZuvSearchbar } from '@bindings/generated/elements';
import { NavigationDataService } from '@frame/navigation';
import { PlaSharedModule, SEARCH_DEBOUNCE_TIME, ToastService } from '@tovira/ui';
import { Subject, catchError, combineLatest, finalize, map, of, startWith, switchMap, type Observable } from 'rxjs';
import type { PerformanceUser, PermissionFilter } from '../../core';
import { PerformanceFullNamePipe } from '../performance.pipes';
import { PersonSearchService } from './person-search.service';

/** The query parameter that `updateQueryParam` writes. */
export const SEARCH_QUERY_PARAM = 'q';

type PersonStream = Pick<Subject<PerformanceUser>, 'next'>;

/** Finds people by name. It fills its page or drawer and brings its own header and `ion-content`. */
@Component({
  selector: 'pla-performance-person-search',
  imports: [PlaSharedModule, PerformanceFullNamePipe, ZuvChip, ZuvChipGroup, ZuvLabel, ZuvSearchbar],
  templateUrl: './person-search.component.html',
  styleUrl: './person-search.component.css',
})
export class PerformancePersonSearchComponent {
  private readonly people = inject(PersonSearchService);
  private readonly nav = inject(NavigationDataService);
  private readonly toasts = inject(ToastService);
  private readonly document = inject(DOCUMENT);
  private readonly insetField = viewChild<unknown, ElementRef<HTMLZuvSearchbarElement>>('field', { read: ElementRef });

  readonly selectedPersonList = input<readonly PerformanceUser[] | null>();
  /** Performance ids. */
  readonly excludedPersonList = input<readonly string[] | null>();
  readonly filterOptions = input<PermissionFilter | null>();
  /** For a drawer: a toolbar with a back button in place of the search bar. */
  readonly inset = input(false, { transform: booleanAttribute });
  readonly personAdded$ = input<PersonStream>();
  readonly personRemoved$ = input<PersonStream>();
  readonly maxSelectable = input<number | null>();
  /** Several people can be picked. The caller keeps `selectedPersonList` up to date. */
  readonly selectable = input(false, { transform: booleanAttribute });
  readonly displayEmptyState = input(false, { transform: booleanAttribute });
  readonly placeholder = input<string | null>();
  readonly currentSearchQuery = input<string | null>();
  readonly updateQueryParam = input(false, { transform: booleanAttribute });
  readonly backButtonClicked = output();

  protected readonly debounce = SEARCH_DEBOUNCE_TIME;
  /**
   * Typing overwrites the value, and a new `currentSearchQuery` replaces what was typed. Null and
   * blank text both become ''.
   */
  protected readonly query = linkedSignal(() => this.currentSearchQuery()?.trim() ?? '');
  protected readonly showsEmptyState = computed(() => !this.query() && this.displayEmptyState());
  protected readonly isSearching = signal(true);
  protected readonly hasFailed = signal(false);
  protected readonly retry$ = new Subject<void>();

  /**
   * A null query stands for the empty state and gives an empty list without a request; if
   * `displayEmptyState` is off, '' itself is searched for. `startWith` is needed because
   * `combineLatest` would otherwise wait for the first retry. A retry repeats the unchanged query,
   * whereas typing 'r' and then ' r ' sends nothing new, since both trim to the same value.
   */
  private readonly found$ = combineLatest([
    toObservable(computed(() => (this.showsEmptyState() ? null : this.query()))),
    this.retry$.pipe(startWith(null)),
  ]).pipe(switchMap(([query]) => (query === null ? of([]) : this.search(query))));

  /**
   * A change to the excluded ids filters the people already found again, without a new request. A
   * missing list excludes nobody.
   */
  readonly searchResult$ = combineLatest([this.found$, toObservable(this.excludedPersonList)]).pipe(
    map(([people, excluded]) => people.filter(({ id }) => !excluded?.includes(id))),
  );

  constructor() {
    afterNextRender(() => void this.insetField()?.nativeElement.setFocus?.());
  }

  onSearchInputChange({ detail }: CustomEvent<{ value: string }>): void {
    this.query.set(detail.value?.trim() ?? '');
    if (this.updateQueryParam()) this.nav.replaceQueryParams({ [SEARCH_QUERY_PARAM]: this.query() || null }, false);
  }

  /**
   * The check for a selected person comes first, so a full selection can still shrink. With a
   * limit of 1 and Tom selected, picking Uma gives 1 >= 1 and a toast, while picking Tom reports
   * his removal. A limit of null or 0 means no limit.
   */
  handleSelectPerson(person: PerformanceUser): void {
    const max = this.maxSelectable();
    if (this.isSelected(person)) {
      this.personRemoved$()?.next(person);
    } else if (max && (this.selectedPersonList()?.length ?? 0) >= max) {
      this.toasts.showToastLocalized({ translationKey: 'mobile.perf.personSearch.limit', translationParams: { max } });
    } else {
      this.personAdded$()?.next(person);
    }
  }

  handleBackButton(): void {
    this.hideKeyboard();
    this.backButtonClicked.emit();
  }

  /** Removing the focus closes the phone's keyboard. */
  hideKeyboard(): void {
    const focused = this.document.activeElement;
    if (focused instanceof HTMLInputElement) focused.blur();
  }

  trackPerformancePerson(_index: number, person: PerformanceUser): string {
    return person.id;
  }

  protected isSelected({ id }: PerformanceUser): boolean {
    return !!this.selectedPersonList()?.some(person => person.id === id);
  }

  /**
   * A failure becomes an empty list inside this inner stream, so the outer one lives on and later
   * queries still work. `startWith` clears the former results at once, and `finalize` also runs
   * when a newer query cancels this search.
   */
  private search(query: string): Observable<PerformanceUser[]> {
    this.isSearching.set(true);
    this.hasFailed.set(false);
    return this.people.search(query, this.filterOptions()).pipe(
      catchError(() => {
        this.hasFailed.set(true);
        return of([]);
      }),
      startWith([]),
      finalize(() => this.isSearching.set(false)),
    );
  }
}
