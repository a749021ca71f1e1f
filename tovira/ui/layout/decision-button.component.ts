import { Component, inject, input, output } from '@angular/core';
import { ZuvButton, ZuvProgressCircular } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';
import { FooterButtonsComponent } from './footer-buttons.component';

/** The longest time between its two taps, in ms. */
const DOUBLE_TAP = 500;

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
      (zuvMenuTrigger)="tap()">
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
  private readonly footer = inject(FooterButtonsComponent);

  readonly emphasis = input<'high' | 'mid'>('high');
  readonly disabled = input(false);
  /** Whether this decision is being sent, and not another one of the page. */
  readonly isSent = input(false);
  readonly decide = output();

  /** When "Approve" is tapped twice, "Unapprove" may have taken its place by the second tap. */
  protected tap(): void {
    const { lastTap } = this.footer;
    const time = performance.now();
    this.footer.lastTap = { button: this, time };
    if (!lastTap || lastTap.button === this || time - lastTap.time > DOUBLE_TAP) this.decide.emit();
  }
}
