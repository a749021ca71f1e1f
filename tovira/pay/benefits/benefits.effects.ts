/*
 * Turns page visits and company choices into benefit requests, and their answers into store
 * actions. Opening the list or a details page, or choosing a company, dispatches a load action;
 * the matching `loadOn` effect calls `BenefitsService` and reports the outcome to the reducers. A
 * company that can't be found and isn't one of the user's takes a separate path, which ends on the
 * home page with a toast.
 */
import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { ToastType } from '@frame/contracts';
import { FeatureFlagsService } from '@frame/feature-flags';
import { isNotFound } from '@frame/http/problem-detail';
import { NavigationDataService, navigatedToPage } from '@frame/navigation';
import { injectLoadOn } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { selectAllCompanies } from '@tovira/core/people';
import {
  OptionSelectorService,
  SelectorActionRole,
  SelectorMode,
  type SelectorOption,
} from '@tovira/ui/option-selector';
import { ToastService } from '@tovira/ui/overlays/toast.service';
import { filter, map, switchMap, take, tap } from 'rxjs';
import { BenefitsService } from './benefits.service';
import * as Benefits from './benefits.slice';

/**
 * Has no `providedIn`; `provideBenefits` registers it through `provideEffects`.
 */
@Injectable()
export class BenefitsEffects {
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly service = inject(BenefitsService);
  private readonly flags = inject(FeatureFlagsService);
  private readonly navigation = inject(NavigationDataService);
  private readonly router = inject(Router);
  private readonly selector = inject(OptionSelectorService);
  private readonly toasts = inject(ToastService);
  private readonly loadOn = injectLoadOn();
  /**
   * Held as signals, the companies and the current choice can be read at the moment a request
   * fails or the selector opens, without a subscription.
   */
  private readonly companies = this.store.selectSignal(selectAllCompanies);
  private readonly companyId = this.store.selectSignal(Benefits.getBenefitsCompanyId);

  /** A user who may only enroll has no list to load. */
  readonly loadBenefitsOnBenefitsListPage$ = createEffect(() =>
    this.actions.pipe(
      navigatedToPage('BenefitsPage'),
      switchMap(() => this.flags.isOn('CORE_MYSELF_CURRENT_BENEFITS_VIEW').pipe(filter(Boolean), take(1))),
      map(() => Benefits.LoadBenefitsSummaries()),
    ),
  );

  readonly loadBenefitsSummaries$ = this.loadOn(
    Benefits.LoadBenefitsSummaries,
    () => this.service.getSummaries(),
    summaries => Benefits.LoadBenefitsSummariesSuccess({ summaries }),
    error => Benefits.LoadBenefitsFail({ error }),
  );

  /**
   * Takes the company from the route, so a link straight to a details page works without a visit
   * to the list.
   */
  readonly loadCompanyBenefitsDetailsOnBenefitsDetailsPage$ = createEffect(() =>
    this.actions.pipe(
      navigatedToPage('BenefitDetailsPage'),
      map(({ params }) => Benefits.LoadCompanyBenefits({ companyId: String(params['companyId']) })),
    ),
  );

  /**
   * The reducer stores the choice on the same action; this effect only adds the request, even when
   * a summary of that company is already held.
   */
  readonly loadChosenCompany$ = createEffect(() =>
    this.actions.pipe(
      ofType(Benefits.BenefitsCompanyChosen),
      map(({ companyId }) => Benefits.LoadCompanyBenefits({ companyId })),
    ),
  );

  /**
   * Only a "not found" for a company outside the user's own list counts as a wrong link. With
   * companies A and B, a 404 for C gives `BenefitsCompanyNotFound`, while a 404 for A is an
   * ordinary failure that the page can show.
   */
  readonly loadCompanyBenefitsDetails$ = this.loadOn(
    Benefits.LoadCompanyBenefits,
    ({ companyId }) => this.service.getCompanyBenefits(companyId),
    summary => Benefits.LoadCompanyBenefitsSuccess({ summary }),
    (error, { companyId }) =>
      isNotFound(error) && !this.companies().some(({ id }) => id === companyId)
        ? Benefits.BenefitsCompanyNotFound({ companyId })
        : Benefits.LoadBenefitsFail({ error }),
  );

  /** The page was opened by a link to a company that doesn't employ the user. */
  readonly redirectToDefaultPage$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(Benefits.BenefitsCompanyNotFound),
        filter(({ companyId }) => this.isOpen(companyId)),
        tap(() => {
          // Replaces the history entry of the refused link; otherwise Back would open it again and
          // lead straight back here.
          this.navigation.setRootPage('HomePage', { replaceUrl: true });
          this.toasts.showToastLocalized({ translationKey: 'mobile.http.noPermission', type: ToastType.Danger });
        }),
      ),
    { dispatch: false },
  );

  readonly showCompanySelector$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(Benefits.ShowBenefitsCompanySelector),
        tap(() => this.offerCompanies()),
      ),
    { dispatch: false },
  );

  /** Whether the user is still on a details page of this company, and not about to leave it. */
  private isOpen(companyId: string): boolean {
    // During a navigation `router.url` can still be the previous address, so the target comes
    // first. That covers an answer that arrives while the page is opening, and spares a user who
    // is already on the way elsewhere.
    const url = this.router.currentNavigation()?.extractedUrl.toString() ?? this.router.url;
    // The closing slash keeps company 12 from matching `/benefits/123/`, and the encoding matches
    // the id as it is written in the address.
    return url.startsWith(`/benefits/${encodeURIComponent(companyId)}/`);
  }

  private offerCompanies(): void {
    this.selector.show({
      mode: SelectorMode.SINGLE_SELECT,
      title: { translationKey: 'mobile.pay.benefits.companySelector' },
      options: this.companies().map(({ id, name }) => ({ value: id, label: { value: name } })),
      selectedValues: [this.companyId()],
      actions: [
        { label: { translationKey: 'pellora.Cancel' }, role: SelectorActionRole.Cancel },
        {
          label: { translationKey: 'pellora.Done' },
          // In single-select mode the choice is the first entry of the array.
          handler: ([{ value }]: SelectorOption<string>[]) =>
            this.store.dispatch(Benefits.BenefitsCompanyChosen({ companyId: value })),
        },
      ],
    });
  }
}
