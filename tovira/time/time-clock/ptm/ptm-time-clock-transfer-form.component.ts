/*
 * Lets an employee choose one option per group and sends the choice as a transfer punch. Opening
 * the form clears earlier choices and loads the groups; each new list of groups rebuilds the
 * fields around the controls that already exist. A choice goes to the store, after which the
 * groups may come back with other options, so saving waits while they load.
 */
import { Component, effect, inject, signal, untracked } from '@angular/core';
import { FormControl, FormRecord, Validators } from '@angular/forms';
import { Store, createSelector } from '@ngrx/store';
import { FormSubmission, PlaForms, PlaSharedModule } from '@tovira/ui';
import { SelectorMode, type OptionSelectorConfiguration } from '@tovira/ui/option-selector';
import type { PtmEmployeeGroup } from '../../ptm/ptm-api';
import * as Clock from './ptm-time-clock.slice';

/** The value of the option that leaves a group empty. */
const NONE = '';

/**
 * Rebuilt with each list of groups, while its control lives on in `formGroup` and keeps the
 * choice.
 */
interface TransferField extends PtmEmployeeGroup {
  /** A group that offers nothing, because of a choice in another one, can't be required. */
  isRequired: boolean;
  /**
   * Null while nothing is chosen.
   */
  control: FormControl<number | null>;
  config: OptionSelectorConfiguration;
}

/**
 * Narrowed to the groups, so that other changes of the clock's state don't rebuild the fields.
 */
const selectGroups = createSelector(Clock.selectPtmTimeClock, ({ employeeGroups }) => employeeGroups);

/** The modal in which an employee picks one option of each group to work on from now on. */
@Component({
  selector: 'ptm-time-clock-transfer-form',
  imports: [PlaForms, PlaSharedModule],
  template: `
    <pla-form
      [title]="'mobile.time.transfer.title' | translate"
      [submitLabel]="'mobile.time.transfer' | translate"
      [submission]="submission"
      [disableSubmit]="groups().loading">
      <form *plaWhenLoaded="loadedGroups" [formGroup]="formGroup" (ngSubmit)="save()">
        @for (field of fields(); track field.groupId) {
          <pla-form-item>
            <pla-select
              [formControl]="field.control"
              [label]="field.groupName"
              [required]="field.isRequired"
              [config]="field.config"
              (optionSelected)="choose(field, $event)" />
          </pla-form-item>
        }
      </form>
    </pla-form>
  `,
})
export class PtmTimeClockTransferFormComponent {
  private readonly store = inject(Store);

  protected readonly groups = this.store.selectSignal(selectGroups);
  protected readonly loadedGroups = {
    // After a failed load the form is hidden, even if older groups are still there.
    value: () => this.groups().loaded && !this.groups().error,
    error: () => this.groups().error,
    reload: () => this.load(),
  };
  protected readonly submission = new FormSubmission();
  /** The chosen option of each group, by the group's id. */
  protected readonly formGroup = new FormRecord<FormControl<number | null>>({});
  /**
   * Not a computed signal, because building a field adds and changes form controls.
   */
  protected readonly fields = signal<TransferField[]>([]);

  constructor() {
    // The controls are new each time the modal opens but the store lives on, so it is cleared
    // before the groups are requested.
    this.store.dispatch(Clock.ClearPtmGroupOptionsSelected());
    this.load();
    // Depends on the list of groups alone; whatever is read while the fields are built is
    // untracked.
    effect(() => {
      const groups = this.groups().value;
      untracked(() => this.fields.set(groups.map(group => this.fieldOf(group))));
    });
  }

  private load(): void {
    this.store.dispatch(Clock.LoadPtmEmployeeGroups());
  }

  /**
   * Relies on the select having written the choice to the control before it emits. "None" is
   * turned into null first, so the store never gets the empty string.
   */
  protected choose({ groupId, control }: TransferField, optionId: number | typeof NONE): void {
    if (optionId === NONE) control.setValue(null);
    this.store.dispatch(Clock.PtmGroupOptionSelected({ groupId, optionId: control.value }));
  }

  protected save(): void {
    // Another choice may still change which options the other groups have.
    if (!this.formGroup.valid || this.groups().loading) return;
    // Empty groups are left out: 31 chosen in group 7 and nothing in group 8 gives { 7: 31 }.
    // Reading the fields instead of `formGroup` also leaves out groups that are no longer listed.
    const chosen = this.fields().flatMap(({ groupId, control }) =>
      control.value === null ? [] : [[groupId, control.value]],
    );
    // One description per field, undefined for an empty group.
    this.submission.about = this.fields().map(
      ({ control, options }) => options.find(({ id }) => id === control.value)?.description,
    );
    void this.submission.send(
      Clock.SendPtmPunch({ transfer: Object.fromEntries(chosen), madeAt: new Date().toISOString() }),
      Clock.SendPtmPunchSuccess,
      Clock.SendPtmPunchFail,
    );
  }

  /** Resets the choice if the group no longer offers it after another group has changed. */
  private fieldOf(group: PtmEmployeeGroup): TransferField {
    const { groupId, defaultOptionId, options } = group;
    const name = String(groupId);
    // The default applies only when the group first appears. Later lists find the control and keep
    // what the employee has chosen.
    if (!this.formGroup.contains(name)) this.formGroup.addControl(name, new FormControl(defaultOptionId));
    const control = this.formGroup.controls[name];
    // A group without a default is optional and gets the "None" option below.
    const isRequired = defaultOptionId !== null && options.length > 0;
    control.setValidators(isRequired ? Validators.required : null);
    // Changing validators doesn't update the validity by itself.
    control.updateValueAndValidity();
    // If 12 was chosen and only 14 and 15 are left, the control becomes null. Setting it validates
    // again, so a required group blocks saving until a new choice is made.
    if (control.value !== null && !options.some(({ id }) => id === control.value)) control.setValue(null);
    const none = defaultOptionId === null ? [{ value: NONE, label: { translationKey: 'pellora.None' } }] : [];
    const choices = options.map(({ id, description }) => ({ value: id, label: { value: description } }));
    return {
      ...group,
      isRequired,
      control,
      config: { mode: SelectorMode.SINGLE_SELECT, options: [...none, ...choices] },
    };
  }
}
