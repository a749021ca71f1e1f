/** The time screens use the dialog service under this name. `show(text)` opens a dialog with that text. */
export { DialogService as SimpleDialogService } from '@frame/ui/dialog.service';

/** The kinds of dialogs. @public */
export enum DialogKind {
  ALERT = 'alert',
  MODAL = 'modal',
}
