import { Injectable, inject, type Type } from '@angular/core';
import { BehaviorSubject, distinctUntilChanged, filter, map, of, switchMap, take, type Observable } from 'rxjs';
import { ModalController } from './overlays';

type WizardCallback = () => unknown;

export interface WizardStep {
  /** Lower numbers come first. */
  step: number;
  /** Gets an input `dismiss$`: what it emits there ends the step, with `closeAll` the whole wizard. */
  component: Type<unknown>;
  componentProps?: Record<string, unknown>;
  /** A stream that a callback returns is subscribed to for its first value. */
  callbacks?: {
    /** When the user leaves this step. */
    afterStep?: WizardCallback;
    /** When the wizard closes, if the user has come to this step. */
    afterAll?: WizardCallback;
  };
}

/** Leads the user through steps in a modal. Each wizard has an id, and is on screen at most once. */
@Injectable({ providedIn: 'root' })
export class WizardService {
  private readonly modalController = inject(ModalController);
  private readonly active = new BehaviorSubject<ReadonlyMap<string, Observable<boolean>>>(new Map());

  /** Resolves with whether the wizard was opened: not when it is on screen already, nor without steps. */
  async present(id: string, steps: WizardStep[]): Promise<boolean> {
    if (this.active.value.has(id) || !steps.length) return false;
    steps.sort((a, b) => a.step - b.step);
    const isShown = new BehaviorSubject(true);
    this.active.next(new Map(this.active.value).set(id, isShown));
    const forget = () => {
      const others = new Map(this.active.value);
      others.delete(id);
      this.active.next(others);
      isShown.next(false);
      isShown.complete();
    };
    try {
      const { WizardComponent } = await import('./wizard.component');
      const modal = await this.modalController.create({
        id,
        component: WizardComponent,
        componentProps: { components: steps },
        backdropDismiss: false,
      });
      void modal.onDidDismiss().then(forget);
      await modal.present();
      return true;
    } catch (error) {
      forget();
      throw error;
    }
  }

  /** Whether the wizard is on screen. */
  getWizardPresentedStatus(id: string): Observable<boolean> {
    return this.active.pipe(
      switchMap(active => active.get(id) ?? of(false)),
      distinctUntilChanged(),
    );
  }

  /** One empty value when the wizard that is now on screen closes. */
  onWizardDismiss(id: string): Observable<void> {
    const isShown = this.active.value.get(id) ?? of<boolean>();
    return isShown.pipe(
      filter(shown => !shown),
      take(1),
      map(() => undefined),
    );
  }
}
