/*
 * Lists the user's availabilities by their range of dates, with a filter for expired ones, and
 * opens the form that adds or changes one. The store holds the list, the configuration and the
 * filter, and the page derives its loading, error and enabled states from there. The filter is
 * also mirrored in the `showExpired` query parameter by two effects that work in opposite
 * directions. Choosing another company for this product resets the availabilities and loads them
 * again.
 */
import { Component, Injectable, computed, effect, inject, input, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslationService } from '@frame/language';
import { injectQuery } from '@frame/navigation';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { LoadingPage, loadWithPage, PageLoads } from '@tovira/time';
import {
  LoadAvailabilities,
  LoadVaqComponentCompanies,
  ResetAvailabilities,
  selectVaqContextError,
  SetAvailabilityFilters,
  VaqCompanyRowComponent,
  VaqCompanySelected,
  type VaqAvailability,
} from '@tovira/time/vaq';
import {
  DateRangePipe,
  FormOpener,
  PlaDatePipe,
  PlaSharedModule,
  SelectorMode,
  type AppBarAction,
  type FilterBarConfig,
  type FilterValues,
} from '@tovira/ui';
import { map } from 'rxjs';
import { selectIsSchedContextMissing } from '../core/schedule.selectors';
import * as Selectors from './availability.selectors';

/**
 * Connects the filter bar with the store: `currentValues` turns the stored choice into option
 * values, and `save` turns the chosen option back into a boolean.
 */
@Injectable({ providedIn: 'root' })
export class VaqAvailabilityDisplayRangeFilter implements FilterBarConfig {
  private readonly store = inject(Store);
  private readonly showExpired$ = this.store.select(Selectors.selectAvailabilityShowExpired);

  readonly filters = [
    {
      name: 'showExpired',
      label: { translationKey: 'vaq.sched.mobile.page.availability.filter.displayRange' },
      type: SelectorMode.SINGLE_SELECT,
      clearable: true,
      options: [
        {
          value: 'true',
          label: { translationKey: 'vaq.sched.mobile.page.availability.filter.displayRange.expiredDatesIncluded' },
        },
        {
          value: 'false',
          label: { translationKey: 'vaq.sched.mobile.page.availability.filter.displayRange.expiredDatesExcluded' },
        },
      ],
    },
  ];
  /**
   * The bar works with lists of strings, so true becomes `['true']` and false becomes `['false']`.
   * Undefined means that nothing has been chosen and becomes an empty list.
   */
  readonly currentValues = {
    showExpired: { fromObservable: this.showExpired$.pipe(map(show => (show === undefined ? [] : [String(show)]))) },
  };

  save({ showExpired }: FilterValues): void {
    // A cleared filter dispatches an object without `showExpired`, which keeps "nothing chosen"
    // apart from a chosen false.
    this.store.dispatch(SetAvailabilityFilters(showExpired?.length ? { showExpired: showExpired[0] === 'true' } : {}));
  }
}

/**
 * Shows the list itself, or a message in its place when availabilities aren't enabled. It reads
 * the list from the store and gets only `isEnabled` from its parent.
 */
@Component({
  selector: 'vaq-availability-date-ranges',
  imports: [PlaSharedModule],
  template: `
    @if (isEnabled()) {
      <pla-section-heading [label]="'vaq.sched.mobile.page.availability.dateRanges' | translate" [actions]="actions" />
      <div class="pla-surface pla-divided" [attr.role]="availabilities()?.length ? 'list' : null">
        @for (availability of availabilities(); track availability.id) {
          <zuv-list-item (zuvListItemClicked)="editDateRange(availability.id)">
            <p class="zuv-line-primary">{{ getDateRange(availability) }}</p>
            <p class="zuv-line-tertiary">{{ availability.name }}</p>
            <zuv-icon slot="right" name="menu-caret-right" flipRtl />
          </zuv-list-item>
        } @empty {
          <pla-list-placeholder icon="calendar-outline">{{
            'vaq.sched.mobile.page.availability.empty' | translate
          }}</pla-list-placeholder>
        }
      </div>
    } @else {
      <p class="pla-surface pla-padded">{{ 'vaq.sched.domain.employee.error.availabilityNotEnabled' | translate }}</p>
    }
  `,
})
export class VaqAvailabilityDateRangesComponent {
  private readonly translation = inject(TranslationService);
  private readonly dates = inject(PlaDatePipe);
  private readonly ranges = inject(DateRangePipe);
  private readonly forms = inject(FormOpener);

  readonly isEnabled = input(true);

  protected readonly availabilities = inject(Store).selectSignal(Selectors.selectAvailabilityList);
  protected readonly actions: AppBarAction[] = [
    {
      label: { translationKey: 'vaq.sched.controls.form.action.add' },
      isPrimary: true,
      handler: () => this.addDateRange(),
    },
  ];

  /**
   * Without an id the form starts with an empty availability.
   */
  addDateRange(): void {
    this.editDateRange();
  }

  editDateRange(id?: string): void {
    // The dynamic import keeps the form's code out of the page and loads it when a form is first
    // opened.
    const load = () => import('./availability-form.component').then(file => file.VaqAvailabilityFormComponent);
    void this.forms.open(load, id ? () => ({ id }) : {});
  }

