import { Injectable, inject, type Type } from '@angular/core';
import { ToastType } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { ModalController, ToastController } from '@frame/ui/overlays';
import { ToastService } from '../overlays/toast.service';

/** Opens forms, and what else is shown as a modal. The title of a `pla-form` names the modal for screen readers. */
@Injectable({ providedIn: 'root' })
export class FormOpener {
  private readonly modals = inject(ModalController);
  private readonly toastController = inject(ToastController);
  private readonly toasts = inject(ToastService);
  private readonly translation = inject(TranslationService);
  private isOpening = false;

  /**
   * A second tap while the form is on its way opens nothing.
   * @param titleKey names the modal where it holds no `pla-form`
   * @returns what the form was closed with: `true` or the server's answer once it was sent, else nothing
   */
  async open<Form>(load: () => Promise<Type<Form>>, inputs?: Partial<Form>, titleKey?: string): Promise<unknown> {
    if (this.isOpening) return undefined;
    this.isOpening = true;
    let dismissal;
    try {
      const component = await load();
      // The notice of the last save would lie over the form's buttons.
      const toast = await this.toastController.getTop();
      if (toast?.color === 'success') void toast.dismiss();
      const modal = await this.modals.create({
        component,
        componentProps: inputs,
        cssClass: 'tmb-form',
        htmlAttributes: titleKey ? { 'aria-label': this.translation.instant(titleKey) } : undefined,
      });
      dismissal = modal.onDidDismiss<unknown>();
      // From here on it lies over what was tapped. A tap in it counts while it still moves in: it may open the next form.
      const covers = new Promise(resolve => modal.addEventListener('ionModalWillPresent', resolve, { once: true }));
      await Promise.race([modal.present(), covers]);
    } catch {
      // Its code could not be loaded.
      this.toasts.showToastLocalized({ translationKey: 'mobile.core.error', type: ToastType.Danger });
    } finally {
      this.isOpening = false;
    }
    return (await dismissal)?.data;
  }
}
