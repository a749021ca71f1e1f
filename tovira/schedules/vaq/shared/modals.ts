import { Component, ElementRef, inject, input, output, type Type } from '@angular/core';
import { TranslationService } from '@frame/language';
import { ModalController } from '@frame/ui/overlays';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { PlaSharedModule } from '@tovira/ui';

/** A modal's component, with the key of what screen readers call the modal. */
type ModalComponent<Instance> = Type<Instance> & { label: string };

/** Opens modals. A second tap while one is opening opens nothing. */
export function injectModals() {
  const modals = inject(ModalController);
  const translation = inject(TranslationService);
  let isOpening = false;
  return async <Instance>(
    component: ModalComponent<Instance> | Promise<ModalComponent<Instance>>,
    componentProps: Partial<Instance> = {},
    cssClass?: 'tmb-form',
  ) => {
    if (isOpening) return undefined;
    isOpening = true;
    const create = async () => {
      const loaded = await component;
      const htmlAttributes = { 'aria-label': translation.instant(loaded.label) };
      return modals.create({ component: loaded, componentProps, cssClass, htmlAttributes });
    };
    const modal = await create().finally(() => (isOpening = false));
    await modal.present();
    return modal;
  };
}

/** Closes the component's own modal. False when it is closing already: what a second tap would send must stay unsent. */
export function injectClose() {
  const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  let isClosing = false;
  return (data?: unknown): boolean => {
    if (isClosing) return false;
    isClosing = true;
    void host.closest('ion-modal')?.dismiss(data);
    return true;
  };
}

/** The frame of a modal that is not a form. What stays below its bar gets the attribute `below-bar`. */
@Component({
  selector: 'vaq-schedule-modal',
  imports: [IonButton, IonButtons, IonToolbar, PlaSharedModule],
  host: { class: 'ion-page' },
  template: `
    <ion-header>
      <ion-toolbar color="primary">
        <ion-buttons slot="start">
          <ion-button [attr.aria-label]="'pellora.CloseButton' | translate" (click)="dismiss()">
            <zuv-icon slot="icon-only" name="close" color="currentColor" />
          </ion-button>
        </ion-buttons>
        <h1 data-page-title>{{ heading() }}</h1>
        <ion-buttons slot="end">
          @if (action()) {
            <ion-button class="action" (click)="act.emit()">{{ action() }}</ion-button>
          }
        </ion-buttons>
      </ion-toolbar>
      <ng-content select="[below-bar]" />
    </ion-header>
    <ion-content>
      <pla-section><ng-content /></pla-section>
    </ion-content>
  `,
  styles: `
    ion-header {
      background: var(--zuv_sys_color_surface_light);
    }

    h1 {
      margin: 0;
      padding: 0.375rem var(--zuv_ref_spacing_08);
      outline: none;
      font-size: 1.25rem;
      font-weight: 500;
    }

    .action {
      min-height: 44px;
      font-weight: 600;
      letter-spacing: 0;
      text-transform: none;
    }

    ion-content {
      --background: var(--zuv_sys_color_surface_lightDarker);
    }
  `,
})
export class VaqScheduleModalComponent {
  readonly heading = input<string | null>();
  /** The text of a button at the end of the bar. */
  readonly action = input<string | null>();
  readonly act = output();

  readonly dismiss = injectClose();
}
