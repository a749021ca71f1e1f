import { Component, computed, inject } from '@angular/core';
import { AddButtonComponent, PlaSharedModule } from '@tovira/ui';
import { follow } from '../follow';
import { injectPersonId } from '../page-route';
import { injectProfile, whenEntered } from '../records/record-page';
import { AltPhoneNumberViewComponent } from './alt-phone-number-view.component';
import { AlternatePhoneFormService } from './alternate-phone-form.service';
import { AlternatePhoneNumbersService } from './alternate-phone-numbers.service';

@Component({
  selector: 'pla-alternate-phone-numbers-page',
  imports: [AltPhoneNumberViewComponent, AddButtonComponent, PlaSharedModule],
  template: `
    <ion-header
      ><pla-app-bar
        [defaultHref]="personalHref()"
        [employeeId]="id()"
        [pageTitle]="'mobile.people.phone.alternates' | translate"
    /></ion-header>
    <ion-content>
      @if (profile.value(); as profile) {
        <pla-alt-phone-number-view
          [showAll]="true"
          [employeeId]="id()"
          [profile]="profile"
          [canEditAltPhoneNumber]="canChange()"
          [canDeleteAltPhoneNumber]="canChange()" />
      } @else {
        <pla-infinite-list [loading]="!profile.error()" [error]="profile.error()" (reload)="profile.load()" />
      }
      @if (canChange()) {
        <pla-add-button [label]="'mobile.people.phone.add' | translate" (pressed)="phoneForm.open(id())" />
      }
    </ion-content>
  `,
})
export class AlternatePhoneNumbersPage {
  protected readonly phones = inject(AlternatePhoneNumbersService);
  protected readonly phoneForm = inject(AlternatePhoneFormService);

  protected readonly id = injectPersonId('eeid');
  protected readonly personalHref = computed(() => `/personal/${encodeURIComponent(this.id())}`);
  protected readonly profile = injectProfile(this.id);
  protected readonly canChange = follow(this.id, id => this.phones.canChange(id));

  constructor() {
    whenEntered(this.id, this.profile.load);
  }
}
