/*
 * Two building blocks of a step-by-step form: one asks for consent to a list of texts, the other
 * frames projected questions with buttons to move on or back. Both only report what the user
 * chose. They emit an answer, a step number or a submission, and the parent acts on it and sets
 * the new inputs, so neither changes the step or sends anything itself. While `isBusy` is set,
 * their buttons are disabled, which keeps a second tap from emitting again.
 */
import { Component, inject, input, output } from '@angular/core';
import { ZuvBanner, ZuvProgressCircular, ZuvStep } from '@bindings/generated/elements';
import { FormMessagesDirective, PlaSharedModule } from '@tovira/ui';
import type { Consent, ConsentAnswer, Question } from './continuity-api';
import type { AnswerGroup } from './questions';

/**
 * `formGroup` holds the answers of this one step, and its validity alone decides whether the user
 * may go on. `text` is put through the translate pipe as the heading.
 */
export interface FormStep {
  text: string;
  formGroup: AnswerGroup;
  questionGroups: Question[];
}

const STYLES =
  '.buttons { display: flex; flex-wrap: wrap; gap: var(--zuv_ref_spacing_08); margin-block: var(--zuv_ref_spacing_16); }';

@Component({
  selector: 'pell-employee-status-form-consent-step',
  imports: [PlaSharedModule, ZuvBanner, ZuvStep],
  template: `
    <zuv-step>
      <span>{{ 'mobile.people.safety.permission' | translate }}</span>
      <div slot="content">
        @for (consent of consentInfos(); track consent.id) {
          <p>{{ consent.text }}</p>
        }
        @if (consentError()) {
          <zuv-banner type="important" inline>{{ 'mobile.people.wfc.consentFailed' | translate }}</zuv-banner>
        }
        <div class="buttons">
          <zuv-button [disabled]="isBusy()" [attr.aria-busy]="isBusy()" (zuvMenuTrigger)="answer(true)">{{
            'mobile.people.wfc.agree' | translate
          }}</zuv-button>
          <zuv-button
            emphasis="low"
            [disabled]="isBusy()"
            [attr.aria-busy]="isBusy()"
            (zuvMenuTrigger)="answer(false)"
            >{{ 'mobile.people.wfc.decline' | translate }}</zuv-button
          >
        </div>
      </div>
    </zuv-step>
  `,
  styles: STYLES,
})
export class ConsentStepComponent {
  readonly consentInfos = input.required<Consent[]>();
  /**
   * Shows a banner above the buttons but doesn't disable them, so the user can answer again after
   * a failure.
   */
  readonly consentError = input(false);
  readonly isBusy = input(false);
  readonly consent = output<ConsentAnswer>();

  /**
   * One answer covers the whole list: with consents `a` and `b`, declining emits `{ consentIds:
   * ['a', 'b'], accepted: false }`. A user can't agree to one and decline the other.
   */
  protected answer(accepted: boolean): void {
    this.consent.emit({ consentIds: this.consentInfos().map(({ id }) => id), accepted });
  }
}

/** Shows the questions that are projected into it. The user can go on only once they are answered. */
@Component({
  selector: 'pell-employee-status-form-step',
  imports: [PlaSharedModule, ZuvProgressCircular, ZuvStep],
  hostDirectives: [FormMessagesDirective],
  template: `
    <zuv-step>
      <span>{{ step().text | translate }}</span>
      <div slot="content">
        <ng-content />
        <div class="buttons">
          @if (!isLast() || !isPreviewMode()) {
            <zuv-button [disabled]="isBusy()" [attr.aria-busy]="isBusy()" (zuvMenuTrigger)="goOn()">
              @if (isBusy()) {
                <zuv-progress-circular indeterminate size="small" aria-hidden="true" />
              }
              {{ (isLast() ? 'pellora.Submit' : 'mobile.people.wfc.next') | translate }}
            </zuv-button>
          }
          @if (!isFirst()) {
            <zuv-button emphasis="low" [disabled]="isBusy()" (zuvMenuTrigger)="setStep.emit(stepNumber() - 1)">{{
              'mobile.people.wfc.back' | translate
            }}</zuv-button>
          }
        </div>
      </div>
    </zuv-step>
  `,
  styles: STYLES,
})
export class StatusStepComponent {
  /**
   * The instance that `hostDirectives` puts on this component's own element. Without that entry,
   * `inject` would have no directive of this step to find.
   */
  readonly messages = inject(FormMessagesDirective);

  readonly step = input.required<FormStep>();
  /**
   * Back emits this number less one and Next emits it plus one: from 2, that is 1 or 3. The first
   * and last steps aren't worked out from it, so the parent must keep `isFirst` and `isLast` in
   * line with it.
   */
  readonly stepNumber = input.required<number>();
  readonly isFirst = input(false);
  readonly isLast = input(false);
  /**
   * Takes away the button on the last step only, so a preview can be paged through but not
   * submitted.
   */
  readonly isPreviewMode = input(false);
  readonly isBusy = input(false);
  readonly submitted = output();
  readonly setStep = output<number>();

  /**
   * Validity comes first, so the last step can't be submitted with invalid answers either. Angular
   * leaves disabled controls out of `invalid`, so they don't hold the user back.
   */
  protected goOn(): void {
    if (this.step().formGroup.invalid) this.messages.showErrors();
    else if (this.isLast()) this.submitted.emit();
    else this.setStep.emit(this.stepNumber() + 1);
  }
}
