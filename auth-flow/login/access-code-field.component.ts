import { ChangeDetectionStrategy, Component, input, model } from '@angular/core';
import { AriaDirective } from '@bindings/aria.directive';
import {
  ZuvAssistiveMessage,
  ZuvInput,
  ZuvInputContainer,
  ZuvInputGroup,
  ZuvLabel,
} from '@bindings/generated/elements';

/** A required text field with a label, an error message, and buttons in the slot "end". */
@Component({
  selector: 'pla-access-code-field',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AriaDirective, ZuvAssistiveMessage, ZuvInput, ZuvInputContainer, ZuvInputGroup, ZuvLabel],
  template: `
    <zuv-input-group>
      <zuv-input-container noBottomMargin>
        <zuv-label>{{ label() }}</zuv-label>
        <zuv-input
          autocapitalize="none"
          aria
          [ariaRequired]="true"
          [ariaInvalid]="!!errorMessage()"
          [error]="!!errorMessage()"
          [value]="value()"
          (zuvChange)="take($event)" />
        <ng-content />
        @if (errorMessage()) {
          <zuv-assistive-message slot="message" type="error">{{ errorMessage() }}</zuv-assistive-message>
        }
      </zuv-input-container>
    </zuv-input-group>
    <zuv-assistive-message class="in-advance" />
  `,
  // Loads the code of error messages in advance, so that a network error can be shown.
  styles: '.in-advance { display: none; }',
})
export class AccessCodeFieldComponent {
  /** Not a form control, because that would add `@angular/forms` to the first screen. */
  readonly value = model.required<string>();
  readonly label = input.required<string>();
  /** Empty if the entry is valid. */
  readonly errorMessage = input('');

  protected take({ target }: Event): void {
    this.value.set((target as HTMLInputElement).value);
  }
}
