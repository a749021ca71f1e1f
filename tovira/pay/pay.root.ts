import { makeEnvironmentProviders } from '@angular/core';
import { provideDynamicPages, provideSearchableService } from '@frame/navigation';
import { BenefitsService } from './benefits/benefits.service';
import { searchableTaxPages } from './tax/searchable-tax-pages';

/** What runs from the app's start. It counts toward the first screen: no screens, Apollo or moment. */
export const providePayRoot = () =>
  makeEnvironmentProviders([
    provideSearchableService('BenefitsService', BenefitsService),
    provideDynamicPages(searchableTaxPages),
  ]);
