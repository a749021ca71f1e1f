/*
 * Edits one form field's text in a separate input per supported locale and hands the trimmed texts
 * back when the form is done. The controls are built once, in ngOnInit, and are keyed by locale
 * code; the template, the limits and the saved entries all rely on that same key. Saving an
 * invalid form does nothing, while a valid one closes the submission with the answer.
 */
import { Component, Input, type OnInit } from '@angular/core';
import { FormControl, FormRecord, Validators, type ValidatorFn } from '@angular/forms';
import { TranslatePipe } from '@frame/language';
import { FormSubmission, PlaForms } from '@tovira/ui/forms';
import type { LocaleEntry, SupportedLocale } from '../core';

export interface LocalisedField {
  /** The name of the field's form control. */
  label: string;
  /** The field's label, translated. */
  heading: string;
  maxLength: number;
  /** The locale that must have a text. */
  requiredLocale?: string;
  /** The current texts, by locale code. */
  values: Partial<Record<string, string>>;
}

export interface LocalisedTextAnswer {
  label: string;
  translated: LocaleEntry[];
}

/** Edits the text of a form field in every supported locale. Open it with `FormOpener`. */
@Component({
  selector: 'bs-pa-localised-text-modal',
  imports: [PlaForms, TranslatePipe],
  template: `
    <pla-form
      [title]="'cxhr.positionStructure.localisedText.heading' | translate: { field: field.heading }"
      [submitLabel]="'pellora.Done' | translate"
      [submission]="submission">
      <form [formGroup]="form" (ngSubmit)="save()">
        @for (locale of listOfSupportedLocales; track locale.localeCode) {
          <pla-form-item
            [required]="locale.localeCode === field.requiredLocale"
            [messages]="{ pattern: 'cxhr.positionStructure.onlySpaceNotAllowedError' | translate }">
            <zuv-label>{{ locale.header }}</zuv-label>
            <zuv-input [formControlName]="locale.localeCode" [maxlength]="$any(maxLengthOf(locale.localeCode))" />
          </pla-form-item>
        }
      </form>
    </pla-form>
  `,
})
export class LocalisedTextModalComponent implements OnInit {
  @Input({ required: true }) field!: LocalisedField;
  @Input({ required: true }) listOfSupportedLocales!: readonly SupportedLocale[];

  protected readonly submission = new FormSubmission();
  protected readonly form = new FormRecord<FormControl<string>>({});

  ngOnInit(): void {
    const { maxLength, requiredLocale, values } = this.field;
    for (const { localeCode } of this.listOfSupportedLocales) {
      const hasRightLength = Validators.maxLength(maxLength);
      // A saved text stays valid while it is unchanged, whatever its length. With a limit of 10
      // and a saved text of 14 characters, the 14 pass, but an edit down to 12 fails.
      const validators: ValidatorFn[] = [
        control => (control.value === values[localeCode] ? null : hasRightLength(control)),
        Validators.pattern(/\S/),
      ];
      // Validators.pattern accepts an empty string, so without this the required locale could be
      // left blank.
      if (localeCode === requiredLocale) validators.push(Validators.required);
      this.form.addControl(localeCode, new FormControl(values[localeCode] ?? '', { nonNullable: true, validators }));
    }
  }

  /** A saved text, such as an imported one, may be longer than the limit. */
  protected maxLengthOf(localeCode: string): number | undefined {
    // For a limit of 10, a saved text of 14 characters gives undefined and one of exactly 10 gives
    // 10.
    const { maxLength, values } = this.field;
    return (values[localeCode]?.length ?? 0) > maxLength ? undefined : maxLength;
  }

  protected save(): void {
    if (this.form.invalid) return;
    const { label } = this.field;
    // With the label "title", a control "en-US" holding " North " becomes { localeCode: "en-US",
    // title: "North" }. The length check ran before this trim, so it counted the outer spaces.
    const translated = Object.entries(this.form.getRawValue()).map(([localeCode, text]) => ({
      localeCode,
      [label]: text.trim(),
    }));
    void this.submission.close({ label, translated } satisfies LocalisedTextAnswer);
  }
}
