/*
 * Gathers the makers of the communication areas in one list, so that they can be set up alike.
 */
import type { MakeGatewayArea } from '../area';
import { hrHelpArea } from './hr-help/hr-help';
import { insightsArea } from './insights';
import { newsArea } from './news';
import { permissionsArea } from './permissions';
import { teamNewsArea } from './team-news';

export const communicationAreas: MakeGatewayArea[] = [
  hrHelpArea,
  insightsArea,
  newsArea,
  teamNewsArea,
  permissionsArea,
];
