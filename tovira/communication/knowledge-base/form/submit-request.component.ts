import { Component, Input, type OnInit } from '@angular/core';
import { FormControl, FormRecord } from '@angular/forms';
import { PlaForms, PlaSharedModule, SelectorMode, type OptionSelectorConfiguration } from '@tovira/ui';
import { FieldType, attachmentsOf, type FormField, type RequestForm } from '../knowledge-base-api';
import { HrsdFileAttachmentComponent } from './file-attachment.component';
import { FormAttachments } from './form-attachments';
import { answersOf, controlsOf } from './request-form-helper';
import { HelpSubmission } from './help-submission';

interface CategoryChoice {
  id: string;
  displayName: string;
  slug: string;
}

/**
 * The default form, for questions that no other form covers: the user chooses a category and answers a few questions.
 */
@Component({
  selector: 'hrsd-submit-request',
  imports: [HrsdFileAttachmentComponent, PlaForms, PlaSharedModule],
  template: `
    <pla-form [title]="'hrsd.submitRequest' | translate" [submission]="submission" [banner]="attachments.banner()">
      <form [formGroup]="form" (ngSubmit)="submit()">
        <pla-form-item>
          <pla-select [formControl]="category" [label]="'hrsd.category' | translate" [config]="categoryConfig" />
        </pla-form-item>
        @for (field of fields; track field.slug) {
          <pla-form-item [required]="!!field.required">
            <zuv-label>{{ field.label }}</zuv-label>
            <zuv-textarea [formControlName]="field.slug" [placeholder]="field.placeholder" />
          </pla-form-item>
        }
        <hrsd-file-attachment
          [files]="attachments.uploadedFiles()"
          [isUploading]="attachments.isUploading()"
          (uploadFile)="attachments.upload($event)"
          (deleteFile)="attachments.remove($event)" />
      </form>
    </pla-form>
  `,
})
export class HrsdSubmitRequestComponent implements OnInit {
  @Input() categories: readonly CategoryChoice[] = [];
  @Input() currentCategory!: CategoryChoice;
  @Input() requestFormDetail!: RequestForm;

  protected readonly submission = new HelpSubmission();
  protected readonly form = new FormRecord<FormControl>({});
  protected readonly attachments = new FormAttachments(this.form);
  protected readonly category = new FormControl('', { nonNullable: true });
  protected categoryConfig?: OptionSelectorConfiguration;
  protected fields: FormField[] = [];

  ngOnInit(): void {
    const { fields = [] } = this.requestFormDetail.form_definition;
    this.fields = fields.filter(({ type_id }) => type_id === FieldType.TEXT || type_id === FieldType.PARAGRAPH);
    for (const [key, control] of this.fields.flatMap(field => controlsOf(field, [])))
      this.form.addControl(key, control);
    const options = this.categories.map(({ slug, displayName }) => ({ value: slug, label: { value: displayName } }));
    this.categoryConfig = { mode: SelectorMode.SINGLE_SELECT, options };
    this.category.setValue(this.currentCategory.slug);
  }

  protected submit(): void {
    if (this.form.invalid || !this.attachments.areComplete()) return;
    const request = {
      form_id: this.requestFormDetail.id,
      category_slug: this.category.value,
      form_data: this.fields.map(field => ({ field_id: field.slug, values: answersOf(field, [], this.form.value) })),
      ...attachmentsOf(this.attachments.uploadedFiles()),
    };
    void this.submission.submit(request, this.requestFormDetail);
  }
}
