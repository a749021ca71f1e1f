export { LumenoStorageKey } from '@shell/common/storage-keys';

/** Base key of the stored state. `StateSyncService` says who writes it. */
export const syncStorageKey = 'tov.state';

/** Session storage key of the page to open after sign-in. */
export const REDIRECT_STATE_KEY = 'tov.redirectState';
