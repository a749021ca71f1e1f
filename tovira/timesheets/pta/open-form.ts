import { ElementRef, inject, type Type } from '@angular/core';
import { TranslationService } from '@frame/language';
import { ModalController } from '@frame/ui/overlays';

/** Opens a form as a modal. A second tap while the first is on its way opens nothing. */
export function injectOpenForm() {
  const modals = inject(ModalController);
  const translation = inject(TranslationService);
  let isOpening = false;
  return async <Form>(
    component: Type<Form> | Promise<Type<Form>>,
    titleKey: string,
    componentProps: Partial<Form>,
  ): Promise<void> => {
    if (isOpening) return;
    isOpening = true;
    try {
      const htmlAttributes = { 'aria-label': translation.instant(titleKey) };
      const options = { component: await component, componentProps, cssClass: 'tmb-form', htmlAttributes };
      await (await modals.create(options)).present();
    } finally {
      isOpening = false;
    }
  };
}

/** For a form in a modal: closes it, the first time only, and tells whether it did. A double tap then saves once. */
export function injectCloseForm(): () => boolean {
  const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  let isClosed = false;
  return () => {
    if (isClosed) return false;
    void host.closest('ion-modal')?.dismiss();
    return (isClosed = true);
  };
}
