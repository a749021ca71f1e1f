import { inject } from '@angular/core';
import { Store, type Action } from '@ngrx/store';
import { AnalyticsNavPushPage } from '@tovira/core/state';
import { FormOpener, FormSubmission } from '@tovira/ui';
import { HrsdSharedService } from '../hrsd-api.services';
import type { RequestBody, RequestForm } from '../knowledge-base-api';
import { SubmitRequest, WriteFailed, WriteSucceeded } from '../store/knowledge-base.actions';

export enum RequestFormEvent {
  SubmitError = 'Mobile HRSD - Request Form Submit Error',
  SaveDraft = 'Mobile HRSD - Request Form Save Draft',
  UpdateDraft = 'Mobile HRSD - Request Form Update Draft',
  DeleteDraft = 'Mobile HRSD - Request Form Delete Draft',
}

/** Sends HR help's forms: dispatches the write and waits for its outcome. All writes share the same outcome actions. */
export class HelpSubmission extends FormSubmission {
  private readonly hrsdStore = inject(Store);
  private readonly forms = inject(FormOpener);

  constructor() {
    const shared = inject(HrsdSharedService);
    super(error => shared.refusalText(error));
  }

  write(action: Action): Promise<boolean> {
    return this.send(action, WriteSucceeded, WriteFailed);
  }

  /** Sends a request and confirms it in HR's own words, where the form has some. */
  async submit(request: RequestBody, { success_message }: RequestForm): Promise<void> {
    if (!(await this.write(SubmitRequest({ request })))) return this.track(RequestFormEvent.SubmitError);
    if (this.wasAbandoned) return;
    await this.forms.open(() => import('./success-alert.component').then(file => file.HrsdSuccessAlertComponent), {
      alertTitleKey: 'hrsd.form.submit.success',
      successMessage: success_message,
      fallbackMessageKey: 'hrsd.form.submit.successMessage',
    });
  }

  track(name: RequestFormEvent): void {
    this.hrsdStore.dispatch(AnalyticsNavPushPage({ name }));
  }
}
