import { Directive, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { Store } from '@ngrx/store';
import {
  EmployeeDataService,
  MYSELF,
  MyselfDataService,
  PLEmployeeService,
  isSamePersonById,
  type EmployeeId,
} from '@tovira/core/people';
import { ReplaySubject, Subject, distinctUntilChanged, map, switchMap, type Observable } from 'rxjs';

/** The parameters of a page's route, with the complete id in place of "myself". */
export type TalentParams = Record<'employeeId' | 'goalId' | 'competencyId' | 'noteId', string>;

/** A page about one employee, or without one in its route about the user. It loads whenever it comes into view. */
@Directive()
export abstract class TalentPage {
  protected readonly store = inject(Store);
  protected readonly employees = inject(EmployeeDataService);
  protected readonly params$ = new ReplaySubject<TalentParams>(1);
  private readonly entered$ = new Subject<void>();
  private readonly params = signal<TalentParams | null>(null);
  private readonly myId = toSignal(inject(MyselfDataService).getMyId());

  readonly employeeId$: Observable<EmployeeId> = this.params$.pipe(
    map(({ employeeId }) => employeeId),
    distinctUntilChanged(),
  );
  /** Empty until it is known. */
  protected readonly employeeId = computed(() => this.params()?.employeeId ?? '');
  protected readonly isMyself = computed(() => isSamePersonById(this.employeeId(), this.myId()));
  /** Where the employee's lists are reached from. */
  protected readonly overviewUrl = computed(() => (this.isMyself() ? '/home' : this.urlOf('career-development')));

  constructor() {
    const completeIds = inject(PLEmployeeService);
    const params = inject(ActivatedRoute).snapshot.params as Partial<TalentParams>;
    this.entered$
      .pipe(
        switchMap(() => completeIds.getCompleteEmployeeId(params.employeeId ?? MYSELF)),
        map(employeeId => ({ ...params, employeeId }) as TalentParams),
        takeUntilDestroyed(),
      )
      .subscribe(params => {
        this.params.set(params);
        this.params$.next(params);
        this.load(params);
      });
  }

  ionViewWillEnter(): void {
    this.entered$.next();
  }

  protected abstract load(params: TalentParams): void;

  protected reload(): void {
    const params = this.params();
    if (params) this.load(params);
  }

  /** What the store holds for the page's parameters. */
  protected select<Value>(selectorOf: (params: TalentParams) => (state: object) => Value): Observable<Value> {
    return this.params$.pipe(switchMap(params => this.store.select(selectorOf(params))));
  }

  protected urlOf(route: string): string {
    return `/${route}/${encodeURIComponent(this.employeeId() || MYSELF)}`;
  }
}
