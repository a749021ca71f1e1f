/*
 * Leads the user from the questionnaire to its preview and on to signing. `save` only dispatches
 * an action; the iframe host reacts to the store's `saving`, gets the answers from the frame and
 * hands them to `showPreview`. From then on `filled` holds them for the preview and the
 * submission, and decides which of the two pages can be used. Cancelling also goes through the
 * store and the frame before the modal closes.
 */
import { Component, ElementRef, Input, computed, effect, inject, signal, viewChild, type OnInit } from '@angular/core';
import { FormGroup } from '@angular/forms';
import { TranslationService } from '@frame/language';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { Store } from '@ngrx/store';
import { WorkflowCancelled } from '@tovira/core/workflow';
import {
  BannerComponent,
  FormComponent,
  FormSubmission,
  PlaForms,
  PlaSharedModule,
  changeFailureKey,
  refusalOf,
} from '@tovira/ui';
import { PdfViewerComponent } from '@tovira/ui/pdf-viewer';
import type { AvailableForm, FormFamily } from '../tax-forms-api';
import * as Tax from '../tax-forms.actions';
import { getQuestionnaireState } from '../tax-forms.slice';
import { WithholdingFormIframeHost } from './withholding-form-iframe-host.component';
import { WithholdingFormsQuestionnaireService } from './withholding-forms-questionnaire.service';

/** A new withholding form: filled in, looked over as a PDF, then signed. */
@Component({
  selector: 'pla-withholding-form-modal',
  // On an iPhone such a tap leaves the field in the frame focused, and the keyboard open.
  host: { '(pointerdown)': 'questionnaire.formQuestionnaireLostFocus$.next(true)' },
  imports: [
    BannerComponent,
    IonButton,
    IonButtons,
    IonToolbar,
    PdfViewerComponent,
    PlaForms,
    PlaSharedModule,
    WithholdingFormIframeHost,
  ],
  template: `
    <pla-form
      [title]="form.formName"
      [submitLabel]="'mobile.forms.preview' | translate"
      [submission]="submission"
      [disableSubmit]="!canSave()"
      [inert]="!!filled()"
      (dismissed)="cancel()">
      <form [formGroup]="answers" (ngSubmit)="save()">
        <pla-withholding-form-iframe-host
          [family]="family"
          [formName]="form.formName"
          (edited)="answers.markAsDirty()"
          (saveCompleted)="showPreview($event.formData)"
          (cancelCompleted)="submission.close()"
          (reloadQuestionnaire)="load()" />
      </form>
    </pla-form>
    <!-- Covers the form instead of replacing it, so that the answers are still there when the user goes back. -->
    @if (filled(); as filled) {
      <section #previewPage class="ion-page" tabindex="-1" [attr.aria-label]="form.formName">
        <ion-header>
          <ion-toolbar color="primary">
            <ion-buttons slot="start">
              <ion-button [attr.aria-label]="'mobile.navigation.back' | translate" (click)="backToForm()">
                <zuv-icon slot="icon-only" name="go-back" color="currentColor" flipRtl />
              </ion-button>
            </ion-buttons>
            <ion-title role="heading" aria-level="1">
              <span>{{ form.formName }}</span>
            </ion-title>
          </ion-toolbar>
        </ion-header>
        <pla-banner [data]="submission.refusal()" />
        <pla-pdf-viewer
          showRetry
          [pdfSource]="preview()"
          [error]="!!state().preview.error"
          (retry)="showPreview(filled.formData)" />
        <footer>
          <zuv-button emphasis="mid" [disabled]="submission.busy()" (zuvMenuTrigger)="this.filled.set(null)">{{
            'pellora.Edit' | translate
          }}</zuv-button>
          <zuv-button [disabled]="submission.busy() || !preview()" (zuvMenuTrigger)="sign(filled.formData)">{{
            'pellora.Submit' | translate
          }}</zuv-button>
        </footer>
      </section>
    }
  `,
  styles: `
    section {
      z-index: 20;
      background: var(--zuv_sys_color_surface_light);
    }

    pla-banner {
      margin-inline: var(--pla-gap);
    }

    footer {
      display: flex;
      justify-content: end;
      gap: var(--zuv_ref_spacing_08);
      padding: var(--zuv_ref_spacing_16);
    }
  `,
})
export class WithholdingFormModalComponent implements OnInit {
  private readonly store = inject(Store);
  private readonly translation = inject(TranslationService);
  private readonly page = viewChild.required(FormComponent);
  private readonly previewSection = viewChild<ElementRef<HTMLElement>>('previewPage');
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  /**
   * Shared with the iframe host, which subscribes to the subject that a press on this modal feeds,
   * and then blurs the field in the frame.
   */
  protected readonly questionnaire = inject(WithholdingFormsQuestionnaireService);

