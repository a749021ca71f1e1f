import { makeEnvironmentProviders } from '@angular/core';
import { pageRoutes } from '@frame/navigation';
import { providePta } from './pta/provide-pta';
import { providePtm } from './ptm/provide-ptm';
import { provideVaq } from './vaq/provide-vaq';

export const routes = pageRoutes({});

export const provideArea = () => makeEnvironmentProviders([providePta(), providePtm(), provideVaq()]);
