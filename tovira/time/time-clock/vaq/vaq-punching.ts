import { computed, inject } from '@angular/core';
import { isCurrent } from '@frame/state/loadable';
import { Store } from '@ngrx/store';
import { selectCoordinates } from '../../geolocation/geolocation.slice';
import type { VaqLaborMetricMap } from '../../vaq/labor-metrics/labor-metrics-api';
import { selectCurrentTaPersonaId } from '../../vaq/personas/vaq-personas.slice';
import type { VaqNewPunch, VaqPunchButton } from './vaq-time-clock-api';
import { CreateVaqPunch, selectVaqPunchNeedsPosition, selectVaqTimeClockState } from './vaq-time-clock.slice';

/** Sends the user's punches, with the position only if a geofence needs it. */
export function injectPunching() {
  const store = inject(Store);
  const personaId = store.selectSignal(selectCurrentTaPersonaId);
  const coordinates = store.selectSignal(selectCoordinates);
  const needsPosition = store.selectSignal(selectVaqPunchNeedsPosition);
  const state = store.selectSignal(selectVaqTimeClockState);

  function punchOf(type: VaqNewPunch['type'], lmMap: VaqLaborMetricMap) {
    const { latitude, longitude } = needsPosition() ? coordinates() : { latitude: null, longitude: null };
    const punch = {
      timestamp: new Date().toISOString(),
      type,
      timeZone: null,
      timestampUser: null,
      manuallyCreated: false,
      deleted: false,
      latitude,
      longitude,
      lmMap,
    };
    return CreateVaqPunch({ personaId: personaId()!, punch });
  }

  return {
    /** Which buttons there are depends on the last punch, so they must be up to date. */
    mayPunch: computed(() => !state().sending && !!personaId() && isCurrent(state().data)),
    performPunch: ({ code }: Pick<VaqPunchButton, 'code'>) => store.dispatch(punchOf(code, {})),
    /** The action that a form sends. */
    transferTo: (lmMap: VaqLaborMetricMap) => punchOf('TRANSFER', lmMap),
  };
}
