import { inject, type Type } from '@angular/core';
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
