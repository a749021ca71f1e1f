/*
 * Shows the full list of an employee's emergency contacts, with pending changes above it and a
 * button to add one. Entering the page dispatches an action, and the effects answer it with rights
 * checks and loads; the page itself just follows the store. Pulling to refresh asks for the
 * contacts directly. A tap on a contact opens its details page with the same employee id as in
 * this page's URL.
 */
import { Component, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { NavigationDataService } from '@frame/navigation';
import { Store } from '@ngrx/store';
import { MYSELF } from '@tovira/core/people';
import { WorkflowJobCode } from '@tovira/core/workflow';
import { AddButtonComponent, PlaSharedModule } from '@tovira/ui';
import { EmployeeRightsService } from '../employee-rights.service';
import { follow } from '../follow';
import { hubHrefOf, injectPersonId } from '../page-route';
import { PendingRecordChangesComponent } from '../records/pending-record-changes.component';
import { whenEntered } from '../records/record-page';
import { EmergencyContactModal } from './emergency-contacts.effects';
import { EmergencyContactsPageEntered } from './emergency-contacts.actions';
import type { EmergencyContactView } from './emergency-contacts.service';
import { LoadEmergencyContacts, contactRecords } from '../people.slice';

/**
 * The pending changes and the add button wait until the contacts are loaded, so neither appears
 * above a list that is still loading or was refused. A missing store record counts as loading.
 */
@Component({
  selector: 'pla-emergency-contacts-page',
  imports: [AddButtonComponent, PendingRecordChangesComponent, PlaSharedModule],
  template: `
    <ion-header>
      <pla-app-bar
        [defaultHref]="hubHref()"
        [employeeId]="id()"
        [pageTitle]="'pellora.People_EmergencyContacts_Title_EmergencyContacts' | translate" />
    </ion-header>
    <ion-content>
      @if (contacts()?.loaded) {
        <pla-pending-record-changes [employeeId]="id()" [jobCode]="jobCode" />
      }
      <pla-infinite-list
        lines="full"
        emptyIcon="call"
        lblEmptyToken="mobile.emergencyContact.none"
        [items]="contacts()?.value"
        [loading]="contacts()?.loading ?? true"
        [error]="contacts()?.error"
        (refreshData)="load()">
        @for (contact of contacts()?.value; track contact.contactId) {
          <zuv-list-item (zuvListItemClicked)="open(contact.contactId)">
            <p class="zuv-line-primary">{{ contact.fullName }}</p>
            <p class="zuv-line-tertiary">{{ lineBelow(contact) }}</p>
            <zuv-icon slot="right" name="menu-caret-right" flipRtl />
          </zuv-list-item>
        }
      </pla-infinite-list>
      @if (canAdd() && contacts()?.loaded) {
        <pla-add-button
          [label]="'pellora.AddROEContact' | translate"
          (pressed)="modal.createAddEditModal({ employeeId: id() })" />
      }
    </ion-content>
  `,
})
export class EmergencyContactsPage {
  private readonly store = inject(Store);
  private readonly rights = inject(EmployeeRightsService);
  private readonly navigation = inject(NavigationDataService);
  protected readonly modal = inject(EmergencyContactModal);

  protected readonly jobCode = WorkflowJobCode.Contacts;
  /**
   * The id for rights, store and requests; navigation to a contact uses idInUrl instead.
   */
  protected readonly id = injectPersonId('eeid');
  /** As in this page's URL, so that the list and its contacts have the same one. */
  private readonly idInUrl = inject(ActivatedRoute).snapshot.paramMap.get('eeid') ?? MYSELF;
  protected readonly hubHref = hubHrefOf(this.id);
  protected readonly contacts = follow(this.id, id => this.store.select(contactRecords.select(id)));
  protected readonly canAdd = follow(this.id, id =>
    this.rights.may(id, { own: true, team: ['CORE_TEAM_EMERGENCY_CONTACTS_CREATE'] }),
  );

  constructor() {
    // Dispatches on entry to the page rather than loading here, because several effects listen:
    // flags, contacts, pending items and the redirect for users without the right.
    whenEntered(this.id, id => this.store.dispatch(EmergencyContactsPageEntered({ id })));
  }

  /**
   * Joins the relationship and the first phone, which is the preferred one if it has a number:
   * "Sister" and "555 0100" give "Sister · 555 0100". A missing part leaves no separator behind.
   * The trim is needed because a work number without an extension ends in a space.
   */
  protected lineBelow({ relationshipDescription, phoneList }: EmergencyContactView): string {
    return [relationshipDescription, phoneList.at(0)?.number.trim()].filter(Boolean).join(' · ');
  }

  protected load(): void {
    // Asks for the contacts alone; a refresh does not repeat the flags, the pending items or the
    // rights check of an entry.
    this.store.dispatch(LoadEmergencyContacts({ eeid: this.id() }));
  }

  protected open(contactId: string): void {
    // Passes the id from the URL, so an employee reached without an id there is still addressed as
    // MYSELF on the details page.
    this.navigation.forward('EmergencyContactDetailsPage', { params: { eeid: this.idInUrl, contactId } });
  }
}
