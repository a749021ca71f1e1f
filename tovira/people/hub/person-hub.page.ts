/*
 * Builds the page of one employee around the person id that `injectPersonId` supplies. Nearly all
 * state is derived from that id: `follow` turns lookups by id into signals, and `person` joins
 * profile, view mode and the is-myself answer into one value that stays null until all three are
 * known. The app bar actions are merged from the org chart, the injected `personActions` sources
 * and the documents. After rendering, an effect scrolls to the section that the `searchKeyword`
 * query names. When the profile has failed, `load` requests it and the manager again.
 */
import {
  Component,
  ElementRef,
  Injector,
  afterRenderEffect,
  computed,
  inject,
  linkedSignal,
  signal,
} from '@angular/core';
import { TranslationService } from '@frame/language';
import { NavigationDataService, PagesService, injectQuery } from '@frame/navigation';
import {
  CompanyDataService,
  EmployeeDataService,
  MyselfDataService,
  PLEmployeeService,
  PersonHubViewMode,
  TeamDataService,
  personActions,
  type EmployeeId,
  type HubPerson,
} from '@tovira/core/people';
import { ListFormatterPipe, PlaDurationPipe, PlaSharedModule, type AppBarAction } from '@tovira/ui';
import { catchError, combineLatest, map, of, startWith, switchMap } from 'rxjs';
import { DocumentActionsService } from '../documents/document-actions.service';
import { EmployeeRightsService } from '../employee-rights.service';
import { ManagerCardComponent } from '../employment/manager-card.component';
import { follow } from '../follow';
import { workAddressOf } from '../format-address';
import { callUrlOf, formatPhoneNumber } from '@tovira/ui/formats/phone-number';
import { injectPersonId } from '../page-route';
import { PhotoUploadComponent } from '../photo/photo-upload.component';
import { PersonHubOptionsComponent } from './person-hub-options.component';
import { injectProfile } from '../records/record-page';
import { ProfileSectionId, SECTION_OF_KEYWORD, primaryEmailOf, seniorityOf, workPhoneOf } from './profile-sections';

/** Once the user has scrolled this far, in px, the name is out of sight and the app bar shows it. */
const HEADER_HEIGHT = 160;

/** The page of one employee, and the way to their records. */
@Component({
  selector: 'pla-person-hub-page',
  imports: [ManagerCardComponent, PersonHubOptionsComponent, PhotoUploadComponent, PlaSharedModule],
  templateUrl: './person-hub.page.html',
  styles: `
    a {
      color: var(--ion-color-primary);
    }
  `,
})
export class PersonHubPage {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly injector = inject(Injector);
  private readonly employees = inject(EmployeeDataService);
  private readonly plEmployees = inject(PLEmployeeService);
  private readonly myself = inject(MyselfDataService);
  private readonly companies = inject(CompanyDataService);
  private readonly rights = inject(EmployeeRightsService);
  private readonly team = inject(TeamDataService);
  private readonly documents = inject(DocumentActionsService);
  private readonly pages = inject(PagesService);
  private readonly navigation = inject(NavigationDataService);
  private readonly translation = inject(TranslationService);
  private readonly durations = inject(PlaDurationPipe);
  private readonly lists = inject(ListFormatterPipe);
  /**
   * Without a provider the injection gives null; the empty list then lets `actionsFor` map over it
   * as usual.
   */
  private readonly actionSources = inject(personActions, { optional: true }) ?? [];

  protected readonly sections = ProfileSectionId;
  protected readonly callUrlOf = callUrlOf;
  protected readonly formatPhoneNumber = formatPhoneNumber;
  protected readonly id = injectPersonId();
  protected readonly employee = follow(this.id, id => this.employees.getEmployeeById(id));
  private readonly record = injectProfile(this.id);
  protected readonly profile = this.record.value;
  protected readonly error = this.record.error;
  /**
   * Undefined means not yet known and holds `person` back, whereas false is a complete answer.
   */
  private readonly isMyself = follow(this.id, id => this.myself.isMyself(id));
  /** Until it is known whether this is the user's report or colleague, the hub shows what everybody may see. */
  protected readonly relationError = follow(this.id, id => this.team.getTeamAssociationError(id));
  private readonly knownViewMode = follow(this.id, id => this.plEmployees.getPersonHubViewMode(id));
  /**
   * A known mode wins even if the relation failed to load. With an error and no known mode the
   * page falls back to PROFILE; with neither it stays undefined, and `person` stays null.
   */
  private readonly viewMode = computed(
    () => this.knownViewMode() ?? (this.relationError() ? PersonHubViewMode.PROFILE : undefined),
  );

  /** Stays the same while the profile is reloaded, so that the links are not rebuilt. */
  protected readonly person = computed(
    (): HubPerson | null => {
      // Reading the three signals before testing them makes this computed depend on each, even
      // while an earlier one is still missing.
      const [profile, isMyself, viewMode] = [this.profile(), this.isMyself(), this.viewMode()];
      return profile && viewMode && isMyself !== undefined ? { profile, isMyself, viewMode } : null;
    },
    {
      // Two nulls count as equal. When a reload changes only, say, a phone number, the old object
      // stays, so `person().profile` can be older than `profile()`. Read details that must be
      // current from `profile`.
      equal: (a, b) =>
        a?.profile.id === b?.profile.id &&
        a?.viewMode === b?.viewMode &&
        a?.profile.employmentStatus === b?.profile.employmentStatus,
    },
  );

