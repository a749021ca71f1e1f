/*
 * Shows a labelled question with two radio buttons that write true or false straight into the form
 * control it is given. The parent owns that control and decides when the question is marked as an
 * error.
 */
import { Component, input } from '@angular/core';
import type { FormControl } from '@angular/forms';
import { TranslatePipe } from '@frame/language';
import { PlaForms } from '@tovira/ui';

/** The content is shown beside the question. */
@Component({
  selector: 'pla-model-my-pay-question',
  imports: [PlaForms, TranslatePipe],
  template: `
    <div class="question" [class.error]="marked()">
      <span>{{ label() }}</span><ng-content />
    </div>
    <pla-form-item>
      <zuv-radio-group horizontal [formControl]="control()" [attr.aria-label]="label()">
        <zuv-radio-button [value]="yes()">{{ 'pellora.Yes' | translate }}</zuv-radio-button>
        <zuv-radio-button [value]="!yes()">{{ 'pellora.No' | translate }}</zuv-radio-button>
      </zuv-radio-group>
    </pla-form-item>
  `,
  styles: `
    .question {
      display: flex;
      align-items: center;
      gap: var(--zuv_ref_spacing_04);
      margin-bottom: var(--zuv_ref_spacing_04);
      line-height: 1.4;
    }
    .error {
      color: var(--zuv_sys_color_text_important_onLight);
    }
  `,
})
export class YesNoQuestionComponent {
  readonly label = input.required<string>();
  /**
   * While this holds null, it equals neither button's value, so an unanswered question stays
   * distinct from "No".
   */
  readonly control = input.required<FormControl<boolean | null>>();
  /** What the control holds for "Yes". */
  readonly yes = input(true);
  /**
   * Colours the question's text; the validity of the control is not looked at here.
   */
  readonly marked = input(false);
}
