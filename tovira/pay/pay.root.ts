import { makeEnvironmentProviders } from '@angular/core';
import { provideSearchableService } from '@frame/navigation';
import { BenefitsService } from './benefits/benefits.service';

/** What runs from the app's start. It counts toward the first screen: no screens, Apollo or moment. */
export const providePayRoot = () =>
  makeEnvironmentProviders([provideSearchableService('BenefitsService', BenefitsService)]);
