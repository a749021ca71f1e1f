/*
 * Shows a pay change as an arrow and a percentage without a sign. The direction is told only by
 * the arrow, its label and the colour, all of which follow `isRise`.
 */
import { Component, computed, inject, input } from '@angular/core';
import { PlaNumberPipe, PlaSharedModule } from '@tovira/ui';

/** A rise or fall of pay, in percent. */
@Component({
  selector: 'pla-change-indicator',
  imports: [PlaSharedModule],
  template: `
    <zuv-icon
      role="img"
      color="currentColor"
      [name]="isRise() ? 'arrow-up' : 'arrow-down'"
      [customSize]="1"
      [attr.aria-label]="(isRise() ? 'mobile.common.increase' : 'mobile.common.decrease') | translate" />
    {{ text() }}
  `,
  host: { class: 'delta-text', '[class.delta-text--green]': 'isRise()', '[class.delta-text--red]': '!isRise()' },
  styles: `
    :host {
      color: var(--zuv_sys_color_text_important_onLight);
      font-weight: 600;
      white-space: nowrap;
    }
    zuv-icon {
      vertical-align: -0.125em;
    }
    :host(.delta-text--green) {
      color: var(--zuv_sys_color_text_success_onLight);
    }
  `,
})
export class ChangeIndicatorComponent {
  private readonly numbers = inject(PlaNumberPipe);

  /** 5 means 5 %; negative for a fall. */
  readonly percent = input.required<number>();
  /** For a rise from 0, which has no percentage. */
  readonly rise = input<boolean>();

  /**
   * `rise` decides whenever it is set, even to false. Without it, 0 counts as a fall.
   */
  protected readonly isRise = computed(() => this.rise() ?? this.percent() > 0);
  protected text(): string {
    // The percent style multiplies by 100, hence the division: -5.5 becomes 0.055 and reads as
    // 5.50 percent.
    return this.numbers.transform(Math.abs(this.percent()) / 100, '1.2-2', { style: 'percent' });
  }
}
