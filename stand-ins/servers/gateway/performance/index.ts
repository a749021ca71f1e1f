/*
 * Collects the functions that make the performance areas into one list; importing it calls none of
 * them.
 */
import type { MakeGatewayArea } from '../area';
import { actionItemsArea } from './action-items';
import { checkinsArea } from './checkins';
import { feedbackArea } from './feedback';
import { personSearchArea } from './person-search';
import { talentArea } from './talent';

export const performanceAreas: MakeGatewayArea[] = [
  actionItemsArea,
  checkinsArea,
  personSearchArea,
  feedbackArea,
  talentArea,
];
