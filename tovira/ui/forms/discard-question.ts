import type { Question } from '@frame/ui/dialog.service';

/** For `DialogService.confirm`, before the user's input is lost. */
export const discardQuestion: Question = {
  header: 'mobile.form.discard.question',
  message: 'mobile.form.discard.message',
  cancel: 'mobile.form.discard.keepEditing',
  confirm: 'mobile.form.discard.confirm',
};
