/*
 * Shows the personal data of the person given by the route, under an app bar whose default way
 * back is that person's hub.
 */
import { Component } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { hubHrefOf, injectPersonId } from '../page-route';
import { PersonalInfoComponent } from './personal-info.component';

@Component({
  selector: 'pla-personal-page',
  imports: [PersonalInfoComponent, PlaSharedModule],
  template: `
    <ion-header
      ><pla-app-bar
        [defaultHref]="hubHref()"
        [employeeId]="id()"
        [pageTitle]="'mobile.person.personalInfo' | translate"
    /></ion-header>
    <ion-content><pla-personal-info [id]="id()" /></ion-content>
  `,
})
export class PersonalPage {
  /**
   * Must stay above `hubHref`, which takes it as an argument.
   */
  protected readonly id = injectPersonId();
  protected readonly hubHref = hubHrefOf(this.id);
}
