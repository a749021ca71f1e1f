import { Component, Input, inject, type OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Validators } from '@angular/forms';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { injectAnswer } from '@tovira/core/http/inject-answer';
import { changesOf } from '@tovira/core/http/record-writes';
import { selectProfileById, type EmployeeId, type PhoneNumber } from '@tovira/core/people';
import { FormSubmission, PlaForms, PlaSharedModule } from '@tovira/ui';
import { forkJoin } from 'rxjs';
import { formatPhoneNumber } from '@tovira/ui/formats/phone-number';
import { PhoneFormComponent, createPhoneNumbersFormGroup, type PhoneGroup } from '../personal/sub-forms';
import { CodeSelectComponent } from '../records/code-select.component';
import { CountriesService } from '../records/countries.service';
import { RecordChangesService } from '../records/record-changes.service';
import { AlternatePhoneNumbersService, HideAlternatePhoneNumberModal } from './alternate-phone-numbers.service';

@Component({
  selector: 'pla-alternate-phone-form',
  imports: [CodeSelectComponent, PhoneFormComponent, PlaForms, PlaSharedModule],
  template: `
    <pla-form
      [employeeId]="employeeId"
      [subtitle]="previous && formatPhoneNumber(previous.number, previous.countryCode)"
      [title]="(previous ? 'mobile.people.phone.edit' : 'mobile.people.phone.add') | translate"
      [submission]="submission">
      <form *plaWhenLoaded="lists; let lists" [formGroup]="form" (ngSubmit)="onSubmit()">
        <pla-code-select
          required
          [control]="form.controls.type"
          [codes]="lists.phoneTypes"
          [label]="'pellora.PhoneType' | translate" />
        <pla-phone-form [required]="true" [group]="form" [countries]="lists.countries" />
      </form>
    </pla-form>
  `,
})
export class AlternatePhoneFormComponent implements OnInit {
  private readonly store = inject(Store);
  private readonly phones = inject(AlternatePhoneNumbersService);
  private readonly places = inject(CountriesService);

  @Input() employeeId: EmployeeId = '';
  @Input() previous?: PhoneNumber;

  protected readonly formatPhoneNumber = formatPhoneNumber;
  protected readonly submission = new FormSubmission(inject(RecordChangesService).failureTextOf);
  protected readonly lists = injectAnswer(() =>
    forkJoin({ phoneTypes: this.phones.getPhoneTypes(), countries: this.places.getCountries() }),
  );
  protected form!: PhoneGroup;
  private shown!: PhoneNumber;

  constructor() {
    inject(Actions)
      .pipe(ofType(HideAlternatePhoneNumberModal), takeUntilDestroyed())
      .subscribe(() => void this.submission.close());
  }

  ngOnInit(): void {
    const countryCode = this.store.selectSignal(selectProfileById(this.employeeId))()?.companyCountryCode;
    this.form = createPhoneNumbersFormGroup(this.previous ?? { type: '', number: '', private: true, countryCode });
    this.form.controls.number.addValidators(Validators.required);
    this.shown = this.form.getRawValue();
  }

  protected onSubmit(): void {
    if (this.form.invalid) return;
    const { employeeId, previous, shown } = this;
    const phone: PhoneNumber = this.form.getRawValue();
    if (previous && this.submission.closeIfUnchanged(changesOf(shown, phone))) return;
    if (!previous) this.submission.about = formatPhoneNumber(phone.number, phone.countryCode);
    void this.submission.run(() => this.phones.submit(employeeId, { previous, phone }, shown), { saved: null });
  }
}
