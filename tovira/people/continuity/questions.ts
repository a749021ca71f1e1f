/*
 * Provides a field for each kind of question in the continuity form. The fields share a base class
 * that finds their control by the question's id in the record of the step, and they write into
 * that control, from which the form later reads the answer. A report to the parent only announces
 * a choice, so that dependent questions can appear. `answerOf` is used by the validator, the
 * reports and the submission alike, so they agree on what counts as an answer.
 */
import { Component, Directive, computed, input, output } from '@angular/core';
import type { AbstractControl, FormControl, FormRecord, ValidationErrors } from '@angular/forms';
import { ZuvCheckboxGroup } from '@bindings/generated/elements';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { CodeSelectComponent } from '../records/code-select.component';
import type { Answer, Question } from './continuity-api';

/** A group of checkboxes emits all of them, checked or not. */
type CheckBoxes = { value: string; checked: unknown }[];

/**
 * The keys are question ids. A value is null until the user answers, a text or code for most
 * kinds, and a list of boxes for a group of checkboxes.
 */
export type AnswerGroup = FormRecord<FormControl<string | CheckBoxes | null>>;

/** The text or the codes that are sent. */
export const answerOf = ({ value }: AnswerGroup['controls'][string]): Answer =>
  Array.isArray(value) ? value.filter(({ checked }) => checked).map(({ value }) => value) : value;

/** Angular's `required` accepts a group of checkboxes in which nothing is checked. */
export const answered = (control: AbstractControl): ValidationErrors | null =>
  answerOf(control as AnswerGroup['controls'][string])?.length ? null : { required: true };

export interface StatusUpdate {
  questionId: string;
  answer: Answer;
}

@Directive()
export abstract class QuestionField {
  readonly answers = input.required<AnswerGroup>();
  readonly question = input.required<Question>();
  /** The user has answered. Later questions may depend on it. */
  readonly update = output<StatusUpdate>();

  /**
   * Expects the record to have a control under the question's id. The form component creates both
   * from the same step, which ensures that.
   */
  protected readonly control = computed(() => this.answers().controls[this.question().id] as FormControl);

  /**
   * Reads the control, not the event, so it must run after the control has taken the new value.
   */
  protected report(): void {
    this.update.emit({ questionId: this.question().id, answer: answerOf(this.control()) });
  }
}

/**
 * The control holds the code of the chosen option, which is what `askedAfter` of a later question
 * is compared with.
 */
@Component({
  selector: 'pell-employee-status-form-radio-group',
  imports: [PlaForms],
  template: `
    <pla-form-item [required]="question().required" (zuvChange)="report()">
      <zuv-radio-group [formControl]="control()" [label]="question().text">
        @for (choice of question().choices; track choice.code) {
          <zuv-radio-button [value]="choice.code">{{ choice.description }}</zuv-radio-button>
        }
      </zuv-radio-group>
    </pla-form-item>
  `,
})
export class StatusRadioGroupComponent extends QuestionField {}

/**
 * The control holds all boxes, but the report holds codes: with 'a' checked and 'b' not, it sends
 * ['a'], in which `isAsked` can look for a choice.
 */
@Component({
  selector: 'pell-employee-status-form-checkbox-group',
  imports: [PlaForms, ZuvCheckboxGroup],
  template: `
    <pla-form-item [required]="question().required" (zuvOnChecked)="report()">
      <zuv-checkbox-group [formControl]="control()" [label]="question().text">
        @for (choice of question().choices; track choice.code) {
          <zuv-checkbox [value]="choice.code">{{ choice.description }}</zuv-checkbox>
        }
      </zuv-checkbox-group>
    </pla-form-item>
  `,
})
export class StatusCheckboxGroupComponent extends QuestionField {}

/**
 * Doesn't call `report`, so typing leaves `choices` as it is.
 */
@Component({
  selector: 'pell-employee-status-form-free-text',
  imports: [PlaForms],
  template: `<pla-form-item [required]="question().required"
    ><zuv-label>{{ question().text }}</zuv-label
    ><zuv-textarea [formControl]="control()"
  /></pla-form-item>`,
})
export class StatusFreeTextComponent extends QuestionField {}

/**
 * The date picker gets the whole record and the name of the control, and finds the control itself.
 */
@Component({
  selector: 'wfc-employee-status-form-date',
  imports: [PlaForms],
  template: `<pla-date-picker
    [parentForm]="answers()"
    [controlName]="question().id"
    [label]="question().text"
    [required]="question().required" />`,
})
export class StatusDateComponent extends QuestionField {}

/**
 * Hands over the control as well as listening to `changed`: the first carries the answer, the
 * second lets later questions react.
 */
@Component({
  selector: 'wfc-employee-status-select',
  imports: [CodeSelectComponent, PlaSharedModule],
  template: `<pla-code-select
    [control]="control()"
    [codes]="question().choices"
    [label]="question().text"
    [required]="question().required"
    (changed)="report()" />`,
})
export class StatusSelectComponent extends QuestionField {}
