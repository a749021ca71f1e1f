import { makeEnvironmentProviders } from '@angular/core';
import { pageRoutes } from '@frame/navigation';
import { providePayStore } from './store/provide-pay-store';

export const routes = pageRoutes({});

export const provideArea = () => makeEnvironmentProviders([providePayStore()]);
