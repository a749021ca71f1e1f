import type { MakeGatewayArea } from '../area';
import { insightsArea } from './insights';
import { newsArea } from './news';
import { permissionsArea } from './permissions';
import { teamNewsArea } from './team-news';

export const communicationAreas: MakeGatewayArea[] = [insightsArea, newsArea, teamNewsArea, permissionsArea];
