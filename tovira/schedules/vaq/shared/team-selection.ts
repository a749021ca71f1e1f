/*
 * Offers the user's teams in a chooser and stores the picked one. The outer function must run in
 * an injection context, as it collects the store, the signals and the `teamId` query there; the
 * function that it returns can be called later, for instance on a tap. Each call reads the signals
 * again, so the options and the preselected team match the store at that moment.
 */
import { inject } from '@angular/core';
import { TranslationService } from '@frame/language';
import { injectQuery } from '@frame/navigation';
import { Store } from '@ngrx/store';
import { injectChooseOne } from '@tovira/time';
import {
  ALL_SCHEDULE_TEAMS,
  selectCurrentSchedCompanyId,
  SelectEmployeeScheduleTeam,
  SelectScheduleTeam,
  VaqCompanySelected,
} from '@tovira/time/vaq';
import { selectCurrentScheduleTeamId, selectScheduleTeamsList } from '../employee/employee-schedule.selectors';
import { selectAvailableTeams, selectSelectedScheduleTeam } from '../manager/team-schedule.selectors';

/** Lets users choose which of their teams is shown. Managers choose from the teams that they manage. */
export function injectTeamSelection({ forManager = false } = {}) {
  const store = inject(Store);
  const translation = inject(TranslationService);
  const linkedTeamId = injectQuery('teamId');
  const chooseOne = injectChooseOne();
  const companyId = store.selectSignal(selectCurrentSchedCompanyId);
  const employeeTeamId = store.selectSignal(selectCurrentScheduleTeamId);
  const managerTeam = store.selectSignal(selectSelectedScheduleTeam);
  const allTeams = store.selectSignal(forManager ? selectAvailableTeams : selectScheduleTeamsList);

  return (): void => {
    // Keyed by company id to list each company once. Teams without a company share the key
    // `undefined` and form a group of their own.
    const companies = new Map(
      allTeams().map(({ componentCompany }) => [componentCompany?.coId, componentCompany?.name]),
    );
    const options = [...companies].flatMap(([coId, company]) => {
      // The options form one flat list without headings, so names carry the company when there are
      // several: "Team ovens" becomes "Team ovens, Bakers".
      const teams = allTeams()
        .filter(({ componentCompany }) => componentCompany?.coId === coId)
        .map(({ id, name }) => ({ id, name: companies.size > 1 && company ? `${name}, ${company}` : name }));
      const all = translation.instant('vaq.sched.mobile.page.schedule.allTeams', { company: company ?? '' });
      // `unshift` is harmless to the store, because `map` has just made this array and its
      // objects.
      if (!forManager && teams.length > 1) teams.unshift({ id: ALL_SCHEDULE_TEAMS, name: all });
      return teams.map(({ id, name }) => ({ label: { value: name }, value: { coId, teamId: id } }));
    });
    const shownId = forManager ? managerTeam().id : employeeTeamId();
    // Each company has its own "all teams" option.
    const shown = options.find(
      ({ value: { coId, teamId } }) =>
        teamId === shownId && (teamId !== ALL_SCHEDULE_TEAMS || !coId || coId === companyId()),
    );
    chooseOne('vaq.sched.mobile.page.schedule.selectTeam', options, shown?.value, ({ coId, teamId }) => {
      // Options without a company leave the selected company as it is.
      if (coId && coId !== companyId()) store.dispatch(VaqCompanySelected({ product: 'sched', coId }));
      store.dispatch(forManager ? SelectScheduleTeam({ teamId }) : SelectEmployeeScheduleTeam({ teamId }));
      linkedTeamId.set(teamId);
    });
  };
}
