import { ChangeDetectionStrategy, Component, input, model } from '@angular/core';
import { AriaDirective } from '@bindings/aria.directive';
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
  // Brings the code of the messages along: the one about a lost network has to show without it.
  styles: '.in-advance { display: none; }',
})
export class AccessCodeFieldComponent {
  /** Not a form control: Angular's forms would weigh on the first screen for this one field. */
  readonly value = model.required<string>();
  readonly label = input.required<string>();
  /** What is wrong with the entry; empty when nothing is. */
  readonly errorMessage = input('');

  protected take({ target }: Event): void {
    this.value.set((target as HTMLInputElement).value);
  }
}
