import { createAction } from '@ngrx/store';

/** Every section of the hub loads its data again. */
export const RefreshPayHub = createAction('[Pay Hub] Refresh');
/** The refresh has ended, even if it has failed. */
export const PayHubRefreshed = createAction('[Pay Hub] Refreshed');
