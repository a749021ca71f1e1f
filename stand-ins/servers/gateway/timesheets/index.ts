/*
 * Gathers the timesheet areas of pta, ptm and vaq in one list, as factories not called here.
 */
import type { MakeGatewayArea } from '../area';
import { ptaTimesheetsArea } from './pta-timesheets';
import { ptmTeamTimesheetsArea, ptmTimesheetsArea } from './ptm-timesheets';
import { vaqTimesheetsArea } from './vaq-timesheets';

export const timesheetsAreas: MakeGatewayArea[] = [
  ptaTimesheetsArea,
  ptmTimesheetsArea,
  ptmTeamTimesheetsArea,
  vaqTimesheetsArea,
];
