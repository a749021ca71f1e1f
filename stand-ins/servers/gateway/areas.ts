/*
 * Gathers the gateway's areas into one list: the single ones first, then the arrays that the
 * subfolders export, spread into the same flat list.
 */
import { accountArea } from './account';
import { appFeedbackArea } from './app-feedback';
import type { MakeGatewayArea } from './area';
import { communicationAreas } from './communication/index';
import { companyArea } from './company';
import { featureFlagsArea } from './feature-flags';
import { inboxArea } from './inbox';
import { payAreas } from './pay/index';
import { peopleAreas } from './people/index';
import { performanceAreas } from './performance/index';
import { preferencesArea } from './preferences';
import { pushArea } from './push';
import { reportingArea } from './reporting';
import { schedulesAreas } from './schedules/index';
import { structureAreas } from './structure/index';
import { timeAreas } from './time/index';
import { timesheetsAreas } from './timesheets/index';
import { userMenuArea } from './user-menu';

/**
 * Holds functions, not finished areas. Each one gets the shared `Context` when it is called, so
 * data created inside it, such as the password history of `accountArea`, is new for each call.
 */
export const AREAS: MakeGatewayArea[] = [
  accountArea,
  appFeedbackArea,
  companyArea,
  featureFlagsArea,
  inboxArea,
  preferencesArea,
  pushArea,
  reportingArea,
  userMenuArea,
  ...communicationAreas,
  ...payAreas,
  ...peopleAreas,
  ...performanceAreas,
  ...schedulesAreas,
  ...structureAreas,
  ...timeAreas,
  ...timesheetsAreas,
];
