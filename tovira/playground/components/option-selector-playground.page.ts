/*
 * Opens a modal for choosing several states and shows the result beside the button. The chosen
 * names sit in a signal that is both the selection passed to the modal and the target of its Apply
 * action, so opening it again starts from the last applied choice.
 */
import { Component, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { OptionSelectorService, PlaSharedModule, SelectorMode } from '@tovira/ui';
import { SAMPLE_HOST, STATES } from '../samples';

@Component({
  selector: 'pla-option-selector-page',
  imports: [IonButton, PlaSharedModule],
  host: SAMPLE_HOST,
  template: `
    <ion-header><pla-app-bar defaultHref="/playground" pageTitle="Multi-Select" /></ion-header>
    <ion-content>
      <pla-hub-legacy>
        <pla-hub-primary>
          <p>This demo shows how to use the OptionSelector in Multi-Select mode.</p>
          <ion-button color="light" (click)="presentOptionSelector()">Open Multi-Select Modal</ion-button>
        </pla-hub-primary>
        <pla-hub-secondary>
          <div class="pla-surface">
            <pla-detail label="Chosen">{{ chosen().join(', ') || 'Nothing yet' }}</pla-detail>
          </div>
        </pla-hub-secondary>
      </pla-hub-legacy>
    </ion-content>
  `,
  styles: 'ion-button { --border-radius: var(--zuv_ref_radius_full); letter-spacing: normal; text-transform: none; }',
})
export class OptionSelectorPlaygroundPage {
  private readonly optionSelector = inject(OptionSelectorService);

  /**
   * Holds state names. While it is empty, join gives an empty text and the template falls back to
   * Nothing yet.
   */
  protected readonly chosen = signal<string[]>([]);

  presentOptionSelector(): void {
    // The name serves as both value and label, so the handler gets names that can be stored and
    // displayed without a lookup. Apply replaces the whole array, which makes the signal update
    // the page.
    this.optionSelector.show({
      mode: SelectorMode.MULTI_SELECT,
      title: { value: 'States' },
      options: STATES.map(({ name }) => ({ value: name, label: { value: name } })),
      selectedValues: this.chosen(),
      actions: [{ label: { value: 'Apply' }, isPrimary: true, handler: names => this.chosen.set(names as string[]) }],
    });
  }
}
