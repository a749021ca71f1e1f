/*
 * Lists the account pages as routes and supplies the texts they use. Each page's code is imported
 * when its route is first opened, so listing a page here doesn't load it. `data` holds the
 * settings for a route, and a page without `isPublic` or `FOR_ALL_PRODUCTS` simply lacks them.
 */
import { makeEnvironmentProviders } from '@angular/core';
import type { Routes } from '@angular/router';
import { provideTexts } from '@tovira/ui/area-kit';
import { FOR_ALL_PRODUCTS } from '../root/any-product.guard';
import texts from './texts.en.json';

export const routes: Routes = [
  {
    path: 'change-password',
    data: { pageId: 'ChangePasswordPage' },
    loadComponent: () => import('./change-password.page').then(({ ChangePasswordPage }) => ChangePasswordPage),
  },
  {
    path: 'reset-settings',
    data: { ...FOR_ALL_PRODUCTS, pageId: 'ResetSettingsPage' },
    loadComponent: () => import('./reset-settings.page').then(({ ResetSettingsPage }) => ResetSettingsPage),
  },
  {
    path: 'support',
    data: { pageId: 'SupportPage', isPublic: true },
    loadComponent: () => import('./support.page').then(({ SupportPage }) => SupportPage),
  },
  {
    path: 'terms-and-privacy',
    data: { pageId: 'TermsAndPrivacyPage', isPublic: true },
    loadComponent: () => import('./terms-and-privacy.page').then(({ TermsAndPrivacyPage }) => TermsAndPrivacyPage),
  },
];

/**
 * Angular accepts these providers for a route or the whole application, but not in a component.
 */
export const provideArea = () => makeEnvironmentProviders([provideTexts(texts)]);
