import type { MakeGatewayArea } from '../area';
import { employeesArea } from './employees';
import { employmentArea } from './employment';

export const peopleAreas: MakeGatewayArea[] = [employeesArea, employmentArea];