  /**
   * Both inputs have no default and must be set before `ngOnInit`, which already needs the form to
   * load its questionnaire.
   */
  @Input() form!: AvailableForm;
  @Input() family!: FormFamily;

  /** The answers themselves are in the frame. */
  protected readonly answers = new FormGroup({});
  /**
   * Chooses the text for a failed submission. A workflow that was cancelled needs no message, and
   * a refusal gives null because the banner shows it through `submission.refusal()`. Any other
   * error gets a translated text that depends on the failure.
   */
  protected readonly submission = new FormSubmission(error => {
    if (error instanceof WorkflowCancelled) return '';
    return refusalOf(error) ? null : this.translation.instant(changeFailureKey(error, 'mobile.forms.submitFailed'));
  });
  protected readonly state = this.store.selectSignal(getQuestionnaireState);
  /** Set while the preview shows. */
  protected readonly filled = signal<{ formData: unknown } | null>(null);
  private readonly pdf = computed(() => this.state().preview.value);
  /**
   * Computed, so that the viewer keeps the same `Blob` until the PDF changes. Without a PDF the
   * value is falsy, which also disables the button that signs.
   */
  protected readonly preview = computed(() => this.pdf() && new Blob([this.pdf()!], { type: 'application/pdf' }));
  /**
   * Blocks a second save while one is running, and any save while the form is loading, being
   * cancelled or has failed to load. In those states the frame may have no form that could answer.
   */
  protected readonly canSave = computed(() => {
    const { loading, saving, cancelling, prefillDataError, loadFormError } = this.state();
    return !(loading || saving || cancelling || prefillDataError || loadFormError);
  });

  constructor() {
    // The preview takes the focus, and gives it back to the button that has opened it.
    let hasOpened = false;
    // On the first run there is no preview and `hasOpened` is false, so the focus stays where it
    // is. Opening focuses the section and sets the flag; closing then focuses the submit button
    // and resets it, ready for the next preview.
    effect(() => {
      const preview = this.previewSection()?.nativeElement;
      if (preview) preview.focus();
      else if (hasOpened) this.host.querySelector<HTMLElement>('[data-automation=form-submit]')?.focus();
      hasOpened = !!preview;
    });
  }

  ngOnInit(): void {
    // Not in the constructor, where the inputs are not set yet.
    this.load();
  }

  /**
   * Also serves the retry button of the iframe host, after which the whole questionnaire is
   * requested again.
   */
  protected load(): void {
    this.store.dispatch(Tax.LoadQuestionnaire({ form: this.form }));
  }

  protected save(): void {
    this.store.dispatch(Tax.SaveQuestionnaire());
  }

  /**
   * Called with the answers of a completed save, and again with the same ones when the user
   * retries a failed preview. The questionnaire must still be in the store, since its `formPath`
   * goes with the request.
   */
  protected showPreview(formData: unknown): void {
    this.filled.set({ formData });
    this.store.dispatch(
      Tax.LoadWithholdingFormPreviewPdf({ formPath: this.state().questionnaire!.formPath, formData }),
    );
  }

  /**
   * Starts with the dialog for the perjury statement, not with the submission itself. The result
   * isn't awaited: the template follows it through `submission.busy()` and `submission.refusal()`.
   */
  protected sign(formData: unknown): void {
    void this.submission.send(
      Tax.ShowPerjuryStatementDialog({ form: this.form, formData }),
      Tax.SubmitWithholdingFormSuccess,
      Tax.SubmitWithholdingFormFail,
      Tax.HidePerjuryStatementDialog,
    );
  }

  /** While the form is being sent, there is no way back to it, but the user can leave. */
  protected async backToForm(): Promise<void> {
    // When idle, clearing `filled` removes the preview and makes the form below usable again.
    // While busy, the user is asked first, and a yes closes the submission instead of returning to
    // the form.
    if (!this.submission.busy()) this.filled.set(null);
    else if (await this.submission.mayLeave()) await this.submission.close();
  }

  protected async cancel(): Promise<void> {
    // Dispatching doesn't close anything yet. The iframe host sees `cancelling`, has the frame
    // close its field, and emits `cancelCompleted`, on which the template calls
    // `submission.close()`. If the user decides to stay, nothing is dispatched.
    if (await this.page().mayClose()) this.store.dispatch(Tax.CancelQuestionnaire());
  }
}
