import { makeEnvironmentProviders } from '@angular/core';
import { pageRoutes } from '@frame/navigation';

export const routes = pageRoutes({});

export const provideArea = () => makeEnvironmentProviders([]);
