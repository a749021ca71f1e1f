/*
 * Connects the continuity form with the server: the loaded form goes down to the form component,
 * whose events come back as consents and answers to post. The template picks one view from the
 * shared signals, in this order: a closed form, an app that is too old, the form itself, and
 * otherwise the state of loading. Clicks and input register a guard that is asked before the user
 * leaves, and a successful submission or the end of the component withdraws it. The reply is
 * emitted while the page is still shown and becomes a toast when it isn't.
 */
import type { HttpErrorResponse } from '@angular/common/http';
import { Component, DestroyRef, ElementRef, computed, inject, input, output, signal, viewChild } from '@angular/core';
import { ZuvBanner } from '@bindings/generated/elements';
import { formClosed, formUsed } from '@bindings/open-overlays';
import { ToastType, pageWindow } from '@frame/contracts';
import { GatewayClient, toProblemDetail } from '@frame/http';
import { TranslationService } from '@frame/language';
import { NavigationDataService, injectPage } from '@frame/navigation';
import { DialogService } from '@frame/ui/dialog.service';
import { injectAnswer } from '@tovira/core/http/inject-answer';
import { refusalOf } from '@tovira/ui/forms/refusal';
import { FormSubmission, PlaSharedModule, ToastService, discardQuestion, injectFormLock } from '@tovira/ui';
import { firstValueFrom, map, tap } from 'rxjs';
import {
  ChoiceType,
  ContinuityPath,
  withKnownKinds,
  type Answer,
  type ConsentAnswer,
  type ContinuityForm,
  type SubmissionResponse,
} from './continuity-api';
import { EmployeeStatusFormComponent } from './employee-status-form.component';

/**
 * A missing error counts as status 0 and so as not closed, which lets callers pass signals that
 * hold no error yet.
 */
const isClosed = (error: unknown) => [404, 410].includes((error as HttpErrorResponse | undefined)?.status ?? 0);

/** Loads a continuity form and sends what the user answers. */
@Component({
  selector: 'pell-employee-status-form-container',
  host: { '(click)': 'guardPage()', '(input)': 'guardPage()' },
  imports: [EmployeeStatusFormComponent, PlaSharedModule, ZuvBanner],
  template: `
    @if (showClosedBanner()) {
      <div class="pla-padded">
        <zuv-banner type="info" inline>{{ 'mobile.people.wfc.invalidForm' | translate }}</zuv-banner>
      </div>
    } @else if (needsUpdate()) {
      <pla-list-placeholder icon="refresh">{{ 'mobile.people.wfc.updateNeeded' | translate }}</pla-list-placeholder>
      <div class="pla-buttons">
        <zuv-button (zuvMenuTrigger)="navigateToApp()">{{ 'mobile.common.updateTovira' | translate }}</zuv-button>
        <zuv-button emphasis="low" (zuvMenuTrigger)="navigateToHomePage()">{{
          'mobile.common.close' | translate
        }}</zuv-button>
      </div>
    } @else if (form.value(); as form) {
      <pla-banner data-never-locked [data]="submission.refusal()" />
      @if (errorCodes().length) {
        <p class="pla-note">{{ 'mobile.people.wfc.errorCodes' | translate: { codes: errorCodes().join(', ') } }}</p>
      }
      <p class="pla-sr-only" role="status">{{ isBusy() ? ('mobile.common.sending' | translate) : '' }}</p>
      <div class="pla-surface pla-padded">
        <pell-employee-status-form
          [consentInfos]="form.consents"
          [formData]="form.formData"
          [consentError]="consentError()"
          [isBusy]="isBusy()"
          (consent)="onConsent(form, $event)"
          (submitted)="onSubmit(form, $event)" />
      </div>
    } @else {
      <pla-infinite-list [loading]="form.loading()" [error]="form.error()" (reload)="form.reload()" />
    }
  `,
})
export class EmployeeStatusFormContainerComponent {
  private readonly gateway = inject(GatewayClient);
  private readonly navigation = inject(NavigationDataService);
  private readonly translation = inject(TranslationService);
  private readonly toasts = inject(ToastService);
  private readonly dialogs = inject(DialogService);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly window = inject<Window>(pageWindow);
  private readonly page = injectPage();
  /**
   * Undefined while the form isn't rendered, so calls on it are optional.
   */
  private readonly view = viewChild(EmployeeStatusFormComponent);

  readonly formId = input.required<string>();
  readonly formSubmitSuccess = output<SubmissionResponse>();

  /**
   * `formId` is read inside the callback because a required input has no value yet while the
   * fields are initialised. The kinds are normalised here, so 'freeText' is already `FREE_TEXT`
   * when `needsUpdate` looks at it.
   */
  protected readonly form = injectAnswer(() =>
    this.gateway
      .get<ContinuityForm>(ContinuityPath.form, { params: { formId: this.formId() } })
      .pipe(map(withKnownKinds)),
  );
  protected readonly submission = new FormSubmission(error => this.failureTextOf(error));
  private readonly isSavingConsent = signal(false);
  protected readonly isBusy = computed(() => this.submission.busy() || this.isSavingConsent());
  protected readonly consentError = signal(false);
  /**
   * Keeps the raw error next to the text in `submission`, since the closed banner needs its status
   * and the note its codes.
   */
  private readonly submitError = signal<HttpErrorResponse | null>(null);

