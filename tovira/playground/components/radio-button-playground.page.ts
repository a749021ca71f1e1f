/*
 * Sets the design system's radio buttons beside Ionic's, and colors the heading of each card after
 * the chosen value. Each group has its own handler, color table and signal, so a choice in one
 * card doesn't touch the other.
 */
import { CUSTOM_ELEMENTS_SCHEMA, Component, ElementRef, inject, signal } from '@angular/core';
import { ZuvCard, ZuvRadioButton, ZuvRadioGroup } from '@bindings/generated/elements';
import { SAMPLE_HOST, SampleFrameComponent } from '../samples';
import { defineIonicElements } from './ionic-elements';

/**
 * Partial makes a lookup possibly undefined, which is why the handlers need a fallback.
 */
type Colors = Partial<Record<string, string>>;
const FIRST_COLORS: Colors = { first: '#FF0000', second: '#00FF00' };
const SECOND_COLORS: Colors = { first: '#FFFF00', second: '#00FFFF' };

/**
 * Serves both groups, whose change events are each read through detail.value.
 */
const valueOf = (event: Event) => (event as CustomEvent<{ value: string }>).detail.value;

@Component({
  selector: 'pla-radio-button-page',
  imports: [SampleFrameComponent, ZuvCard, ZuvRadioButton, ZuvRadioGroup],
  schemas: [CUSTOM_ELEMENTS_SCHEMA],
  host: SAMPLE_HOST,
  template: `
    <pla-sample-frame pageTitle="Radio Buttons">
      <zuv-card nonActionable padding="s">
        <h2 id="title1" [style.color]="color1()">Design system</h2>
        <zuv-radio-group
          id="kzr-radio-group"
          label="Here are KZR radio buttons"
          (zuvChange)="handleValueChange($event)">
          <zuv-radio-button value="first" checked>first</zuv-radio-button>
          <zuv-radio-button value="second">second</zuv-radio-button>
        </zuv-radio-group>
      </zuv-card>
      <zuv-card nonActionable padding="s">
        <h2 id="title2" [style.color]="color2()">Ionic</h2>
        <ion-radio-group role="radiogroup" value="first" (ionChange)="handleChange2($event)">
          <ion-list-header><ion-label>Here are Ionic's radio buttons</ion-label></ion-list-header>
          <ion-item><ion-radio value="first" label-placement="end" justify="start">first</ion-radio></ion-item>
          <ion-item><ion-radio value="second" label-placement="end" justify="start">second</ion-radio></ion-item>
        </ion-radio-group>
      </zuv-card>
    </pla-sample-frame>
  `,
  styles: 'zuv-card { width: auto; margin: var(--pla-gap); }',
})
export class RadioButtonPlaygroundPage {
  /**
   * Lets the first handler search within this page's own element instead of the whole document.
   */
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /**
   * Undefined at first, so the headings have no inline color until a change arrives, even though
   * the first button is preselected.
   */
  protected readonly color1 = signal<string | undefined>(undefined);
  protected readonly color2 = signal<string | undefined>(undefined);

  constructor() {
    defineIonicElements();
  }

  /**
   * Without an event, the value comes from the group's attribute, found by the id in the template.
   * Choosing second gives #00FF00; a missing or unknown value keeps the current color.
   */
  handleValueChange(event?: Event): void {
    const value = event ? valueOf(event) : this.host.querySelector('#kzr-radio-group')?.getAttribute('value');
    this.color1.update(color => FIRST_COLORS[value ?? ''] ?? color);
  }

  /**
   * Works like the first handler but always needs an event: second gives #00FFFF here.
   */
  handleChange2(event: Event): void {
    this.color2.update(color => SECOND_COLORS[valueOf(event)] ?? color);
  }
}
