/*
 * Puts the pta and vaq areas for schedules, swaps, change requests and availability into one list,
 * so that they can be taken up together.
 */
import type { MakeGatewayArea } from '../area';
import { ptaSchedulesArea } from './pta-schedules';
import { ptaShiftSwapsArea } from './pta-shift-swaps';
import { vaqAvailabilityArea } from './vaq-availability';
import { vaqChangeRequestsArea } from './vaq-change-requests';
import { vaqSchedulesArea } from './vaq-schedules';

export const schedulesAreas: MakeGatewayArea[] = [
  ptaSchedulesArea,
  ptaShiftSwapsArea,
  vaqSchedulesArea,
  vaqChangeRequestsArea,
  vaqAvailabilityArea,
];
