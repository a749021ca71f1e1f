/*
 * Renders one made-up person twice, with and without a photo, to compare the two looks of the
 * avatar. The heading above each record depends on its photoUrl.
 */
import { Component } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { SAMPLE_HOST, SampleFrameComponent } from '../samples';
import { TEST_PERSON } from './sample-data';

@Component({
  selector: 'pla-person-records-page',
  imports: [PlaSharedModule, SampleFrameComponent],
  host: SAMPLE_HOST,
  template: `
    <pla-sample-frame pageTitle="Person Records">
      @for (person of people; track $index) {
        <pla-section-heading [label]="person.photoUrl ? 'With a photo' : 'Without a photo'" />
        <div class="pla-surface pla-divided">
          <zuv-list-item tabindex="-1">
            <pla-person-avatar slot="left" aria-hidden="true" [src]="person.photoUrl" [initials]="person.initials" />
            <p class="zuv-line-primary">{{ person.fullName }}</p>
            <p class="zuv-line-tertiary">{{ person.jobTitle }}</p>
          </zuv-list-item>
          <pla-detail inline label="Direct reports">{{ person.directReports }}</pla-detail>
        </div>
      }
    </pla-sample-frame>
  `,
})
export class PersonRecordsPlaygroundPage {
  /**
   * The override must follow the spread, or the original picture would win. Copying also leaves
   * TEST_PERSON, which the progress page uses too, unchanged. Both records share an id, so the
   * template tracks them by index.
   */
  protected readonly people = [TEST_PERSON, { ...TEST_PERSON, photoUrl: '' }];
}
