import { Component, input } from '@angular/core';
import { ActionButtonsComponent } from '../app-bar/action-buttons.component';
import type { AppBarActions } from '../app-bar/app-bar-action';

/** A section of a page: a heading with a card or a list below it. */
@Component({
  selector: 'pla-section',
  template: '<ng-content />',
  styles: `
    :host {
      display: block;
      max-width: var(--pla-column);
      margin-inline: auto;
    }
  `,
})
export class SectionComponent {}

@Component({
  selector: 'pla-section-heading',
  imports: [ActionButtonsComponent],
  host: { class: 'pla-heading' },
  template: `
    <h2>{{ label() }}<ng-content /></h2>
    @if (actions()?.length) {
      <pla-action-buttons [actions]="actions()" [heading]="label()" [isSending]="isSending()" />
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: space-between;
      min-height: 44px;
      margin: 12px var(--pla-gap) 0;
    }

    h2 {
      flex: 1 1 8rem;
      max-width: 100%;
      margin: 0;
      padding: var(--zuv_ref_spacing_08) var(--zuv_ref_spacing_04);
      font-size: 1rem;
      font-weight: 600;
      overflow-wrap: break-word;
    }

    /* Capitalises a date at the start of a heading, in languages that write weekdays and months in lower case. */
    h2:not(:lang(en))::first-letter {
      text-transform: uppercase;
    }

    pla-action-buttons {
      margin-inline-start: auto;
    }
  `,
})
export class SectionHeadingComponent {
  readonly label = input<string | null>();
  readonly actions = input<AppBarActions>();
  /** Whether the record of this section is being changed elsewhere on the page: its actions are then disabled. */
  readonly isSending = input(false);
}
