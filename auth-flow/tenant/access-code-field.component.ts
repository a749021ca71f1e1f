import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { ReactiveFormsModule, type FormControl } from '@angular/forms';

/** A required text field with its label, the message about its content, and buttons that stand in it. */
@Component({
  selector: 'pla-access-code-field',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ReactiveFormsModule],
  template: `
    <label class="zuv_sys_text_copy_sm_normal_onLight" for="company-access-code">{{ label() }}</label>
    <div class="container" [class.has-error]="errorMessage()">
      <input
        id="company-access-code"
        type="text"
        autocapitalize="none"
        autocomplete="off"
        autocorrect="off"
        enterkeyhint="go"
        spellcheck="false"
        aria-required="true"
        aria-describedby="company-access-code-message"
        [attr.aria-invalid]="errorMessage() ? true : null"
        [formControl]="control()" />
      <ng-content />
    </div>
    <p id="company-access-code-message" role="alert">{{ errorMessage() }}</p>
  `,
  styles: `
    :host {
      display: block;
    }

    label {
      display: block;
      margin-bottom: 4px;
    }

    .container {
      display: flex;
      align-items: center;
      min-height: 48px;
      border: 1px solid var(--zuv_sys_color_fieldBorder_onLight);
      border-radius: 8px;
      background: #fff;
    }

    .container:focus-within {
      outline: 2px solid var(--zuv_sys_color_focusBorder_onLight);
      outline-offset: 1px;
    }

    .has-error {
      border-color: var(--zuv_sys_color_important);
    }

    input {
      flex: 1;
      min-width: 0;
      padding: 12px;
      border: 0;
      outline: 0;
      background: none;
      color: var(--zuv_sys_color_text_highEmphasis_onLight);
      /* Phones zoom into fields with smaller text. */
      font: inherit;
      font-size: 16px;
    }

    p {
      margin: 4px 0 0;
      color: var(--zuv_sys_color_text_important_onLight);
      font-size: 14px;
      line-height: 20px;
    }
  `,
})
export class AccessCodeFieldComponent {
  readonly control = input.required<FormControl<string>>();
  readonly label = input.required<string>();
  /** What is wrong with the entry; empty when nothing is. */
  readonly errorMessage = input('');
}
