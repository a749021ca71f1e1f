import { accountArea } from './account';
import type { MakeGatewayArea } from './area';
import { companyArea } from './company';
import { featureFlagsArea } from './feature-flags';
import { feedbackArea } from './feedback';
import { inboxArea } from './inbox';
import { newsArea } from './news';
import { peopleArea } from './people';
import { preferencesArea } from './preferences';
import { pushArea } from './push';
import { reportingArea } from './reporting';

export const AREAS: MakeGatewayArea[] = [
  accountArea,
  companyArea,
  featureFlagsArea,
  feedbackArea,
  inboxArea,
  newsArea,
  peopleArea,
  preferencesArea,
  pushArea,
  reportingArea,
];
