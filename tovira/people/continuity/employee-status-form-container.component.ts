import type { HttpErrorResponse } from '@angular/common/http';
import { Component, computed, inject, input, output, signal, viewChild } from '@angular/core';
import { ZuvBanner } from '@bindings/generated/elements';
import { pageWindow } from '@frame/contracts';
import { GatewayClient, toProblemDetail, type GatewayPath } from '@frame/http';
import { NavigationDataService } from '@frame/navigation';
import { injectAnswer } from '@tovira/core/http/inject-answer';
import { PlaSharedModule, type BannerData } from '@tovira/ui';
import { firstValueFrom } from 'rxjs';
import {
  ChoiceType,
  ContinuityPath,
  type Answer,
  type ConsentAnswer,
  type ContinuityForm,
  type SubmissionResponse,
} from './continuity-api';
import { EmployeeStatusFormComponent } from './employee-status-form.component';

const isClosed = (error: unknown) => [404, 410].includes((error as HttpErrorResponse | undefined)?.status ?? 0);

/** Loads a continuity form and sends what the user answers. */
@Component({
  selector: 'pell-employee-status-form-container',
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
      <pla-banner [data]="banner()" />
      @if (errorCodes().length) {
        <p class="pla-note">{{ 'mobile.people.wfc.errorCodes' | translate: { codes: errorCodes().join(', ') } }}</p>
      }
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
  private readonly page = inject<Window>(pageWindow);
  private readonly view = viewChild(EmployeeStatusFormComponent);

  readonly formId = input.required<string>();
  readonly formSubmitSuccess = output<SubmissionResponse>();

  protected readonly form = injectAnswer(() =>
    this.gateway.get<ContinuityForm>(ContinuityPath.form, { params: { formId: this.formId() } }),
  );
  protected readonly isBusy = signal(false);
  protected readonly consentError = signal(false);
  private readonly submitError = signal<HttpErrorResponse | null>(null);

  protected readonly showClosedBanner = computed(() => [this.form.error(), this.submitError()].some(isClosed));
  /** The form has a kind of question that this version of the app cannot show. */
  protected readonly needsUpdate = computed(() =>
    this.form
      .value()
      ?.formData.steps.some(step =>
        step.questionGroups.some(({ choiceType }) => !Object.values(ChoiceType).includes(choiceType)),
      ),
  );
  protected readonly banner = computed(
    (): BannerData | null =>
      this.submitError() && { mode: 'error', messageTranslations: [{ id: 'mobile.people.wfc.notSent' }] },
  );
  protected readonly errorCodes = computed(() => {
    const error = this.submitError();
    return error ? [error.status, toProblemDetail(error)?.type].filter(Boolean) : [];
  });

  protected async onConsent({ formData }: ContinuityForm, answer: ConsentAnswer): Promise<void> {
    this.consentError.set(false);
    await this.send(
      ContinuityPath.consents,
      formData.id,
      answer,
      () => (answer.accepted ? this.view()?.setStep(2) : this.navigateToHomePage()),
      () => this.consentError.set(true),
    );
  }

  protected async onSubmit({ formData }: ContinuityForm, answers: Record<string, Answer>): Promise<void> {
    this.submitError.set(null);
    await this.send<SubmissionResponse>(
      ContinuityPath.responses,
      formData.id,
      { answers },
      response => this.formSubmitSuccess.emit(response),
      error => this.submitError.set(error),
    );
  }

  /** Reloading the page loads the latest version of the app. */
  protected navigateToApp(): void {
    this.page.location.reload();
  }

  protected navigateToHomePage(): void {
    this.navigation.home();
  }

  private async send<Result>(
    path: GatewayPath,
    formId: string,
    body: object,
    done: (result: Result) => void,
    failed: (error: HttpErrorResponse) => void,
  ): Promise<void> {
    if (this.isBusy()) return;
    this.isBusy.set(true);
    await firstValueFrom(this.gateway.post<Result>(path, body, { params: { formId } })).then(done, failed);
    this.isBusy.set(false);
  }
}
