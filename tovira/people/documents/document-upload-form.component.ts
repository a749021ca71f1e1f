/*
 * The fields of a document upload, and the factory for the form group behind them. The parent
 * creates the group, passes it in and keeps it, so this component holds no answers of its own.
 * Choosing a file and submitting are passed up as events; the parent writes the chosen file into
 * the group and hands its name back for display.
 */
import { Component, input, output } from '@angular/core';
import { FormBuilder, Validators } from '@angular/forms';
import type { Code } from '@tovira/core/people';
import {
  PlaForms,
  PlaSharedModule,
  SelectorMode,
  type OptionSelectorConfiguration,
  type SelectorOption,
} from '@tovira/ui';
import { codeOptions } from '../records/code-select.component';
import { DocumentLimits } from './documents-api';

/**
 * `file` is required like the rest but has no input in the template, so the group stays invalid
 * until the parent sets it. A title of blanks passes `required`, which looks only for an empty
 * string; the `\S` pattern is what rejects it.
 */
export function createDocumentUploadForm() {
  // With this builder, `reset` goes back to the initial values instead of null, so
  // `isViewableByEmployee` would return to true.
  const build = new FormBuilder().nonNullable;
  return build.group({
    file: build.control<File | null>(null, Validators.required),
    documentCategory: build.control<{ value: string; label: string } | null>(null, Validators.required),
    documentTitle: [
      '',
      [Validators.required, Validators.pattern(/\S/), Validators.maxLength(DocumentLimits.docTitleMaxLength)],
    ],
    expirationDate: build.control<string | null>(null),
    notes: ['', Validators.maxLength(DocumentLimits.notesMaxLength)],
    isViewableByEmployee: true,
  });
}

@Component({
  selector: 'pell-document-upload-form',
  imports: [PlaForms, PlaSharedModule],
  template: `
    <form [formGroup]="form()" (ngSubmit)="addDocument.emit()">
      <div class="file">
        <zuv-button emphasis="mid" parentIcon="attach" (zuvMenuTrigger)="chooseFile.emit()">{{
          'mobile.people.document.chooseFile' | translate
        }}</zuv-button>
        <span role="status">{{ fileName() }}</span>
      </div>
      <pla-form-item
        ><pla-select
          required
          formControlName="documentCategory"
          [label]="'mobile.people.document.documentCategory' | translate"
          [getConfigFn]="getDocumentCategoryConfig"
      /></pla-form-item>
      <pla-form-item
        ><zuv-label>{{ 'mobile.people.document.title' | translate }}</zuv-label
        ><zuv-input required formControlName="documentTitle" autocapitalize="sentences"
      /></pla-form-item>
      <pla-date-picker
        controlName="expirationDate"
        [parentForm]="form()"
        [label]="'pellora.ExpirationDate' | translate"
        [canBackwardsSelected]="false"
        [pickableEndDate]="pickableEndDate" />
      <pla-form-item
        ><zuv-label>{{ 'pellora.Notes' | translate }}</zuv-label
        ><zuv-textarea formControlName="notes"
      /></pla-form-item>
      @if (!isMyself()) {
        <pla-form-item
          ><zuv-checkbox formControlName="isViewableByEmployee">{{
            'mobile.people.document.viewableByEmployee' | translate
          }}</zuv-checkbox></pla-form-item
        >
      }
    </form>
  `,
  styles: `
    .file {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: var(--zuv_ref_spacing_08);
      margin-bottom: var(--zuv_ref_spacing_16);
      overflow-wrap: anywhere;
    }
  `,
})
export class DocumentUploadFormComponent {
  readonly documentCategories = input.required<Code[]>();
  /**
   * Must be the group that the parent submits, since the inputs and the category selector write
   * straight into it.
   */
  readonly form = input.required<ReturnType<typeof createDocumentUploadForm>>();
  readonly fileName = input<string>();
  /**
   * While it is undefined, the checkbox for the employee's view is shown, as for somebody else's
   * record. When it is hidden, its control still keeps its value, which starts as true.
   */
  readonly isMyself = input<boolean>();
  readonly addDocument = output();
  readonly chooseFile = output();

  /**
   * Worked out once, when the component is created. With a limit of 3 years it is today's date
   * three years on; 29 February would roll over to 1 March, as `setFullYear` does for a day that
   * doesn't exist.
   */
  protected readonly pickableEndDate = new Date(
    new Date().setFullYear(new Date().getFullYear() + DocumentLimits.years),
  );

  /**
   * An arrow function, so that `this` still means this component when `pla-select` calls it. It
   * builds a new configuration on each call, so the selector opens with the current categories and
   * the current choice.
   */
  protected readonly getDocumentCategoryConfig = (): OptionSelectorConfiguration => {
    const { documentCategory } = this.form().controls;
    // In single-select mode just the first option counts. The control keeps the label beside the
    // code, with an empty text if the option has none.
    const apply = ([option]: SelectorOption[]) =>
      documentCategory.setValue({ value: option.value, label: option.label.value ?? '' });
    // Only the code marks the selection: `{ value: 'TAX', label: 'Tax' }` becomes `['TAX']`, and
    // no choice becomes an empty list.
    return {
      mode: SelectorMode.SINGLE_SELECT,
      title: { translationKey: 'mobile.people.document.documentCategory' },
      searchPlaceholder: { translationKey: 'pellora.Search' },
      enableSearch: true,
      options: codeOptions.mapItems(this.documentCategories()),
      selectedValues: documentCategory.value ? [documentCategory.value.value] : [],
      actions: [{ label: { translationKey: 'pellora.Apply' }, isPrimary: true, handler: apply }],
    };
  };
}
