/*
 * Gathers the gateway's time routes into a single list of area factories. One area comes from
 * core-time-off; the others are grouped by the prefixes pta, ptm and vaq, each with common, time
 * clock and time-off areas.
 */
import type { MakeGatewayArea } from '../area';
import { coreTimeOffArea } from './core-time-off';
import { ptaCommonArea } from './pta-common';
import { ptaMyStaffArea, ptaTimeClockArea } from './pta-time-clock';
import { ptaTimeOffArea } from './pta-time-off';
import { ptmCommonArea } from './ptm-common';
import { ptmTimeClockArea } from './ptm-time-clock';
import { ptmTimeOffArea } from './ptm-time-off';
import { vaqCommonArea } from './vaq-common';
import { vaqTimeClockArea } from './vaq-time-clock';
import { vaqTimeOffArea } from './vaq-time-off';

/**
 * The entries are factories, not finished areas: nothing is set up until one is called. A new area
 * has to be added here to be part of the list.
 */
export const timeAreas: MakeGatewayArea[] = [
  coreTimeOffArea,

  ptaCommonArea,
  ptaMyStaffArea,
  ptaTimeClockArea,
  ptaTimeOffArea,

  ptmCommonArea,
  ptmTimeClockArea,
  ptmTimeOffArea,

  vaqCommonArea,
  vaqTimeClockArea,
  vaqTimeOffArea,
];
