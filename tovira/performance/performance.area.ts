import { makeEnvironmentProviders } from '@angular/core';
import { pageRoutes } from '@frame/navigation';
import { checkinsPages } from './checkins/checkins.routes';
import { feedbackPages } from './feedback/feedback.routes';

export const routes = pageRoutes({
  ...checkinsPages,
  ...feedbackPages,
});

export const provideArea = () => makeEnvironmentProviders([]);
