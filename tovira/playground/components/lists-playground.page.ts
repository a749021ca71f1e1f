/*
 * Supplies the rows for the list samples and lets some of them navigate to other component
 * samples. The data is fixed and made up, and the template reads it from the protected fields.
 */
import { CUSTOM_ELEMENTS_SCHEMA, Component, inject } from '@angular/core';
import { NavigationDataService } from '@frame/navigation';
import { PlaSharedModule } from '@tovira/ui';
import { SAMPLE_HOST, SampleFrameComponent } from '../samples';
import { defineIonicElements } from './ionic-elements';
import { SQUARE_PICTURE, TAX_ROWS } from './sample-data';

@Component({
  selector: 'pla-lists-page',
  imports: [PlaSharedModule, SampleFrameComponent],
  schemas: [CUSTOM_ELEMENTS_SCHEMA],
  host: SAMPLE_HOST,
  templateUrl: './lists-playground.page.html',
})
export class ListsPlaygroundPage {
  private readonly navigation = inject(NavigationDataService);

  /**
   * Each page value must match a page key in the list of component samples, since goto passes it
   * on unchanged.
   */
  protected readonly links = [
    { name: 'Cards', page: 'cards' },
    { name: 'Chips', page: 'chips' },
  ];
  protected readonly people = [
    { name: 'Robin Example', photo: SQUARE_PICTURE, job: 'Shift Lead', status: 'Clocked in' },
    { name: 'Sam Sample', photo: SQUARE_PICTURE, job: 'Baker', status: 'On a break' },
  ];
  protected readonly icons = [
    { icon: 'calendar', name: 'Schedule' },
    { icon: 'cash-outline', name: 'Pay' },
  ];
  /**
   * Each tax row keeps its name and description and gains the same three display fields, so three
   * rows give three documents.
   */
  protected readonly documents = TAX_ROWS.map(row => ({
    ...row,
    icon: 'document',
    subtitle: 'Tax form',
    date: 'Jan 31',
  }));
  protected readonly requests = [
    { date: 'June 12', hours: '8 hours', plan: 'Vacation', status: 'Approved', dateReceived: 'May 2' },
    { date: 'July 3', hours: '4 hours', plan: 'Personal', status: 'Pending', dateReceived: 'May 9' },
  ];
  protected readonly messages = [
    {
      avatar: SQUARE_PICTURE,
      from: 'Robin Example',
      subject: 'Friday',
      message: 'Could you take my shift?',
      dateReceived: 'May 9',
    },
  ];

  constructor() {
    // Registers the bare Ionic tags before the template is rendered.
    defineIonicElements();
  }

  goto({ page }: { page: string }): void {
    // A link such as Cards opens the shared child page with page set to cards.
    this.navigation.forward('ComponentsPlaygroundChildPage', { params: { page } });
  }
}
