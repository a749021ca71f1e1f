/*
 * Builds a record of form controls for each step of the form and shows every question that is
 * asked with the field for its kind. Reported choices collect in `choices`, from which the
 * template decides what is visible and an effect which controls are enabled, both through
 * `isAsked`, so that the two agree. Submitting opens a step that still has invalid answers or
 * emits the answers of the enabled controls. The parent steers the form through `setStep` and asks
 * `hasAnswers` before the user leaves.
 */
import { Component, computed, effect, input, output, signal, viewChild, viewChildren } from '@angular/core';
import { FormControl, FormRecord, Validators } from '@angular/forms';
import { ZuvStepper } from '@bindings/generated/elements';
import { DecisionsDirective } from '@tovira/ui';
import {
  ChoiceType,
  isAsked,
  type Answer,
  type Consent,
  type ConsentAnswer,
  type ContinuityForm,
} from './continuity-api';
import {
  StatusCheckboxGroupComponent,
  StatusDateComponent,
  StatusFreeTextComponent,
  StatusRadioGroupComponent,
  StatusSelectComponent,
  answerOf,
  answered,
  type AnswerGroup,
  type StatusUpdate,
} from './questions';
import { ConsentStepComponent, StatusStepComponent, type FormStep } from './steps';

/**
 * Limits the characters of a text. The validator is on all controls, but for a group of checkboxes
 * it compares the number of boxes.
 */
const LONGEST_TEXT = 2000;

/** The continuity form, step by step: first the consents that are required, then the questions. */
@Component({
  selector: 'pell-employee-status-form',
  imports: [
    ConsentStepComponent,
    StatusCheckboxGroupComponent,
    StatusDateComponent,
    StatusFreeTextComponent,
    StatusRadioGroupComponent,
    StatusSelectComponent,
    StatusStepComponent,
    ZuvStepper,
  ],
  hostDirectives: [DecisionsDirective],
  template: `
    <zuv-stepper>
      @if (consentIncrease()) {
        <pell-employee-status-form-consent-step
          [consentInfos]="requiredConsentInfos()"
          [consentError]="consentError()"
          [isBusy]="isBusy()"
          (consent)="onConsent($event)" />
      }
      @for (step of steps(); track step) {
        <pell-employee-status-form-step
          [step]="step"
          [stepNumber]="$index + 1 + consentIncrease()"
          [isFirst]="$first && !consentIncrease()"
          [isLast]="$last"
          [isPreviewMode]="isPreviewMode()"
          [isBusy]="isBusy()"
          (setStep)="setStep($event)"
          (submitted)="submit()">
          @for (question of step.questionGroups; track question.id) {
            @if (isAsked(question, choices(), questions())) {
              @switch (question.choiceType) {
                @case (choiceType.SINGLE) {
                  <pell-employee-status-form-radio-group
                    [answers]="step.formGroup"
                    [question]="question"
                    (update)="update($event)" />
                }
                @case (choiceType.MULTI) {
                  <pell-employee-status-form-checkbox-group
                    [answers]="step.formGroup"
                    [question]="question"
                    (update)="update($event)" />
                }
                @case (choiceType.FREE_TEXT) {
                  <pell-employee-status-form-free-text [answers]="step.formGroup" [question]="question" />
                }
                @case (choiceType.DATE) {
                  <wfc-employee-status-form-date [answers]="step.formGroup" [question]="question" />
                }
                @case (choiceType.SINGLE_SELECT) {
                  <wfc-employee-status-select
                    [answers]="step.formGroup"
                    [question]="question"
                    (update)="update($event)" />
                }
              }
            }
          }
        </pell-employee-status-form-step>
      }
    </zuv-stepper>
  `,
})
export class EmployeeStatusFormComponent {
  private readonly stepper = viewChild(ZuvStepper);
  private readonly stepViews = viewChildren(StatusStepComponent);

  readonly consentInfos = input<Consent[] | null>();
  readonly formData = input.required<ContinuityForm['formData']>();
  readonly consentError = input(false);
  /** The form can be walked through, but nothing is sent. */
  readonly isPreviewMode = input(false);
  readonly isBusy = input(false);
  readonly consent = output<ConsentAnswer>();
  /** The answers to the questions that were asked, by their ids. */
  readonly submitted = output<Record<string, Answer>>();

