import { Component, ElementRef, Input, computed, inject, signal, type OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { MYSELF } from '@tovira/core/people';
import { WorkflowService } from '@tovira/core/workflow';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { PdfViewerComponent } from '@tovira/ui/pdf-viewer';
import type { AvailableForm, FormFamily } from '../tax-forms-api';
import { WithholdingFormsApiService } from '../tax-forms-api.services';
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
      [disableSubmit]="!canSave()"
      [inert]="!!filled()"
      (dismissed)="cancel()">
      <form (submit)="save($event)">
        <pla-withholding-form-iframe-host
          [family]="family"
          [formName]="form.formName"
          (saveCompleted)="showPreview($event.formData)"
          (cancelCompleted)="close()"
          (reloadQuestionnaire)="load()" />
      </form>
    </pla-form>
    <!-- Above the form, which keeps its answers for the way back. -->
    @if (filled(); as filled) {
      <section class="ion-page">
        <ion-header>
          <ion-toolbar color="primary">
            <ion-buttons slot="start">
              <ion-button
                [attr.aria-label]="'mobile.navigation.back' | translate"
                [disabled]="state().submitting"
                (click)="this.filled.set(null)">
                <zuv-icon slot="icon-only" name="go-back" color="currentColor" flipRtl />
              </ion-button>
            </ion-buttons>
            <ion-title role="heading" aria-level="1">{{ form.formName }}</ion-title>
          </ion-toolbar>
        </ion-header>
        <pla-pdf-viewer
          showRetry
          [pdfSource]="preview()"
          [error]="!!state().preview.error"
          (retry)="showPreview(filled.formData)" />
        <footer>
          <zuv-button emphasis="mid" [disabled]="state().submitting" (zuvMenuTrigger)="this.filled.set(null)">{{
            'pellora.Edit' | translate
          }}</zuv-button>
          <zuv-button [disabled]="state().submitting || !preview()" (zuvMenuTrigger)="sign(filled.formData)">{{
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
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly workflow = inject(WorkflowService);
  private readonly api = inject(WithholdingFormsApiService);
  protected readonly questionnaire = inject(WithholdingFormsQuestionnaireService);

  @Input() form!: AvailableForm;
  @Input() family!: FormFamily;

  protected readonly state = this.store.selectSignal(getQuestionnaireState);
  /** Set while the preview shows. */
  protected readonly filled = signal<{ formData: unknown } | null>(null);
  private readonly pdf = computed(() => this.state().preview.value);
  protected readonly preview = computed(() => this.pdf() && new Blob([this.pdf()!], { type: 'application/pdf' }));
  protected readonly canSave = computed(() => {
    const { loading, saving, cancelling, prefillDataError, loadFormError } = this.state();
    return !(loading || saving || cancelling || prefillDataError || loadFormError);
  });

  constructor() {
    inject(Actions)
      .pipe(ofType(Tax.SubmitWithholdingFormSuccess), takeUntilDestroyed())
      .subscribe(() => this.close());
  }

  ngOnInit(): void {
    this.workflow.begin(MYSELF);
    this.api.beginForm(this.family);
    this.load();
  }

  protected load(): void {
    this.store.dispatch(Tax.LoadQuestionnaire({ form: this.form }));
  }

  protected save(event: Event): void {
    event.preventDefault();
    this.store.dispatch(Tax.SaveQuestionnaire());
  }

  protected showPreview(formData: unknown): void {
    this.filled.set({ formData });
    this.store.dispatch(
      Tax.LoadWithholdingFormPreviewPdf({ formPath: this.state().questionnaire!.formPath, formData }),
    );
  }

  protected sign(formData: unknown): void {
    this.store.dispatch(Tax.ShowPerjuryStatementDialog({ form: this.form, formData }));
  }

  protected cancel(): void {
    this.store.dispatch(Tax.CancelQuestionnaire());
  }

  protected close(): void {
    void this.host.closest('ion-modal')?.dismiss();
  }
}
