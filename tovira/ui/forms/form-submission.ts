import { HttpErrorResponse } from '@angular/common/http';
import { DestroyRef, ElementRef, inject, signal } from '@angular/core';
import { ToastType } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { Actions, ofType } from '@ngrx/effects';
import { Store, type Action, type ActionCreator } from '@ngrx/store';
import { filter, firstValueFrom, type Observable } from 'rxjs';
import type { BannerData } from '../banner/banner.service';
import { ToastService } from '../overlays/toast.service';
import { changeFailureKey, refusalOf } from './refusal';

interface Outcome extends Action {
  payload?: { error?: unknown; write?: Action | string };
}

/**
 * Sends a form, one try at a time. Make it in a field of the form's component and give it to `pla-form`, whose button
 * is busy until the answer. Then the modal closes, or the form stays as typed and says why it was refused.
 */
export class FormSubmission {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly lifetime = inject(DestroyRef);
  private readonly store = inject(Store);
  private readonly actions = inject(Actions);
  private readonly toasts = inject(ToastService);
  private readonly translation = inject(TranslationService);

  readonly busy = signal(false);
  readonly refusal = signal<BannerData | null>(null);

  /**
   * @param textOf what to say of a failure, where the area knows more than the kit; an empty text when the form says it
   * by itself
   */
  constructor(private readonly textOf: (error: unknown) => string | null | undefined = () => null) {}

  /** Dispatches an action and waits for its outcome. One that names another action as its `write` is not meant. */
  send(action: Action, taken: ActionCreator | ActionCreator[], ...refused: ActionCreator[]): Promise<boolean> {
    const takenTypes = [taken].flat().map(({ type }) => type);
    return this.run(async () => {
      const outcomes = this.actions.pipe(
        ofType<Outcome>(...takenTypes, ...refused.map(({ type }) => type)),
        filter(({ payload }) => !payload?.write || [action, action.type].includes(payload.write)),
      );
      const outcome = firstValueFrom(outcomes);
      this.store.dispatch(action);
      const { type, payload } = await outcome;
      if (takenTypes.includes(type)) return;
      throw payload instanceof HttpErrorResponse ? payload : (payload?.error ?? payload);
    });
  }

  /**
   * The same for whatever gives a promise or an observable: a rejection or an error is a refusal. `FormOpener.open` gets
   * the answer. Tells whether the form was taken.
   */
  async run(attempt: () => Promise<unknown> | Observable<unknown>): Promise<boolean> {
    if (this.busy()) return false;
    this.busy.set(true);
    this.refusal.set(null);
    try {
      const answer = attempt();
      const data = await (answer instanceof Promise ? answer : firstValueFrom(answer, { defaultValue: true }));
      await this.close(data ?? true);
      return true;
    } catch (error) {
      this.tell(this.textOf(error) ?? (refusalOf(error) || this.translation.instant(changeFailureKey(error))));
      return false;
    } finally {
      this.busy.set(false);
    }
  }

  /** For what closes a form besides its sending. Nothing is asked. */
  async close(data?: unknown): Promise<void> {
    await this.host.closest('ion-modal')?.dismiss(data);
  }

  private tell(message: string): void {
    if (!message) return;
    // The user has closed the form before the answer.
    if (this.lifetime.destroyed) this.toasts.showToast({ message, type: ToastType.Danger });
    else this.refusal.set({ mode: 'error', messages: [message] });
  }
}
