/*
 * Adds a license to an employee, or edits the one passed as `license`; whether that input is set
 * decides between the two throughout. At the start, the form is filled from the license and its
 * values are kept in `shown`. On submit, the current values are compared with these: an edit
 * without changes ends there, and anything else is sent through `submission`.
 */
import { Component, Input, inject, type OnInit } from '@angular/core';
import { FormBuilder, Validators } from '@angular/forms';
import { injectAnswer } from '@tovira/core/http/inject-answer';
import { changesOf } from '@tovira/core/http/record-writes';
import type { EmployeeId } from '@tovira/core/people';
import { FormSubmission, PlaForms, PlaSharedModule, isoDay, orAsStored } from '@tovira/ui';
import { CodeSelectComponent } from '../records/code-select.component';
import { RecordChangesService } from '../records/record-changes.service';
import type { License, LicenseChange } from './licenses-api';
import { LicensesService } from './licenses.service';

@Component({
  selector: 'pla-license-form',
  imports: [CodeSelectComponent, PlaForms, PlaSharedModule],
  template: `
    <pla-form
      [employeeId]="employeeId"
      [subtitle]="license?.type?.description"
      [title]="(license ? 'mobile.licenses.editLicense' : 'mobile.licenses.addLicense') | translate"
      [submission]="submission">
      <form *plaWhenLoaded="types; let types" [formGroup]="form" (ngSubmit)="onSubmit()">
        <pla-code-select
          required
          [control]="form.controls.typeCode"
          [codes]="types"
          [stored]="license?.type"
          [label]="'mobile.licenses.licenseOrCertification' | translate" />
        <pla-form-item
          ><zuv-label>{{ 'mobile.licenses.number' | translate }}</zuv-label
          ><zuv-input formControlName="number"
        /></pla-form-item>
        <pla-form-item
          ><zuv-label>{{ 'mobile.licenses.provider' | translate }}</zuv-label
          ><zuv-input formControlName="provider" autocapitalize="words"
        /></pla-form-item>
        <pla-date-picker
          controlName="dateReceived"
          [parentForm]="form"
          [label]="'mobile.licenses.dateReceived' | translate"
          [pickableEndDate]="today" />
        <pla-date-picker
          controlName="dateRenewal"
          [parentForm]="form"
          [label]="'mobile.licenses.dateRenewal' | translate"
          [pickableStartDate]="form.controls.dateReceived.value" />
      </form>
    </pla-form>
  `,
})
export class LicenseFormComponent implements OnInit {
  private readonly licensesService = inject(LicensesService);

  @Input() employeeId: EmployeeId = '';
  @Input() license?: License;

  /**
   * The values the form started with. They are set at the end of `ngOnInit`, hence the `!`, and
   * must not change afterwards, as they are the basis for finding what the user changed.
   */
  private shown!: LicenseChange;
  protected readonly today = isoDay();
  protected readonly submission = new FormSubmission(inject(RecordChangesService).failureTextOf);
  protected readonly types = injectAnswer(() => this.licensesService.getTypes());
  /**
   * The casts are needed because a bare null would give the date controls a type that allows no
   * string.
   */
  protected readonly form = new FormBuilder().nonNullable.group({
    typeCode: ['', Validators.required],
    number: '',
    provider: '',
    dateReceived: [null as string | null],
    dateRenewal: [null as string | null],
  });

  ngOnInit(): void {
    // `patchValue` ignores properties that have no control, so the whole license can be spread.
    // Only the type needs converting: a license with the type code `A` sets `typeCode` to `A`.
    if (this.license) this.form.patchValue({ ...this.license, typeCode: this.license.type.code });
    const { number, provider } = this.form.controls;
    // This has to follow the filling of the form: `orAsStored` is given the value that the control
    // has now, which before would be the empty string even for an existing license.
    for (const control of [number, provider])
      control.setValidators(orAsStored(Validators.maxLength(50), control.value));
    // Read back from the form rather than taken from `license`, so that it has the same fields as
    // the value read on submit.
    this.shown = this.form.getRawValue();
  }

  protected onSubmit(): void {
    if (this.form.invalid) return;
    // As constants, these keep their values for the function passed to `run`, even if an input
    // changes in the meantime.
    const { employeeId, license, shown, licensesService } = this;
    const change = this.form.getRawValue();
    // Only an edit can end here; a new license goes on to be added.
    if (license && this.submission.closeIfUnchanged(changesOf(shown, change))) return;
    // Undefined if the types aren't loaded or the chosen code isn't among them.
    const type = this.types.value()?.find(({ code }) => code === change.typeCode)?.description;
    // When editing, the form's subtitle already has the type from `license`.
    if (!license) this.submission.about = type;
    void this.submission.run(
      () =>
        license
          ? licensesService.update(employeeId, license, change, shown)
          : licensesService.add(employeeId, change, type),
      { saved: null },
    );
  }
}
