import { NgTemplateOutlet } from '@angular/common';
import { Component, Input, inject, signal, type OnInit } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FeatureFlagsService } from '@frame/feature-flags';
import { Store } from '@ngrx/store';
import { injectAnswer } from '@tovira/core/http/inject-answer';
import { changesOf } from '@tovira/core/http/record-writes';
import { selectProfileById, type EmployeeId } from '@tovira/core/people';
import { FormSubmission, PlaForms, PlaSharedModule } from '@tovira/ui';
import { forkJoin, of } from 'rxjs';
import { CodeSelectComponent } from '../records/code-select.component';
import { CountriesService } from '../records/countries.service';
import { PhoneFieldComponent } from '../records/phone-field.component';
import { RecordChangesService } from '../records/record-changes.service';
import { PhoneType, type EmergencyContact } from './contacts-api';
import { EmergencyContactForm } from './emergency-contact-form';
import { EmergencyContactsService, nameOf } from './emergency-contacts.service';
import * as Contacts from './emergency-contacts.actions';

const PHONE_LABELS: Record<PhoneType, { label: string; countryLabel: string }> = {
  [PhoneType.HOME]: { label: 'pellora.HomePhone', countryLabel: 'mobile.emergencyContact.homeCountry' },
  [PhoneType.WORK]: { label: 'pellora.WorkPhone', countryLabel: 'mobile.emergencyContact.workCountry' },
  [PhoneType.OTHER]: {
    label: 'mobile.emergencyContact.otherPhone',
    countryLabel: 'mobile.emergencyContact.otherCountry',
  },
};

@Component({
  selector: 'pla-emergency-contact-form',
  imports: [CodeSelectComponent, NgTemplateOutlet, PhoneFieldComponent, PlaForms, PlaSharedModule],
  templateUrl: './emergency-contact-form.component.html',
  styles: '.first-of-more { margin-top: var(--zuv_ref_spacing_16); }',
})
export class EmergencyContactFormComponent implements OnInit {
  private readonly store = inject(Store);
  private readonly emergencyContacts = inject(EmergencyContactsService);
  private readonly places = inject(CountriesService);
  private readonly isV2 = toSignal(inject(FeatureFlagsService).isOn('EMERGENCY_CONTACTS_V2'), { initialValue: false });

  @Input() employeeId: EmployeeId = '';
  @Input() contact?: EmergencyContact;

  protected readonly phoneTypes = PhoneType;
  protected readonly nameOf = nameOf;
  protected readonly showsMore = signal(false);
  protected readonly submission = new FormSubmission(inject(RecordChangesService).failureTextOf);
  protected readonly lists = injectAnswer(() =>
    forkJoin({
      formData: this.emergencyContacts.getFormData(),
      countries: this.isV2() ? this.places.getCountries() : of([]),
    }),
  );
  protected form!: EmergencyContactForm;
  private shown!: EmergencyContact;

  ngOnInit(): void {
    const profile = this.store.selectSignal(selectProfileById(this.employeeId))();
    this.form = new EmergencyContactForm(this.isV2(), this.contact, profile?.companyCountryCode);
    this.shown = this.form.payload();
    this.showsMore.set(!!this.contact);
  }

  protected phoneOf(type: PhoneType) {
    return { ...PHONE_LABELS[type], ...this.form.phones[type] };
  }

  protected onSubmit(): void {
    if (this.form.group.invalid) return this.showsMore.update(isShown => isShown || this.form.hasErrorInMore());
    const change = { eeid: this.employeeId, contact: this.form.payload() };
    if (this.contact && this.submission.closeIfUnchanged(changesOf(this.shown, change.contact))) return;
    if (!this.contact) this.submission.about = nameOf(change.contact);
    void (change.contact.contactId
      ? this.submission.send(
          Contacts.EditEmergencyContact({ ...change, shown: this.shown }),
          [Contacts.EditEmergencyContactSuccess, Contacts.EditEmergencyContactPending],
          Contacts.EditEmergencyContactFail,
        )
      : this.submission.send(
          Contacts.CreateEmergencyContact(change),
          [Contacts.CreateEmergencyContactSuccess, Contacts.CreateEmergencyContactPending],
          Contacts.CreateEmergencyContactFail,
        ));
  }
}
