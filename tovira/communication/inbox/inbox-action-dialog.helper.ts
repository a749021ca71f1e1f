/*
 * Turns an inbox action into the texts and buttons of its confirmation alert, and reduces comments
 * to characters that Latin-1 has. The wording depends on three cases: plain comments, time off
 * actions, and all others, which mostly use the action's own name. Confirming first runs the
 * comment through faultOf; a faulty one keeps the alert open, and a good one is dispatched as
 * SubmitInboxItemAction. Sanitizing happens later, when the effects send the comment.
 */
import { Injectable, inject } from '@angular/core';
import { LoggerService } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import type { AlertOptions } from '@ionic/core/components';
import { Store } from '@ngrx/store';
import { COMMENT_ACTION_CODE, InboxStatus, type InboxAction, type InboxItem } from './inbox-api';
import { doneLabel } from './inbox-status-labels';
import { SubmitInboxItemAction } from './inbox.actions';

/**
 * Keyed by action code. A time action whose code is missing here is worded as the cancellation of
 * a request, in the header as well as on the confirm button.
 */
const TIME_VERBS: Record<string, string | undefined> = {
  APPROVE: 'mobile.time.teamTimeOff.approve',
  APPROVE_CANCELLATION: 'mobile.time.teamTimeOff.approve',
  DENY: 'mobile.time.teamTimeOff.deny',
  REJECT_CANCELLATION: 'mobile.time.teamTimeOff.deny',
};

/**
 * A code listed here gets its question as the subheader, and counts as a time action for the
 * header even if its source doesn't say so.
 */
const CANCELLATION_QUESTIONS: Record<string, string | undefined> = {
  SUBMIT_CANCELLATION: 'vaq.toa.page.timeOff.modal.cancel.confirmationMessage',
  REJECT_CANCELLATION: 'vaq.toa.page.timeOff.modal.cancel.confirmRejectCancellationMessage',
  APPROVE_CANCELLATION: 'vaq.toa.page.timeOff.modal.cancel.confirmCancelApprovalMessage',
};

/** The gateway stores Latin-1 only, but phones and office programs write these by themselves. */
const PLAIN_CHARACTERS: Record<string, string | undefined> = {
  '‘': "'",
  '’': "'",
  '‚': "'",
  '‛': "'",
  '′': "'",
  '“': '"',
  '”': '"',
  '„': '"',
  '″': '"',
  '‹': '<',
  '›': '>',
  '‐': '-',
  '‑': '-',
  '–': '-',
  '—': '-',
  '−': '-',
  '…': '...',
  '•': '-',
  '€': 'EUR',
  '™': '(TM)',
  œ: 'oe',
  Œ: 'OE',
  ł: 'l',
  Ł: 'L',
  đ: 'd',
  Đ: 'D',
};
/** Between numbers, in emoji and in text from other programs. They leave nothing that anybody would miss. */
const SPACES = /[\u2000-\u200a\u202f\u205f\u3000]/gu;
/**
 * Removed rather than replaced by a space, since these have no width. A heart typed as U+2764
 * U+FE0F thus loses its variation selector, and only the heart itself is reported as unstorable.
 */
const INVISIBLE = /[\u200b-\u200f\u2060\ufe00-\ufe0f\ufeff]/gu;
/**
 * The u flag matches whole code points, so an emoji is one match and not two surrogate halves.
 * With the g flag, test() or exec() would carry lastIndex from call to call; replace, match and
 * search don't depend on it.
 */
const NOT_LATIN_1 = /[\u{100}-\u{10ffff}]/gu;

/** Writes a character without its accents if Latin-1 doesn't have it, such as "ě". */
function withoutAccents(character: string): string {
  // NFD splits "ě" into "e" and a caron, and the caron is dropped. If the base letter isn't in
  // Latin-1 either, as with "й", the original is returned, so that the user is told about the
  // character that they typed.
  const plain = character.normalize('NFD').replace(/\p{M}/gu, '');
  return plain.search(NOT_LATIN_1) < 0 ? plain : character;
}

/**
 * Composing comes first: "e" plus a combining acute becomes "é", which Latin-1 has. Otherwise the
 * accent alone would be dropped and "é" would end up as "e". For example, "5 € – ok" becomes "5
 * EUR - ok". Characters without a plain form stay in the text, for the callers to report or
 * remove.
 */
const toPlainCharacters = (text: string) =>
  text
    .normalize('NFC')
    .replace(SPACES, ' ')
    .replace(INVISIBLE, '')
    .replace(NOT_LATIN_1, character => PLAIN_CHARACTERS[character] ?? withoutAccents(character));

/** What a request is about, and whose it is. */
export const subjectOf = (item: InboxItem): string =>
  [item.forEmployeeName, item.description].filter(Boolean).join(' - ');

/**
 * A missing source counts as not being about time.
 */
const isTimeAction = ({ source }: InboxAction) => source?.startsWith('VAQ') ?? false;
const isComment = ({ code }: InboxAction) => code === COMMENT_ACTION_CODE;

/** Builds the alert that confirms an action on an inbox item, and the message after it. */
@Injectable({ providedIn: 'root' })
export class InboxActionDialogHelper {
  private readonly translation = inject(TranslationService);
  private readonly logger = inject(LoggerService);
  private readonly store = inject(Store);

