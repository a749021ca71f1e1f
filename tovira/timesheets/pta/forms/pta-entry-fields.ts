/*
 * Holds two groups of fields for the entry forms. Neither keeps the entered values: the form
 * around them owns the controls and passes them in, so validators and disabled states are set
 * there, and what the user enters arrives there directly.
 */
import { Component, input } from '@angular/core';
import type { FormControl } from '@angular/forms';
import { TranslatePipe } from '@frame/language';
import { PlaForms } from '@tovira/ui';
import { injectTimesheetRights } from '../shown-timesheet';
import type { CodeRow } from './entry-form';

/**
 * Leaving out a row hides just the field; its control remains part of the form. Rows are tracked
 * by their element, so an element may occur only once in the list.
 */
@Component({
  selector: 'pta-code-fields',
  imports: [PlaForms, TranslatePipe],
  template: `
    @for (row of rows(); track row.element) {
      <!-- Fields that are disabled and empty are left out. -->
      @if (rights.maySee(row.element) && (row.control.enabled || row.control.value)) {
        <pla-form-item>
          <pla-select
            singleSelectAlwaysModal
            [formControl]="row.control"
            [required]="row.required"
            [label]="row.label | translate"
            [config]="row.config"
            [getConfigFn]="row.showSelector" />
        </pla-form-item>
      }
    }
  `,
})
export class PtaCodeFieldsComponent {
  protected readonly rights = injectTimesheetRights();

  readonly rows = input.required<CodeRow[]>();
}

/**
 * Both fields take whole numbers. The message for invalidDuration belongs to the minutes, so the
 * error has to be set on that control to be seen, even if the hours are wrong.
 */
@Component({
  selector: 'pta-duration-fields',
  imports: [PlaForms, TranslatePipe],
  template: `
    <pla-form-row>
      <pla-form-col>
        <pla-form-item>
          <pla-decimal-input digitsInfo="1.0-0" [formControl]="hours()" [label]="label() | translate" />
        </pla-form-item>
      </pla-form-col>
      <pla-form-col>
        <pla-form-item [messages]="{ invalidDuration: 'pta.timesheets.invalid_duration' | translate }">
          <pla-decimal-input
            digitsInfo="1.0-0"
            [formControl]="minutes()"
            [label]="'pta.timesheets.minutes' | translate" />
        </pla-form-item>
      </pla-form-col>
    </pla-form-row>
  `,
  styles: `
    /* Narrow enough for a third field in the same row. */
    pla-form-col {
      flex-basis: 4rem;
    }

    /* The message below the minutes is about the hours, too, so it begins below those. */
    pla-form-col + pla-form-col ::ng-deep .item-message {
      margin-inline-start: calc(-100% - var(--zuv_ref_spacing_16));
    }
  `,
})
export class PtaDurationFieldsComponent {
  /**
   * A translation key for the hours; the minutes have a fixed label.
   */
  readonly label = input.required<string>();
  readonly hours = input.required<FormControl<number | null>>();
  readonly minutes = input.required<FormControl<number | null>>();
}
