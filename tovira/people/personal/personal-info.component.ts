/*
 * Brings together the profile, the rights and the name pronunciation of the person in `id` and
 * passes them to the view components in its template. Rights and pronunciation are derived from
 * `id`, so they belong to the person shown. The pronunciation is requested through the store and
 * comes back as a signal with its loading state. Events from the views return here, where they
 * open a form or lead to another page.
 */
import { Component, computed, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FeatureFlagsService, type FeatureFlagId } from '@frame/feature-flags';
import { NavigationDataService } from '@frame/navigation';
import { keepCurrent } from '@frame/state/shown-data';
import { Store } from '@ngrx/store';
import { AuthManagementService } from '@session/auth/auth-management.service';
import type { EmployeeId, EmployeeProfile } from '@tovira/core/people';
import { WorkflowJobCode } from '@tovira/core/workflow';
import { FormOpener } from '@tovira/ui/forms/form-opener.service';
import { PlaSharedModule } from '@tovira/ui';
import { AltPhoneNumberViewComponent } from '../alternate-phones/alt-phone-number-view.component';
import { AlternatePhoneFormService } from '../alternate-phones/alternate-phone-form.service';
import { AlternatePhoneNumbersService } from '../alternate-phones/alternate-phone-numbers.service';
import { EmergencyContactsSummaryComponent } from '../contacts/emergency-contacts-summary.component';
import { EmployeeRightsService, PERSONAL_INFO_FLAGS } from '../employee-rights.service';
import { follow } from '../follow';
import { pronunciationRecords } from '../people.slice';
import { PendingRecordChangesComponent } from '../records/pending-record-changes.component';
import { injectProfile, whenEntered } from '../records/record-page';
import { PersonalInfoViewComponent } from './personal-info-view.component';

/** A person's personal data, with the ways to change them. */
@Component({
  selector: 'pla-personal-info',
  imports: [
    AltPhoneNumberViewComponent,
    EmergencyContactsSummaryComponent,
    PendingRecordChangesComponent,
    PersonalInfoViewComponent,
    PlaSharedModule,
  ],
  template: `
    <pla-infinite-list
      [wrapInCard]="false"
      [items]="profile.value()"
      [loading]="!profile.value() && !profile.error()"
      [error]="profile.error()"
      (reload)="profile.load()">
      @if (profile.value(); as profile) {
        @if (canViewPersonalInfo()) {
          <pla-pending-record-changes [employeeId]="id()" [jobCode]="jobCode" />
        }
        <pla-personal-info-view
          [profile]="profile"
          [canViewPersonalInfo]="canViewPersonalInfo()"
          [canEditPersonalInfo]="canEditPersonalInfo()"
          [canViewNamePronunciation]="hasPronunciations() && !!namePronunciation()?.loaded"
          [canEditNamePronunciation]="canEditNamePronunciation()"
          [namePronunciation]="namePronunciation()?.value"
          (editPersonalInfo)="editPersonalInfo(profile)"
          (editNamePronunciation)="editNamePronunciation()" />
        @if (hasPronunciations() && !namePronunciation()?.loaded) {
          @let error = namePronunciation()?.error;
          <pla-section-heading [label]="'mobile.people.namePronunciation.root' | translate" />
          <!-- The spinner is as high as the row that takes its place. -->
          <pla-infinite-list
            style="--pla-spinner-padding: var(--zuv_ref_spacing_08)"
            messageWrapInCard
            [loading]="!error"
            [error]="error"
            (reload)="loadPronunciation(id())" />
        }
        @if (canViewPersonalInfo()) {
          <pla-alt-phone-number-view
            [employeeId]="id()"
            [profile]="profile"
            [canAddAltPhoneNumber]="canChangePhones()"
            [canEditAltPhoneNumber]="canChangePhones()"
            [canDeleteAltPhoneNumber]="canChangePhones()"
            (addAlternatePhoneNumber)="phoneForm.open(id())" />
          <pla-emergency-contacts-summary [employeeId]="id()" />
        }
      }
    </pla-infinite-list>
  `,
})
export class PersonalInfoComponent {
  private readonly store = inject(Store);
  private readonly rights = inject(EmployeeRightsService);
  private readonly auth = inject(AuthManagementService);
  private readonly forms = inject(FormOpener);
  private readonly navigation = inject(NavigationDataService);
  protected readonly phones = inject(AlternatePhoneNumbersService);
  protected readonly phoneForm = inject(AlternatePhoneFormService);

  readonly id = input<EmployeeId>('');

  protected readonly jobCode = WorkflowJobCode.NameAddress;
  protected readonly profile = injectProfile(this.id);
  /**
   * One right governs four parts of the page: pending changes, name and contact details, alternate
   * numbers and emergency contacts.
   */
  protected readonly canViewPersonalInfo = follow(this.id, id => this.rights.may(id, PERSONAL_INFO_FLAGS));
  protected readonly canEditPersonalInfo = this.may(['CORE_MYSELF_PROFILE_EDIT', 'CORE_MYSELF_PROFILE_CHILD_EDIT']);
  protected readonly canEditNamePronunciation = this.may(['CORE_MYSELF_NAME_PRONUNCIATION_PHONETICS_EDIT']);
  /**
   * Serves for adding, editing and deleting alike; the template passes this one value to all three
   * inputs.
   */
  protected readonly canChangePhones = follow(this.id, id => this.phones.canChange(id));
  /**
   * Undefined until the flag service answers. Until then the template shows neither the
   * pronunciation nor its spinner.
   */
  protected readonly hasPronunciations = toSignal(
    inject(FeatureFlagsService).isOn('NAME_PRONUNCIATION_FEATURE_ENABLED'),
  );
  /**
   * Holds the whole entry rather than its value, because the template also needs `loaded` and
   * `error`: before the entry is loaded it shows a spinner, or the error with a way to try again.
   * The second function reads `id` when it is called, so it loads the person shown at that moment.
   */
  protected readonly namePronunciation = keepCurrent(
    follow(this.id, id => this.store.select(pronunciationRecords.select(id))),
    () => this.loadPronunciation(this.id()),
  );

  constructor() {
    // Flag and id are read in one computed signal, so it doesn't matter which arrives last. An id
    // that is set while the flag is still undefined comes through when the flag turns true.
    whenEntered(
      computed(() => this.hasPronunciations() && this.id()),
      id => this.loadPronunciation(id),
    );
  }

  /**
   * Only dispatches. The effect for `pronunciationRecords` makes the request, and the outcome
   * arrives through `namePronunciation`. The template calls this too, to try again after an error.
   */
  protected loadPronunciation(eeid: EmployeeId): void {
    this.store.dispatch(pronunciationRecords.load({ eeid }));
  }

  protected editPersonalInfo(profile: EmployeeProfile): void {
    // A dynamic import, so this page doesn't need the form's code until someone edits.
    const form = async () => (await import('./profile-edit-form.component')).ProfileEditFormComponent;
    // The form is opened in a callback, so `performHighRiskTask` controls when that happens. The
    // profile may have been loaded again by then, which is why its present value is read first and
    // the one from the click is only the fallback.
    this.auth.performHighRiskTask(
      () => void this.forms.open(form, () => ({ profile: this.profile.value() ?? profile })),
    );
  }

  protected editNamePronunciation(): void {
    this.navigation.forward('NamePronunciationPage');
  }

  /**
   * Names flags for one's own data only; the list for team members stays empty. It is called while
   * the fields are being set, so `id` and `rights` must stay above the fields that use it.
   */
  private may(own: FeatureFlagId[]) {
    return follow(this.id, id => this.rights.may(id, { own, team: [] }));
  }
}
