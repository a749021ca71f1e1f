import { Component, input, output } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';

/** The button below the first entries of a list. */
@Component({
  selector: 'pla-view-all',
  imports: [PlaSharedModule],
  template: `<zuv-button
    emphasis="low"
    [attr.aria-label]="description() | translate"
    (zuvMenuTrigger)="pressed.emit()"
    >{{ 'pellora.ViewAll' | translate }}</zuv-button
  >`,
  styles: `
    :host {
      display: flex;
      justify-content: center;
      padding-block: var(--zuv_ref_spacing_04);
    }
  `,
})
export class ViewAllComponent {
  /** Translation key of what screen readers say. */
  readonly description = input.required<string>();
  readonly pressed = output();
}
