/** `show(text)` opens a dialog with that text: the name by which the time screens know the dialog service. */
export { DialogService as SimpleDialogService } from '@frame/ui/dialog.service';

export enum DialogKind {
  ALERT = 'alert',
  MODAL = 'modal',
}
