import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { ReactiveFormsModule, type FormControl } from '@angular/forms';
import { AriaDirective } from '@bindings/aria.directive';
import { ZuvFormControls } from '@bindings/forms';
import {
  ZuvAssistiveMessage,
  ZuvInput,
  ZuvInputContainer,
  ZuvInputGroup,
  ZuvLabel,
} from '@bindings/generated/elements';

/** A required text field with its label, the message about its content, and buttons in the slot "end". */
@Component({
  selector: 'pla-access-code-field',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AriaDirective,
    ReactiveFormsModule,
    ZuvAssistiveMessage,
    ZuvFormControls,
    ZuvInput,
    ZuvInputContainer,
    ZuvInputGroup,
    ZuvLabel,
  ],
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
          [formControl]="control()" />
        <ng-content />
        @if (errorMessage()) {
          <zuv-assistive-message slot="message" type="error">{{ errorMessage() }}</zuv-assistive-message>
        }
      </zuv-input-container>
    </zuv-input-group>
    <zuv-assistive-message class="in-advance" />
  `,
  // Brings the code of the messages along: the one about a lost network has to show without it.
  styles: '.in-advance { display: none; }',
})
export class AccessCodeFieldComponent {
  readonly control = input.required<FormControl<string>>();
  readonly label = input.required<string>();
  /** What is wrong with the entry; empty when nothing is. */
  readonly errorMessage = input('');
}
