/*
 * Collects a reply to a help request, with files and, where allowed, the wish to reopen the
 * request. The form group holds the text and the checkbox, while `attachments` tracks the files
 * beside it. On submit, both are merged into one message and handed to `submission`, which writes
 * it as an `AddMessage` action.
 */
import { Component, Input } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { HrsdFileAttachmentComponent } from '../form/file-attachment.component';
import { FormAttachments } from '../form/form-attachments';
import { attachmentsOf } from '../knowledge-base-api';
import { HelpSubmission } from '../form/help-submission';
import { hasText } from '../form/request-form-helper';
import { AddMessage } from '../store/knowledge-base.actions';

@Component({
  selector: 'hrsd-add-message',
  imports: [HrsdFileAttachmentComponent, PlaForms, PlaSharedModule],
  template: `
    <pla-form
      [title]="'hrsd.new.message' | translate"
      [subtitle]="requestName"
      [submitLabel]="'pellora.Send' | translate"
      [submission]="submission"
      [banner]="attachments.banner()">
      <form [formGroup]="form" (ngSubmit)="send()">
        <pla-form-item required>
          <zuv-label>{{ 'hrsd.message' | translate }}</zuv-label>
          <zuv-textarea formControlName="content" />
        </pla-form-item>
        @if (canReopen) {
          <pla-form-item>
            <zuv-checkbox formControlName="reopen">{{ 'hrsd.request.reopen' | translate }}</zuv-checkbox>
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
export class HrsdAddMessageComponent {
  @Input() requestId = '';
  @Input() requestName?: string;
  /**
   * Only shows or hides the checkbox. The `reopen` control exists either way, so a message without
   * the checkbox still carries `reopen: false`.
   */
  @Input() canReopen = false;

  protected readonly submission = new HelpSubmission();
  protected readonly form = new FormGroup({
    content: new FormControl('', { nonNullable: true, validators: [Validators.required, hasText] }),
    reopen: new FormControl(false, { nonNullable: true }),
  });
  /**
   * Built from `form`, so it must stay declared below it: field initialisers run from top to
   * bottom.
   */
  protected readonly attachments = new FormAttachments(this.form);

  protected send(): void {
    // Pressing Send does nothing while the text is missing or the attachments aren't complete, so
    // a message can't leave without a file that is still pending.
    if (this.form.invalid || !this.attachments.areComplete()) return;
    const message = { ...this.form.getRawValue(), ...attachmentsOf(this.attachments.uploadedFiles()) };
    void this.submission.write(AddMessage({ requestId: this.requestId, message }));
  }
}
