import { Component, computed, input, output } from '@angular/core';
import { ZuvBanner, ZuvButton } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';

/** The message that a structure needs an update because its org units have changed in the main product. */
export const notificationMessageOf = (isDraft: boolean): string =>
  isDraft
    ? 'cxhr.positionStructure.notificationStatus.errorTextMessage'
    : 'cxhr.positionStructure.notificationStatus.errorTextMessageForPublished';

/**
 * The message banner of the structure and position pages. It shows its content, or a default text for its variant.
 * With a `message` it is the notice about a structure, which is visible only while `isNotificationBanner` is true.
 */
@Component({
  selector: 'bs-pa-error-banner',
  imports: [TranslatePipe, ZuvBanner, ZuvButton],
  template: `
    @if (!message() || isNotificationBanner()) {
      <zuv-banner inline noMaxWidth [type]="type()" [surfaceLight]="!surfaceColor()">
        <div class="row">
          <div class="message">
            <ng-content>{{ ownText() | translate }}</ng-content>
          </div>
          <ng-content select="zuv-button" />
          @if (!hideRefreshBtn() && !message()) {
            <div class="refresh">
              <zuv-button emphasis="mid" size="small" (click)="buttonClicked()">
                {{ 'cxhr.positionStructure.structuresDataError.refershButton' | translate }}
              </zuv-button>
            </div>
          }
        </div>
      </zuv-banner>
    }
  `,
  styles: `
    :host {
      display: block;
    }

    :host(:empty) {
      display: none;
    }

    zuv-banner {
      margin-block-end: var(--zuv_ref_spacing_16);
    }

    .row {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: var(--zuv_ref_spacing_08) var(--zuv_ref_spacing_16);
    }

    .message {
      flex: 1 1 14rem;
    }
  `,
})
export class ErrorBannerComponent {
  readonly typeOfBanner = input<'important' | 'information' | 'success' | 'warning'>('important');
  readonly hideRefreshBtn = input(false);
  readonly surfaceColor = input(true);
  readonly isImportComplete = input<boolean>();
  readonly isNotificationBanner = input<boolean | null>();
  /** A translation key. */
  readonly message = input<string>();
  readonly refreshClickEvent = output<string>();
  /** Never emits: the banner has no button to close it. @public */
  readonly dismissBannerEvent = output();

  protected readonly type = computed(() => (this.typeOfBanner() === 'information' ? 'info' : this.typeOfBanner()));
  protected readonly ownText = computed(() => {
    if (this.isImportComplete()) return 'cxhr.positionStructure.importPage.uploadCompleteMessage';
    if (this.typeOfBanner() === 'warning') return 'cxhr.positionStructure.viewPosition.warningInvalidNode';
    return this.message() ?? 'cxhr.positionStructure.structuresDataError.errorTextMessage';
  });

  buttonClicked(): void {
    this.refreshClickEvent.emit('Refresh button clicked');
  }
}
