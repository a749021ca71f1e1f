import { Component, input, output } from '@angular/core';
import { ZuvProgressCircular } from '@bindings/generated/elements';
import { PlaSharedModule } from '@tovira/ui';

/** A button in the footer of a timesheet, such as "Approve". Shows progress while its decision is being sent. */
@Component({
  selector: 'timesheet-decision-button',
  imports: [PlaSharedModule, ZuvProgressCircular],
  template: `
    <zuv-button
      expand
      [emphasis]="emphasis()"
      [disabled]="disabled()"
      [attr.aria-busy]="isSent()"
      (zuvMenuTrigger)="decide.emit()">
      @if (isSent()) {
        <zuv-progress-circular indeterminate size="small" aria-hidden="true" />
      }
      {{ label() | translate }}
    </zuv-button>
  `,
  styles: ':host { display: contents; }',
})
export class DecisionButtonComponent {
  /** A translation key. */
  readonly label = input.required<string>();
  readonly emphasis = input<'high' | 'mid'>('high');
  readonly disabled = input(false);
  readonly isSent = input(false);
  readonly decide = output();
}
