import { EnvironmentInjector, Injectable, inject, runInInjectionContext } from '@angular/core';
import type { ModalOptions } from '@ionic/angular/common';
import type { AlertButton, AlertOptions, LoadingOptions, ToastOptions } from '@ionic/core/components';

const importAlerts = () => import('@ionic/angular/alert-controller');
const importLoading = () => import('@ionic/angular/loading-controller');
const importModals = () => import('@ionic/angular/modal-controller');
const importToasts = () => import('@ionic/angular/toast-controller');

/** Loads the code of all overlays in advance, so that messages can be shown without a network. */
export async function loadOverlays(): Promise<void> {
  // If one fails, it is loaded again when it is needed.
  await Promise.allSettled([importAlerts(), importLoading(), importModals(), importToasts()]);
}

/** For functions that open an overlay on a tap: ignores further taps until the first call has finished. */
export function oneAtATime<Args extends unknown[], Result>(open: (...args: Args) => Promise<Result>) {
  let isRunning = false;
  return async (...args: Args): Promise<Result | undefined> => {
    if (isRunning) return undefined;
    isRunning = true;
    try {
      return await open(...args);
    } finally {
      isRunning = false;
    }
  };
}

/**
 * Call this before `present`, which takes a moment to show the modal: if the user has left the page by then, the modal
 * closes unseen.
 */
export function closeUnseenUnless(isWanted: () => boolean, modal: HTMLIonModalElement): void {
  const check = () => {
    if (isWanted()) return;
    modal.style.display = 'none';
    modal.animated = false;
    void modal.dismiss();
  };
  modal.addEventListener('ionModalWillPresent', check, { once: true });
}

/** What Ionic's own controllers have in common. */
interface IonicController<Options, Overlay> {
  create(options: Options): Promise<Overlay>;
  dismiss(data?: unknown, role?: string, id?: string): Promise<boolean>;
  getTop(): Promise<Overlay | undefined>;
}

/**
 * A controller of Ionic whose code is loaded with the first overlay, so that effects can inject it without making the
 * app's start larger.
 */
export abstract class OverlayController<Options, Overlay> {
  private controller?: Promise<IonicController<Options, Overlay>>;

  protected abstract load(): Promise<IonicController<Options, Overlay>>;

  async create(options: Options): Promise<Overlay> {
    return (await this.loadOnce()).create(options);
  }

  /** Closes the overlay with this id, or the top one. */
  async dismiss(data?: unknown, role?: string, id?: string): Promise<boolean> {
    return (await this.loadOnce()).dismiss(data, role, id);
  }

  async getTop(): Promise<Overlay | undefined> {
    return (await this.controller)?.getTop();
  }

  private loadOnce(): Promise<IonicController<Options, Overlay>> {
    this.controller ??= this.load().catch((error: unknown) => {
      this.controller = undefined;
      throw error;
    });
    return this.controller;
  }
}

/** The button keeps the focus while the alert is closing: another Enter would call its handler again. */
function callOnce() {
  let isClosing = false;
  return (button: AlertButton | string): AlertButton | string => {
    if (typeof button === 'string' || !button.handler) return button;
    const handler = (value: unknown) => {
      if (isClosing) return false;
      const answer = button.handler!(value);
      isClosing = answer !== false;
      return answer;
    };
    return { ...button, handler };
  };
}

@Injectable({ providedIn: 'root' })
export class AlertController extends OverlayController<AlertOptions, HTMLIonAlertElement> {
  protected load = async () => new (await importAlerts()).AlertController();

  /** For screen readers, an alert without a title is named by its message. */
  override create({ buttons, ...options }: AlertOptions): Promise<HTMLIonAlertElement> {
    const { header, subHeader, message, htmlAttributes } = options;
    if (!header && !subHeader && typeof message === 'string')
      options.htmlAttributes = { 'aria-label': message, 'aria-describedby': null, ...htmlAttributes };
    return super.create({ ...options, buttons: buttons?.map(callOnce()) });
  }
}

@Injectable({ providedIn: 'root' })
export class LoadingController extends OverlayController<LoadingOptions, HTMLIonLoadingElement> {
  protected load = async () => new (await importLoading()).LoadingController();
}

@Injectable({ providedIn: 'root' })
export class ModalController extends OverlayController<ModalOptions, HTMLIonModalElement> {
  private readonly injector = inject(EnvironmentInjector);

  protected load = async () => {
    const { ModalController } = await importModals();
    return runInInjectionContext(this.injector, () => new ModalController());
  };
}

@Injectable({ providedIn: 'root' })
export class ToastController extends OverlayController<ToastOptions, HTMLIonToastElement> {
  protected load = async () => new (await importToasts()).ToastController();
}
