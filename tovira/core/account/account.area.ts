import { makeEnvironmentProviders } from '@angular/core';
import type { Routes } from '@angular/router';

export const routes: Routes = [
  {
    path: 'change-password',
    data: { pageId: 'ChangePasswordPage' },
    loadComponent: () => import('./change-password.page').then(({ ChangePasswordPage }) => ChangePasswordPage),
  },
  {
    path: 'reset-settings',
    data: { pageId: 'ResetSettingsPage' },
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

/** Its screens need nothing that the app does not have from the start. */
export const provideArea = () => makeEnvironmentProviders([]);
