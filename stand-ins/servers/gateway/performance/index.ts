import type { MakeGatewayArea } from '../area';
import { feedbackArea } from './feedback';
import { personSearchArea } from './person-search';

export const performanceAreas: MakeGatewayArea[] = [personSearchArea, feedbackArea];
