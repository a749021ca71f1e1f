/*
 * Maps the tax pages to their components, each imported only when its page is first opened.
 */
import type { PageScreens } from '@frame/navigation';
import type { payPages } from '../pay.pages';
/**
 * One component serves both countries, so the two page entries below share this object. A change
 * here affects both.
 */
const withholdingForms = {
  loadComponent: () => import('./withholding-forms.page').then(file => file.WithholdingFormsPage),
};

export const taxPages: PageScreens<typeof payPages> = {
  TaxHubPage: { loadComponent: () => import('./tax-hub.page').then(file => file.TaxHubPage) },
  // Canada's page has the same route.
  YearEndFormsPageUSA: { loadComponent: () => import('./year-end-forms.page').then(file => file.YearEndFormsPage) },
  WithholdingFormsUSAPage: withholdingForms,
  WithholdingFormsCanadaPage: withholdingForms,
  WithholdingFormsDetailsPage: {
    loadComponent: () => import('./withholding-forms-details.page').then(file => file.WithholdingFormsDetailsPage),
  },
};
