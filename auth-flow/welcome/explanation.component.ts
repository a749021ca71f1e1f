/*
 * Turns a list of translation keys into a modal's content: a header, then a heading and a
 * paragraph for each entry, in the order of the list.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { TranslatePipe } from '@frame/language';
import { DialogHeaderComponent } from '@frame/ui/dialog-header.component';
import { IonContent } from '@ionic/angular/ion-content';

/** The translation keys of a question and its answer. */
export interface ExplanationEntry {
  /**
   * Identifies the entry in the loop, so it has to be unique within a list; it doesn't sort.
   */
  index: number;
  /**
   * Set on both the heading and the paragraph, so a selector for it matches two elements.
   */
  dataAutomation: string;
  heading: string;
  body: string;
}

/** Questions and answers under a title, as the content of a modal. */
@Component({
  selector: 'pla-explanation',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DialogHeaderComponent, IonContent, TranslatePipe],
  template: `
    <pla-dialog-header [heading]="heading()" [titleAutomation]="titleAutomation()" />
    <ion-content>
      @for (entry of contents(); track entry.index) {
        <h2 class="zuv_sys_text_heading_xs_onLight" [attr.data-automation]="entry.dataAutomation">
          {{ entry.heading | translate }}
        </h2>
        <p class="zuv_sys_text_copy_md_normal_onLight" [attr.data-automation]="entry.dataAutomation">
          {{ entry.body | translate }}
        </p>
      }
    </ion-content>
  `,
  styleUrls: ['./help.css', './explanation.component.css'],
})
export class ExplanationComponent {
  readonly heading = input.required<string>();
  readonly titleAutomation = input.required<string>();
  /**
   * Pass a new array to change the content: an input signal doesn't notice changes made inside the
   * old one.
   */
  readonly contents = input.required<ExplanationEntry[]>();
}
