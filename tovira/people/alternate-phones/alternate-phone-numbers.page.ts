import { Component, computed, inject } from '@angular/core';
import { IonFab } from '@ionic/angular/ion-fab';
import { IonFabButton } from '@ionic/angular/ion-fab-button';
import { PlaSharedModule } from '@tovira/ui';
import { follow } from '../follow';
import { injectPersonId } from '../page-route';
import { injectProfile, whenEntered } from '../records/record-page';
import { AltPhoneNumberViewComponent } from './alt-phone-number-view.component';
import { AlternatePhoneNumbersService } from './alternate-phone-numbers.service';

@Component({
  selector: 'pla-alternate-phone-numbers-page',
  imports: [AltPhoneNumberViewComponent, IonFab, IonFabButton, PlaSharedModule],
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
        <pla-infinite-list
          [loading]="!profile.error()"
          [error]="profile.error()"
          [lblErrorToken]="profile.errorKey()"
          (reload)="profile.load()" />
      }
      @if (canChange()) {
        <ion-fab slot="fixed" vertical="bottom" horizontal="end">
          <ion-fab-button
            [attr.aria-label]="'mobile.people.phone.add' | translate"
            (click)="phones.addAlternatePhoneNumber(id())"
            ><zuv-icon name="add" color="currentColor"
          /></ion-fab-button>
        </ion-fab>
      }
    </ion-content>
  `,
  styles: 'ion-content { --padding-bottom: 5rem; }',
})
export class AlternatePhoneNumbersPage {
  protected readonly phones = inject(AlternatePhoneNumbersService);

  protected readonly id = injectPersonId(this, 'eeid');
  protected readonly personalHref = computed(() => `/personal/${encodeURIComponent(this.id())}`);
  protected readonly profile = injectProfile(this.id);
  protected readonly canChange = follow(this.id, id => this.phones.canChange(id));

  constructor() {
    whenEntered(this.id, this.profile.load);
  }
}
