/*
 * Shows cards in a row that the user can swipe, one slide for each entry. A click on a card, or
 * Enter or Space on it, goes out as one event with the card and its index.
 */
import { Component, input, output } from '@angular/core';
import { ZuvCarousel, ZuvSlide } from '@bindings/generated/elements';
import { CardComponent, type CardContents } from '../../shared/card.component';

@Component({
  selector: 'pla-feedback-card-carousel',
  imports: [CardComponent, ZuvCarousel, ZuvSlide],
  template: `
    <zuv-carousel [options]="options">
      @for (card of cards(); track $index) {
        <zuv-slide>
          <pla-card
            [contents]="card"
            [attr.data-automation]="'carousel-card-' + $index"
            (click)="cardClicked.emit({ card, index: $index })" />
        </zuv-slide>
      }
    </zuv-carousel>
  `,
  styles: `
    :host {
      display: block;
    }

    /* The next card peeps in, which tells that the row can be swiped. */
    zuv-slide {
      width: min(18rem, 82%);
      height: auto;
    }

    pla-card {
      box-sizing: border-box;
      width: 100%;
      height: 100%;
      padding-block: var(--zuv_ref_spacing_04) 12px;
    }
  `,
})
export class FeedbackCardCarouselComponent<Card extends CardContents> {
  readonly cards = input<readonly Card[]>([]);
  /**
   * Card is generic, so the parent gets its own type back with all its extra fields. The index
   * counts from 0.
   */
  readonly cardClicked = output<{ card: Card; index: number }>();

  /**
   * The slide's width is left to the styles above. In a row of 320px, 82% is 262.4px; with the
   * offset of 16 and the gap of 12, that leaves 29.6px for the next card.
   */
  protected readonly options = {
    slidesPerView: 'auto',
    spaceBetween: 12,
    slidesOffsetBefore: 16,
    slidesOffsetAfter: 16,
  } as const;
}
