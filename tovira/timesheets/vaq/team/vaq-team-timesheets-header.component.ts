/*
 * Offers the company, the period and the filters of the team timesheets, and keeps the filters in
 * the page's address. Stepping to another period and saving the filter bar both dispatch
 * `vaqApiLoadTeamTimesheet` with the filters to change. The store stays the source: the filter bar
 * reads its current values from there, and an effect copies them to the query parameters after a
 * load.
 */
import { Component, effect, inject, input, untracked } from '@angular/core';
import { Router } from '@angular/router';
import { injectPage, injectQuery } from '@frame/navigation';
import { Store } from '@ngrx/store';
import {
  VAQ_TEAM_FILTERS,
  vaqApiLoadTeamTimesheet,
  VaqCompanyRowComponent,
  vaqTeamFiltersForAddress,
} from '@tovira/time/vaq';
import { PlaSharedModule } from '@tovira/ui';
import type { FilterBarConfig } from '@tovira/ui/filter-bar';
import { SelectorMode } from '@tovira/ui/option-selector';
import { map } from 'rxjs';
import {
  VaqConfigGroupFilterOptions,
  VaqPayGroupFilterOptions,
  VaqTeamFilterOptions,
} from '../core/vaq-filter-options';
import * as Select from '../core/vaq-timesheet.selectors';

@Component({
  selector: 'vaq-team-timesheets-header',
  imports: [PlaSharedModule, VaqCompanyRowComponent],
  template: `
    @if (hasAppBar()) {
      <pla-app-bar defaultHref="/home" [pageTitle]="'mobile.time.teamTimesheets' | translate" />
    }
    <vaq-company-row product="ta" />
    @if (team() || loading()) {
      <pla-date-range-toolbar
        [dateRange]="steps()?.requested"
        [disablePreviousArrow]="loading() || !steps()?.previous"
        [disableNextArrow]="loading() || !steps()?.next"
        (moveBack)="moveTo(steps()?.previous)"
        (moveForward)="moveTo(steps()?.next)" />
      <div><pla-filter-bar [filterGroup]="filterGroup" /></div>
    }
  `,
  styles: 'div { background: var(--zuv_sys_color_surface_light); }',
})
export class VaqTeamTimesheetsHeaderComponent {
  private readonly store = inject(Store);
  private readonly filters$ = this.store.select(Select.selectTeamFilters);

  readonly hasAppBar = input(true);

  protected readonly team = this.store.selectSignal(Select.selectTeamTimesheet);
  protected readonly steps = this.store.selectSignal(Select.selectTeamPeriodSteps);
  protected readonly loading = this.store.selectSignal(Select.selectTeamLoading);
  /**
   * The filter bar works with lists of values, though each filter here takes a single one. So a
   * stored 'p1' goes in as `['p1']`, and a filter without a value as an empty list.
   */
  protected readonly filterGroup: FilterBarConfig = {
    filters: [
      {
        name: 'teamUuids',
        label: { translationKey: 'vaq.ta.domain.team.entity' },
        dataSource: inject(VaqTeamFilterOptions),
      },
      {
        name: 'payGroupId',
        label: { translationKey: 'vaq.ta.domain.payGroup.entity' },
        dataSource: inject(VaqPayGroupFilterOptions),
        clearable: true,
      },
      {
        name: 'configGroupId',
        label: { translationKey: 'vaq.ta.domain.configGroup.entity' },
        dataSource: inject(VaqConfigGroupFilterOptions),
        clearable: true,
      },
    ].map(filter => ({ ...filter, type: SelectorMode.SINGLE_SELECT })),
    currentValues: Object.fromEntries(
      (['teamUuids', 'payGroupId', 'configGroupId'] as const).map(name => [
        name,
        { fromObservable: this.filters$.pipe(map(chosen => (chosen[name] ? [chosen[name]] : []))) },
      ]),
    ),
    // Takes the first value of each list. An empty list gives undefined, and the key is still
    // sent, so a cleared filter is removed and not just left out.
    save: ({ teamUuids: [teamUuids], payGroupId: [payGroupId], configGroupId: [configGroupId] }) =>
      this.store.dispatch(vaqApiLoadTeamTimesheet({ teamUuids, payGroupId, configGroupId })),
  };

  constructor() {
    const page = injectPage();
    const router = inject(Router);
    const filters = this.store.selectSignal(Select.selectTeamFilters);
    // Created here because injection works only while the component is constructed, not later when
    // the effect runs.
    const address = VAQ_TEAM_FILTERS.map(name => ({ name, parameter: injectQuery(name) }));
    effect(() => {
      // Until the navigation ends, these are still the filters of an earlier visit.
      if (router.currentNavigation() || !page.isShown() || !this.team() || this.loading()) return;
      // A filter without a value becomes null. Only parameters that differ are set, so an address
      // that already matches causes no navigation.
      const named = vaqTeamFiltersForAddress(filters());
      for (const { name, parameter } of address) {
        const value = named[name] ?? null;
        // Untracked, so that signals read while setting do not become triggers of this effect.
        if (parameter() !== value) untracked(() => parameter.set(value));
      }
    });
  }

  /**
   * At the first or last period there is no date to move to, and nothing is loaded.
   */
  protected moveTo(date: string | undefined): void {
    if (date) this.store.dispatch(vaqApiLoadTeamTimesheet({ date }));
  }
}
