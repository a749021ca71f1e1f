import { HttpErrorResponse } from '@angular/common/http';
import { DestroyRef, ElementRef, inject, signal } from '@angular/core';
import { ToastType, answerIn, isOutcomeOf, type OutcomeCreator } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { Actions, ofType } from '@ngrx/effects';
import { Store, type Action, type ActionCreator } from '@ngrx/store';
import { filter, firstValueFrom, type Observable } from 'rxjs';
import type { BannerData } from '../banner/banner.service';
import { ToastService } from '../overlays/toast.service';
import { changeFailureKey, refusalOf } from './refusal';

/** For the deprecated way to call `send`: some outcomes name only the type of their write, or nothing. */
const namesNoAction = (outcome: Action, write: Action): boolean =>
  [undefined, write.type].includes(answerIn(outcome).write as string | undefined);

/**
 * Submits a form. Create it in a field of the form's component and pass it to `pla-form`, whose submit button is busy
 * until the response. On success the modal closes; otherwise the form keeps its values and shows the reason.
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
   * @param textOf returns the message for an error, if the area has a better one than the default; an empty text if the
   * form shows the error itself
   */
  constructor(private readonly textOf: (error: unknown) => string | null | undefined = () => null) {}

  /**
   * Dispatches a write and waits for its success or failure action, which must name the write: the compiler accepts
   * only action creators whose payload contains `write: Action`, and those of failures also `error`.
   */
  send(
    write: Action,
    taken: OutcomeCreator | OutcomeCreator[],
    ...refused: OutcomeCreator<{ write: Action; error: unknown }>[]
  ): Promise<boolean>;
  /** @deprecated The outcome doesn't name its write, so the form may take that of another form. */
  send(write: Action, taken: ActionCreator | ActionCreator[], ...refused: ActionCreator[]): Promise<boolean>;
  send(write: Action, taken: { type: string } | { type: string }[], ...refused: { type: string }[]): Promise<boolean> {
    const takenTypes = [taken].flat().map(({ type }) => type);
    return this.run(async () => {
      const outcomes = this.actions.pipe(
        ofType<Action>(...takenTypes, ...refused.map(({ type }) => type)),
        filter(outcome => isOutcomeOf(write, outcome) || namesNoAction(outcome, write)),
      );
      const outcome = firstValueFrom(outcomes);
      this.store.dispatch(write);
      const answer = await outcome;
      if (takenTypes.includes(answer.type)) return;
      const reason = answerIn(answer);
      throw reason instanceof HttpErrorResponse ? reason : (reason.error ?? reason);
    });
  }

  /**
   * The same for a function that returns a promise or an observable. `FormOpener.open` resolves with its result.
   * Returns whether the form was accepted.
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

  /** Closes the form without submitting it and without asking the user. */
  async close(data?: unknown): Promise<void> {
    await this.host.closest('ion-modal')?.dismiss(data);
  }

  private tell(message: string): void {
    if (!message) return;
    // The user closed the form before the response.
    if (this.lifetime.destroyed) this.toasts.showToast({ message, type: ToastType.Danger });
    else this.refusal.set({ mode: 'error', messages: [message] });
  }
}