  /**
   * Either date may be missing. With both the range is formatted, with neither the text says
   * "always", and with one the text is "from" or "until" that date. The spec's Winter has only a
   * start, so it gets the "from" text.
   */
  getDateRange({ validFrom, validTo }: VaqAvailability): string {
    if (validFrom && validTo) return this.ranges.transform([validFrom, validTo]);
    if (!validFrom && !validTo) return this.translation.instant('vaq.sched.mobile.page.availability.always');
    const key = validFrom ? 'vaq.sched.mobile.page.availability.from' : 'vaq.sched.mobile.page.availability.until';
    return this.translation.instant(key, { date: this.dates.transform(validFrom ?? validTo) });
  }
}

/** When the user can work. */
@Component({
  selector: 'vaq-availability-page',
  imports: [PlaSharedModule, VaqAvailabilityDateRangesComponent, VaqCompanyRowComponent],
  providers: [PageLoads],
  template: `
    <ion-header>
      <pla-app-bar defaultHref="/home" [pageTitle]="'mobile.menu.availability' | translate" />
      <vaq-company-row product="sched" />
    </ion-header>
    <ion-content>
      <pla-infinite-list
        lblEmptyToken="vaq.sched.domain.employee.error.availabilityNotEnabled"
        [wrapInCard]="false"
        [items]="config() && !!list()"
        [loading]="isLoading()"
        [error]="error()"
        (refreshData)="loads.reload()">
        @if (isEnabled()) {
          <pla-filter-bar [filterGroup]="filter" />
        }
        <vaq-availability-date-ranges [isEnabled]="isEnabled()" />
      </pla-infinite-list>
    </ion-content>
  `,
})
export class VaqAvailabilityPage extends LoadingPage {
  private readonly store = inject(Store);
  private readonly linkedFilter = injectQuery('showExpired');
  private readonly showExpired = this.store.selectSignal(Selectors.selectAvailabilityShowExpired);
  private readonly isContextMissing = this.store.selectSignal(selectIsSchedContextMissing);
  private readonly isListLoading = this.store.selectSignal(Selectors.selectAvailabilitiesLoading);
  /**
   * The order matters: `error` shows the first one that is set, so an error of the context hides
   * those of the two loads.
   */
  private readonly errors = [
    selectVaqContextError,
    Selectors.selectAvailabilitiesError,
    Selectors.selectAvailabilityConfigurationError,
  ].map(selector => this.store.selectSignal(selector));

  protected readonly filter = inject(VaqAvailabilityDisplayRangeFilter);
  protected readonly config = this.store.selectSignal(Selectors.getSchedAvailabilityConfiguration);
  /**
   * Counts as enabled until the configuration says otherwise, so the message that availabilities
   * aren't enabled doesn't appear while it's still loading.
   */
  protected readonly isEnabled = computed(() => this.config()?.availabilityEnabled !== false);
  protected readonly list = this.store.selectSignal(Selectors.selectAvailabilityList);
  protected readonly error = computed(() => this.errors.map(error => error()).find(Boolean));
  /**
   * A missing context or an error ends the loading state even though the configuration may still
   * be absent. Otherwise the page would go on loading and hide the reason.
   */
  protected readonly isLoading = computed(
    () => !this.isContextMissing() && !this.error() && (this.isListLoading() || !this.config()),
  );

  constructor() {
    super();
    // Takes the filter from the address to the store. Reading the store inside `untracked` is
    // essential: if this effect also ran on changes of the store, a newly chosen "true" would meet
    // the old address and be reset to false.
    effect(() => {
      const showExpired = this.linkedFilter() === 'true';
      untracked(() => {
        // `!!` treats undefined like false, so an address without the parameter doesn't dispatch
        // anything for a filter that was never set.
        if (showExpired !== !!this.showExpired()) this.store.dispatch(SetAvailabilityFilters({ showExpired }));
      });
    });
    // Takes the filter from the store to the address, and runs after the effect above so that a
    // link with `showExpired=true` fills the store before the two are compared. In the other
    // order, an unset store would clear the link's parameter.
    effect(() => {
      // False and undefined both become null, so only "true" is ever written into the address.
      const filter = this.showExpired() ? 'true' : null;
      untracked(() => {
        // The comparison ends the circle between the two effects: once both sides agree, neither
        // writes again.
        if (filter !== this.linkedFilter()) this.linkedFilter.set(filter);
      });
    });
    loadWithPage(() => {
      this.store.dispatch(LoadVaqComponentCompanies({ sourceProduct: 'sched' }));
      this.store.dispatch(LoadAvailabilities());
    });
    // The selection is a global action, so choices made for other products arrive here too and
    // must be ignored.
    inject(Actions)
      .pipe(ofType(VaqCompanySelected), takeUntilDestroyed())
      .subscribe(({ payload }) => {
        if (payload.product !== 'sched') return;
        // The reset has to precede the load, as it could otherwise undo what the load has just put
        // into the store.
        this.store.dispatch(ResetAvailabilities());
        this.store.dispatch(LoadAvailabilities());
      });
  }
}