  /**
   * A form may be closed on loading or only when the answers are sent. In both cases the banner
   * takes the place of the form, so nothing more can be sent from it.
   */
  protected readonly showClosedBanner = computed(() => [this.form.error(), this.submitError()].some(isClosed));
  /** The form has a kind of question that this version of the app cannot show. */
  protected readonly needsUpdate = computed(() =>
    this.form
      .value()
      ?.formData.steps.some(step =>
        step.questionGroups.some(({ choiceType }) => !Object.values(ChoiceType).includes(choiceType)),
      ),
  );
  /** The server's own codes. The HTTP status would tell users nothing. */
  protected readonly errorCodes = computed(() => {
    // No error and an error without a type both drop out, and the template shows no note for an
    // empty list.
    const error = this.submitError();
    return [error && toProblemDetail(error)?.type].filter(Boolean);
  });

  constructor() {
    injectFormLock(() => this.submission);
    // The guard is registered under this element and has to end with it, or leaving another page
    // could still ask about this form.
    inject(DestroyRef).onDestroy(() => formClosed(this.host));
  }

  protected async onConsent({ formData }: ContinuityForm, answer: ConsentAnswer): Promise<void> {
    // Ignores a second answer while a consent or the submission is under way.
    if (this.isBusy()) return;
    this.consentError.set(false);
    this.isSavingConsent.set(true);
    try {
      // Uses the id of the loaded form, because `formId` may be "current", which need not name a
      // form for good.
      await firstValueFrom(this.gateway.post(ContinuityPath.consents, answer, { params: { formId: formData.id } }));
      // The consents are step 1, so step 2 holds the first questions. A refused consent is posted
      // as well before the user is taken home.
      if (answer.accepted) this.view()?.setStep(2);
      else this.page.leave('/home');
    } catch {
      this.consentError.set(true);
    } finally {
      this.isSavingConsent.set(false);
    }
  }

  protected async onSubmit({ formData }: ContinuityForm, answers: Record<string, Answer>): Promise<void> {
    this.submitError.set(null);
    // Stays undefined unless the server has answered. An empty answer is stored as {}, so that a
    // submission without a reply still counts as sent.
    let response: SubmissionResponse | undefined;
    const request = this.gateway.post<SubmissionResponse | null>(
      ContinuityPath.responses,
      { answers },
      { params: { formId: formData.id } },
    );
    const send = () =>
      request.pipe(
        tap({
          next: answer => (response = answer ?? {}),
          error: (error: HttpErrorResponse) => this.submitError.set(error),
        }),
      );
    const isSent = await this.submission.run(send, { saved: null });
    if (!isSent || !response) return;
    // Withdraws the guard before the reply is passed on, so that moving on to the reply doesn't
    // ask about answers that have been sent.
    formClosed(this.host);
    if (this.page.isShown()) this.formSubmitSuccess.emit(response);
    else this.tellReply(response);
  }

  /** Back, the tabs and the menu then ask before the user leaves. */
  protected guardPage(): void {
    // Registers a callback and decides nothing yet: `mayLeave` looks at the answers at the moment
    // of leaving, so a click that changed nothing brings up no question.
    formUsed(this.host, () => this.mayLeave());
  }

  /** Reloading the page loads the latest version of the app. */
  protected navigateToApp(): void {
    this.window.location.reload();
  }

  protected navigateToHomePage(): void {
    this.navigation.home();
  }

  /**
   * During a submission, `submission` decides. Otherwise the user is asked only if something was
   * entered, and a form that isn't rendered can be left at once.
   */
  private async mayLeave(): Promise<boolean> {
    if (this.submission.busy()) return this.submission.mayLeave();
    return !this.view()?.hasAnswers() || this.dialogs.confirm(discardQuestion);
  }

  /**
   * The closed form comes first, then the server's own text. An empty text falls through to the
   * general message.
   */
  private failureTextOf(error: unknown): string {
    if (isClosed(error)) return this.translation.instant('mobile.people.wfc.invalidForm');
    return refusalOf(error) || this.translation.instant('mobile.people.wfc.notSent');
  }

  /** For users who have left the form, so that they don't get to the page with the reply. */
  private tellReply({ customReplyText, line1Text }: SubmissionResponse): void {
    // A custom reply is shown as it is, while `line1Text` may be a translation key. An empty
    // custom reply still takes precedence; the filter below drops it, and the toast only says that
    // the answers were sent.
    const reply = customReplyText ?? (line1Text && this.translation.instant(line1Text));
    const message = [this.translation.instant('mobile.people.wfc.answersSent'), reply].filter(Boolean).join(' ');
    const header = this.translation.instant('mobile.people.safety.howAreYou');
    this.toasts.showToast({ header, message, type: ToastType.Success });
  }
}
