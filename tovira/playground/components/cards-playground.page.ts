/*
 * Shows sample cards in three forms: plain text, an image with footer buttons, and a bordered card
 * around a list. The texts and rows are fixed fields that the template reads, and the one
 * interaction is a footer button that shows its own label in a toast.
 */
import { Component, inject } from '@angular/core';
import { ZuvCard, ZuvCardContent, ZuvCardFooter, ZuvCardHeader, ZuvList } from '@bindings/generated/elements';
import { PlaSharedModule, ToastService } from '@tovira/ui';
import { SAMPLE_HOST, SampleFrameComponent } from '../samples';
import { TAX_ROWS } from './sample-data';

/**
 * The footer loop tracks each action by its text and the list tracks rows by name, so both must be
 * unique within their arrays. The buttons listen to zuvMenuTrigger, not to click.
 */
@Component({
  selector: 'pla-cards-page',
  imports: [PlaSharedModule, SampleFrameComponent, ZuvCard, ZuvCardContent, ZuvCardFooter, ZuvCardHeader, ZuvList],
  host: SAMPLE_HOST,
  template: `
    <pla-sample-frame pageTitle="Cards">
      <zuv-card nonActionable>
        <zuv-card-header [cardTitle]="cardTitle" [subtitle]="cardSubtitle" />
        <zuv-card-content>{{ placeholderText }}</zuv-card-content>
      </zuv-card>
      <zuv-card
        nonActionable
        alt="placeholder image example"
        src="./assets/images/playground-images/image-placeholder-4_3.png">
        <zuv-card-header [cardTitle]="cardTitle" [subtitle]="cardSubtitle" />
        <zuv-card-content>{{ placeholderText }}</zuv-card-content>
        <zuv-card-footer>
          @for (action of actions; track action) {
            <zuv-button slot="left" emphasis="low" (zuvMenuTrigger)="toasts.showToast({ message: action })">{{
              action
            }}</zuv-button>
          }
        </zuv-card-footer>
      </zuv-card>
      <zuv-card nonActionable hasBorder>
        <zuv-card-header [cardTitle]="cardTitle" />
        <zuv-list noNegativeMargin>
          @for (row of taxRows; track row.name) {
            <zuv-list-item tabindex="-1">
              <p class="zuv-line-primary">{{ row.name }}</p>
              <p class="zuv-line-tertiary">{{ row.description }}</p>
            </zuv-list-item>
          }
        </zuv-list>
      </zuv-card>
    </pla-sample-frame>
  `,
  styles: 'zuv-card { width: auto; margin: var(--pla-gap); }',
})
export class CardsPlaygroundPage {
  /**
   * Protected, not private, because the template calls it.
   */
  protected readonly toasts = inject(ToastService);

  readonly cardTitle = 'Card title';
  readonly cardSubtitle = 'Card subtitle';
  readonly placeholderText = 'Card content stands below the header and may run over several lines.';
  /**
   * Each string serves as button label and toast message alike: pressing the first shows "Action
   * 1".
   */
  readonly actions = ['Action 1', 'Action 2'];
  /**
   * The same array as in the sample data, not a copy, so changing it here would change it for
   * other users of TAX_ROWS.
   */
  readonly taxRows = TAX_ROWS;
}