  protected readonly choiceType = ChoiceType;
  protected readonly isAsked = isAsked;
  protected readonly requiredConsentInfos = computed(
    () => this.consentInfos()?.filter(({ required }) => required) ?? [],
  );
  /**
   * A number, so that it can be added to step numbers: with a consent step, the first questions
   * get 0 + 1 + 1 = 2, without one 1.
   */
  protected readonly consentIncrease = computed(() => (this.requiredConsentInfos().length ? 1 : 0));
  /**
   * Filled by the radio, checkbox and select fields. Texts and dates are not reported; they are
   * read from their controls on submission.
   */
  protected readonly choices = signal<Record<string, Answer>>({});
  protected readonly questions = computed(() => this.formData().steps.flatMap(step => step.questionGroups));
  /**
   * Depends on `formData` alone, so the controls and what was typed into them survive changes of
   * the other inputs. New form data creates new, empty controls.
   */
  protected readonly steps = computed(() =>
    this.formData().steps.map((step): FormStep => {
      // `answered` stands where `Validators.required` would be expected, because that one accepts
      // a group of checkboxes with nothing checked.
      const controls = step.questionGroups.map(({ id, required }) => [
        id,
        new FormControl(null, [Validators.maxLength(LONGEST_TEXT), ...(required ? [answered] : [])]),
      ]);
      return { ...step, formGroup: new FormRecord(Object.fromEntries(controls)) as AnswerGroup };
    }),
  );

  constructor() {
    // A question that is not asked is neither required nor sent.
    effect(() => {
      // Reads both signals before the loops, so the effect depends on them even if no question is
      // visited.
      const [choices, questions] = [this.choices(), this.questions()];
      for (const { questionGroups, formGroup } of this.steps()) {
        for (const question of questionGroups) {
          const control = formGroup.controls[question.id];
          // Switches a control only when its state is wrong. A disabled control doesn't count for
          // the validity of its group and keeps its value: if a later question needs 'yes' and the
          // user changes to 'no' and back, the earlier text is there again.
          if (isAsked(question, choices, questions) !== control.enabled)
            control[control.enabled ? 'disable' : 'enable']();
        }
      }
    });
  }

  /** @param stepNumber from 1 */
  setStep(stepNumber: number): void {
    void this.stepper()?.setStep(stepNumber);
  }

  hasAnswers(): boolean {
    // `dirty` is set by the user's input and stays set when a field is emptied again, so that
    // counts as an answer too.
    return this.steps().some(({ formGroup }) => formGroup.dirty);
  }

  protected update({ questionId, answer }: StatusUpdate): void {
    // Creates a new object, since a signal ignores an update that returns the same one, and the
    // visible questions would not follow.
    this.choices.update(choices => ({ ...choices, [questionId]: answer }));
  }

  protected onConsent(answer: ConsentAnswer): void {
    // In the preview nothing is stored, so the form goes straight to the step that the parent
    // opens after saving a consent.
    if (this.isPreviewMode()) this.setStep(2);
    else this.consent.emit(answer);
  }

  protected submit(): void {
    // The user may have gone back, changed an answer and returned by a step's title.
    const open = this.stepViews().find(view => view.step().formGroup.invalid);
    if (open) {
      // Goes to the first invalid step in the order of the form, then shows its messages, so that
      // the user sees what is missing. Nothing is emitted.
      this.setStep(open.stepNumber());
      return void open.messages.showErrors();
    }
    // Goes through the controls one by one, because Angular's `value` of a group whose controls
    // are all disabled contains their values after all.
    const asked = this.steps().flatMap(({ formGroup }) =>
      Object.entries(formGroup.controls).filter(([, control]) => control.enabled),
    );
    // An optional question that was asked but left open is sent as null, unless its control holds
    // another empty value. Checkboxes are reduced to the checked codes.
    this.submitted.emit(Object.fromEntries(asked.map(([id, control]) => [id, answerOf(control)])));
  }
}
