/*
 * Binds one list of feature samples to an index page and to the child page that shows a chosen
 * sample, so both work from the same entries.
 */
import { Component } from '@angular/core';
import { SampleIndexComponent, SampleOutletComponent, type Sample } from '../samples';
import { HighRiskPlaygroundPage } from './high-risk-playground.page';
import { LocationRequiredPlaygroundPage } from './location-required-playground.page';

/**
 * The geolocation entry names its page with a string where the others give a class, so this module
 * doesn't import that page. The compiler can't tie the string to the class, so a rename has to be
 * made in both places.
 */
const SAMPLES: Sample[] = [
  {
    page: 'location-required',
    icon: 'location-sharp',
    title: 'Location required',
    description: 'What a feature shows until it has the position',
    shows: LocationRequiredPlaygroundPage,
  },
  {
    page: 'geolocation-usage',
    icon: 'flag',
    title: 'Geolocation usage',
    description: 'The ask for the permission, and the position',
    shows: 'GeolocationUsagePlaygroundPage',
  },
  {
    page: 'high-risk',
    icon: 'lock',
    title: 'High-risk features',
    description: 'After how long the user is asked who they are',
    shows: HighRiskPlaygroundPage,
  },
];

/**
 * The childPage string has to follow the name of the child page class below.
 */
@Component({
  selector: 'pla-features-playground-page',
  imports: [SampleIndexComponent],
  host: { class: 'no-auth-page' },
  template: `
    <pla-sample-index
      pageTitle="Features Playground"
      heading="Features & Services"
      childPage="FeaturesPlaygroundChildPage"
      [samples]="samples"
      >Services that users only meet inside real features.</pla-sample-index
    >
  `,
})
export class FeaturesPlaygroundPage {
  protected readonly samples = SAMPLES;
}

@Component({
  selector: 'pla-features-playground-child-page',
  imports: [SampleOutletComponent],
  host: { class: 'no-auth-page' },
  template: '<pla-sample-outlet [samples]="samples" />',
})
export class FeaturesPlaygroundChildPage {
  protected readonly samples = SAMPLES;
}
