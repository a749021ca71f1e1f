import { makeEnvironmentProviders } from '@angular/core';
import { pageRoutes } from '@frame/navigation';
import { feedbackPages } from './feedback/feedback.routes';

export const routes = pageRoutes({
  ...feedbackPages,
});

export const provideArea = () => makeEnvironmentProviders([]);
