/*
 * Shows one shift of a swap with two time pickers that narrow it to the part being swapped. The
 * times and their errors live in the `ShiftPart` that the parent passes in; this component keeps
 * no copy of them. A pick goes through `changeTime` into that object, the template reads it back
 * from there, and `changed` tells the parent that something was edited. The info button is there
 * only for shifts with details.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { ZuvAssistiveMessage } from '@bindings/generated/elements';
import { PtaDateHelperApi, type PtaScheduleShift } from '@tovira/time/pta';
import { PlaSharedModule } from '@tovira/ui';
import { DatetimePickerComponent } from '@tovira/ui/forms';
import { PtaShiftLinesComponent } from '../pta-shift-lines.component';
import { injectShowDetails } from '../show-details';
import type { ShiftPart } from './shift-part';

/** A shift on the swap form, with two fields to swap only a part of it. */
@Component({
  selector: 'pta-shift-part',
  imports: [DatetimePickerComponent, FormsModule, PlaSharedModule, PtaShiftLinesComponent, ZuvAssistiveMessage],
  template: `
    <div class="shift">
      <div>
        <p>{{ dates.toLocalZoneFromUtc(shift().workDate) | plaDate: 'EEE MMM d, yyyy' }}</p>
        <pta-shift-lines [shift]="shift()" />
      </div>
      @if (shift().details?.length) {
        <zuv-button
          emphasis="low"
          iconOnly
          [attr.aria-label]="'pta.schedule.shift_details' | translate"
          (zuvMenuTrigger)="showDetails(shift())">
          <zuv-icon slot="icon-only" name="info" />
        </zuv-button>
      }
    </div>
    <div class="fields">
      @for (field of fields(); track field.label) {
        <div>
          <pla-datetime-picker
            clockTime
            [label]="field.label | translate"
            [error]="!!field.end.error()"
            [ngModel]="field.end.time()"
            [ngModelOptions]="{ standalone: true }"
            (ngModelChange)="changeTime($event, $first)" />
          <div role="alert">
            @if (field.end.error(); as error) {
              <zuv-assistive-message type="error">
                <span>{{ error | translate }}</span>
              </zuv-assistive-message>
            }
          </div>
        </div>
      }
    </div>
  `,
  styles: `
    :host {
      display: grid;
      gap: var(--pla-gap);
    }

    .shift {
      display: flex;
      align-items: center;
      justify-content: space-between;
    }

    p {
      margin: 0;
    }

    .fields {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(8.5rem, 1fr));
      gap: var(--pla-gap);
    }
  `,
})
export class PtaShiftPartComponent {
  protected readonly dates = inject(PtaDateHelperApi);
  protected readonly showDetails = injectShowDetails();

  readonly shift = input.required<PtaScheduleShift>();
  /**
   * Owned by the parent and changed in place, so the times picked here are the ones that the
   * parent later sends.
   */
  readonly part = input.required<ShiftPart>();
  /** The user changed one of the fields. */
  readonly changed = output();

  /**
   * The start must stay first, because the template passes `$first` to `changeTime` as `isStart`.
   * The labels are also the track keys of the loop, so they have to differ.
   */
  protected readonly fields = computed(() => [
    { end: this.part().start, label: 'pta.schedule.start_time' },
    { end: this.part().end, label: 'pta.schedule.end_time' },
  ]);

  protected changeTime(time: string, isStart: boolean): void {
    const { start, end } = this.part();
    // The new value is compared with the field it belongs to. If it is the same, the part stays as
    // it is and the parent isn't told of a change.
    if (time === (isStart ? start : end).time()) return;
    this.part().timeChange(time, isStart);
    this.changed.emit();
  }
}
