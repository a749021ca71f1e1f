/*
 * Shows values as chips that can be selected or dismissed, and leaves it to the parent to act on
 * either event. The list on screen is a local copy of the input: dismissing a chip edits the copy
 * at once and then tells the parent, and a new array from the parent replaces the copy. Clicks,
 * Enter and Space all lead to the same selection event.
 */
import { Component, input, linkedSignal, output } from '@angular/core';
import { ZuvChip, ZuvChipGroup } from '@bindings/generated/elements';
import type { LocalizedString } from '@frame/contracts';
import { TranslatePipe } from '@frame/language';
import { LocalizedStringPipe } from '../localized-string/localized-string.pipe';

export interface Chip<Value = unknown> {
  label: LocalizedString;
  value: Value;
  /** Set to false if the chip has no remove button. */
  removable?: boolean;
}

/** A row of chips, such as the active filters. Removing a chip also removes the others with the same value. */
@Component({
  selector: 'pla-chip-bar',
  imports: [LocalizedStringPipe, TranslatePipe, ZuvChip, ZuvChipGroup],
  template: `
    @if (shown().length) {
      <zuv-chip-group>
        @for (chip of shown(); track $index) {
          @let name = chip.label | plaLocalizedString;
          <zuv-chip
            role="listitem"
            [isDismissible]="chip.removable !== false"
            [dismissAriaLabel]="'mobile.common.removeItem' | translate: { name }"
            (click)="chipSelected.emit(chip)"
            (keydown.enter)="selectByKey($event, chip)"
            (keydown.space)="selectByKey($event, chip)"
            (zuvOnDismiss)="remove(chip)">
            <span>{{ name }}</span>
          </zuv-chip>
        }
      </zuv-chip-group>
    }
  `,
  styles: `
    :host {
      display: block;
      max-width: var(--pla-column);
      margin-inline: auto;
    }

    zuv-chip-group {
      display: block;
      margin: 12px var(--pla-gap) 0;
    }
  `,
})
export class ChipBarComponent<Item extends Chip = Chip> {
  readonly chips = input<readonly Item[] | null>();
  readonly chipRemoved = output<Item>();
  readonly chipSelected = output<Item>();

  /**
   * Writable, but reset when `chips` changes, so a removal lasts until the parent passes another
   * array. Passing the same array again does not bring a chip back, because the input signal sees
   * no change.
   */
  protected readonly shown = linkedSignal(() => this.chips() ?? []);

  protected remove(chip: Item): void {
    // Compares with `!==`, so chips whose values are equal but separate objects stay. The event
    // below carries just the dismissed chip, even when several disappear.
    this.shown.update(chips => chips.filter(({ value }) => value !== chip.value));
    this.chipRemoved.emit(chip);
  }

  /**
   * Searches the whole composed path, because `event.target` names the host when an event comes
   * from inside a shadow root.
   */
  protected selectByKey(event: Event, chip: Item): void {
    // The remove button handles its own keys.
    if (event.composedPath().some(target => target instanceof Element && target.matches('.close-icon'))) return;
    // Keeps Space from scrolling the page.
    event.preventDefault();
    this.chipSelected.emit(chip);
  }
}
