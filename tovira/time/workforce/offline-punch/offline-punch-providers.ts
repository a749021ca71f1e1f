/*
 * Pairs a provider id with its modal, for loading on demand.
 */
import { PZR_OFFLINE_PUNCH } from './offline-punch.service';
import { PzrOfflinePunchModal } from './pzr-offline-punch.modal';

export const offlinePunchProviders = {
  PZR: { providerId: PZR_OFFLINE_PUNCH, modalComponent: PzrOfflinePunchModal },
};
