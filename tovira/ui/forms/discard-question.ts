import type { Question } from '@frame/ui/dialog.service';
import type { FormSubmission } from './form-submission';

/** For `DialogService.confirm`, before the user's input is lost. */
export function discardQuestion(submission?: FormSubmission | null): Question {
  return submission?.isUnconfirmed
    ? {
        header: 'mobile.form.discard.unconfirmed.question',
        message: 'mobile.form.discard.unconfirmed.message',
        cancel: 'mobile.form.discard.keepEditing',
        confirm: 'pellora.CloseButton',
      }
    : {
        header: 'mobile.form.discard.question',
        message: 'mobile.form.discard.message',
        cancel: 'mobile.form.discard.keepEditing',
        confirm: 'mobile.form.discard.confirm',
      };
}
