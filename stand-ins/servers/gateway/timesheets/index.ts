import type { MakeGatewayArea } from '../area';
import { ptmTeamTimesheetsArea, ptmTimesheetsArea } from './ptm-timesheets';

export const timesheetsAreas: MakeGatewayArea[] = [ptmTimesheetsArea, ptmTeamTimesheetsArea];
