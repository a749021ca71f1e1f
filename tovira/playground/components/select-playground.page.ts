/*
 * Compares select controls: four design system variants driven by a table, one bound to a reactive
 * form, and one from Ionic. They all offer the same states and send their changes to one handler,
 * which shows the event in an alert.
 */
import { CUSTOM_ELEMENTS_SCHEMA, Component, inject } from '@angular/core';
import { FormControl, FormGroup } from '@angular/forms';
import { ZuvSelect, ZuvSelectOption } from '@bindings/generated/elements';
import { pageWindow } from '@frame/contracts';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { SAMPLE_HOST, STATES, SampleFrameComponent } from '../samples';
import { defineIonicElements } from './ionic-elements';

/**
 * Variants leave out the settings they don't need, and the double negation turns a missing
 * multiple or disabled into false. The design system options carry the state's name as value, but
 * the Ionic ones carry the whole state object, so the alerts differ in shape.
 */
@Component({
  selector: 'pla-select-page',
  imports: [PlaForms, PlaSharedModule, SampleFrameComponent, ZuvSelect, ZuvSelectOption],
  schemas: [CUSTOM_ELEMENTS_SCHEMA],
  host: SAMPLE_HOST,
  template: `
    <pla-sample-frame pageTitle="Select">
      <pla-section-heading label="Design system" />
      <form class="pla-surface pla-padded" [formGroup]="form">
        @for (variant of variants; track $index) {
          <pla-form-item>
            <zuv-label>{{ variant.label }}</zuv-label>
            <zuv-select
              [multiple]="!!variant.multiple"
              [disabled]="!!variant.disabled"
              [placeholder]="variant.placeholder"
              [okString]="variant.ok"
              [cancelString]="variant.cancel"
              (zuvChange)="handleSelectChange($event)">
              @for (state of states; track $index) {
                <zuv-select-option [value]="state.name" [label]="state.name" />
              }
            </zuv-select>
          </pla-form-item>
        }
        <pla-form-item>
          <zuv-label>Bound to a form control</zuv-label>
          <zuv-select [formControlName]="stateListFormControlName" (zuvChange)="handleSelectChange($event)">
            @for (state of states; track $index) {
              <zuv-select-option [value]="state.name" [label]="state.name" />
            }
          </zuv-select>
        </pla-form-item>
      </form>
      <pla-section-heading label="Ionic" />
      <div class="pla-surface pla-padded">
        <ion-select
          label="State"
          [placeholder]="customPH"
          [okText]="customOk"
          [cancelText]="customCancel"
          (ionChange)="handleSelectChange($event)">
          @for (state of states; track $index) {
            <ion-select-option [value]="state">{{ state.name }}</ion-select-option>
          }
        </ion-select>
      </div>
    </pla-sample-frame>
  `,
})
export class SelectPlaygroundPage {
  /**
   * Injected instead of using the global, so that another provider can stand in for the window.
   */
  private readonly window = inject(pageWindow);

  readonly states = STATES;
  readonly customOk = 'Okeii';
  readonly customCancel = 'Cancelo';
  readonly customPH = 'holdplacer';
  /**
   * Used as the key in the form group and as the name bound in the template. Sharing the constant
   * keeps the two equal; a mismatch would leave the select without a control.
   */
  readonly stateListFormControlName = 'formControlName';

  /**
   * Starts at null, so no state is selected.
   */
  protected readonly form = new FormGroup({ [this.stateListFormControlName]: new FormControl<string | null>(null) });
  /**
   * Must come after the custom texts, because field initializers run in order and this one reads
   * them.
   */
  protected readonly variants = [
    { label: 'One state' },
    { label: 'With a placeholder', placeholder: this.customPH },
    { label: 'Several states, own buttons', multiple: true, ok: this.customOk, cancel: this.customCancel },
    { label: 'Disabled', disabled: true },
  ];

  constructor() {
    // Needed for the Ionic select and its options alone; the design system's elements are imported
    // as Angular directives.
    defineIonicElements();
  }

  /** An event has no fields of its own that JSON would take. */
  handleSelectChange(event: Event): void {
    const { type, detail } = event as CustomEvent<unknown>;
    // The detail has to be serializable, as JSON.stringify throws on a circular structure. For
    // Ionic the text begins with {"type":"ionChange" and the detail follows.
    this.window.alert(JSON.stringify({ type, detail }));
  }
}