  protected readonly isScrolled = signal(false);
  protected readonly actions = follow(this.id, id => this.actionsFor(id));
  /**
   * The rights are looked up only once the photo page is known to be enabled; otherwise the answer
   * is false straight away.
   */
  protected readonly canOpenPhoto = follow(this.id, id =>
    this.pages.isPageEnabled('PhotoDetailsPage').pipe(
      switchMap(isEnabled =>
        isEnabled
          ? this.rights.may(id, {
              own: true,
              team: [
                'CORE_TEAM_EMPLOYEE_PHOTO_CREATE',
                'CORE_TEAM_EMPLOYEE_PHOTO_UPDATE',
                'CORE_TEAM_EMPLOYEE_PHOTO_DELETE',
              ],
            })
          : of(false),
      ),
    ),
  );

  protected readonly email = computed(() => primaryEmailOf(this.profile()));
  protected readonly workPhone = computed(() => workPhoneOf(this.profile()));
  protected readonly workAddress = computed(() => workAddressOf(this.profile()));
  /** Unknown for somebody of a company that doesn't employ the user. */
  protected readonly company = follow(
    computed(() => this.profile()?.companyId),
    coid => this.companies.getUserCompany(coid),
  );
  /**
   * Shown only in the manager's view and for somebody without termination info. Hired on 15 March
   * 2020, a person has 24 + 2 - 1 = 25 whole months on 14 May 2022, so 2 years and 1 month.
   */
  protected readonly seniority = computed(() => {
    const profile = this.profile();
    const isShown = this.viewMode() === PersonHubViewMode.MANAGER && !this.employee()?.terminationInfo;
    // This is false when the line is hidden and null when there is no full month yet; the next
    // check turns both into null.
    const seniority = isShown && seniorityOf(profile?.hireDate);
    if (!seniority) return null;
    const { years: year, months: month } = seniority;
    // A part of zero becomes null instead of "0 months": 24 months give `[{ year: 2 }, null]`. At
    // least one part is set, because `seniorityOf` returns null below one month.
    const parts = [year ? { year } : null, month ? { month } : null];
    const duration = this.lists.transform(parts.map(part => this.durations.transform(part, 'long')));
    return { firstName: profile?.firstName, duration };
  });

  /** Kept when a page opens beside the hub: its query replaces that of the hub. */
  private readonly searchKeyword = linkedSignal<string | null, string | null>({
    source: injectQuery('searchKeyword'),
    // The keywords "A", null, "B" give "A", "A", "B". An empty text does replace the old word, and
    // the effect below then finds nothing to scroll to.
    computation: (keyword, previous) => keyword ?? previous?.value ?? null,
  });

  constructor() {
    // Has to run after rendering, because it looks for the section in the DOM. It depends on
    // `person` and the keyword, so a reload that leaves `person` equal doesn't scroll the user
    // back to the section.
    afterRenderEffect(() => {
      const keyword = this.person() && this.searchKeyword();
      // The query holds the word as displayed, not its key, so every key is translated into the
      // current language until one matches exactly. A word from another language finds nothing.
      const found =
        keyword && Object.entries(SECTION_OF_KEYWORD).find(([key]) => this.translation.instant(key) === keyword);
      // A section that isn't rendered is skipped. With `nearest`, one that is already in full view
      // doesn't move.
      if (found) this.host.querySelector(`[data-section="${found[1]}"]`)?.scrollIntoView({ block: 'nearest' });
    });
  }

  protected followScroll(event: Event): void {
    // A position of 160 still counts as not scrolled, 161 as scrolled. The signal notifies its
    // readers only when the answer flips, not on every scroll event.
    this.isScrolled.set((event as CustomEvent<{ scrollTop: number }>).detail.scrollTop > HEADER_HEIGHT);
  }

  protected loadRelation(): void {
    this.team.loadTeamAssociation(this.id());
  }

  /** For a failed page. What is shown keeps itself current. */
  protected load(): void {
    if (!this.error()) return;
    this.record.load();
    // The manager is requested apart from the profile record, and only when there is an id to ask
    // for.
    if (this.id()) this.employees.loadManager(this.id());
  }

  /**
   * Gives one flat list in a fixed order: the org chart, then the further sources in the order
   * they were injected, then the documents.
   */
  private actionsFor(id: EmployeeId) {
    const viewInOrgChart: AppBarAction = {
      icon: 'hierarchy',
      description: { translationKey: 'mobile.person.viewInOrgChart' },
      isPrimary: true,
      handler: () => this.navigation.forward('OrgChartPage', { queryParams: { employeeId: id } }),
    };
    const own$ = this.pages.isPageEnabled('OrgChartPage').pipe(map(isEnabled => (isEnabled ? [viewInOrgChart] : [])));
    // `combineLatest` emits nothing until each input has emitted, so each source starts with an
    // empty list and a slow one can't delay the rest. One that fails counts as having no actions.
    // The injector is passed along because this runs outside an injection context.
    const further = this.actionSources.map(source =>
      source(this.injector, id).pipe(
        catchError(() => of([])),
        startWith([]),
      ),
    );
    // The first list waits for the page check and the documents, which have no empty start value
    // here.
    return combineLatest([own$, ...further, this.documents.getActions(id)]).pipe(map(lists => lists.flat()));
  }
}
