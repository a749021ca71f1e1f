import { Component, input, output } from '@angular/core';
import { ZuvButton, ZuvProgressCircular } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';

/** A button for `pla-footer-buttons`, such as "Approve". Shows progress while its decision is being sent. */
@Component({
  selector: 'pla-decision-button',
  imports: [TranslatePipe, ZuvButton, ZuvProgressCircular],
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
      <ng-content />
    </zuv-button>
    <span class="pla-sr-only" role="status">{{ isSent() ? ('mobile.common.sending' | translate) : '' }}</span>
  `,
  styles: ':host { display: contents; }',
})
export class DecisionButtonComponent {
  readonly emphasis = input<'high' | 'mid'>('high');
  readonly disabled = input(false);
  /** Whether this decision is being sent, and not another one of the page. */
  readonly isSent = input(false);
  readonly decide = output();
}
