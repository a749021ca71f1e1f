import { computed, inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { selectCoordinates } from '../../geolocation/geolocation.feature';
import type { VaqLaborMetricMap } from '../../vaq/labor-metrics/labor-metrics-api';
import { selectCurrentTaPersonaId } from '../../vaq/personas/vaq-personas.slice';
import type { VaqNewPunch, VaqPunchButton } from './vaq-time-clock-api';
import { CreateVaqPunch, selectVaqPunchNeedsPosition, selectVaqTimeClockState } from './vaq-time-clock.slice';

/** Sends the user's punches. The position goes along only where a geofence asks for it. */
export function injectPunching() {
  const store = inject(Store);
  const personaId = store.selectSignal(selectCurrentTaPersonaId);
  const coordinates = store.selectSignal(selectCoordinates);
  const needsPosition = store.selectSignal(selectVaqPunchNeedsPosition);
  const state = store.selectSignal(selectVaqTimeClockState);

  function send(type: VaqNewPunch['type'], lmMap: VaqLaborMetricMap): void {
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
    store.dispatch(CreateVaqPunch({ personaId: personaId()!, punch }));
  }

  return {
    isBusy: computed(() => state().sending || !personaId()),
    performPunch: ({ code }: Pick<VaqPunchButton, 'code'>) => send(code, {}),
    performTransfer: (lmMap: VaqLaborMetricMap) => send('TRANSFER', lmMap),
  };
}
