import { Injectable, inject, type Type } from '@angular/core';
import { ToastType } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { injectRememberPage } from '@frame/navigation/inject-page';
import { ShownData } from '@frame/state/shown-data';
import { LoadingController, ModalController, closeUnseenUnless } from '@frame/ui/overlays';
import { ToastService } from '../overlays/toast.service';

/** How long the latest data may take before the user is told to wait, in milliseconds. */
const OVERLAY_DELAY = 500;

/** Opens forms and other components as modals. The title of a `pla-form` is also the modal's accessible name. */
@Injectable({ providedIn: 'root' })
export class FormOpener {
  private readonly modals = inject(ModalController);
  private readonly toasts = inject(ToastService);
  private readonly translation = inject(TranslationService);
  private readonly rememberPage = injectRememberPage();
  private readonly shownData = inject(ShownData);
  private readonly overlays = inject(LoadingController);
  /** Whether a form is opening for the page or form that is shown. */
  private isOpening = () => false;
  /** The open forms, the top one last. */
  private openForms: HTMLIonModalElement[] = [];

  /**
   * Ignores a second tap while the form is opening. Opens nothing if the user leaves the page, or closes the form in which
   * they have tapped, before the new form's code and inputs have loaded.
   * @param inputs for a form that changes a stored record, a function that returns them: what the page has shown for more
   * than a minute is loaded again before the call
   * @param titleKey the modal's accessible name, if it contains no `pla-form`
   * @returns the data with which the form was closed: `true` or the server's response if it was submitted, otherwise
   * undefined. If the user leaves while the form is being sent, this resolves once the response has come. Null if the form
   * wasn't opened.
   */
  async open<Form>(
    load: () => Promise<Type<Form>>,
    inputs?: Partial<Form> | Promise<Partial<Form>> | (() => Partial<Form> | Promise<Partial<Form>>),
    titleKey?: string,
  ): Promise<unknown> {
    if (this.isOpening()) return null;
    const isPageShown = this.rememberPage();
    const opener = this.openForms.at(-1);
    const isWanted = (this.isOpening = () => isPageShown() && (!opener || this.openForms.includes(opener)));
    let dismissal;
    try {
      const [component, componentProps] = await Promise.all([
        load(),
        typeof inputs === 'function' ? this.refreshPage().then(inputs) : inputs,
      ]);
      const modal = await this.modals.create({
        component,
        componentProps,
        cssClass: 'tmb-form',
        htmlAttributes: titleKey ? { 'aria-label': this.translation.instant(titleKey) } : undefined,
      });
      if (!isWanted()) {
        modal.remove();
        return null;
      }
      closeUnseenUnless(isWanted, modal);
      this.openForms.push(modal);
      void modal.onWillDismiss().then(() => (this.openForms = this.openForms.filter(form => form !== modal)));
      dismissal = modal.onDidDismiss<unknown>();
      // From this point, the modal covers the button that was tapped. Taps inside it count even during its animation,
      // because they may open the next form.
      const covers = new Promise(resolve => modal.addEventListener('ionModalWillPresent', resolve, { once: true }));
      await Promise.race([modal.present(), covers]);
    } catch {
      // The form's code or inputs couldn't be loaded.
      this.toasts.showToastLocalized({ translationKey: 'mobile.core.error', type: ToastType.Danger });
      return null;
    } finally {
      if (this.isOpening === isWanted) this.isOpening = () => false;
    }
    return (await dismissal)?.data;
  }

  private async refreshPage(): Promise<void> {
    const refreshed = this.shownData.refresh();
    const isSlow = new Promise(resolve => setTimeout(() => resolve(true), OVERLAY_DELAY));
    if (!(await Promise.race([refreshed, isSlow]))) return;
    const overlay = await this.overlays.create({
      animated: false,
      htmlAttributes: { 'aria-label': this.translation.instant('mobile.app.loading') },
    });
    await overlay.present();
    await refreshed;
    // Gives the focus back to the tapped button, so that the form can do the same when it closes.
    await overlay.dismiss();
  }
}
