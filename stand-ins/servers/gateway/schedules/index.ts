import type { MakeGatewayArea } from '../area';
import { vaqAvailabilityArea } from './vaq-availability';
import { vaqChangeRequestsArea } from './vaq-change-requests';
import { vaqSchedulesArea } from './vaq-schedules';

export const schedulesAreas: MakeGatewayArea[] = [vaqSchedulesArea, vaqChangeRequestsArea, vaqAvailabilityArea];
