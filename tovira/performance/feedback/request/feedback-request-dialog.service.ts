import { Injectable, inject } from '@angular/core';
import { FormOpener } from '@tovira/ui';
import type { PerformanceUser } from '../../core';
import type { FeedbackTopic } from '../feedback-topic';

/** The request that the wizard prepares. */
export interface FeedbackDraft {
  topic: FeedbackTopic;
  initiator: Pick<PerformanceUser, 'id'>;
  /** The skill or project. */
  context?: string;
}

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
