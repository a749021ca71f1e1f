import { Injectable, inject } from '@angular/core';
import { FormOpener } from '@tovira/ui';
import type { FeedbackDraft } from './feedback-request-wizard.component';

/** Opens the wizard that sends a request for feedback. */
@Injectable({ providedIn: 'root' })
export class FeedbackRequestDialogService {
  private readonly forms = inject(FormOpener);

  /** Returns the id of the new feedback, or nothing if none was sent. */
  async open(draft: FeedbackDraft | Promise<FeedbackDraft>): Promise<string | null | undefined> {
    const load = () => import('./feedback-request-wizard.component').then(file => file.FeedbackRequestWizardComponent);
    const inputs = Promise.resolve(draft).then(feedback => ({ feedback }));
    return (await this.forms.open(load, inputs)) as string | null | undefined;
  }
}
