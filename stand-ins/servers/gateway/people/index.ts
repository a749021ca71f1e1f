import type { MakeGatewayArea } from '../area';
import { contactsArea } from './contacts';
import { employeesArea } from './employees';
import { employmentArea } from './employment';
import { personalArea } from './personal';

export const peopleAreas: MakeGatewayArea[] = [employeesArea, employmentArea, contactsArea, personalArea];
