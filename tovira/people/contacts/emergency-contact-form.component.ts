import { Component, Input, inject, type OnInit } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FeatureFlagsService } from '@frame/feature-flags';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import type { EmployeeId } from '@tovira/core/people';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { firstValueFrom, forkJoin, map, merge, of } from 'rxjs';
import { CodeSelectComponent } from '../records/code-select.component';
import { AddressSharedUtilsService, injectRead } from '../records/form-lists';
import { PhoneFieldComponent } from '../records/phone-field.component';
import { FormSubmission, type ChangeOutcome } from '../records/record-changes.service';
import { PhoneType, type EmergencyContact } from './contacts-api';
import { EmergencyContactForm } from './emergency-contact-form';
import { EmergencyContactsService } from './emergency-contacts.service';
import * as Contacts from './emergency-contacts.store';

@Component({
  selector: 'pla-emergency-contact-form',
  imports: [CodeSelectComponent, PhoneFieldComponent, PlaForms, PlaSharedModule],
  templateUrl: './emergency-contact-form.component.html',
})
export class EmergencyContactFormComponent implements OnInit {
  private readonly store = inject(Store);
  private readonly actions = inject(Actions);
  private readonly emergencyContacts = inject(EmergencyContactsService);
  private readonly addressSharedUtilsService = inject(AddressSharedUtilsService);
  private readonly isV2 = toSignal(inject(FeatureFlagsService).isOn('EMERGENCY_CONTACTS_V2'), { initialValue: false });

  @Input() employeeId: EmployeeId = '';
  @Input() contact?: EmergencyContact;

  protected readonly phoneTypes = PhoneType;
  protected readonly submission = new FormSubmission();
  protected readonly lists = injectRead(() =>
    forkJoin({
      formData: this.emergencyContacts.getFormData(),
      countries: this.isV2() ? this.addressSharedUtilsService.getCountries() : of([]),
    }),
  );
  protected form!: EmergencyContactForm;

  ngOnInit(): void {
    this.form = new EmergencyContactForm(this.isV2(), this.contact);
    if (!this.contact) this.emergencyContacts.beginContact(this.employeeId);
  }

  protected onSubmit(): void {
    if (this.form.group.invalid) return;
    void this.submission.run(() => {
      const outcome = firstValueFrom(
        merge(
          this.actions.pipe(
            ofType(Contacts.CreateEmergencyContactSuccess, Contacts.EditEmergencyContactSuccess),
            map((): ChangeOutcome => ({ status: 'applied' })),
          ),
          this.actions.pipe(
            ofType(Contacts.CreateEmergencyContactPending, Contacts.EditEmergencyContactPending),
            map((): ChangeOutcome => ({ status: 'pending' })),
          ),
          this.actions.pipe(
            ofType(Contacts.CreateEmergencyContactFail, Contacts.EditEmergencyContactFail),
            map(({ payload: { error } }): ChangeOutcome => ({ status: 'failed', error })),
          ),
        ),
      );
      const change = { eeid: this.employeeId, contact: this.form.payload() };
      this.store.dispatch(
        change.contact.contactId ? Contacts.EditEmergencyContact(change) : Contacts.CreateEmergencyContact(change),
      );
      return outcome;
    });
  }
}
