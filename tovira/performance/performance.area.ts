import { makeEnvironmentProviders } from '@angular/core';
import { pageRoutes } from '@frame/navigation';
import { checkinsPages } from './checkins/checkins.routes';
import { feedbackPages } from './feedback/feedback.routes';
import { provideTalentStore } from './talent/store/provide-talent-store';
import { talentPages } from './talent/talent.routes';

export const routes = pageRoutes({
  ...checkinsPages,
  ...feedbackPages,
  ...talentPages,
});

export const provideArea = () => makeEnvironmentProviders([provideTalentStore()]);
