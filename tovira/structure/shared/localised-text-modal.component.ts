import { Component, computed, inject, input, output, signal, viewChild } from '@angular/core';
import { FormArray, FormControl, FormRecord, Validators } from '@angular/forms';
import { TranslatePipe, TranslationService } from '@frame/language';
import { ZuvInputContainer } from '@bindings/generated/elements';
import { PlaForms } from '@tovira/ui';
import { DEFAULT_LOCALE, type LocaleEntry, type SupportedLocale, type TenantLocale } from '../core';
import { ConfirmDialogComponent } from './confirm-dialog.component';
import { ErrorBannerComponent } from './error-banner.component';

export interface LocalisedField {
  /** The name of the field's form control. */
  label: string;
  /** The field's label, translated. */
  heading: string;
  maxLength: number;
  /** Whether the tenant's locale needs a text. */
  isRequired?: boolean;
  /** The texts so far, by locale code. */
  values: Partial<Record<string, string>>;
}

export interface LocalisedTextAnswer {
  label: string;
  translated: LocaleEntry[];
}

/** Takes one text per supported locale for a field of a form. */
@Component({
  selector: 'bs-pa-localised-text-modal',
  imports: [ConfirmDialogComponent, ErrorBannerComponent, PlaForms, TranslatePipe, ZuvInputContainer],
  template: `
    <bs-pa-confirm-dialog
      [header]="'cxhr.positionStructure.localisedText.heading' | translate: { field: field()?.heading }"
      [confirmLabel]="'cxhr.positionStructure.saveButtonLabel' | translate"
      [mayConfirm]="validate"
      (confirmed)="save()">
      @if (localeDataModalError(); as message) {
        <bs-pa-error-banner typeOfBanner="important" [surfaceColor]="false" [hideRefreshBtn]="true">{{
          message
        }}</bs-pa-error-banner>
      }
      <div class="fields">
        @for (group of form().controls; track group; let index = $index) {
          @let row = localeCodesArray()[index];
          <zuv-input-container [formGroup]="group">
            <zuv-label [id]="row.localeCode">{{ row.header }}</zuv-label>
            <zuv-input
              [attr.aria-labelledby]="row.localeCode"
              [formControlName]="row.localeCode"
              [required]="checkFieldIsRequired(row.localeCode)"
              [error]="checkIfFieldIsValid(row.localeCode, group.controls[row.localeCode])"
              [attr.maxlength]="inputMaxLength()" />
          </zuv-input-container>
        }
      </div>
    </bs-pa-confirm-dialog>
  `,
  styles: `
    .fields {
      display: grid;
      min-width: min(24rem, 65vw);
    }
  `,
})
export class LocalisedTextModalComponent {
  private readonly translation = inject(TranslationService);

  readonly listOfSupportedLocales = input<readonly SupportedLocale[] | null>();
  readonly localeDataForTenant = input<TenantLocale | null>();
  readonly saved = output<LocalisedTextAnswer>();

  private readonly dialog = viewChild.required(ConfirmDialogComponent);
  protected readonly field = signal<LocalisedField | null>(null);
  protected readonly localeCodesArray = signal<readonly SupportedLocale[]>([]);
  protected readonly form = signal(new FormArray<FormRecord<FormControl<string>>>([]));
  protected readonly inputMaxLength = computed(() => this.field()?.maxLength);
  protected readonly localeDataModalError = signal('');

  open(field: LocalisedField): void {
    this.field.set(field);
    this.localeCodesArray.set(this.listOfSupportedLocales() ?? []);
    const groups = this.localeCodesArray().map(({ localeCode }) => {
      const validators = [Validators.maxLength(field.maxLength), Validators.pattern(/\S/)];
      return new FormRecord({
        [localeCode]: new FormControl(field.values[localeCode] ?? '', { nonNullable: true, validators }),
      });
    });
    this.form.set(new FormArray(groups));
    this.localeDataModalError.set('');
    this.dialog().present();
  }

  protected checkFieldIsRequired(localeCode: string): boolean {
    return !!this.field()?.isRequired && localeCode === (this.localeDataForTenant()?.localeCode || DEFAULT_LOCALE);
  }

  /** Whether the input shows its error state. */
  protected checkIfFieldIsValid(localeCode: string, control: FormControl<string>): boolean {
    return (
      !!this.localeDataModalError() && (control.invalid || (this.checkFieldIsRequired(localeCode) && !control.value))
    );
  }

  protected readonly validate = (): boolean => {
    const controls = this.form().controls.flatMap(group => Object.entries(group.controls));
    const error = controls.some(([localeCode, { value }]) => this.checkFieldIsRequired(localeCode) && !value)
      ? 'cxhr.positionStructure.requiredFieldError'
      : controls.some(([, control]) => control.hasError('pattern'))
        ? 'cxhr.positionStructure.onlySpaceNotAllowedError'
        : this.form().invalid && 'cxhr.positionStructure.addEditPosition.defaultError';
    this.localeDataModalError.set(error ? this.translation.instant(error) : '');
    return !error;
  };

  protected save(): void {
    const { label } = this.field()!;
    const texts = this.form()
      .getRawValue()
      .flatMap(group => Object.entries(group));
    this.saved.emit({ label, translated: texts.map(([localeCode, text]) => ({ localeCode, [label]: text.trim() })) });
  }
}
