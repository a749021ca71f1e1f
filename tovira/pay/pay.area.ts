/*
 * Joins the pay screens and their services into one area. `routes` ties page names to components
 * that are fetched on first visit, and `provideArea` gathers the texts, stores and effects those
 * screens work with. The page names come from payPages as a type only, so this import adds nothing
 * at run time. Screens are reached through dynamic imports, while the effect classes and
 * GivingPagesModule are imported directly and load together with the area.
 */
import { importProvidersFrom, makeEnvironmentProviders } from '@angular/core';
import { pageRoutes } from '@frame/navigation';
import { provideEffects } from '@ngrx/effects';
import { provideTexts } from '@tovira/ui/area-kit';
import { provideBenefits } from './benefits/provide-benefits';
import { DirectDepositEffects } from './direct-deposit/direct-deposit.effects';
import { GivingPagesModule } from './giving/giving-pages.module';
import { provideModelMyPay } from './model-my-pay/host/provide-model-my-pay';
import type { payPages } from './pay.pages';
import { RetirementEffects } from './retirement/retirement.effects';
import { PayStatementsEffects } from './statements/pay-statements.effects';
import { providePayStore } from './store/provide-pay-store';
import { taxPages } from './tax/tax.routes';
import { WithholdingFormsEffects } from './tax/withholding-forms.effects';
import texts from './texts.en.json';
import { ThirdPartyPayEffects } from './third-party-pay/third-party-pay.effects';

export * from '@tovira/ui/area-kit';

/**
 * Five names in payPages, from TaxHubPage to WithholdingFormsDetailsPage, have no entry of their
 * own here and are left to the spread taxPages. A new page needs its name in payPages as well as a
 * route.
 */
export const routes = pageRoutes<typeof payPages>({
  PayHubPage: { loadComponent: () => import('./hub/pay-hub.page').then(file => file.PayHubPage) },
  PayStatementsPage: {
    // The page is a named export, so `then` has to pick the class out of the loaded module. A
    // static import of it would pull the screen into the area's own bundle.
    loadComponent: () => import('./statements/pay-statements.page').then(file => file.PayStatementsPage),
  },
  PayStatementDetailsPage: {
    loadComponent: () => import('./statements/pay-statement-details.page').then(file => file.PayStatementDetailsPage),
  },
  BenefitsPage: { loadComponent: () => import('./benefits/benefits.page').then(file => file.BenefitsPage) },
  BenefitDetailsPage: {
    loadComponent: () => import('./benefits/benefit-details.page').then(file => file.BenefitDetailsPage),
  },
  GivingPage: { loadComponent: () => import('./giving/giving.page').then(file => file.GivingPage) },
  CampaignsPage: { loadComponent: () => import('./giving/campaigns/campaigns.page').then(file => file.CampaignsPage) },
  CampaignHistoryDetailPage: {
    loadComponent: () =>
      import('./giving/donations/campaign-history-detail.page').then(file => file.CampaignHistoryDetailPage),
  },
  ModelMyPayDetailPage: {
    loadComponent: () => import('./model-my-pay/model-my-pay-detail.page').then(file => file.ModelMyPayDetailPage),
  },
  DirectDepositListPage: {
    loadComponent: () =>
      import('./direct-deposit/lists/direct-deposit-list.page').then(file => file.DirectDepositListPage),
  },
  DirectDepositDetailPage: {
    loadComponent: () =>
      import('./direct-deposit/detail/direct-deposit-detail.page').then(file => file.DirectDepositDetailPage),
  },
  ThirdPartyPayHubPage: {
    loadComponent: () => import('./third-party-pay/third-party-pay-hub.page').then(file => file.ThirdPartyPayHubPage),
  },
  ThirdPartyPayDetailsPage: {
    loadComponent: () =>
      import('./third-party-pay/third-party-pay-details.page').then(file => file.ThirdPartyPayDetailsPage),
  },
  ...taxPages,
  RetirementHubPage: {
    loadComponent: () => import('./retirement/retirement-hub.page').then(file => file.RetirementHubPage),
  },
  RetirementDetailPage: {
    loadComponent: () => import('./retirement/retirement-detail.page').then(file => file.RetirementDetailPage),
  },
});

/**
 * Environment providers fit a route or the application, not a component. importProvidersFrom takes
 * over what GivingPagesModule provides, since an NgModule can't be listed directly. provideEffects
 * starts its classes when the injector is created, and such initialisers run in list order, so the
 * stores are named before the effects.
 */
export const provideArea = () =>
  makeEnvironmentProviders([
    provideTexts(texts),
    provideBenefits(),
    importProvidersFrom(GivingPagesModule),
    provideModelMyPay(),
    providePayStore(),
    provideEffects(WithholdingFormsEffects),
    provideEffects(PayStatementsEffects, DirectDepositEffects, ThirdPartyPayEffects, RetirementEffects),
  ]);
