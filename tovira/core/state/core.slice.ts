import { combineReducers, createFeature, createSelector } from '@ngrx/store';
import { permissionAsksFeature } from '../push/permission-asks';
import { pushReducer, type PushState } from '../push/push.slice';
import { appShellReducer, type AppShellState } from './app-shell.slice';
import { noUserPreference, userPreferenceReducer, type UserPreferenceState } from './user-preference.slice';

/** State of the core's own screens and of everything around the pages. Areas have their own features. */
interface CoreState {
  appShell: AppShellState;
  userPreference: UserPreferenceState;
  push: PushState;
}

export const coreFeature = createFeature({
  name: 'core',
  reducer: combineReducers<CoreState>({
    appShell: appShellReducer,
    userPreference: userPreferenceReducer,
    push: pushReducer,
  }),
});

export const { selectCoreState } = coreFeature;

export const getAppShellState = createSelector(selectCoreState, ({ appShell }) => appShell);
export const getMenuOpen = createSelector(getAppShellState, ({ menuOpen }) => menuOpen);

/** Whether a modal is open. @public */
export const getModalOpen = createSelector(getAppShellState, ({ modalOpen }) => modalOpen);
/** Whether a modal with a light background is open. @public */
export const getLightColorModalOpen = createSelector(getAppShellState, state => state.lightColorModalOpen);
/** Whether the current page has a toolbar. @public */
export const getCurrentPageHasToolbar = createSelector(getAppShellState, state => state.currentPageHasToolbar);

/** Used by screens that may run without this feature state. */
export const getUserPreferenceState = createSelector(
  selectCoreState,
  (core: Partial<CoreState> | undefined) => core?.userPreference ?? noUserPreference,
);
export const getUserPreferenceLanguages = createSelector(getUserPreferenceState, ({ languages }) => languages);

/** Why the user's preferences couldn't be loaded or saved. @public */
export const getUserPreferenceError = createSelector(getUserPreferenceState, ({ error }) => error);
/** Whether the languages to choose from have loaded. @public */
export const getUserPreferenceIsLoaded = createSelector(getUserPreferenceState, ({ isloaded }) => isloaded);
/** Whether the chosen language has been saved. @public */
export const getIsLanguagePreferenceUpdated = createSelector(
  getUserPreferenceState,
  state => state.isLanguagePreferenceUpdated,
);

export const getPushState = createSelector(selectCoreState, ({ push }) => push);
export const getPushRegistrationToken = createSelector(getPushState, ({ registrationToken }) => registrationToken);
export const getHasNotificationPermissionEnabled = createSelector(
  getPushState,
  state => state.hasNotificationPermissionEnabled,
);
export const {
  selectHasSeenHardNotificationPermissionAsk: getHasSeenHardNotificationPermissionAsk,
  selectHasSeenInboxNotificationSoftPermissionAsk: getHasSeenInboxNotificationSoftPermissionAsk,
} = permissionAsksFeature;
export const getPushNotificationError = createSelector(getPushState, ({ error }) => error);
export const getHasPushFailed = createSelector(getPushState, ({ error, hasLoadFailed }) => !!error || hasLoadFailed);
export const getPushChannels = createSelector(getPushState, ({ channels }) => channels);
export const getPushChannelsLoaded = createSelector(getPushState, ({ channelsLoaded }) => channelsLoaded);
/** Whether the user gets any notifications. */
export const getNotificationsEnabled = createSelector(getPushChannels, channels =>
  channels.some(({ enabled, subChannels }) => enabled || subChannels.some(subChannel => subChannel.enabled)),
);
/** The first channel that contains the sub-channel, or null. */
export const getRootChannelBySubChannelCode = (code: string) =>
  createSelector(
    getPushChannels,
    channels => channels.find(({ subChannels }) => subChannels.some(subChannel => subChannel.code === code)) ?? null,
  );
