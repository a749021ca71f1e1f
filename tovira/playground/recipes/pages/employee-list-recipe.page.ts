/*
 * Shows a list of made-up employees with a search field, two layout switches and loading in steps.
 * One signal holds how many employees exist; the list is computed from that number and the search
 * result from the list, so loading more only raises the number. The template draws the search
 * result, while the infinite list around it is given the unfiltered employees.
 */
import { Component, DestroyRef, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  ZuvAvatar,
  ZuvCard,
  ZuvLabel,
  ZuvLabelGroup,
  ZuvList,
  ZuvListSection,
  ZuvSearchbar,
  ZuvSwitch,
} from '@bindings/generated/elements';
import { PlaSharedModule } from '@tovira/ui';
import { timer } from 'rxjs';
import { SQUARE_PICTURE } from '../../components/sample-data';
import { SAMPLE_HOST } from '../../samples';

/**
 * Equals three groups of seven, because the template starts a section at each seventh row. Without
 * a search, a loaded page therefore ends with a full group: rows 0 to 20 fill groups 1 to 3, and
 * the next load begins with group 4.
 */
const PAGE_SIZE = 21;
const LOADING_TIME = 500;
/**
 * Has 11 entries against 13 last names. As these lengths share no factor, a full name comes back
 * only after 11 × 13 = 143 employees.
 */
const FIRST_NAMES = ['Ada', 'Bo', 'Cleo', 'Dev', 'Eli', 'Fay', 'Gus', 'Hana', 'Ivo', 'June', 'Kit'];
const LAST_NAMES = [
  'Alder',
  'Birch',
  'Cedar',
  'Elm',
  'Hazel',
  'Larch',
  'Maple',
  'Rowan',
  'Willow',
  'Yew',
  'Oakes',
  'Pine',
  'Ash',
];
const JOBS = ['Baker', 'Driver', 'Shift Lead', 'Packer', 'Planner'];
const FACTS = ['Keeps bees', '', '', 'Speaks four languages'];

/**
 * The same index gives the same employee, so rows already shown keep their content when the list
 * is computed anew. Index 12, for example, takes first name 12 % 11 = 1 and last name 12 % 13 =
 * 12, which makes "Bo Ash", and job 12 % 5 = 2, "Shift Lead".
 */
const employeeAt = (index: number) => ({
  firstName: FIRST_NAMES[index % FIRST_NAMES.length],
  lastName: LAST_NAMES[index % LAST_NAMES.length],
  jobTitle: JOBS[index % JOBS.length],
  randomFact: FACTS[index % FACTS.length],
  avatarUrl: SQUARE_PICTURE,
});

@Component({
  selector: 'pla-employee-list-recipe-page',
  imports: [
    PlaSharedModule,
    ZuvAvatar,
    ZuvCard,
    ZuvLabel,
    ZuvLabelGroup,
    ZuvList,
    ZuvListSection,
    ZuvSearchbar,
    ZuvSwitch,
  ],
  host: SAMPLE_HOST,
  template: `
    <pla-nav-header hideMenuButton defaultHref="/playground/recipes" pageTitle="Employee List" />
    <ion-content>
      <pla-infinite-list
        hasMore
        wrapInCard
        [wrapInList]="false"
        [items]="employees()"
        [loading]="loading()"
        (loadMore)="loadMore()">
        <zuv-card nonActionable hasBorder>
          <div class="controls">
            <zuv-searchbar inputAriaLabel="Search" placeholder="Search" (zuvChange)="query.set($event.detail.value)" />
            <zuv-switch (zuvChange)="isExpanded.set($event.detail.checked)">Expanded</zuv-switch>
            <zuv-switch (zuvChange)="isCompact.set($event.detail.checked)">Compact</zuv-switch>
          </div>
          <zuv-list noNegativeMargin [isInline]="isExpanded()">
            @for (employee of found(); track $index) {
              @if ($index % 7 === 0) {
                <zuv-list-section
                  ><h2>Group {{ $index / 7 + 1 }}</h2></zuv-list-section
                >
              }
              @let name = employee.firstName + ' ' + employee.lastName;
              <zuv-list-item tabindex="-1">
                <zuv-avatar slot="left" aria-hidden="true" [src]="employee.avatarUrl" />
                @if (isCompact()) {
                  <zuv-label type="primary">{{ name }}</zuv-label>
                  <zuv-label type="secondary">{{ employee.jobTitle }}</zuv-label>
                } @else {
                  <zuv-label-group>
                    <zuv-label type="primary">{{ name }}</zuv-label>
                    <zuv-label type="secondary">{{ employee.jobTitle }}</zuv-label>
                  </zuv-label-group>
                }
                @if (employee.randomFact) {
                  <zuv-label>{{ employee.randomFact }}</zuv-label>
                }
              </zuv-list-item>
            }
          </zuv-list>
        </zuv-card>
      </pla-infinite-list>
    </ion-content>
  `,
  styles: `
    .controls {
      display: flex;
      flex-wrap: wrap;
      gap: var(--pla-gap);
      padding: var(--pla-gap);
    }
    zuv-searchbar {
      flex-basis: 100%;
    }
  `,
})
export class EmployeeListRecipePage {
  private readonly destroyRef = inject(DestroyRef);
  private readonly count = signal(PAGE_SIZE);

  protected readonly loading = signal(false);
  protected readonly query = signal('');
  protected readonly isExpanded = signal(false);
  protected readonly isCompact = signal(false);
  protected readonly employees = computed(() => Array.from({ length: this.count() }, (_, index) => employeeAt(index)));
  /**
   * Searches only the employees loaded so far, and only their names. First and last name are
   * joined before the comparison, so "o b" finds "Bo Birch"; a query of mere spaces is trimmed and
   * keeps everybody. Group headings count the rows that are left, not the original positions.
   */
  protected readonly found = computed(() => {
    const query = this.query().trim().toLowerCase();
    return this.employees().filter(({ firstName, lastName }) =>
      `${firstName} ${lastName}`.toLowerCase().includes(query),
    );
  });

  loadMore(): void {
    // Without this, a second event during the wait would start another timer and add two pages.
    if (this.loading()) return;
    this.loading.set(true);
    // The `DestroyRef` is passed on because this runs on an event, outside the injection context.
    // Leaving the page cancels the wait.
    timer(LOADING_TIME)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => {
        this.count.update(count => count + PAGE_SIZE);
        this.loading.set(false);
      });
  }
}
