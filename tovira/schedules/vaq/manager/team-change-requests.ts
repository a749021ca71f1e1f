/*
 * Bundles the store signals about change requests with a function that opens their list, so that a
 * component can use both without selecting the state itself.
 */
import { computed, inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { selectCurrentSchedPersonaId } from '@tovira/time/vaq';
import { FormOpener } from '@tovira/ui';
import { selectChangeRequests, selectRequestApprovalsLoading, waitsFor } from '../requests/change-requests';
import { selectManagedTeamManagerships, selectTeamConfig, selectTeamTimeZone } from './team-schedule.selectors';

/** A manager's change requests: whether any are waiting for them, and how to open the list. */
export function injectTeamChangeRequests() {
  // `inject` needs an injection context, so call this from a field initialiser or a constructor,
  // as the schedule header does.
  const store = inject(Store);
  const forms = inject(FormOpener);
  const requests = store.selectSignal(selectChangeRequests);
  const personaId = store.selectSignal(selectCurrentSchedPersonaId);
  const managerships = store.selectSignal(selectManagedTeamManagerships);
  const config = store.selectSignal(selectTeamConfig);
  const timeZone = store.selectSignal(selectTeamTimeZone);
  return {
    areLoading: store.selectSignal(selectRequestApprovalsLoading),
    areWaiting: computed(() => requests().some(request => waitsFor(request, personaId(), managerships()))),
    // The three signals are read when the list is opened, so the form receives plain values of
    // that moment and not the signals.
    open: () =>
      forms.open(() => import('../requests/change-requests.component').then(file => file.VaqChangeRequestsComponent), {
        teamManagerships: managerships(),
        isManagerApprovalRequired: config()?.managerApprovalRequiredForShiftSwapEnabled,
        timezone: timeZone(),
      }),
  };
}
