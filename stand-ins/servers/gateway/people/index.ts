/*
 * Gathers the area makers of this folder in one array; each entry is still a function, which must
 * be called with its tools, such as the inbox, before it yields an area with routes.
 */
import type { MakeGatewayArea } from '../area';
import { contactsArea } from './contacts';
import { continuityArea } from './continuity';
import { documentsArea } from './documents';
import { employeesArea } from './employees';
import { employmentArea } from './employment';
import { licensesArea } from './licenses';
import { opportunitiesArea } from './opportunities';
import { personalArea } from './personal';
import { tasksArea } from './tasks';
import { terminationArea } from './termination';

export const peopleAreas: MakeGatewayArea[] = [
  employeesArea,
  employmentArea,
  contactsArea,
  personalArea,
  continuityArea,
  documentsArea,
  licensesArea,
  opportunitiesArea,
  tasksArea,
  terminationArea,
];
