import { Component, computed, inject, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { isOutcomeOf } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { injectPage } from '@frame/navigation';
import { DialogService } from '@frame/ui/dialog.service';
import { Actions } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { MYSELF } from '@tovira/core/people';
import { PlaSharedModule, deleteAction, editAction } from '@tovira/ui';
import { filter, firstValueFrom } from 'rxjs';
import { EmployeeRightsService } from '../employee-rights.service';
import { follow } from '../follow';
import { callUrlOf } from '@tovira/ui/formats/phone-number';
import { injectPersonId } from '../page-route';
import { LoadEmergencyContacts, contactRecords } from '../people.slice';
import { whenEntered } from '../records/record-page';
import { PhoneType } from './contacts-api';
import { EmergencyContactModal } from './emergency-contacts.effects';
import type { ContactPhoneEntry, EmergencyContactView } from './emergency-contacts.service';
import {
  EmergencyContactDetailsPageEntered,
  RemoveEmergencyContact,
  RemoveEmergencyContactFail,
} from './emergency-contacts.actions';

@Component({
  selector: 'pla-emergency-contact-details-page',
  imports: [PlaSharedModule],
  template: `
    <ion-header
      ><pla-app-bar
        [defaultHref]="listHref"
        [employeeId]="id()"
        [pageTitle]="'mobile.person.contactDetails' | translate"
        [actions]="actions()"
    /></ion-header>
    <ion-content>
      <pla-infinite-list
        lblEmptyToken="mobile.emergencyContact.gone"
        [wrapInCard]="false"
        [items]="view()"
        [loading]="contacts()?.loading ?? true"
        [error]="contacts()?.error"
        (refreshData)="load()">
        @if (view(); as view) {
          <div class="pla-surface pla-padded">
            <h2>{{ view.fullName }}</h2>
            <p>{{ view.relationshipDescription }}</p>
          </div>
          <pla-section-heading [label]="'mobile.person.contactInfo' | translate" />
          <div class="pla-surface pla-divided">
            @for (phone of view.phoneList; track phone.type.code) {
              <pla-detail [label]="labelOf(phone)"
                ><a [href]="callUrlOf(phone.number, phone.country?.code)">{{ phone.number }}</a></pla-detail
              >
            }
          </div>
        }
      </pla-infinite-list>
    </ion-content>
  `,
  styles: `
    h2,
    p {
      margin: 0;
    }
    a {
      color: var(--ion-color-primary);
    }
  `,
})
export class EmergencyContactDetailsPage {
  private readonly store = inject(Store);
  private readonly rights = inject(EmployeeRightsService);
  private readonly dialogs = inject(DialogService);
  private readonly translation = inject(TranslationService);
  private readonly modal = inject(EmergencyContactModal);
  private readonly actions$ = inject(Actions);
  private readonly page = injectPage();

  protected readonly id = injectPersonId('eeid');
  private readonly params = inject(ActivatedRoute).snapshot.paramMap;
  private readonly contactId = this.params.get('contactId');
  protected readonly listHref = `/emergency-contacts/${encodeURIComponent(this.params.get('eeid') ?? MYSELF)}`;
  protected readonly contacts = follow(this.id, id => this.store.select(contactRecords.select(id)));
  protected readonly view = computed(() =>
    this.contacts()?.value?.find(({ contactId }) => contactId === this.contactId),
  );
  protected readonly canChange = follow(this.id, id =>
    this.rights.may(id, { own: true, team: ['CORE_TEAM_EMERGENCY_CONTACTS_UPDATE'] }),
  );

  protected readonly callUrlOf = callUrlOf;
  private readonly isRemoving = signal(false);
  protected readonly actions = computed(() => {
    const view = this.view();
    if (!view || !this.canChange()) return [];
    const latest = () => ({ employeeId: this.id(), contact: (this.view() ?? view).contact });
    return [
      editAction(() => this.modal.createAddEditModal(latest)),
      { ...deleteAction(() => this.remove(view)), isBusy: this.isRemoving() },
    ];
  });

  constructor() {
    whenEntered(this.id, id => this.store.dispatch(EmergencyContactDetailsPageEntered({ id })));
  }

  protected load(): void {
    this.store.dispatch(LoadEmergencyContacts({ eeid: this.id() }));
  }

  protected labelOf({ type, label }: ContactPhoneEntry): string {
    return type.code === PhoneType.OTHER
      ? label || this.translation.instant('mobile.emergencyContact.otherPhone')
      : this.translation.instant(label);
  }

  private async remove({ fullName: name, contact }: EmergencyContactView): Promise<void> {
    const question = {
      header: 'mobile.emergencyContact.remove',
      message: 'mobile.emergencyContact.remove.message',
      confirm: 'pellora.RemoveButton',
    };
    const isSure = await this.dialogs.confirm(question, { name });
    if (!isSure) return;
    const removal = RemoveEmergencyContact({ eeid: this.id(), contact });
    const outcome = firstValueFrom(this.actions$.pipe(filter(action => isOutcomeOf(removal, action))));
    this.isRemoving.set(true);
    this.store.dispatch(removal);
    const { type } = await outcome;
    this.isRemoving.set(false);
    if (type !== RemoveEmergencyContactFail.type) this.page.leave(this.listHref);
  }
}
