/*
 * Builds the top of an insights page from its inputs and turns clicks into navigation.
 * `InsightsHeaderComponent` decides which parts appear and places `ReportsToComponent` inside
 * itself when there is a manager. Both find link texts and page names in `menuMap`, but for
 * different people: the button in the header opens a page about the person shown, the menu opens
 * one about the manager. No data is loaded here.
 */
import { Component, Pipe, computed, inject, input, viewChild, type PipeTransform } from '@angular/core';
import { ZuvMenu, ZuvMenuItem } from '@bindings/generated/elements';
import { NavigationDataService } from '@frame/navigation';
import { composeNames, validateIdFormat } from '@tovira/core/people';
import { PlaSharedModule } from '@tovira/ui';
import { injectPersonIdOf } from '../person-ids';
import type { InsightPerson } from './insights-api';
import { InsightsBaseService } from './insights-base.service';

/**
 * Takes the first name even if there is a preferred one, unlike `InsightsBaseService.toFullName`.
 * First name Robert, preferred name Bob and last name Hill give "Robert Hill" here and "Bob Hill"
 * there.
 */
@Pipe({ name: 'fullName' })
export class FullNamePipe implements PipeTransform {
  transform({ firstName, lastName }: Pick<InsightPerson, 'firstName' | 'lastName'>): string {
    return [firstName, lastName].filter(Boolean).join(' ');
  }
}

/** A person's name with their job, for screen readers. @public */
@Pipe({ name: 'fullNameWithTitle' })
export class FullNameWithTitlePipe implements PipeTransform {
  /**
   * Parts that are missing or empty are skipped, and null or undefined as the person gives an
   * empty string.
   */
  transform(person: Partial<InsightPerson> | null | undefined): string {
    return [person?.firstName, person?.lastName, person?.jobTitle].filter(Boolean).join(' ');
  }
}

/**
 * The values also serve as the values of the menu items and come back in the menu's change event,
 * so they must match the keys of `menuMap`.
 */
export enum MenuSelection {
  Employee = 'employee',
  Team = 'team',
}

/**
 * `as const` keeps the page names as literal types instead of widening them to string. A new
 * member of `MenuSelection` needs an entry here, since the menu offers every member.
 */
const menuMap = {
  [MenuSelection.Employee]: {
    prop: 'mobile.talent.reportsTo.menu.link.employeeInsights',
    page: 'EmployeeInsightsPage',
  },
  [MenuSelection.Team]: { prop: 'mobile.talent.reportsTo.menu.link.teamInsights', page: 'TeamInsights' },
} as const;

/** An employee's manager on the insights pages, with links to the manager's hub and insights. */
@Component({
  selector: 'pla-reports-to',
  imports: [FullNamePipe, PlaSharedModule, ZuvMenu, ZuvMenuItem],
  template: `
    @let person = manager();
    <div class="pla-surface">
      <zuv-list-item [attr.tabindex]="canAccessManager() ? null : -1" (zuvListItemClicked)="navigateToPersonHub()">
        <pla-person-avatar slot="left" aria-hidden="true" [employeeId]="managerId()" [initials]="initialsOf(person)" />
        <p class="zuv-line-tertiary">{{ 'mobile.talent.reportsTo.title' | translate: { name: employeeName() } }}</p>
        <p class="zuv-line-primary">{{ person | fullName }}</p>
        @if (canAccessManager()) {
          <zuv-icon slot="right" name="menu-caret-right" flipRtl />
        }
      </zuv-list-item>
      <zuv-button
        iconOnly
        emphasis="low"
        aria-haspopup="menu"
        [attr.aria-label]="'mobile.talent.reportsTo.menu' | translate"
        (zuvMenuTrigger)="presentNormalMenu($event)">
        <zuv-icon slot="icon-only" name="menu-overflow" />
      </zuv-button>
    </div>
    <zuv-menu
      #insightsMenu
      [popoverLabel]="'mobile.talent.reportsTo.menu' | translate"
      (zuvMenuChanged)="navigateEvent($event.detail.value)">
      @for (choice of choices; track choice) {
        <zuv-menu-item [value]="choice">{{
          menuMap[choice].prop | translate: { name: person.firstName }
        }}</zuv-menu-item>
      }
    </zuv-menu>
  `,
  styles: `
    .pla-surface {
      display: grid;
      grid-template-columns: minmax(0, 1fr) auto;
      align-items: center;
      padding-inline-end: var(--zuv_ref_spacing_08);
    }
  `,
})
export class ReportsToComponent {
  private readonly navigation = inject(NavigationDataService);
  protected readonly insights = inject(InsightsBaseService);
  /**
   * Called in a field initializer because that is an injection context.
   */
  private readonly personId = injectPersonIdOf();
  /**
   * A required query throws if it is read before the view exists. It is read only in
   * `presentNormalMenu`, which the template calls on a click in the rendered view.
   */
  private readonly insightsMenu = viewChild.required(ZuvMenu);

