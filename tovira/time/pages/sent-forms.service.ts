import { DOCUMENT, Injectable, inject } from '@angular/core';
import type { Action } from '@ngrx/store';
import { AuthDataService } from '@tovira/core/session';
import { defer, finalize, tap, type MonoTypeOperatorFunction } from 'rxjs';

interface SentForm {
  modal: HTMLIonModalElement;
  end: (hasFailed: boolean) => void;
  /** Whether the user has changed nothing since an earlier try. */
  isSameInput: boolean;
}

/**
 * Forms that close before the server has answered. A form outlives its modal until the outcome of its action is known,
 * and opens again as the user has left it when that is a failure.
 */
@Injectable({ providedIn: 'root' })
export class SentForms {
  private readonly document = inject(DOCUMENT);
  private readonly sent = new Map<Action, SentForm>();
  /** What stood in the store at the first try of a modal's form. */
  private readonly firstStates = new WeakMap<HTMLIonModalElement, unknown>();
  private readonly inputs = new WeakMap<HTMLIonModalElement, Set<string>>();

  constructor() {
    inject(AuthDataService)
      .onLogoutOrTenantCleared()
      .subscribe(() => [...this.sent.keys()].forEach(action => this.end(action, false)));
  }

  /** Closes the modal. To be called before the action is dispatched, whose effect has to use `follow`. */
  async close(modal: HTMLIonModalElement, action: Action, onReturn: () => void, data?: unknown): Promise<void> {
    const [inputs, input] = [this.inputs.get(modal) ?? new Set<string>(), JSON.stringify(action)];
    const isSameInput = inputs.has(input);
    this.inputs.set(modal, inputs.add(input));
    const outcome = new Promise<boolean>(end => this.sent.set(action, { modal, end, isSameInput }));
    // Ionic destroys what a modal shows as soon as that has closed.
    const delegate = modal.delegate!;
    const { removeViewFromDom } = delegate;
    let view: HTMLElement | undefined;
    delegate.removeViewFromDom = (_, closed: HTMLElement) => {
      view = closed;
      return Promise.resolve();
    };
    await modal.dismiss(data);
    const hasFailed = await outcome;
    delegate.removeViewFromDom = removeViewFromDom;
    const form = view;
    if (!form) return;
    if (!hasFailed) return delegate.removeViewFromDom(modal, form);
    delegate.attachViewToDom = () => Promise.resolve(form);
    onReturn();
    (this.document.querySelector('ion-app') ?? this.document.body).append(modal);
    await modal.present();
  }

  /** For the effect that sends the action, around its request: tells the form how that has ended. */
  follow<Outcome>(
    action: Action,
    isFailure: (outcome: Outcome) => boolean = () => false,
  ): MonoTypeOperatorFunction<Outcome> {
    return outcome$ =>
      defer(() => {
        let hasFailed = false;
        return outcome$.pipe(
          tap({ next: outcome => (hasFailed ||= isFailure(outcome)), error: () => (hasFailed = true) }),
          finalize(() => this.end(action, hasFailed)),
        );
      });
  }

  /** For a form that has come back: what was the current state at its first try. */
  firstStateOf<State>(action: Action, current: State): State | undefined {
    const modal = this.sent.get(action)?.modal;
    if (!modal) return undefined;
    const first = this.firstStates.get(modal) as State | undefined;
    if (!first) this.firstStates.set(modal, current);
    return first;
  }

  /**
   * The same for `unlessMade`, but only if the form sends the same again: were a record from before taken for what the
   * user has changed since, the change would be lost.
   */
  stateBefore<State>(action: Action, current: State): State | undefined {
    const first = this.firstStateOf(action, current);
    return this.sent.get(action)?.isSameInput ? first : undefined;
  }

  private end(action: Action, hasFailed: boolean): void {
    this.sent.get(action)?.end(hasFailed);
    this.sent.delete(action);
  }
}
