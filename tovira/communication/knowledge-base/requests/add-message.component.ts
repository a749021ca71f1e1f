import { Component, Input, inject, type OnInit } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { HrsdFileAttachmentComponent } from '../form/file-attachment.component';
import { hasText } from '../form/request-form-helper';
import { SendingForm, uploadIdsOf } from '../form/sending-form';
import { HrsdRequestsService } from '../hrsd-api.services';
import { AddMessage } from '../store/knowledge-base.actions';

@Component({
  selector: 'hrsd-add-message',
  imports: [HrsdFileAttachmentComponent, PlaForms, PlaSharedModule],
  template: `
    <pla-form
      [title]="'hrsd.new.message' | translate"
      [submitLabel]="'pellora.Send' | translate"
      [disableSubmit]="sending.isSaving()"
      [banner]="sending.banner()">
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
          [files]="sending.uploadedFiles()"
          [isUploading]="sending.isUploading()"
          (uploadFile)="sending.upload($event)"
          (deleteFile)="sending.remove($event)" />
      </form>
    </pla-form>
  `,
})
export class HrsdAddMessageComponent implements OnInit {
  private readonly requests = inject(HrsdRequestsService);

  @Input() requestId = '';
  @Input() canReopen = false;

  protected readonly sending = new SendingForm();
  protected readonly form = new FormGroup({
    content: new FormControl('', { nonNullable: true, validators: [Validators.required, hasText] }),
    reopen: new FormControl(false, { nonNullable: true }),
  });

  ngOnInit(): void {
    this.requests.beginMessage(this.requestId);
  }

  protected send(): void {
    if (this.form.invalid || !this.sending.maySend()) return;
    const message = { ...this.form.getRawValue(), attachments: uploadIdsOf(this.sending.uploadedFiles()) };
    void this.sending.send(AddMessage({ requestId: this.requestId, message }));
  }
}