  readonly manager = input.required<InsightPerson>();
  readonly employeeName = input('');
  /**
   * Governs the row as a whole: without access it loses its caret, gets a tabindex of -1 and does
   * not navigate.
   */
  readonly canAccessManager = input(false);

  protected readonly menuMap = menuMap;
  /**
   * The id for the avatar and the hub. The links to insights pages use the plain `eeid` instead,
   * so the two must not be swapped.
   */
  protected readonly managerId = computed(() => {
    const id = this.insights.toEEId(this.manager());
    // An id that already has the expected format is used as it is. Any other goes through the
    // lookup, whose result may change if it reads signals, as this runs inside a computed.
    return validateIdFormat(id) ? id : this.personId(id);
  });
  /**
   * String enums list their values in the order of declaration, so the menu offers Employee before
   * Team.
   */
  protected readonly choices = Object.values(MenuSelection);
  /**
   * `lastName` may be null or missing in an `InsightPerson`, so an empty string takes its place
   * before the names are composed.
   */
  protected readonly initialsOf = (person: InsightPerson) =>
    composeNames({ ...person, lastName: person.lastName ?? '' }).initials;

  presentNormalMenu(event: Event): void {
    void this.insightsMenu().present(event);
  }

  /**
   * Opens the chosen page for the manager, not for the employee whose page this is. The parameter
   * must be called `eeid`, because the employee page reads its route by that name.
   */
  navigateEvent(choice: MenuSelection): void {
    this.navigation.forward(menuMap[choice].page, { params: { eeid: this.insights.toEEId(this.manager()) } });
  }

  navigateToPersonHub(): void {
    // The row's click event is bound whether or not there is access, so the check has to be made
    // here as well as in the template.
    if (this.canAccessManager()) this.navigation.forward('PersonHubPage', { params: { id: this.managerId() } });
  }
}

/** The top of an insights page: the person's manager, a link to their other insights, and the date of the figures. */
@Component({
  selector: 'pla-insights-header',
  imports: [PlaSharedModule, ReportsToComponent],
  template: `
    @let shown = person();
    <pla-section>
      @if (manager(); as manager) {
        <pla-reports-to
          [manager]="manager"
          [employeeName]="insights.toFullName(shown)"
          [canAccessManager]="canAccessManager()" />
      }
      @if (insightsRoute(); as route) {
        <div class="pla-buttons">
          <zuv-button emphasis="mid" (zuvMenuTrigger)="navigateToInsights()">{{
            menuMap[route].prop | translate: { name: shown.firstName }
          }}</zuv-button>
        </div>
      }
      @if (lastUpdate(); as date) {
        <p class="pla-note">
          {{ 'mobile.talent.lastUpdate' | translate }}<br />
          {{ 'mobile.talent.lastUpdateDates' | translate: { date: date | plaDate: 'MMMM d' } }}
        </p>
      }
    </pla-section>
  `,
  styles: '.pla-note { text-align: center; }',
})
export class InsightsHeaderComponent {
  private readonly navigation = inject(NavigationDataService);
  protected readonly insights = inject(InsightsBaseService);

  readonly person = input.required<InsightPerson>();
  /**
   * Null and undefined both leave out the block about the manager.
   */
  readonly manager = input<InsightPerson | null>();
  readonly canAccessManager = input(false);
  /** The person's other insights page, if they have one. */
  readonly insightsRoute = input<MenuSelection | null>();
  /**
   * Without a date the note about the last update is left out.
   */
  readonly lastUpdate = input<string | null>();

  protected readonly menuMap = menuMap;

  navigateToInsights(): void {
    // Read once into a constant, so that the check below narrows the type for the lookup in
    // `menuMap`.
    const route = this.insightsRoute();
    if (route) this.navigation.forward(menuMap[route].page, { params: { eeid: this.insights.toEEId(this.person()) } });
  }
}