  /**
   * The server's own title wins. After that, SUBMIT_CANCELLATION has no verb and gets the cancel
   * question, DENY from a VAQ source gets the translated verb, and DENY from another source gets
   * the action's name.
   */
  getActionDialogHeader(action?: InboxAction): string {
    if (!action) return '';
    if (action.confirmTitle) return action.confirmTitle;
    if (isComment(action)) return this.text('mobile.inbox.addComment');
    const isAboutTime = isTimeAction(action) || action.code in CANCELLATION_QUESTIONS;
    const verb = TIME_VERBS[action.code];
    if (isAboutTime && !verb) return this.text('mobile.inbox.cancelQuestion');
    const actionName = isAboutTime && verb ? this.text(verb) : action.name;
    return this.translation.instant('mobile.inbox.actionMessage', { actionName });
  }

  /**
   * Comments and cancellations explain what will happen; for the rest, the subheader says which
   * request is meant.
   */
  getActionDialogSubheader(item: InboxItem, action: InboxAction): string {
    const key = isComment(action) ? 'mobile.inbox.commentVisible' : CANCELLATION_QUESTIONS[action.code];
    return key ? this.text(key) : subjectOf(item);
  }

  /**
   * The order matters: a required comment is announced as such even for time actions and plain
   * comments, which would otherwise get their own hints.
   */
  getActionDialogPlaceholderText(action: InboxAction): string {
    if (action.commentRequired === true) return this.text('mobile.inbox.commentRequired');
    if (isTimeAction(action)) return this.text('mobile.time.optionalComment');
    if (isComment(action)) return this.text('pellora.Comment');
    return `${this.text('pellora.Comments')} (${this.text('pellora.Optional')})`;
  }

  /**
   * Unlike the header, this goes by the source alone: REJECT_CANCELLATION from outside VAQ shows
   * the action's name here.
   */
  getActionDialogOkButtonText(action: InboxAction): string {
    if (isComment(action)) return this.text('pellora.Submit');
    if (isTimeAction(action)) return this.text(TIME_VERBS[action.code] ?? 'mobile.time.cancel');
    return action.code === 'CANCL' ? this.text('pellora.CancelRequest') : action.name;
  }

  /**
   * On a time action, "Cancel" could be taken for cancelling the time off itself.
   */
  getAlertCancelButtonText(action: InboxAction): string {
    return this.text(isTimeAction(action) ? 'mobile.common.notNow' : 'pellora.Cancel');
  }

  /** Replaces what the gateway can't store by plain characters, and removes the rest: ask `unstorableIn` first. */
  sanitizeComments(text: string): string {
    // After a comment has passed faultOf, this last replace finds nothing more to remove.
    return toPlainCharacters(text).replace(NOT_LATIN_1, '');
  }

  /** The characters that would be lost. */
  unstorableIn(text: string): string[] {
    // match returns null if it finds nothing, and a Set made from null is empty, so the result is
    // then an empty array. A character that occurs twice is listed once.
    return [...new Set(toPlainCharacters(text).match(NOT_LATIN_1))];
  }

  getActionSubmittedSuccessMessage(action: InboxAction, status?: InboxStatus): string {
    if (status === InboxStatus.Waiting) return this.text('mobile.inbox.additionalApproval');
    if (status !== InboxStatus.Done) return this.text('pellora.Success');
    return this.translation.instant('mobile.inbox.moveToDone', { action: this.text(doneLabel(action)).toLowerCase() });
  }

  /** @param refuse keeps showing the user what is wrong with their comment */
  getAlertConfig(
    item: InboxItem,
    action: InboxAction,
    comments = '',
    refuse: (faultOf: (comments: string) => string | undefined) => void = () => undefined,
  ): AlertOptions {
    return {
      header: this.getActionDialogHeader(action),
      subHeader: this.getActionDialogSubheader(item, action),
      inputs: [
        {
          name: 'comments',
          type: 'text',
          value: comments,
          placeholder: this.getActionDialogPlaceholderText(action),
          attributes: { 'aria-label': this.text('pellora.Comment') },
        },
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
          // The defaults make the comment an empty string when the alert has no inputs and hands
          // over no values. Returning false keeps an Ionic alert open, returning true lets it
          // close.
          handler: ({ comments = '' }: { comments?: string } = {}) => {
            // The callback given to `refuse` repeats this check for any later text, so the message
            // can follow what the user types.
            if (this.faultOf(action, comments)) {
              refuse(text => this.faultOf(action, text));
              return false;
            }
            // Carries the text as typed, not the sanitized one, so that it can be offered again
            // unchanged if sending fails.
            this.store.dispatch(SubmitInboxItemAction({ item, action, comments }));
            return true;
          },
        },
      ],
    };
  }

  /**
   * Returns the message for the first fault, or undefined if the comment can be sent. Only spaces
   * count as no comment: "  " is refused where one is required and accepted elsewhere. "ok 😀" is
   * refused with the emoji named, while "ok…" passes because it has a plain form.
   */
  private faultOf(action: InboxAction, comments: string): string | undefined {
    if (!comments.trim() && action.commentRequired) return this.text('mobile.inbox.commentRequired');
    const unstorable = this.unstorableIn(comments);
    return unstorable.length
      ? this.translation.instant('mobile.inbox.unstorable', { characters: unstorable.join(' ') })
      : undefined;
  }

  private text(key: string): string {
    return this.translation.instant(key);
  }
}
