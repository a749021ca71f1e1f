/*
 * Writes the form's page into an iframe, and translates between the store and the messages of that
 * frame. A questionnaire in the store is rendered as soon as the iframe exists. `saving` and
 * `cancelling` first make the frame close the field being edited, and only its reply starts the
 * save or completes the cancel. The answers leave through `saveCompleted`, while the store is told
 * that the save has ended. Messages about loading and resizing keep the iframe as high as its
 * content.
 */
import {
  Component,
  ElementRef,
  computed,
  effect,
  inject,
  input,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ToastType, pageWindow } from '@frame/contracts';
import { isWebAddress } from '@frame/http';
import { Platform } from '@ionic/angular/platform';
import { Store } from '@ngrx/store';
import type { PhoneWindow } from '@plugins/phone-plugins';
import { OpenUrlWindowService } from '@frame/navigation/open-url-window.service';
import { AppConfigService } from '@tovira/core/start/app-config.service';
import { PlaSharedModule, SanitizeHtmlPipe, ToastService, refusalOf } from '@tovira/ui';
import { filter } from 'rxjs';
import { FrameEvent, HostEvent, OWN_ORIGIN, type FormMessage } from '../iframe/messages';
import type { FormFamily, WithholdingFormQuestionnaire } from '../tax-forms-api';
import { QuestionnaireRenderFail, QuestionnaireRendered, SaveQuestionnaireEnded } from '../tax-forms.actions';
import { getQuestionnaireState } from '../tax-forms.slice';
import { framePage } from './frame-page';
import { WithholdingFormsQuestionnaireService } from './withholding-forms-questionnaire.service';

/**
 * The frame sends these names back as the `eventName` of its reply to a blur request, so they must
 * differ from every name in `FrameEvent`, or `receive` would take one for the other.
 */
const CONTINUE_SAVE = 'ContinueSave';
const CONTINUE_CANCEL = 'ContinueCancel';

const LOAD_ERRORS = {
  w4: { prefill: 'mobile.forms.prefillDataErrorUS', form: 'mobile.forms.loadFormErrorUSA' },
  td1: { prefill: 'mobile.forms.prefillDataErrorCan', form: 'mobile.forms.loadFormErrorCAN' },
};

/** Owns the frame in which the form engine shows a form, and talks to it. */
@Component({
  selector: 'pla-withholding-form-iframe-host',
  imports: [PlaSharedModule, SanitizeHtmlPipe],
  host: {
    '(window:message)': 'receive($event)',
    '(window:keyboardDidShow)': 'updateContentHeight()',
    '(window:keyboardDidHide)': 'updateContentHeight()',
  },
  template: `
    @if (hasRetryableError()) {
      <pla-list-placeholder failed showRetry (retry)="reloadQuestionnaire.emit()">
        @if (reason(); as reason) {
          <p>{{ reason }}</p>
        } @else {
          <p [innerHTML]="formLoadErrorLabel() | translate | plaSanitizeHtml"></p>
        }
      </pla-list-placeholder>
    } @else if (showLoading()) {
      <pla-list-spinner />
    }
    <!-- Not "display: none": without a layout, the frame couldn't measure its form. -->
    <iframe
      #frame
      [title]="formName()"
      [style.height.px]="height()"
      [style.visibility]="showLoading() || hasRetryableError() ? 'hidden' : null"></iframe>
  `,
  styles: `
    iframe {
      display: block;
      width: calc(100% + var(--zuv_ref_spacing_32));
      margin-inline: calc(-1 * var(--zuv_ref_spacing_16));
      border: 0;
    }
  `,
})
export class WithholdingFormIframeHost {
  private readonly store = inject(Store);
  private readonly platform = inject(Platform);
  private readonly toasts = inject(ToastService);
  private readonly openUrl = inject(OpenUrlWindowService);
  private readonly appConfig = inject(AppConfigService);
  private readonly page = inject<Window & PhoneWindow>(pageWindow);
  private readonly frame = viewChild<ElementRef<HTMLIFrameElement>>('frame');

  readonly family = input.required<FormFamily>();
  readonly formName = input('');
  readonly saveCompleted = output<Pick<FormMessage, 'formData' | 'previewData'>>();
  /**
   * Emitted once the modal may close: after the frame's reply, or at once if there is no form that
   * could reply.
   */
  readonly cancelCompleted = output();
  /** The user has changed an answer. */
  readonly edited = output();
  readonly reloadQuestionnaire = output();

  private readonly state = this.store.selectSignal(getQuestionnaireState);
  private readonly questionnaire = computed(() => this.state().questionnaire);
  private readonly saving = computed(() => this.state().saving);
  private readonly cancelling = computed(() => this.state().cancelling);
  protected readonly height = signal(0);
  /**
   * A save hides the frame behind the spinner too. So each way in which a save can end, with data,
   * with invalid answers or with an error, has to dispatch `SaveQuestionnaireEnded`.
   */
  protected readonly showLoading = computed(() => this.state().loading || this.saving());
  protected readonly hasRetryableError = computed(
    () => !!(this.state().prefillDataError ?? this.state().loadFormError),
  );
  /** Why the server refuses the form: it may have expired. */
  protected readonly reason = computed(() => refusalOf(this.state().prefillDataError));
  /**
   * A prefill error takes precedence: for `td1` it gives `mobile.forms.prefillDataErrorCan`, and
   * without one the label is `mobile.forms.loadFormErrorCAN`. The template shows it only if the
   * server has given no reason.
   */
  protected readonly formLoadErrorLabel = computed(
    () => LOAD_ERRORS[this.family()][this.state().prefillDataError ? 'prefill' : 'form'],
  );

