/*
 * Shows a searchable modal of teams, grouped by company, and selects the tapped one in the store.
 * The list combines the store's teams with the search text, so a change in either builds the
 * groups again. A tap closes the modal first and then dispatches the choice; the component emits
 * nothing itself. The `forManager` input decides which teams are listed, which one is marked and
 * which action is sent.
 */
import { Component, Input, inject, type OnInit } from '@angular/core';
import { Store } from '@ngrx/store';
import {
  ALL_SCHEDULE_TEAMS,
  SelectEmployeeScheduleTeam,
  SelectScheduleTeam,
  VaqCompanySelected,
  selectCurrentSchedCompanyId,
  type VaqComponentCompany,
  type VaqScheduleTeam,
} from '@tovira/time';
import { TranslationService } from '@frame/language';
import { PlaSharedModule } from '@tovira/ui';
import { BehaviorSubject, combineLatest, map, tap, type Observable } from 'rxjs';
import { selectCurrentScheduleTeamId, selectScheduleTeamsList } from '../employee/employee-schedule.selectors';
import { selectAvailableTeams, selectSelectedScheduleTeam } from '../manager/team-schedule.selectors';
import { VaqScheduleModalComponent, injectClose } from './modals';

type TeamChoice = Pick<VaqScheduleTeam, 'id' | 'name'>;

interface CompanyGroup {
  company: VaqComponentCompany;
  teams: TeamChoice[];
}

@Component({
  selector: 'vaq-schedule-team-selection',
  imports: [PlaSharedModule, VaqScheduleModalComponent],
  template: `
    <vaq-schedule-modal [heading]="'vaq.sched.mobile.page.schedule.selectTeam' | translate">
      <pla-search-bar below-bar [filterEnabled]="false" [debounce]="0" (inputChanged)="onSearchInput($event)" />
      @for (group of schedulingTeamsGroupedByCompany$ | async; track group.company.coId) {
        @if (showCompanyName(group.teams)) {
          <pla-section-heading [label]="group.company.name" />
        }
        <div class="pla-surface pla-divided" role="list">
          @for (team of group.teams; track team.id) {
            @let selected = isCurrent(group, team);
            <zuv-list-item [selected]="selected" (zuvListItemClicked)="onClick(group, team)">
              <p class="zuv-line-primary">{{ team.name }}</p>
              @if (selected) {
                <zuv-icon slot="right" name="checkmark" />
              }
            </zuv-list-item>
          }
        </div>
      } @empty {
        <pla-list-placeholder icon="search">{{ 'vaq.sched.controls.table.empty' | translate }}</pla-list-placeholder>
      }
    </vaq-schedule-modal>
  `,
})
export class VaqScheduleTeamSelectionComponent implements OnInit {
  static readonly label = 'vaq.sched.mobile.page.schedule.selectTeam';

  private readonly store = inject(Store);
  private readonly translation = inject(TranslationService);
  private readonly close = injectClose();
  private readonly companyId = this.store.selectSignal(selectCurrentSchedCompanyId);
  private readonly employeeTeamId = this.store.selectSignal(selectCurrentScheduleTeamId);
  private readonly managerTeam = this.store.selectSignal(selectSelectedScheduleTeam);
  private readonly search$ = new BehaviorSubject('');
  /**
   * Set by the list's stream before it emits, and read by the template while it renders that
   * emission.
   */
  private hasSeveralCompanies = false;

  /** The teams that the user manages, in place of those that they work in. */
  @Input() forManager = false;

  protected schedulingTeamsGroupedByCompany$!: Observable<CompanyGroup[]>;

  /**
   * The stream is built here and not in a field initialiser because `forManager` has its value
   * only once Angular has set the inputs.
   */
  ngOnInit(): void {
    const groups$ = this.store.select(this.forManager ? selectAvailableTeams : selectScheduleTeamsList);
    // Companies are counted before the search filters them. With two companies and a search that
    // matches teams of one, the count stays 2, so the remaining group keeps its company heading.
    // Groups without a match are dropped, and when none is left the template shows its
    // placeholder.
    this.schedulingTeamsGroupedByCompany$ = combineLatest([groups$, this.search$]).pipe(
      map(([teams, search]) => ({ groups: this.groupsOf(teams), search })),
      tap(({ groups }) => (this.hasSeveralCompanies = groups.length > 1)),
      map(({ groups, search }) =>
        groups
          .map(group => ({ ...group, teams: group.teams.filter(({ name }) => name.toLowerCase().includes(search)) }))
          .filter(({ teams }) => teams.length),
      ),
    );
  }

  protected showCompanyName(teams: TeamChoice[]): boolean {
    return this.hasSeveralCompanies && teams.length > 0;
  }

  /**
   * Employee teams need the second check because the "all teams" entries of all companies share
   * one id. With that id current and company C1 selected, the entry of C1 is marked and that of C2
   * is not.
   */
  protected isCurrent({ company: { coId } }: CompanyGroup, { id }: TeamChoice): boolean {
    if (this.forManager) return id === this.managerTeam().id;
    // Each company has its "all teams".
    return id === this.employeeTeamId() && (id !== ALL_SCHEDULE_TEAMS || coId === this.companyId());
  }

  /**
   * The text is trimmed and lowercased here, once, because the filter compares it with lowercased
   * names. A cleared field gives an empty string, which every name includes, so the full list
   * returns.
   */
  protected onSearchInput({ detail }: CustomEvent<{ value: string }>): void {
    this.search$.next((detail.value ?? '').trim().toLowerCase());
  }

  protected onClick({ company: { coId } }: CompanyGroup, { id: teamId }: TeamChoice): void {
    // A second tap while the modal closes stops here, so one opening sends one choice at most.
    if (!this.close()) return;
    // The id of "all teams" doesn't tell the company, so a choice from another company has to send
    // that company as well, ahead of the team.
    if (coId !== this.companyId()) this.store.dispatch(VaqCompanySelected({ product: 'sched', coId }));
    this.store.dispatch(this.forManager ? SelectScheduleTeam({ teamId }) : SelectEmployeeScheduleTeam({ teamId }));
  }

  /**
   * Groups follow the order in which companies first appear: teams of C1, C2, C1 give the groups
   * C1 and C2, the first with two teams. Employees with two or more teams in a company get an "all
   * teams" entry on top; a single team needs none.
   */
  private groupsOf(all: VaqScheduleTeam[]): CompanyGroup[] {
    const companies = new Map(all.map(({ componentCompany }) => [componentCompany.coId, componentCompany]));
    return [...companies.values()].map(company => {
      const teams = all.filter(({ componentCompany }) => componentCompany.coId === company.coId);
      if (this.forManager || teams.length < 2) return { company, teams };
      const name = this.translation.instant('vaq.sched.mobile.page.schedule.allTeams', { company: company.name });
      return { company, teams: [{ id: ALL_SCHEDULE_TEAMS, name }, ...teams] };
    });
  }
}
