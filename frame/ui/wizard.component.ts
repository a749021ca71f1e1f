import { Component, EventEmitter, Input, inject, viewChild, type AfterViewInit, type Type } from '@angular/core';
import { IonNav } from '@ionic/angular/ion-nav';
import { isObservable, take } from 'rxjs';
import { ModalController } from './overlays';

type WizardCallback = () => unknown;

export interface WizardStep {
  /** Lower numbers come first. */
  step: number;
  /** Gets an input `dismiss$`. Emit there to end the step, or the whole wizard with `closeAll`. */
  component: Type<unknown>;
  componentProps?: Record<string, unknown>;
  /** If a callback returns a stream, it is subscribed to for its first value. */
  callbacks?: {
    /** Called when the user leaves this step. */
    afterStep?: WizardCallback;
    /** Called when the wizard closes, if the user has reached this step. */
    afterAll?: WizardCallback;
  };
}

interface StepDismissal {
  /** Ends the wizard with this step. */
  closeAll?: boolean;
}

/** The steps of a wizard as a stack of pages, with the first on top. Closing it shows the next. */
@Component({ selector: 'pla-wizard', imports: [IonNav], template: '<ion-nav swipeGesture="false" />' })
export class WizardComponent implements AfterViewInit {
  private readonly modalController = inject(ModalController);
  private readonly stack = viewChild.required(IonNav);

  @Input({ required: true }) components!: WizardStep[];

  private readonly closing: (() => unknown)[] = [];

  ngAfterViewInit(): void {
    void this.buildSteps();
  }

  private async buildSteps(): Promise<void> {
    for (const [index, { component, componentProps }] of this.components.entries()) {
      const dismiss$ = new EventEmitter<StepDismissal | undefined>();
      dismiss$.pipe(take(1)).subscribe(dismissal => void this.leave(index, dismissal));
      await this.stack().insert(0, component, { ...componentProps, dismiss$ }, { animated: index === 0 });
    }
  }

  private async leave(index: number, dismissal: StepDismissal | undefined): Promise<void> {
    const { afterStep, afterAll } = this.components[index]!.callbacks ?? {};
    const isLast = index === this.components.length - 1;
    if (!isLast && !dismissal?.closeAll) {
      await this.stack().pop();
      run(afterStep);
      if (afterAll) this.closing.push(afterAll);
      return;
    }
    [afterStep, ...this.closing, afterAll].forEach(run);
    await this.modalController.dismiss();
  }
}

function run(callback: (() => unknown) | undefined): void {
  const result = callback?.();
  if (isObservable(result)) result.pipe(take(1)).subscribe();
}
