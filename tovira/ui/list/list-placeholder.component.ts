/*
 * Puts a sign, a projected message and buttons below each other, and picks each by precedence: an
 * image before an icon, and given `actions` before the retry button, which comes before the single
 * action button. Taps leave through an action's own handler or through the outputs, so the parent
 * does the work. `showRetry` drives the failure look, the button and the automatic retry together.
 */
import { Component, booleanAttribute, computed, input, output } from '@angular/core';
import { ZuvButton, ZuvIcon } from '@bindings/generated/elements';
import type { LocalizedString } from '@frame/contracts';
import { TranslatePipe } from '@frame/language';
import { keepCurrent } from '@frame/state/shown-data';

/**
 * One button of a placeholder, as data from the caller. `ListItemActionComponent` takes the same
 * type, but shows the label as its message.
 */
export interface PlaceholderAction {
  /** If both are set, the translation key is used, not the value. */
  label: LocalizedString;
  /**
   * Called without arguments, and its result is ignored. Without a handler, a tap does nothing.
   */
  handler?: () => unknown;
  /**
   * Becomes the button's `data-automation` attribute. If missing or empty, the position is used
   * instead, so the second button gets `button-1`.
   */
  daKey?: string;
}

/**
 * Replaces missing content. Its own content is the message that there is nothing to show or that loading has failed.
 * With `showRetry`, it also retries by itself when the server may answer.
 */
@Component({
  selector: 'pla-list-placeholder',
  imports: [TranslatePipe, ZuvButton, ZuvIcon],
  template: `
    <div class="placeholder" [class.showRetry]="showRetry()" [class.failed]="hasFailed()">
      @if (imgSrc(); as src) {
        <img alt="" [src]="src" />
      } @else if (hasFailed() && icon() === undefined) {
        <!-- Inline, because an icon can't be loaded without a network. -->
        <span class="sign">
          <svg viewBox="0 -960 960 960" aria-hidden="true">
            <path
              d="M92-120q-9 0-15.5-4T66-135q-4-7-4.5-14.5T66-165l388-670q5-8 11.5-11.5T480-850q8 0 14.5 3.5T506-835l388 670q5 8 4.5 15.5T894-135q-4 7-10.5 11t-15.5 4H92Zm52-60h672L480-760 144-180Zm361.5-65.5Q514-254 514-267t-8.5-21.5Q497-297 484-297t-21.5 8.5Q454-280 454-267t8.5 21.5Q471-237 484-237t21.5-8.5Zm0-111Q514-365 514-378v-164q0-13-8.5-21.5T484-572q-13 0-21.5 8.5T454-542v164q0 13 8.5 21.5T484-348q13 0 21.5-8.5ZM480-470Z" />
          </svg>
        </span>
      } @else if (icon() ?? 'inbox'; as icon) {
        <span class="sign"><zuv-icon color="currentColor" [name]="icon" [customSize]="2" /></span>
      }
      <div class="message" [attr.role]="hasFailed() ? 'alert' : 'status'"><ng-content /></div>
      @for (action of actions(); track $index) {
        <zuv-button
          emphasis="mid"
          [attr.data-automation]="action.daKey || 'button-' + $index"
          (zuvMenuTrigger)="action.handler?.()">
          {{ (action.label.translationKey | translate: action.label.interpolateParams) || action.label.value }}
        </zuv-button>
      } @empty {
        @if (showRetry()) {
          <zuv-button emphasis="mid" (zuvMenuTrigger)="retry.emit()">
            {{ 'mobile.common.tryAgain' | translate }}
          </zuv-button>
        } @else if (showAction()) {
          <zuv-button (zuvMenuTrigger)="action.emit()">{{ lblActionButton() | translate }}</zuv-button>
        }
      }
    </div>
  `,
  styles: `
    :host {
      display: block;
    }

    .placeholder {
      display: grid;
      justify-items: center;
      gap: var(--zuv_ref_spacing_16);
      max-width: 24rem;
      margin-inline: auto;
      padding: var(--zuv_ref_spacing_40) var(--zuv_ref_spacing_24);
      color: var(--pla-quiet);
      line-height: 1.45;
      text-align: center;
      overflow-wrap: anywhere;
    }

    img {
      max-width: min(12rem, 60%);
    }

    .sign {
      display: var(--pla-placeholder-sign, grid);
      place-items: center;
      padding: 20px;
      border-radius: 50%;
      background: var(--pla-tint);
      color: var(--ion-color-primary);
    }

    svg {
      width: 2rem;
      fill: currentColor;
    }

    .failed .sign {
      background: var(--zuv_sys_color_surface_important);
      color: var(--zuv_sys_color_text_important_onLight);
    }

    .message ::ng-deep :is(h2, h3) {
      margin: 0 0 var(--zuv_ref_spacing_04);
      color: var(--ion-text-color);
      font-size: 1.125rem;
      font-weight: 600;
    }

    .message ::ng-deep p {
      margin: 0;
    }
  `,
})
export class ListPlaceholderComponent {
  /**
   * Replaces the icon, even the failure sign. With null or an empty text, the icon is chosen as
   * usual.
   */
  readonly imgSrc = input<string | null>();
  /** Shown if there is no illustration. Set it to an empty text for no icon. */
  readonly icon = input<string>();
  /**
   * The button appears only while `actions` is missing or empty, but the error passed to
   * `keepCurrent` doesn't depend on that.
   */
  readonly showRetry = input(false, { transform: booleanAttribute });
  /** Set this if the message is an error, but there is no retry button. */
  readonly failed = input(false, { transform: booleanAttribute });
  /**
   * Has no effect while `showRetry` is set or `actions` has entries.
   */
  readonly showAction = input(false, { transform: booleanAttribute });
  /**
   * A translation key, not the finished text.
   */
  readonly lblActionButton = input<string | null>();
  /** Buttons that replace the two above. */
  readonly actions = input<readonly PlaceholderAction[] | null>();
  /**
   * Emitted on a tap and also by `keepCurrent`, so a listener must not assume that the user has
   * asked for it.
   */
  readonly retry = output();
  /**
   * Comes only from the `showAction` button; entries of `actions` call their handlers instead.
   */
  readonly action = output();

  /**
   * Makes the message an alert instead of a status. The inline warning sign also needs `icon` to
   * be undefined: with "lock" the lock stays, in failure colours, and with an empty text there is
   * no sign.
   */
  protected readonly hasFailed = computed(() => this.showRetry() || this.failed());

  constructor() {
    // The state is passed as a function because the inputs aren't set yet in the constructor. It
    // reads `showRetry`, not `hasFailed`, so that a message with only `failed` set reports no
    // error to retry.
    keepCurrent(
      () => ({ loaded: false, loading: false, error: this.showRetry() }),
      () => this.retry.emit(),
      { sharesFailures: true },
    );
  }
}
