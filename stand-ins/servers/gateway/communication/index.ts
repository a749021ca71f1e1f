import type { MakeGatewayArea } from '../area';
import { permissionsArea } from './permissions';

export const communicationAreas: MakeGatewayArea[] = [permissionsArea];
