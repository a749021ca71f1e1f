/*
 * Draws a card with a title, a subtitle, an info text and content, and with an avatar if the
 * contents have a personId. The component has no output: a click bubbles up to its host element,
 * and the key handler turns Enter and Space into such a click, so a parent needs just one
 * listener.
 */
import { Component, input } from '@angular/core';
import { ZuvCard, ZuvCardContent, ZuvCardSubtitle, ZuvCardTitle } from '@bindings/generated/elements';
import { InitialsPipe, PersonAvatarComponent } from '@tovira/ui';

export interface CardContents {
  /**
   * With a personId, the avatar's initials are made from this, too.
   */
  title?: string | null;
  /** The person whose name is the title. */
  personId?: string;
  subtitle?: string | null;
  infoText?: string | null;
  content?: string | null;
}

/** A card that works like a button: listen to `click`, which Enter and Space trigger, too. */
@Component({
  selector: 'pla-card',
  imports: [InitialsPipe, PersonAvatarComponent, ZuvCard, ZuvCardContent, ZuvCardSubtitle, ZuvCardTitle],
  template: `
    @let card = contents();
    <zuv-card role="button" fitContent (keydown.enter)="press($event)" (keydown.space)="press($event)">
      <div class="first-row">
        @if (card?.personId; as id) {
          <pla-person-avatar aria-hidden="true" size="s" [employeeId]="id" [initials]="card?.title | plaInitials" />
        }
        <div class="titles">
          <zuv-card-title>{{ card?.title }}</zuv-card-title>
          <zuv-card-subtitle>{{ card?.subtitle }}</zuv-card-subtitle>
        </div>
        <span class="info">{{ card?.infoText }}</span>
      </div>
      <zuv-card-content>{{ card?.content }}</zuv-card-content>
    </zuv-card>
  `,
  styles: `
    :host {
      display: block;
      cursor: pointer;
      overflow-wrap: anywhere;
      text-align: start;
    }

    .first-row {
      display: flex;
      flex-wrap: wrap;
      gap: var(--zuv_ref_spacing_04) 12px;
      padding: var(--zuv_ref_spacing_16) var(--pla-gap) 0;
    }

    .titles {
      flex: 1 1 7rem;
    }

    .info {
      color: var(--pla-quiet);
      font-size: 0.8125rem;
      line-height: 1.5rem;
    }

    zuv-card-title {
      font-size: 1.0625rem;
    }
  `,
})
export class CardComponent {
  /**
   * While this is null, the card is still drawn, without texts, and can still be clicked.
   */
  readonly contents = input<CardContents | null>();

  protected press(event: Event): void {
    // Keeps Space from scrolling the page.
    event.preventDefault();
    // The current target is the zuv-card with the key listener, even if the event began in a
    // child. The click made here bubbles on to pla-card, where parents listen.
    (event.currentTarget as HTMLElement).click();
  }
}
