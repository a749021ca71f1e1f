import { Injectable, inject, type Type } from '@angular/core';
import { ToastType } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { ModalController } from '@frame/ui/overlays';
import { ToastService } from '../overlays/toast.service';

/** Opens forms and other components as modals. The title of a `pla-form` is also the modal's accessible name. */
@Injectable({ providedIn: 'root' })
export class FormOpener {
  private readonly modals = inject(ModalController);
  private readonly toasts = inject(ToastService);
  private readonly translation = inject(TranslationService);
  private isOpening = false;

  /**
   * Ignores a second tap while the form is opening.
   * @param titleKey the modal's accessible name, if it contains no `pla-form`
   * @returns the data with which the form was closed: `true` or the server's response if it was submitted, otherwise
   * undefined. If the user leaves while the form is being sent, this resolves once the response has come.
   */
  async open<Form>(load: () => Promise<Type<Form>>, inputs?: Partial<Form>, titleKey?: string): Promise<unknown> {
    if (this.isOpening) return undefined;
    this.isOpening = true;
    let dismissal;
    try {
      const component = await load();
      const modal = await this.modals.create({
        component,
        componentProps: inputs,
        cssClass: 'tmb-form',
        htmlAttributes: titleKey ? { 'aria-label': this.translation.instant(titleKey) } : undefined,
      });
      dismissal = modal.onDidDismiss<unknown>();
      // From this point, the modal covers the button that was tapped. Taps inside it count even during its animation,
      // because they may open the next form.
      const covers = new Promise(resolve => modal.addEventListener('ionModalWillPresent', resolve, { once: true }));
      await Promise.race([modal.present(), covers]);
    } catch {
      // The form's code couldn't be loaded.
      this.toasts.showToastLocalized({ translationKey: 'mobile.core.error', type: ToastType.Danger });
    } finally {
      this.isOpening = false;
    }
    return (await dismissal)?.data;
  }
}
