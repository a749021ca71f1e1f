import { Injectable, inject, type Type } from '@angular/core';
import { TranslationService } from '@frame/language';
import { NavigationDataService } from '@frame/navigation';
import { ModalController } from '@frame/ui/overlays';
import type { PerformanceUser } from '../core';
import { FeedbackItemKind } from './feedback-enums';
import type { FeedbackTopic } from './feedback-topic';
import type { AttentionCard } from './performance-feedback.service';

/** The request that the wizard prepares. */
export interface FeedbackDraft {
  topic: FeedbackTopic;
  initiator: Pick<PerformanceUser, 'id'>;
  /** The skill or project. */
  context?: string;
}

/** By the modal's id, for screen readers. */
const DIALOG_NAMES = {
  FeedbackPledge: 'mobile.perf.feedback.pledge.title',
  AskForFeedback: 'mobile.perf.feedback.askForFeedback',
  FeedbackRequestWizard: 'mobile.perf.feedback.askForFeedback',
  GiveFeedbackForm: 'mobile.perf.feedback',
};

/** Opens the modals of feedback, and what follows them. */
@Injectable({ providedIn: 'root' })
export class FeedbackDialogsService {
  private readonly modals = inject(ModalController);
  private readonly nav = inject(NavigationDataService);
  private readonly translate = inject(TranslationService);
  private readonly opening = new Set<string>();

  async showPledge(currentUserId: string, personSettingsExist: boolean): Promise<boolean> {
    const load = async () => (await import('./hub/feedback-pledge.component')).FeedbackPledgeComponent;
    return !!(await this.open('FeedbackPledge', load, { currentUserId, personSettingsExist }));
  }

  /** For whoever leaves by the browser's history: the pledge is no business of the next page. */
  closePledge(): void {
    this.modals.dismiss(false, undefined, 'FeedbackPledge').catch(() => {
      // It is closed already.
    });
  }

  /** Shows a topic's questions and, once a request is sent from there, the topic's requests. */
  async askAbout(topic: FeedbackTopic, context?: string): Promise<void> {
    const load = async () => (await import('./request/ask-for-feedback.component')).AskForFeedbackComponent;
    if (await this.open('AskForFeedback', load, { topicId: topic.id, context })) this.showPastRequests(topic, context);
  }

  /** Gives the id of the new feedback, or nothing when none was sent. */
  requestFeedback(feedback: FeedbackDraft): Promise<string | undefined> {
    const load = async () =>
      (await import('./request/feedback-request-wizard.component')).FeedbackRequestWizardComponent;
    return this.open<string>('FeedbackRequestWizard', load, { feedback });
  }

  /** Tells whether the card is dealt with, so that the cards must be read anew. */
  async openCard({ kind, feedbackId, requestId }: AttentionCard): Promise<boolean> {
    if (kind === FeedbackItemKind.FEEDBACK) {
      this.showFeedback(feedbackId);
      return false;
    }
    const load = async () => (await import('./give/give-feedback-form.component')).GiveFeedbackFormComponent;
    return !!(await this.open('GiveFeedbackForm', load, { requestId }));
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

  /** A second tap while the modal is on its way opens nothing. A tap beside it must not lose what was typed. */
  private async open<Result = boolean>(
    id: keyof typeof DIALOG_NAMES,
    load: () => Promise<Type<unknown>>,
    componentProps: Record<string, unknown>,
  ): Promise<Result | undefined> {
    if (this.opening.has(id)) return undefined;
    this.opening.add(id);
    let dismissal;
    try {
      const component = await load();
      const modal = await this.modals.create({
        id,
        component,
        componentProps,
        cssClass: 'tmb-form',
        backdropDismiss: false,
        htmlAttributes: { 'aria-label': this.translate.instant(DIALOG_NAMES[id]) },
      });
      dismissal = modal.onDidDismiss<Result>();
      await modal.present();
    } finally {
      this.opening.delete(id);
    }
    return (await dismissal).data;
  }
}
