/*
 * Sets a design system text area with icons and a message beside an Ionic one, both with the same
 * placeholder. Nothing is read back from either, so the page has no handlers or form.
 */
import { CUSTOM_ELEMENTS_SCHEMA, Component } from '@angular/core';
import {
  ZuvAssistiveMessage,
  ZuvCard,
  ZuvIcon,
  ZuvInputContainer,
  ZuvLabel,
  ZuvTextarea,
} from '@bindings/generated/elements';
import { SAMPLE_HOST, SampleFrameComponent } from '../samples';
import { defineIonicElements } from './ionic-elements';

/**
 * The schema lets the template compile with the bare Ionic tags, which Angular doesn't know. The
 * styled span goes into the message's slot but is written in this template, so the styles of this
 * component still reach it.
 */
@Component({
  selector: 'pla-textarea-page',
  imports: [SampleFrameComponent, ZuvAssistiveMessage, ZuvCard, ZuvIcon, ZuvInputContainer, ZuvLabel, ZuvTextarea],
  schemas: [CUSTOM_ELEMENTS_SCHEMA],
  host: SAMPLE_HOST,
  template: `
    <pla-sample-frame pageTitle="Text Area">
      <zuv-card nonActionable padding="s">
        <zuv-input-container>
          <zuv-label>Design system</zuv-label>
          <zuv-icon slot="start" name="chat" />
          <zuv-textarea value="" [placeholder]="placeholder" />
          <zuv-icon slot="end" name="edit" />
          <zuv-assistive-message slot="message"
            >Toppings, sauces, <span class="styled">anything</span>.</zuv-assistive-message
          >
        </zuv-input-container>
      </zuv-card>
      <zuv-card nonActionable padding="s">
        <ion-item>
          <ion-textarea
            label="Ionic"
            label-placement="stacked"
            rows="3"
            autocapitalize="sentences"
            [placeholder]="placeholder" />
        </ion-item>
      </zuv-card>
    </pla-sample-frame>
  `,
  styles: `
    zuv-card {
      width: auto;
      margin: var(--pla-gap);
    }
    .styled {
      font-style: italic;
    }
  `,
})
export class TextareaPlaygroundPage {
  protected readonly placeholder = 'Additional ice cream comments';

  constructor() {
    // Gives ion-item and ion-textarea their behavior; without it they would stay plain unknown
    // elements.
    defineIonicElements();
  }
}
