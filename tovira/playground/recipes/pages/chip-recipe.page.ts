/*
 * Shows the states as removable chips, the way a list would show its active filters. Two signals
 * carry the state: the chips still there and the one selected. Chips are compared by object
 * identity, which works because both signals hold objects taken from STATES.
 */
import { Component, signal } from '@angular/core';
import { ZuvChip, ZuvLabel } from '@bindings/generated/elements';
import { SAMPLE_HOST, STATES } from '../../samples';
import { PlaygroundHubComponent } from '../playground-hub.component';

type Chip = (typeof STATES)[number];

/**
 * The click sits on the label and not on the chip, so a click on the chip outside its label does
 * not select it.
 */
@Component({
  selector: 'pla-chip-recipe-page',
  imports: [PlaygroundHubComponent, ZuvChip, ZuvLabel],
  host: SAMPLE_HOST,
  template: `
    <pla-playground-hub
      title="Chips"
      subtitle="Chips show the filters of a list"
      [actions]="actions"
      [DOs]="['Let the user remove each filter at its chip.']"
      [DONTs]="['Use a chip in place of a button.']">
      <div class="pla-surface pla-padded chips">
        @for (chip of chips(); track chip.id) {
          <zuv-chip
            isDismissible
            [selected]="chip === selected()"
            [dismissAriaLabel]="'Remove ' + chip.name"
            (zuvOnDismiss)="removeChip(chip)">
            <zuv-label (click)="selectChip(chip)">{{ chip.name }}</zuv-label>
          </zuv-chip>
        } @empty {
          No filters.
        }
      </div>
    </pla-playground-hub>
  `,
  styles: '.chips { display: flex; flex-wrap: wrap; gap: var(--zuv_ref_spacing_08); }',
})
export class ChipRecipePage {
  protected readonly chips = signal(STATES);
  protected readonly selected = signal<Chip | null>(null);
  /**
   * Setting the original list again is enough, as removeChip never changes STATES itself.
   */
  protected readonly actions = { 'Restore Chips': () => this.chips.set(STATES) };

  removeChip(chip: Chip): void {
    // filter returns a new array, which the signal needs to notice the change.
    this.chips.update(chips => chips.filter(other => other !== chip));
  }

  /**
   * Works as a toggle: a click on the selected chip clears the selection, and a click on another
   * moves it there, so at most one is selected.
   */
  selectChip(chip: Chip): void {
    this.selected.update(selected => (selected === chip ? null : chip));
  }
}
