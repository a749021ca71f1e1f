import type { MakeGatewayArea } from '../area';
import { actionItemsArea } from './action-items';
import { checkinsArea } from './checkins';
import { feedbackArea } from './feedback';
import { personSearchArea } from './person-search';

export const performanceAreas: MakeGatewayArea[] = [actionItemsArea, checkinsArea, personSearchArea, feedbackArea];
