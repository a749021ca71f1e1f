/*
 * Shows one set of sample chips twice, first as design system chips and then as Ionic ones. Both
 * groups loop over sampleChips and report a click through select(), while remove() answers the
 * dismiss event of the first group. Each handler just opens an alert.
 */
import { CUSTOM_ELEMENTS_SCHEMA, Component, inject } from '@angular/core';
import { ZuvChip, ZuvLabel } from '@bindings/generated/elements';
import { pageWindow } from '@frame/contracts';
import { PlaSharedModule } from '@tovira/ui';
import { SAMPLE_HOST, SampleFrameComponent } from '../samples';
import { defineIonicElements } from './ionic-elements';

/**
 * The value is the key that both loops track, so it must be unique; the label is what people see
 * and hear.
 */
interface SampleChip {
  value: string;
  label: string;
  removable: boolean;
}

/**
 * The schema lets the template use ion-chip, which is not among the imports. Space calls
 * preventDefault because the browser would otherwise scroll the page.
 */
@Component({
  selector: 'pla-chips-page',
  imports: [PlaSharedModule, SampleFrameComponent, ZuvChip, ZuvLabel],
  schemas: [CUSTOM_ELEMENTS_SCHEMA],
  host: SAMPLE_HOST,
  template: `
    <pla-sample-frame pageTitle="Chips">
      <pla-section-heading label="Design system" />
      <div class="pla-surface pla-padded chips">
        @for (chip of sampleChips; track chip.value) {
          <zuv-chip
            [isDismissible]="chip.removable"
            [dismissAriaLabel]="'Remove ' + chip.label"
            (zuvOnDismiss)="remove(chip)">
            <zuv-label (click)="select(chip)">{{ chip.label }}</zuv-label>
          </zuv-chip>
        }
      </div>
      <pla-section-heading label="Ionic" />
      <div class="pla-surface pla-padded chips">
        @for (chip of sampleChips; track chip.value) {
          <ion-chip
            role="button"
            tabindex="0"
            (click)="select(chip)"
            (keydown.enter)="select(chip)"
            (keydown.space)="select(chip); $event.preventDefault()"
            >{{ chip.label }}</ion-chip
          >
        }
      </div>
    </pla-sample-frame>
  `,
  styles: '.chips { display: flex; flex-wrap: wrap; gap: var(--zuv_ref_spacing_08); }',
})
export class ChipsPlaygroundPage {
  private readonly window = inject(pageWindow);

  readonly sampleChips: SampleChip[] = [
    { value: 'val1', label: 'firstchip', removable: true },
    { value: 'val2', label: 'secondchip', removable: true },
    { value: 'val3', label: 'thirdchip', removable: true },
  ];

  /**
   * Runs before the template is first rendered with its ion-chip tags.
   */
  constructor() {
    defineIonicElements();
  }

  /**
   * Leaves sampleChips as it is; dismissing the first chip alerts "Removing firstchip".
   */
  remove({ label }: SampleChip): void {
    this.window.alert(`Removing ${label}`);
  }

  select({ label }: SampleChip): void {
    this.window.alert(`Selected ${label}`);
  }
}
