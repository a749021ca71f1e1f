import { withPayload } from '@frame/contracts';
import { createAction, createFeature, createReducer, createSelector, on } from '@ngrx/store';

/** The reasons why the app can't get the device's position, in the order in which the user has to resolve them. */
export const GUARD_TYPES = {
  ENABLE_LOCATION_SERVICES: 'ENABLE_LOCATION_SERVICES',
  SOFT_PERMISSION: 'SOFT_PERMISSION',
  NATIVE_PERMISSION: 'NATIVE_PERMISSION',
  HIGH_ACCURACY: 'HIGH_ACCURACY',
  POSITION_UNAVAILABLE: 'POSITION_UNAVAILABLE',
} as const;
type GuardType = keyof typeof GUARD_TYPES;

export interface LocationSettings {
  servicesOn: boolean;
  /** In the words of the browser's Permissions API. */
  permission: PermissionState;
  highAccuracy: boolean;
}

interface Coordinates {
  latitude: number;
  longitude: number;
}

/** The translation key of the feature's name. */
const forFeature = withPayload<{ forFeatureToken: string }>();

export const SetGeolocationFeature = createAction('[Geolocation] Set Feature', forFeature);
export const PresentSoftPermissionAsk = createAction('[Geolocation] Present Soft Permission Ask', forFeature);
export const EnrollmentModalClosed = createAction('[Geolocation] Enrollment Modal Closed');
export const LocationSettingsRead = createAction('[Geolocation] Settings Read', withPayload<LocationSettings>());
export const PositionReceived = createAction('[Geolocation] Position Received', withPayload<Coordinates>());
export const PositionFailed = createAction('[Geolocation] Position Failed');
export const PositionWatchEnded = createAction('[Geolocation] Position Watch Ended');

interface GeolocationState {
  forFeatureToken: string | null;
  isEnrollmentModalOpen: boolean;
  settings: LocationSettings | null;
  /** Null unless the position is being watched, so that no punch is sent with an old one. */
  position: Coordinates | null;
  positionFailed: boolean;
}

const initialState: GeolocationState = {
  forFeatureToken: null,
  isEnrollmentModalOpen: false,
  settings: null,
  position: null,
  positionFailed: false,
};

export const geolocationFeature = createFeature({
  name: 'geolocation',
  reducer: createReducer(
    initialState,
    on(SetGeolocationFeature, (state, { payload }) => ({ ...state, ...payload })),
    // Open at once and not when it is rendered: a punch waits until the prompt is closed.
    on(PresentSoftPermissionAsk, (state, { payload }) => ({ ...state, ...payload, isEnrollmentModalOpen: true })),
    on(EnrollmentModalClosed, state => ({ ...state, isEnrollmentModalOpen: false })),
    on(LocationSettingsRead, (state, { payload }) => ({ ...state, settings: payload })),
    on(PositionReceived, (state, { payload }) => ({ ...state, position: payload, positionFailed: false })),
    on(PositionFailed, state => ({ ...state, position: null, positionFailed: true })),
    on(PositionWatchEnded, state => ({ ...state, position: null, positionFailed: false })),
  ),
});

const { selectSettings, selectPosition, selectPositionFailed } = geolocationFeature;
export const { selectForFeatureToken, selectIsEnrollmentModalOpen } = geolocationFeature;

/** Both null while the position is not known. */
export const selectCoordinates = createSelector(selectPosition, position => ({
  latitude: position?.latitude ?? null,
  longitude: position?.longitude ?? null,
}));

export function unmetSetting({ servicesOn, permission, highAccuracy }: LocationSettings): GuardType | null {
  if (!servicesOn) return GUARD_TYPES.ENABLE_LOCATION_SERVICES;
  if (permission === 'prompt') return GUARD_TYPES.SOFT_PERMISSION;
  if (permission === 'denied') return GUARD_TYPES.NATIVE_PERMISSION;
  return highAccuracy ? null : GUARD_TYPES.HIGH_ACCURACY;
}

export const selectRequirementGuard = createSelector(
  selectSettings,
  selectPosition,
  selectPositionFailed,
  (settings, position, failed): GuardType | null =>
    position || !settings ? null : (unmetSetting(settings) ?? (failed ? GUARD_TYPES.POSITION_UNAVAILABLE : null)),
);

export const selectLocationLoading = createSelector(
  selectPosition,
  selectRequirementGuard,
  (position, guard) => !position && !guard,
);

/** True until the position is known, also while the device is still looking for it. */
export const selectShouldShowLocationRequired = createSelector(selectPosition, position => !position);
