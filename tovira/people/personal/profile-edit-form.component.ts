/*
 * Lets a user edit the names, emails, primary phone numbers and addresses of a profile and submit
 * them, with a later effective date where that is enabled. A `ProfileForm` built from the profile
 * holds the controls, and the template draws one group of fields for each entry in it. Submitting
 * stops at an invalid or unchanged form. Otherwise `RecordChangesService` gets the request data
 * along with a `send` function, which puts the user's changes onto a profile requested at that
 * time.
 */
import { Component, ElementRef, Input, inject, type OnInit } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FeatureFlagsService } from '@frame/feature-flags';
import { TranslationService } from '@frame/language';
import { PendoService } from '@tovira/core/analytics/pendo.service';
import { injectAnswer } from '@tovira/core/http/inject-answer';
import { EmployeeApiLoadEmployee, PLEmployeeService, type EmployeeProfile } from '@tovira/core/people';
import { WorkflowJobCode } from '@tovira/core/workflow';
import { FormSubmission, PlaDatePipe, PlaForms, PlaSharedModule } from '@tovira/ui';
import { CountriesService } from '../records/countries.service';
import { RecordChangesService } from '../records/record-changes.service';
import { addressLabelOf, phoneLabelOf } from './labels';
import { ProfileForm } from './profile-form';
import { AddressFormComponent, PhoneFormComponent } from './sub-forms';

@Component({
  selector: 'pla-profile-edit-form',
  imports: [AddressFormComponent, PhoneFormComponent, PlaForms, PlaSharedModule],
  template: `
    <pla-form
      [employeeId]="profile.id"
      [title]="'mobile.profile.editPersonalInfo' | translate"
      [submission]="submission">
      @let fields = form.group.controls;
      <form *plaWhenLoaded="countries; let countries" [formGroup]="form.group" (ngSubmit)="onSubmit()">
        <pla-form-item
          ><zuv-label>{{ 'pellora.FirstName' | translate }}</zuv-label
          ><zuv-input
            formControlName="firstName"
            autocomplete="given-name"
            autocapitalize="words"
            [required]="!!profile.firstName"
        /></pla-form-item>
        <pla-form-item
          ><zuv-label>{{ 'pellora.PreferredName' | translate }}</zuv-label
          ><zuv-input formControlName="preferredName" autocomplete="nickname" autocapitalize="words"
        /></pla-form-item>
        <pla-form-item
          ><zuv-label>{{ 'pellora.LastName' | translate }}</zuv-label
          ><zuv-input
            formControlName="lastName"
            autocomplete="family-name"
            autocapitalize="words"
            [required]="!!profile.lastName"
        /></pla-form-item>
        @for (email of fields.emails.controls; track email) {
          <pla-form-item [messages]="{ pattern: 'mobile.form.error.email' | translate }">
            <zuv-label>{{ email.value.type | plaEmailLabel }}</zuv-label>
            <zuv-input type="email" autocomplete="email" [formControl]="email.controls.address" />
          </pla-form-item>
        }
        @for (phone of fields.phoneNumbers.controls; track phone) {
          @let label = phoneLabelOf(phone.controls.type.value) | plaLocalizedString;
          <pla-section-heading [label]="label" />
          <pla-phone-form role="group" [attr.aria-label]="label" [group]="phone" [countries]="countries" />
        }
        @for (address of fields.addresses.controls; track address) {
          @let label = addressLabelOf(address.controls.type.value) | plaLocalizedString;
          <pla-section-heading [label]="label" />
          <pla-address-form role="group" [attr.aria-label]="label" [group]="address" [countries]="countries" />
        }
        @if (canDate()) {
          <pla-form-item
            ><zuv-checkbox formControlName="effectiveImmediately" (zuvCheckboxChanged)="showDate()">{{
              'mobile.profile.effectiveImmediately' | translate
            }}</zuv-checkbox></pla-form-item
          >
          @if (!fields.effectiveImmediately.value) {
            <pla-date-picker
              required
              controlName="effectiveDate"
              [parentForm]="form.group"
              [label]="'pellora.EffectiveDate' | translate"
              [pickableStartDate]="form.pickableStartDate" />
          }
        }
      </form>
    </pla-form>
  `,
  styles: 'pla-section-heading { margin-inline: 0; }',
})
export class ProfileEditFormComponent implements OnInit {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly employees = inject(PLEmployeeService);
  private readonly changes = inject(RecordChangesService);
  private readonly places = inject(CountriesService);
  private readonly dates = inject(PlaDatePipe);
  private readonly pendoService = inject(PendoService);
  private readonly translation = inject(TranslationService);

  @Input({ required: true }) profile!: EmployeeProfile;

  protected readonly phoneLabelOf = phoneLabelOf;
  protected readonly addressLabelOf = addressLabelOf;
  /**
   * `failureTextOf` is handed over without its object, so it must work when called as a plain
   * function.
   */
  protected readonly submission = new FormSubmission(this.changes.failureTextOf);
  /**
   * The template draws the form only once this list is loaded, as the phone and address parts take
   * the countries as an input.
   */
  protected readonly countries = injectAnswer(() => this.places.getCountries());
  /**
   * Starts as false, so the date fields stay hidden until the flag is known to be on.
   */
  protected readonly canDate = toSignal(inject(FeatureFlagsService).isOn('FUTURE_DATING'), { initialValue: false });
  /**
   * Can't be set here: `profile` is an input and has no value yet while the fields are being set.
   * `ngOnInit` is the first point where it does.
   */
  protected form!: ProfileForm;

  ngOnInit(): void {
    this.form = new ProfileForm(this.profile, this.dates.transform(new Date(), 'longDate'));
  }

  protected showDate(): void {
    // The date picker is drawn only after this event has been handled, so the scroll waits for the
    // next turn. Done at once, it would stop at the old end of the page and leave the new field
    // out of sight.
    setTimeout(() => void this.host.querySelector('ion-content')?.scrollToBottom(200));
  }

  protected onSubmit(): void {
    if (this.form.group.invalid) return;
    const { profile, form } = this;
    // Both are read once, before anything asynchronous. `send` may run later, and then still works
    // with the flag and the entries as they were on submitting.
    const [canDate, entered] = [this.canDate(), form.group.getRawValue()];
    // True ends the submission here, so an unchanged form is neither tracked nor sent.
    if (this.submission.closeIfUnchanged(form.changesIn(entered))) return;
    // The checkbox counts only if the user could see it. With the flag off this is false, whatever
    // the control holds.
    const isLater = canDate && !entered.effectiveImmediately;
    this.pendoService.track({ eventName: 'Personal information submitted', isLater });
    void this.submission.run(
      () =>
        this.changes.submit({
          id: profile.id,
          jobCode: WorkflowJobCode.NameAddress,
          name: this.translation.instant('mobile.person.personalInfo'),
          data: form.getUpdatedPLEmployeeProfileRequest(canDate),
          // Puts only what the user changed onto the newly requested profile, so edits stored
          // since the form was opened survive. If the first name has meanwhile become 'Adele' and
          // the user changed only the last name, 'Adele' is what gets sent.
          send: approvers =>
            form.change(this.employees.getEmployeeProfile(profile.id), entered, canDate, changed =>
              this.employees.submitEditProfileRequest({ profile: changed, approvers }),
            ),
          // Loads this employee again, so the store doesn't keep the profile from before the
          // change.
          reload: () => [EmployeeApiLoadEmployee({ id: profile.id })],
          saved: isLater ? { translationKey: 'mobile.profile.savedForLater' } : {},
        }),
      { saved: null },
    );
  }
}
