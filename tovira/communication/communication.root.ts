import { importProvidersFrom, makeEnvironmentProviders } from '@angular/core';
import { FeatureFlagsDataService } from '@frame/feature-flags';
import { holdsUserData } from '@frame/state';
import { provideEffects } from '@ngrx/effects';
import { Store, provideState } from '@ngrx/store';
import { pendingInboxItems } from '@tovira/core/inbox/pending-inbox-items.facade';
import { provideTabBadge } from '@tovira/core/root/tab-badges';
import { InboxPageNavigateToItemDetail } from './inbox/inbox.actions';
import { InboxEffects } from './inbox/inbox.effects';
import {
  InboxBadgeText,
  getInboxPendingList,
  getInboxPendingWFItemsById,
  getInboxPendingWFItemsCountById,
  inboxFeature,
} from './inbox/inbox.slice';
import { AppFeatureFlagsDataService } from './permissions/permission-flags';
import { WebPermissionsModule } from './permissions/web-permissions.module';

/** What runs from the app's start. It counts toward the first screen: no screens, Apollo or moment. */
export const provideCommunicationRoot = () =>
  makeEnvironmentProviders([
    provideState(inboxFeature),
    holdsUserData(inboxFeature.name),
    provideEffects(InboxEffects),
    provideTabBadge('InboxPage', injector => injector.get(Store).select(InboxBadgeText)),
    {
      provide: pendingInboxItems,
      useValue: {
        getInboxPendingList,
        getInboxPendingWFItemsById,
        getInboxPendingWFItemsCountById,
        InboxPageNavigateToItemDetail,
      },
    },
    importProvidersFrom(WebPermissionsModule),
    { provide: FeatureFlagsDataService, useClass: AppFeatureFlagsDataService },
  ]);
