import { Injectable, inject } from '@angular/core';
import { BehaviorSubject, distinctUntilChanged, filter, map, of, switchMap, take, type Observable } from 'rxjs';
import { ModalController } from './overlays';
import type { WizardStep } from './wizard.component';

/** Leads the user through steps in a modal. Each wizard has an id, and can't be open twice. */
@Injectable({ providedIn: 'root' })
export class WizardService {
  private readonly modalController = inject(ModalController);
  private readonly active = new BehaviorSubject<ReadonlyMap<string, Observable<boolean>>>(new Map());

  /** Resolves to whether the wizard was opened. False if it is already open or has no steps. */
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

  /** Whether the wizard is open. */
  getWizardPresentedStatus(id: string): Observable<boolean> {
    return this.active.pipe(
      switchMap(active => active.get(id) ?? of(false)),
      distinctUntilChanged(),
    );
  }

  /** Emits once when the wizard that is now open closes. @public */
  onWizardDismiss(id: string): Observable<void> {
    const isShown = this.active.value.get(id) ?? of<boolean>();
    return isShown.pipe(
      filter(shown => !shown),
      take(1),
      map(() => undefined),
    );
  }
}
