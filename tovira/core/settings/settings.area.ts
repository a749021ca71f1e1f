/*
 * Maps the pages of the settings area to components that are loaded on demand, and supplies the
 * texts and effects they work with.
 */
import { makeEnvironmentProviders } from '@angular/core';
import { pageRoutes } from '@frame/navigation';
import { provideEffects } from '@ngrx/effects';
import { provideTexts } from '@tovira/ui/area-kit';
import type { settingsPages } from '../core.pages';
import { FeedbackEffects } from '../feedback/feedback.effects';
import { FOR_ALL_PRODUCTS } from '../root/any-product.guard';
import { UserPreferenceEffects } from './user-preference.effects';

export * from '@tovira/ui/area-kit';

/**
 * Seven of the pages below share this object and so one component. Unlike the other two, they
 * carry no `FOR_ALL_PRODUCTS` data.
 */
const channelSettings = {
  loadComponent: () => import('../push/channel-settings.page').then(({ ChannelSettingsPage }) => ChannelSettingsPage),
};

export const routes = pageRoutes<typeof settingsPages>({
  SettingsPage: {
    data: FOR_ALL_PRODUCTS,
    loadComponent: () => import('./settings.page').then(({ SettingsPage }) => SettingsPage),
  },
  NotificationSettingsPage: {
    data: FOR_ALL_PRODUCTS,
    loadComponent: () =>
      import('../push/notification-settings.page').then(({ NotificationSettingsPage }) => NotificationSettingsPage),
  },
  BroadcastSettingsPage: channelSettings,
  InboxSettingsPage: channelSettings,
  InboxUpdatesPage: channelSettings,
  PaySettingsPage: channelSettings,
  PtaSettingsPage: channelSettings,
  PzrSettingsPage: channelSettings,
  WorkforceContinuitySettingsPage: channelSettings,
});

/**
 * `UserPreferenceEffects` has to be registered here for the `LoadUserPreferenceData` that the
 * settings page dispatches to load anything; without it the action would pass unanswered by this
 * area.
 */
export const provideArea = () =>
  makeEnvironmentProviders([provideTexts(), provideEffects(FeedbackEffects, UserPreferenceEffects)]);
