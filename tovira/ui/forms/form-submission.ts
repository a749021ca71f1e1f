import { HttpErrorResponse } from '@angular/common/http';
import { DestroyRef, ElementRef, inject, signal } from '@angular/core';
import { ShowToast, ShowToastLocalized, ToastType, answerIn, isOutcomeOf, type OutcomeCreator } from '@frame/contracts';
import { isUnanswered } from '@frame/http/request-timeout.interceptor';
import { TranslationService } from '@frame/language';
import { DialogService } from '@frame/ui/dialog.service';
import { ToastHeader, type ToastSubject } from '@frame/ui/toast-header';
import { Actions, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { filter, firstValueFrom, tap, type Observable, type Subscription } from 'rxjs';
import { titleLine, type Subtitle } from '../app-bar/title-line';
import type { BannerData } from '../banner/banner.service';
import { ToastService } from '../overlays/toast.service';
import { changeFailureKey, refusalOf } from './refusal';

interface SentForm extends ToastSubject {
  title: string;
  /** Whether a toast has told the outcome. */
  isTold: boolean;
  /** Why it was refused. */
  reason?: string;
  toasts?: Subscription;
}

/**
 * Submits a form. Create it in a field of the form's component and pass it to `pla-form`, whose submit button is busy
 * until the response. On success the modal closes; otherwise the form keeps its values and shows the reason. A user who
 * has left the form by then is told in a toast.
 */
export class FormSubmission {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly lifetime = inject(DestroyRef);
  private readonly store = inject(Store);
  private readonly actions = inject(Actions);
  private readonly toasts = inject(ToastService);
  private readonly toastHeader = inject(ToastHeader);
  private readonly translation = inject(TranslationService);
  private readonly dialogs = inject(DialogService);
  private hasUserLeft = false;
  /** What is being sent: the form and its record. */
  private sent: SentForm = { title: '', isTold: false };
  /** Aborted by the response. */
  private answered = new AbortController();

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
  readonly busy = signal(false);
  readonly refusal = signal<BannerData | null>(null);
  /** Whether the last attempt got no response. The server may have accepted it all the same. */
  isUnconfirmed = false;
  /** While the form is being sent: resolves to the data that it will be closed with, or to undefined if it is refused. */
  result?: Promise<unknown>;

  /**
   * @param textOf returns the message for an error, if the area has a better one than the default; an empty text if the
   * user needs none, because they cancelled the change or see the error elsewhere in the form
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
  ): Promise<boolean> {
    const takenTypes = [taken].flat().map(({ type }) => type);
    return this.run(async () => {
      const outcomes = this.actions.pipe(
        ofType<Action>(...takenTypes, ...refused.map(({ type }) => type)),
        filter(outcome => isOutcomeOf(write, outcome)),
        // Effects show their toasts in reaction to the outcome.
        tap(() => this.beginToTell(this.sent, this.isAbandoned())),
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
   *
   * @param tellsSuccess whether the function shows the toast of a success itself
   * @param staysOpen whether the form shows what comes of it, and so doesn't close on success
   */
  run(
    attempt: () => Promise<unknown> | Observable<unknown>,
    { tellsSuccess = false, staysOpen = false } = {},
  ): Promise<boolean> {
    if (this.busy()) return Promise.resolve(false);
    const result = (this.result = this.deliver(attempt, staysOpen));
    const { sent } = this;
    return new Promise(resolve => {
      void result.then(data => {
        const isAccepted = data !== undefined;
        sent.isTold ||= tellsSuccess && isAccepted;
        // Whoever awaits this promise continues between these two microtasks, and may show a toast with the outcome.
        queueMicrotask(() => this.beginToTell(sent, this.wasAbandoned));
        resolve(isAccepted);
        queueMicrotask(() => this.endTelling(sent, isAccepted));
      });
    });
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
    const question = {
      header: 'mobile.form.sending.question',
      message: 'mobile.form.sending.message',
      cancel: 'mobile.form.sending.wait',
      confirm: 'mobile.form.sending.leave',
    };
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

  private async deliver(attempt: () => Promise<unknown> | Observable<unknown>, staysOpen: boolean): Promise<unknown> {
    this.busy.set(true);
    this.refusal.set(null);
    this.isUnconfirmed = false;
    this.hasUserLeft = false;
    const answered = (this.answered = new AbortController());
    const heading =
      this.host.querySelector('[data-page-title]') ?? this.host.closest('.ion-page')?.querySelector('ion-title');
    // The line below the title says whose record it is, or which one.
    const subtitle = heading?.parentElement?.querySelector(':scope > p:not([data-step])');
    const name = heading?.textContent?.trim() || document.title;
    const title = titleLine(name, subtitle?.textContent?.trim(), this.about);
    const sent: SentForm = (this.sent = { title, isTold: false });
    try {
      const answer = attempt();
      const data =
        (await (answer instanceof Promise ? answer : firstValueFrom(answer, { defaultValue: true }))) ?? true;
      answered.abort();
      this.wasAbandoned = this.isAbandoned();
      if (!this.wasAbandoned && !staysOpen) await this.close(data);
      return data;
    } catch (error) {
      answered.abort();
      this.isUnconfirmed = isUnanswered(error);
      this.wasAbandoned = this.isAbandoned();
      const reason = this.textOf(error) ?? (refusalOf(error) || this.translation.instant(changeFailureKey(error)));
      if (reason) this.refusal.set({ mode: 'error', messages: [reason] });
      sent.reason = reason || undefined;
      return undefined;
    } finally {
      this.result = undefined;
      this.busy.set(false);
    }
  }

  /** From now on, toasts are about this form. If the user has left it, they say so, unless they have a header. */
  private beginToTell(sent: SentForm, isAbandoned: boolean): void {
    sent.header = isAbandoned ? sent.title : undefined;
    sent.toasts ??= this.actions.pipe(ofType(ShowToast, ShowToastLocalized)).subscribe(() => {
      sent.isTold ||= this.toastHeader.isAbout(sent);
    });
    this.toastHeader.begin(sent);
  }

  /** Users who have left the form learn the outcome from a toast. If no effect and no page has shown one, this does. */
  private endTelling(sent: SentForm, isAccepted: boolean): void {
    const { title, reason, isTold, toasts } = sent;
    this.toastHeader.end(sent);
    toasts?.unsubscribe();
    if (!this.wasAbandoned || isTold || !(isAccepted || reason)) return;
    this.toasts.showToastLocalized({
      type: isAccepted ? ToastType.Success : ToastType.Danger,
      translationKey: isAccepted ? 'mobile.form.sending.accepted' : 'mobile.form.sending.refused',
      translationParams: { title, reason },
    });
  }

  /** Whether the user no longer sees the form. Ionic keeps a page that is below another one. */
  private isAbandoned(): boolean {
    return this.hasUserLeft || this.lifetime.destroyed || !!this.host.closest('.ion-page-hidden');
  }
}
