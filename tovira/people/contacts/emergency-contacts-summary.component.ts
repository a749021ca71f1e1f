/*
 * Shows a short list of an employee's emergency contacts, with header actions to add one or to
 * open the full list. The employee id input drives the rights and the store selection, and a
 * positive view right triggers the load. The component keeps no contacts of its own: load()
 * dispatches an action, and the list comes back through the store selection. Adding goes through
 * the shared modal, viewing all through navigation.
 */
import { Component, computed, effect, inject, input, untracked } from '@angular/core';
import { NavigationDataService } from '@frame/navigation';
import { Store } from '@ngrx/store';
import type { EmployeeId } from '@tovira/core/people';
import { PlaSharedModule, viewAllAction, type AppBarAction } from '@tovira/ui';
import { EmployeeRightsService } from '../employee-rights.service';
import { follow } from '../follow';
import { LoadEmergencyContacts, contactRecords } from '../people.slice';
import { EmergencyContactModal } from './emergency-contacts.effects';
import { EmergencyContactsService } from './emergency-contacts.service';

/**
 * The number of contacts on the card: of five loaded contacts, the first three show, in the list's
 * order.
 */
const SHOWN = 3;

/** An employee's first emergency contacts; nothing for a user who may not see them. */
@Component({
  selector: 'pla-emergency-contacts-summary',
  imports: [PlaSharedModule],
  template: `
    @if (canView()) {
      <pla-section-heading
        [label]="'pellora.People_EmergencyContacts_Title_EmergencyContacts' | translate"
        [actions]="actions()" />
      <pla-infinite-list
        messageWrapInCard
        lines="full"
        lblEmptyToken="mobile.emergencyContact.none"
        [items]="shown()"
        [loading]="contacts()?.loading ?? true"
        [error]="contacts()?.error"
        (reload)="load()">
        @for (contact of shown(); track contact.contactId) {
          <pla-detail role="listitem" [label]="contact.relationshipDescription">{{ contact.fullName }}</pla-detail>
        }
      </pla-infinite-list>
    }
  `,
})
export class EmergencyContactsSummaryComponent {
  private readonly store = inject(Store);
  private readonly rights = inject(EmployeeRightsService);
  private readonly navigation = inject(NavigationDataService);
  private readonly emergencyContacts = inject(EmergencyContactsService);
  private readonly modal = inject(EmergencyContactModal);

  readonly employeeId = input<EmployeeId>('');

  protected readonly canView = follow(this.employeeId, id => this.emergencyContacts.canIViewEmergencyContacts(id));
  private readonly canAdd = follow(this.employeeId, id =>
    this.rights.may(id, { own: true, team: ['CORE_TEAM_EMERGENCY_CONTACTS_CREATE'] }),
  );
  /**
   * Undefined until the store selection gives a record; the template counts that as loading, so
   * the empty text does not flash up first.
   */
  protected readonly contacts = follow(this.employeeId, id => this.store.select(contactRecords.select(id)));
  /**
   * Stays undefined while there is no value, which is not the same as an empty list.
   */
  protected readonly shown = computed(() => this.contacts()?.value?.slice(0, SHOWN));
  /**
   * The add action comes first and needs the create right; until that right is known, the header
   * has just the view-all action.
   */
  protected readonly actions = computed((): AppBarAction[] => [
    ...(this.canAdd()
      ? [
          {
            label: { translationKey: 'pellora.Add' },
            accessibleLabel: { translationKey: 'pellora.AddROEContact' },
            isPrimary: true,
            handler: () => this.showEmergencyContactModal(),
          },
        ]
      : []),
    viewAllAction(() => this.viewAll()),
  ]);

  constructor() {
    // The effect depends on canView alone. Without untracked, the employee id that load() reads
    // would become a second trigger.
    effect(() => this.canView() && untracked(() => this.load()));
  }

  protected load(): void {
    this.store.dispatch(LoadEmergencyContacts({ eeid: this.employeeId() }));
  }

  private viewAll(): void {
    this.navigation.forward('EmergencyContactsPage', { params: { eeid: this.employeeId() } });
  }

  private showEmergencyContactModal(): void {
    // The promise is dropped on purpose: after a successful save the effects reload the contacts,
    // and the card follows the store.
    void this.modal.createAddEditModal({ employeeId: this.employeeId() });
  }
}
