import type { MakeGatewayArea } from '../area';
import { statementsArea } from './statements';

export const payAreas: MakeGatewayArea[] = [statementsArea];
