import { Injectable, inject } from '@angular/core';
import { LoggerService } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import type { AlertOptions } from '@ionic/core/components';
import { Store } from '@ngrx/store';
import { COMMENT_ACTION_CODE, InboxStatus, type InboxAction, type InboxItem } from './inbox-api';
import { InboxStatusLabels } from './inbox-status-labels';
import { SubmitInboxItemAction } from './inbox.actions';

const TIME_VERBS: Record<string, string | undefined> = {
  APPROVE: 'mobile.time.teamTimeOff.approve',
  APPROVE_CANCELLATION: 'mobile.time.teamTimeOff.approve',
  DENY: 'mobile.time.teamTimeOff.deny',
  REJECT_CANCELLATION: 'mobile.time.teamTimeOff.deny',
  SUBMIT_CANCELLATION: 'mobile.time.cancel',
};

const CANCELLATION_QUESTIONS: Record<string, string | undefined> = {
  SUBMIT_CANCELLATION: 'vaq.toa.page.timeOff.modal.cancel.confirmationMessage',
  REJECT_CANCELLATION: 'vaq.toa.page.timeOff.modal.cancel.confirmRejectCancellationMessage',
  APPROVE_CANCELLATION: 'vaq.toa.page.timeOff.modal.cancel.confirmCancelApprovalMessage',
};

const isTimeAction = ({ source }: InboxAction) => source?.startsWith('VAQ') ?? false;
const isComment = ({ code }: InboxAction) => code === COMMENT_ACTION_CODE;

/** Builds the alert that confirms an action on an inbox item, and the message after it. */
@Injectable({ providedIn: 'root' })
export class InboxActionDialogHelper {
  private readonly translation = inject(TranslationService);
  private readonly logger = inject(LoggerService);
  private readonly store = inject(Store);

  getActionDialogHeader(action?: InboxAction): string {
    if (!action) return '';
    if (action.confirmTitle) return action.confirmTitle;
    if (isComment(action)) return this.text('mobile.inbox.addComment');
    const actionName = isTimeAction(action) ? this.text(TIME_VERBS[action.code] ?? 'pellora.Cancel') : action.name;
    return this.translation.instant('mobile.inbox.actionMessage', { actionName });
  }

  getActionDialogSubheader(item: InboxItem, action: InboxAction): string {
    const key = isComment(action) ? 'mobile.inbox.commentVisible' : CANCELLATION_QUESTIONS[action.code];
    return key ? this.text(key) : [item.forEmployeeName, item.description].filter(Boolean).join(' - ');
  }

  getActionDialogPlaceholderText(action: InboxAction): string {
    if (action.commentRequired === true) return this.text('mobile.inbox.commentRequired');
    if (isTimeAction(action)) return this.text('mobile.time.optionalComment');
    if (isComment(action)) return this.text('pellora.Comment');
    return `${this.text('pellora.Comments')} (${this.text('pellora.Optional')})`;
  }

  getActionDialogOkButtonText(action: InboxAction): string {
    if (isComment(action)) return this.text('pellora.Submit');
    if (isTimeAction(action)) return this.text(TIME_VERBS[action.code] ?? 'mobile.time.cancel');
    return action.code === 'CANCL' ? this.text('pellora.CancelRequest') : action.name;
  }

  getAlertCancelButtonText(action: InboxAction): string {
    return this.text(isTimeAction(action) ? 'mobile.common.notNow' : 'pellora.Cancel');
  }

  /** The gateway stores Latin-1 only. */
  sanitizeComments(text: string): string {
    return text.replace(/[\u0100-\uffff]/g, '');
  }

  getActionSubmittedSuccessMessage(action: InboxAction, status?: InboxStatus): string {
    if (status === InboxStatus.Waiting) return this.text('mobile.inbox.additionalApproval');
    if (status !== InboxStatus.Done) return this.text('pellora.Success');
    const label = this.text(InboxStatusLabels[action.code] ?? action.name);
    return this.translation.instant('mobile.inbox.moveToDone', { action: label.toLowerCase() });
  }

  getAlertConfig(item: InboxItem, action: InboxAction, comments = ''): AlertOptions {
    const placeholder = this.getActionDialogPlaceholderText(action);
    return {
      header: this.getActionDialogHeader(action),
      subHeader: this.getActionDialogSubheader(item, action),
      inputs: [
        { name: 'comments', type: 'text', value: comments, placeholder, attributes: { 'aria-label': placeholder } },
      ],
      buttons: [
        {
          text: this.getAlertCancelButtonText(action),
          role: 'cancel',
          cssClass: 'secondary cancel-inbox-action-button',
          handler: () => this.logger.debug(`InboxDetailsEffects: action dialog: cancel on ${action.name}`),
        },
        {
          text: this.getActionDialogOkButtonText(action),
          cssClass: 'confirm-inbox-action-button',
          handler: ({ comments = '' }: { comments?: string } = {}) => {
            if (!comments && action.commentRequired) return false;
            this.store.dispatch(SubmitInboxItemAction({ item, action, comments }));
            return true;
          },
        },
      ],
    };
  }

  private text(key: string): string {
    return this.translation.instant(key);
  }
}