  constructor() {
    // Waits for both the questionnaire and the iframe. `untracked` keeps signals that are read
    // during rendering from becoming dependencies; otherwise a change in one of them would write
    // the page again and lose the answers.
    effect(() => {
      const questionnaire = this.questionnaire();
      if (questionnaire && this.frame()) untracked(() => this.renderContent(questionnaire));
    });
    // Acts only when the flag turns true. Its return to false runs the effect again, without a
    // message to the frame.
    effect(() => this.saving() && untracked(() => this.blurAndSave()));
    effect(() => this.cancelling() && untracked(() => this.blurAndCancel()));
    // Here the blur has no `continueAction`, so the frame replies with `IFrameElementBlurred`.
    // That reply hides the keyboard but starts neither a save nor a cancel.
    inject(WithholdingFormsQuestionnaireService)
      .formQuestionnaireLostFocus$.pipe(filter(Boolean), takeUntilDestroyed())
      .subscribe(() => this.blurActiveIframeElement());
  }

  renderContent(questionnaire: WithholdingFormQuestionnaire): void {
    const frame = this.frame()?.nativeElement;
    if (!frame) return;
    try {
      // Throws if the engine's address or host is not accepted. Without configured hosts the list
      // is empty, so every questionnaire ends in the `catch` below.
      const page = framePage(
        questionnaire,
        (['ios', 'android'] as const).find(name => this.platform.is(name)) ?? 'browser',
        this.appConfig.config.formEngineHosts ?? [],
      );
      // From here on, `document` is the frame's, not the app's. `open` removes the content and the
      // listeners of an earlier render, so the listeners must be added after it, and a reload
      // doesn't double them. The one for errors has to capture, because the error event of a
      // script doesn't bubble.
      const document = frame.contentDocument!;
      document.open();
      document.write(page);
      document.close();
      for (const event of ['input', 'change'])
        document.addEventListener(event, () => {
          // Events in the frame don't reach `pla-form`, which asks before it discards only what the user has entered.
          frame.dispatchEvent(new Event('input', { bubbles: true }));
          this.edited.emit();
        });
      // If the frame's own script fails to load, the frame can't report it.
      document.addEventListener(
        'error',
        ({ target }) =>
          (target as Element).localName === 'script' && this.renderFailed('A script of the form is missing.'),
        true,
      );
    } catch (error) {
      this.renderFailed(error);
    }
  }

  /**
   * The first step of a round trip: the frame replies with `ContinueSave`, `receive` then posts
   * `FormSaveInitiated`, and the frame answers with the data or an error. Without the blur, the
   * value of the field being edited might not be committed when the data is collected.
   */
  blurAndSave(): void {
    this.blurActiveIframeElement(CONTINUE_SAVE);
  }

  blurAndCancel(): void {
    // Without a form, the frame wouldn't respond.
    if (this.state().loading || this.hasRetryableError()) this.cancelCompleted.emit();
    else this.blurActiveIframeElement(CONTINUE_CANCEL);
  }

  /** The field that is being edited commits its value, and the keyboard closes. */
  blurActiveIframeElement(continueAction?: string): void {
    this.post({ eventName: HostEvent.BlurActiveElement, continueAction });
  }

  /**
   * `fe-html` is the outermost element in the body that `framePage` writes. Until it exists, the
   * height stays as it is.
   */
  updateContentHeight(): void {
    const content = this.frame()?.nativeElement.contentDocument?.getElementById('fe-html');
    if (content) this.height.set(content.scrollHeight);
  }

  protected receive({ source, origin, data }: MessageEvent<FormMessage | null>): void {
    // Any window can post to this one, so a message counts only if it comes from this iframe and
    // from the app's own origin. The written page shares that origin.
    if (!data || source !== this.frame()?.nativeElement.contentWindow || origin !== this.page.origin) return;
    // Stands before the switch because the request can come with several events, among them the
    // replies `ContinueSave` and `ContinueCancel`. Without the keyboard plugin it has no effect.
    if (data.shouldHideKeyboard) this.page.Keyboard?.hide?.();
    switch (data.eventName) {
      case FrameEvent.FormLoaded:
        this.store.dispatch(QuestionnaireRendered());
        return this.updateContentHeight();
      case FrameEvent.FormLoadFailed:
        return this.renderFailed(data.error ?? data.eventName);
      case FrameEvent.FormResized:
        return this.updateContentHeight();
      case FrameEvent.InstructionUrlClicked:
        // The link comes from the form's content, so it is checked before it leaves the app.
        if (isWebAddress(data.instructionUrl)) this.openUrl.openInSystemBrowser(data.instructionUrl);
        return;
      case CONTINUE_SAVE:
        return this.post({ eventName: HostEvent.FormSaveInitiated });
      case CONTINUE_CANCEL:
        return this.cancelCompleted.emit();
      case FrameEvent.FormSaveCompleted:
        this.store.dispatch(SaveQuestionnaireEnded());
        return this.saveCompleted.emit(data);
      case FrameEvent.UnhandledError:
        this.toasts.showToastLocalized({ translationKey: 'mobile.core.error', type: ToastType.Danger });
        return this.store.dispatch(SaveQuestionnaireEnded());
      case FrameEvent.FormValidationFailed:
        this.store.dispatch(SaveQuestionnaireEnded());
        // The messages about invalid answers can change the height of the form, so it is measured
        // before scrolling.
        this.updateContentHeight();
        // Scroll to the summary of the errors, which is above the fields.
        return this.frame()?.nativeElement.scrollIntoView();
    }
  }

  private renderFailed(error: unknown): void {
    this.store.dispatch(QuestionnaireRenderFail({ error }));
  }

  private post(message: FormMessage): void {
    this.frame()?.nativeElement.contentWindow?.postMessage(message, OWN_ORIGIN);
  }
}
