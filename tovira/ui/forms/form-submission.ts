import { HttpErrorResponse } from '@angular/common/http';
import { DestroyRef, ElementRef, inject, signal } from '@angular/core';
import { ToastType, answerIn, isOutcomeOf, type OutcomeCreator } from '@frame/contracts';
import { LostChange, UnconfirmedError, type ExplainedError } from '@frame/http/explained-error';
import { ChangedMeanwhileError, isNotSent } from '@frame/http/not-sent';
import { Writes } from '@frame/http/writes';
import { TranslationService } from '@frame/language';
import { DialogService } from '@frame/ui/dialog.service';
import { Actions, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { delay, filter, firstValueFrom, type Observable } from 'rxjs';
import { titleLine, type Subtitle } from '../app-bar/title-line';
import type { BannerData } from '../banner/banner.service';
import { announce } from '../overlays/announce';
import { ToastService } from '../overlays/toast.service';
import { OpenedForms } from './opened-forms';
import { outcomeOf } from './outcome';
import { changeFailureKey, refusalOf } from './refusal';

const CHECKING: BannerData = { mode: 'info', messageTranslations: [{ id: 'mobile.common.checkingChange' }] };
/** How long the app looks for a change whose response was lost before it says so. In milliseconds. */
const TELL_AFTER = 1000;

const LEAVE_WHILE_SENDING = {
  header: 'mobile.form.sending.question',
  message: 'mobile.form.sending.message',
  cancel: 'mobile.form.sending.wait',
  confirm: 'mobile.form.sending.leave',
};
const LEAVE_UNCONFIRMED = {
  header: 'mobile.form.discard.unconfirmed.question',
  message: 'mobile.form.discard.unconfirmed.message',
  confirm: 'pellora.CloseButton',
};
/** Shown in a toast if users have left the form. */
const UNCONFIRMED = 'mobile.common.changeUnconfirmed';

/** The toast after a success, without its type. */
type SuccessToast = Omit<Parameters<ToastService['showToastLocalized']>[0], 'type'>;

/**
 * Submits a form. Create it in a field of the form's component and pass it to `pla-form`, which is locked until the
 * response. On success the modal closes; after a refusal the form can be edited again and shows the reason. If there is
 * no response, the server may have made the change: the form stays locked, and "Try again" sends the same once more. A
 * user who has left the form by then is told in a toast.
 */
export class FormSubmission {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly lifetime = inject(DestroyRef);
  private readonly store = inject(Store);
  private readonly actions = inject(Actions);
  private readonly toasts = inject(ToastService);
  private readonly translation = inject(TranslationService);
  private readonly dialogs = inject(DialogService);
  private readonly writes = inject(Writes);
  private hasUserLeft = false;
  /** Names the form that is being sent, and its record. */
  private title = '';
  /** Whether an effect has shown a toast with the outcome. */
  private isTold = false;
  /** Aborted by the response, or when the user tries again. */
  private answered = new AbortController();
  /** Ends the wait for the user: whether they try again. */
  private decide?: (triesAgain: boolean) => void;

  /**
   * Whether the user had left the form when the last response came. They know the outcome from a toast, so don't open
   * anything else.
   */
  wasAbandoned = false;
  /**
   * What else identifies the record that is being sent, such as the days of a request, if the header doesn't show it.
   * Set it right before `send` or `run`: the toast for users who have left the form names it, too.
   */
  about?: Subtitle;
  /** Replaces the form's subtitle in messages, if the record may be on another day than the page. */
  subtitle?: Subtitle;
  /** From the submit until the server has answered, also while the user has yet to try again. */
  readonly busy = signal(false);
  readonly refusal = signal<BannerData | null>(null);
  /** Whether the last try got no response. While the form is `busy`, all that users can do then is to try again or to leave. */
  readonly isUnconfirmed = signal(false);
  /** Set by `injectFormLock`. Without a form to lock, a change without a response counts as refused. */
  offersRetry = false;
  /** While the form is being sent: resolves to the data that it will be closed with, or to undefined if it is refused. */
  result?: Promise<unknown>;

  /**
   * @param textOf returns the message for an error, if the area has a better one than the default; an empty text if the
   * user needs none, because they cancelled the change or see the error elsewhere in the form
   * @param options `staysEditable` is for a form that is also saved while the user types, and finds out by itself what the server has
   */
  constructor(
    private readonly textOf: (error: unknown) => string | null | undefined = () => null,
    private readonly options = { staysEditable: false },
  ) {
    inject(OpenedForms).count++;
  }

  /**
   * Dispatches a write and waits for its success or failure action, which must name the write: the compiler accepts
   * only action creators whose payload contains `write: Action`, and those of failures also `error`.
   */
  send(
    write: Action,
    taken: OutcomeCreator | OutcomeCreator[],
    ...refused: OutcomeCreator<{ write: Action; error: unknown }>[]
  ): Promise<boolean> {
    const takenTypes = [taken].flat().map(({ type }) => type);
    const headerOf = () => {
      this.isTold = true;
      return this.isAbandoned() ? this.title : undefined;
    };
    return this.run(async () => {
      // A new object for each try, so that a late outcome of the first one doesn't count for the second.
      const sent = { ...write, headerOf };
      const outcomes = this.actions.pipe(
        ofType<Action>(...takenTypes, ...refused.map(({ type }) => type)),
        filter(outcome => isOutcomeOf(sent, outcome)),
      );
      const outcome = firstValueFrom(outcomes);
      this.store.dispatch(sent);
      const answer = await outcome;
      if (takenTypes.includes(answer.type)) return;
      const reason = answerIn(answer);
      throw reason instanceof HttpErrorResponse ? reason : (reason.error ?? reason);
    });
  }

  /**
   * The same for a function that returns a promise or an observable. `FormOpener.open` resolves with its result.
   * Returns whether the form was accepted. Without a response, the function is called again when the user tries again,
   * and this resolves only once the server has answered or the user has left.
   *
   * @param saved the toast after a success; null if the function or the page shows the outcome itself. Without it, only
   * users who have left the form get a toast
   * @param staysOpen whether the form shows what comes of it, and so doesn't close on success
   */
  async run(
    attempt: () => Promise<unknown> | Observable<unknown>,
    { saved, staysOpen = false }: { saved?: SuccessToast | null; staysOpen?: boolean } = {},
  ): Promise<boolean> {
    if (this.busy()) return false;
    this.result = this.deliver(attempt, saved, staysOpen);
    return (await this.result) !== undefined;
  }

  /**
   * For forms that change a record: if the user has changed nothing, this closes the form and returns true. Don't send
   * anything then, or an approver would get an empty request.
   *
   * @param changes from `changesOf` of `@tovira/core/http/record-writes`
   */
  closeIfUnchanged(changes: object): boolean {
    const isUnchanged = !Object.keys(changes).length;
    if (isUnchanged) void this.close();
    return isUnchanged;
  }

  /**
   * Call this before the user leaves the form, as `pla-form` does: while it is being sent, this asks whether to wait.
   * Resolves to whether the form may close.
   */
  async mayLeave(): Promise<boolean> {
    if (!this.busy()) return true;
    const question = this.isUnconfirmed() ? LEAVE_UNCONFIRMED : LEAVE_WHILE_SENDING;
    const leaves = await this.dialogs.confirm(question, undefined, this.answered.signal);
    this.hasUserLeft ||= leaves;
    return leaves;
  }

  /**
   * Closes the form without submitting it and without asking the user. If it is being sent, `FormOpener.open` resolves
   * once the response has come.
   */
  async close(data: unknown = this.result): Promise<void> {
    await this.host.closest('ion-modal')?.dismiss(data);
  }

  /** Sends the same once more, after there was no response. */
  tryAgain(): void {
    this.decide?.(true);
  }

  private async deliver(
    attempt: () => Promise<unknown> | Observable<unknown>,
    saved: SuccessToast | null | undefined,
    staysOpen: boolean,
  ): Promise<unknown> {
    this.busy.set(true);
    this.hasUserLeft = false;
    this.title = this.titleOfForm();
    const lost: LostChange[] = [];
    try {
      for (let isRetry = false; ; isRetry = true) {
        const { data, error } = await this.attemptOnce(attempt);
        if (error === undefined) {
          lost.forEach(change => change.found());
          const header = this.wasAbandoned ? this.title : undefined;
          if (saved) this.toasts.showToastLocalized({ header, ...saved, type: ToastType.Success });
          else if (saved === undefined) this.tellIfLeft(ToastType.Success, 'mobile.form.sending.accepted');
          if (this.wasAbandoned || staysOpen) return data;
          await this.close(data);
          if (saved === undefined && !this.isTold)
            announce(this.translation.instant('mobile.form.sending.accepted', { title: this.title }));
          return data;
        }
        if (error instanceof ChangedMeanwhileError) this.writes.reload();
        if (error instanceof LostChange) lost.push(error);
        const outcome = outcomeOf(error, isRetry);
        this.isUnconfirmed.set(outcome === 'unconfirmed');
        if (outcome !== 'unconfirmed' || !this.offersRetry || this.options.staysEditable) {
          // The error of a second try says nothing about the first one.
          if (isRetry && outcome === 'unconfirmed') this.refuse(this.translation.instant(UNCONFIRMED));
          else if (outcome !== 'cancelled') this.refuse(this.reasonOf(error));
          return undefined;
        }
        if (!(await this.triesAgain(error))) return undefined;
      }
    } finally {
      this.result = undefined;
      this.busy.set(false);
    }
  }

  private async attemptOnce(
    attempt: () => Promise<unknown> | Observable<unknown>,
  ): Promise<{ data?: unknown; error?: unknown }> {
    this.refusal.set(null);
    this.isUnconfirmed.set(false);
    this.isTold = false;
    const answered = (this.answered = new AbortController());
    const end = this.writes.begin();
    const checks = this.writes.lost$.pipe(delay(TELL_AFTER)).subscribe(() => this.refusal.set(CHECKING));
    try {
      const answer = attempt();
      const data = await (answer instanceof Promise ? answer : firstValueFrom(answer, { defaultValue: true }));
      return { data: data ?? true };
    } catch (error) {
      return { error: error ?? new Error('The form was refused without a reason.') };
    } finally {
      end();
      checks.unsubscribe();
      if (this.refusal() === CHECKING) this.refusal.set(null);
      answered.abort();
      this.wasAbandoned = this.isAbandoned();
    }
  }

  /** Says whose record it is, too, or which one, if the line below the title does. */
  private titleOfForm(): string {
    const heading =
      this.host.querySelector('[data-page-title]') ?? this.host.closest('.ion-page')?.querySelector('ion-title');
    const subtitle = heading?.parentElement?.querySelector(':scope > p:not([data-step])');
    const title = heading?.textContent?.trim() || document.title;
    return titleLine(title, this.subtitle ?? subtitle?.textContent?.trim(), this.about);
  }

  private reasonOf(error: unknown): string {
    const reason = this.textOf(error);
    // For what was never sent, all areas have the same text, unless there is none to show.
    if (reason === '' || (reason && !isNotSent(error))) return reason;
    const { translationParams } = error as Partial<ExplainedError>;
    return refusalOf(error) || this.translation.instant(changeFailureKey(error), translationParams);
  }

  /** Waits until the user tries again, which resolves to true, or has left. */
  private async triesAgain(error: unknown): Promise<boolean> {
    const isExplained = error instanceof UnconfirmedError && !(error instanceof LostChange);
    this.tellIfLeft(ToastType.Danger, 'mobile.form.sending.refused', this.translation.instant(UNCONFIRMED));
    this.refusal.set({
      mode: 'error',
      messages: [isExplained ? this.reasonOf(error) : this.translation.instant('mobile.form.unconfirmed')],
      actions: [{ label: 'mobile.common.tryAgain', action: () => this.tryAgain() }],
    });
    const decided = (this.answered = new AbortController());
    const triesAgain = await new Promise<boolean>(resolve => {
      this.decide = resolve;
      if (this.lifetime.destroyed) resolve(false);
      else this.lifetime.onDestroy(() => resolve(false));
    });
    decided.abort();
    this.hasUserLeft = false;
    this.wasAbandoned = !triesAgain;
    return triesAgain;
  }

  private refuse(reason: string): void {
    if (!reason) return;
    this.refusal.set({ mode: 'error', messages: [reason] });
    this.tellIfLeft(ToastType.Danger, 'mobile.form.sending.refused', reason);
  }

  /** Users who have left the form learn the outcome from a toast. If no effect has shown one, this does. */
  private tellIfLeft(type: ToastType, translationKey: string, reason?: string): void {
    if (!this.wasAbandoned || this.isTold) return;
    this.toasts.showToastLocalized({ type, translationKey, translationParams: { title: this.title, reason } });
  }

  /** Whether the user no longer sees the form. Ionic keeps a page that is below another one. */
  private isAbandoned(): boolean {
    return this.hasUserLeft || this.lifetime.destroyed || !!this.host.closest('.ion-page-hidden');
  }
}
