import { Injectable, inject } from '@angular/core';
import { NavigationDataService, injectRememberPage } from '@frame/navigation';
import { FormOpener } from '@tovira/ui';
import { FeedbackItemKind } from './feedback-enums';
import type { FeedbackTopic } from './feedback-topic';
import type { AttentionCard } from './performance-feedback.service';

/** Opens feedback's modals, and the pages that follow them. */
@Injectable({ providedIn: 'root' })
export class FeedbackDialogsService {
  private readonly forms = inject(FormOpener);
  private readonly nav = inject(NavigationDataService);
  private readonly rememberPage = injectRememberPage();

  async showPledge(currentUserId: string, personSettingsExist: boolean): Promise<boolean> {
    const load = () => import('./hub/feedback-pledge.component').then(file => file.FeedbackPledgeComponent);
    return !!(await this.forms.open(load, { currentUserId, personSettingsExist }));
  }

  /** Shows a topic's questions and, once a request is sent from there, the topic's requests. */
  async askAbout(topic: FeedbackTopic, context?: string): Promise<void> {
    const load = () => import('./request/ask-for-feedback.component').then(file => file.AskForFeedbackComponent);
    const isPageShown = this.rememberPage();
    const isSent = await this.forms.open(load, { topicId: topic.id, context });
    if (isSent && isPageShown()) this.showPastRequests(topic, context);
  }

  /** Returns true if a request was open: it may be answered or canceled now, so the cards must be reloaded. */
  async openCard({ kind, feedbackId, requestId }: AttentionCard): Promise<boolean> {
    if (kind === FeedbackItemKind.FEEDBACK) {
      this.showFeedback(feedbackId);
      return false;
    }
    const load = () => import('./give/give-feedback-form.component').then(file => file.GiveFeedbackFormComponent);
    await this.forms.open(load, { requestId: requestId! });
    return true;
  }

  showFeedback(feedbackId: string): void {
    this.nav.forward('FeedbackResponseDetailsPage', { params: { feedbackId } });
  }

  showPastRequests({ id: topicId, currentVersion }: FeedbackTopic, context?: string): void {
    if (context) this.nav.forward('ContextFeedbackDetailsListPage', { params: { topicId, context } });
    else
      this.nav.forward('TopicFeedbackDetailsListPage', {
        params: { topicId, topicName: currentVersion?.name || topicId },
      });
  }
}
