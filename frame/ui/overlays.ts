import { EnvironmentInjector, Injectable, inject, runInInjectionContext, type Type } from '@angular/core';
import type { ModalOptions } from '@ionic/angular/common';
import type { AlertOptions, LoadingOptions, ToastOptions } from '@ionic/core/components';

/** A controller of the page kit. */
interface KitController<Options, Overlay> {
  create(options: Options): Promise<Overlay>;
  dismiss(data?: unknown, role?: string, id?: string): Promise<boolean>;
  getTop(): Promise<Overlay | undefined>;
}

/**
 * The page kit's controller for one kind of overlay, loaded with the first overlay: whoever injects it early, as
 * effects do, does not make the app's start wait for dialogs that nobody has opened.
 */
abstract class OverlayController<Options, Overlay> {
  private readonly injector = inject(EnvironmentInjector);
  private kit?: Promise<KitController<Options, Overlay>>;

  protected abstract importKit(): Promise<Type<KitController<Options, Overlay>>>;

  async create(options: Options): Promise<Overlay> {
    return (await this.load()).create(options);
  }

  /** Closes the overlay with this id, without one the top one. */
  async dismiss(data?: unknown, role?: string, id?: string): Promise<boolean> {
    return (await this.load()).dismiss(data, role, id);
  }

  async getTop(): Promise<Overlay | undefined> {
    return (await this.kit)?.getTop();
  }

  /** Fetches the code in advance, for a message that must also show without a network. */
  load(): Promise<KitController<Options, Overlay>> {
    this.kit ??= this.importKit().then(
      type => runInInjectionContext(this.injector, () => new type()),
      (error: unknown) => {
        this.kit = undefined;
        throw error;
      },
    );
    return this.kit;
  }
}

@Injectable({ providedIn: 'root' })
export class AlertController extends OverlayController<AlertOptions, HTMLIonAlertElement> {
  protected importKit = async () => (await import('@ionic/angular/alert-controller')).AlertController;
}

@Injectable({ providedIn: 'root' })
export class LoadingController extends OverlayController<LoadingOptions, HTMLIonLoadingElement> {
  protected importKit = async () => (await import('@ionic/angular/loading-controller')).LoadingController;
}

@Injectable({ providedIn: 'root' })
export class ModalController extends OverlayController<ModalOptions, HTMLIonModalElement> {
  protected importKit = async () => (await import('@ionic/angular/modal-controller')).ModalController;
}

@Injectable({ providedIn: 'root' })
export class ToastController extends OverlayController<ToastOptions, HTMLIonToastElement> {
  protected importKit = async () => (await import('@ionic/angular/toast-controller')).ToastController;
}
