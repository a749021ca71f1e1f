import type { TokenEntry, TokenResponse } from '@frame/contracts';
import { createActionGroup, emptyProps, props } from '@ngrx/store';
import type { UserAuthToken } from '@shell/common/client';
import type { DeviceInfo, StoredTenant } from '@shell/common/types';

/** What happens to the main product while the app runs. */
export const ToviraHandlerActions = createActionGroup({
  source: 'ToviraHandler',
  events: {
    'Handler Ready': emptyProps(),
    'Tenant Changed': props<{ tenant: StoredTenant }>(),
    'Access Token Changed': props<{ token: TokenEntry }>(),
    /** `expiresAt` is in milliseconds since the epoch. */
    'Session About to Expire': props<{ expiresAt: number }>(),
    'Lumeno Platform Resume': emptyProps(),
    'Fetching New Auth Tokens Success': props<{ response: TokenResponse }>(),
    'Fetching New Auth Tokens Failed': emptyProps(),
    'Store New Auth Tokens Failed': emptyProps(),
    'Store New Auth Tokens Success': emptyProps(),
    'Set Profile': props<{ profile: UserAuthToken }>(),
    'Set Device': props<{ device: DeviceInfo }>(),
    'Set Company Info': props<{ companyInfo: unknown }>(),
  },
});
