/*
 * Shows a list of options in an Ionic modal and reports a changed selection to the parent.
 * Selecting and reporting are separate steps: a tap stores the option and starts closing, and the
 * modal's `didDismiss` then triggers the output. The close button takes the same path without a
 * stored option, so it reports nothing. The parent owns the current item; this component doesn't
 * update it.
 */
import { Component, input, output, signal } from '@angular/core';
import { ZuvIcon } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonModal } from '@ionic/angular/ion-modal';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import type { SelectorOption } from './selector-configuration';

export type { SelectorOption };

/** Lets the user select one of several options. Call `open` to show it; selecting an option closes it. */
@Component({
  selector: 'pla-option-selector-modal',
  imports: [IonButton, IonButtons, IonContent, IonHeader, IonModal, IonTitle, IonToolbar, TranslatePipe, ZuvIcon],
  template: `
    <!-- Without the class, it would count as open until Ionic has drawn it, and could keep the page locked for good. -->
    <ion-modal
      class="overlay-hidden"
      [isOpen]="isOpen()"
      [attr.aria-label]="titleKey() | translate"
      (didDismiss)="finish()">
      <ng-template>
        <ion-header>
          <ion-toolbar color="primary">
            <ion-buttons slot="start">
              <ion-button [attr.aria-label]="'pellora.CloseButton' | translate" (click)="isOpen.set(false)">
                <zuv-icon slot="icon-only" name="close" color="currentColor" />
              </ion-button>
            </ion-buttons>
            <ion-title role="heading" aria-level="1">
              <span>{{ titleKey() | translate }}</span>
            </ion-title>
          </ion-toolbar>
        </ion-header>
        <ion-content>
          <ul>
            @for (option of items(); track option.value) {
              <li>
                <button
                  type="button"
                  [attr.aria-current]="option.value === currentItem() ? 'true' : null"
                  (click)="choose(option)">
                  <span [attr.lang]="option.language ?? null">
                    {{ option.label.value || (option.label.translationKey | translate) }}
                  </span>
                  @if (option.value === currentItem()) {
                    <zuv-icon name="checkmark" />
                  }
                </button>
              </li>
            }
          </ul>
        </ion-content>
      </ng-template>
    </ion-modal>
  `,
  styles: `
    ul {
      margin: 0;
      padding: var(--zuv_ref_spacing_08) 0;
      list-style: none;
    }

    button {
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: var(--zuv_ref_spacing_16);
      width: 100%;
      min-height: 52px;
      padding: var(--zuv_ref_spacing_04) 20px;
      border: 0;
      border-bottom: var(--pla-line);
      background: none;
      color: inherit;
      font: inherit;
      text-align: start;
      cursor: pointer;
    }

    [aria-current] {
      color: var(--ion-color-primary);
      font-weight: 600;
    }

    button:focus-visible {
      outline: var(--pla-focus);
      outline-offset: -3px;
    }
  `,
})
export class OptionSelectorModalComponent {
  readonly titleKey = input.required<string>();
  /**
   * Compared with each option's `value` to mark the current one. With null or undefined, no option
   * with a string value is marked.
   */
  readonly currentItem = input<string | null>();
  /**
   * The template tracks options by `value`, so the values should be unique within the list.
   */
  readonly items = input.required<readonly SelectorOption[]>();
  /**
   * Stays silent if the user taps the option that is already current: with "b" as the current
   * item, "b" emits nothing and "c" emits its option.
   */
  readonly optionChanged = output<SelectorOption>();

  protected readonly isOpen = signal(false);
  /**
   * The option tapped since the modal was opened, kept until it has closed. Undefined means that
   * it was closed without a selection.
   */
  private chosen?: SelectorOption;

  open(): void {
    this.isOpen.set(true);
  }

  protected choose(option: SelectorOption): void {
    // Ignore a second tap while the list is closing.
    if (!this.isOpen()) return;
    this.chosen = option;
    // Starts the closing; `finish` does the rest once Ionic reports that the modal is gone.
    this.isOpen.set(false);
  }

  /**
   * Emits only after the modal has closed and returned the focus to the page. If the selection opens a spinner, that
   * will return the focus to the same place.
   */
  protected finish(): void {
    const { chosen } = this;
    // Cleared before emitting, or closing the modal without a selection next time would report
    // this option again.
    this.chosen = undefined;
    // Needed when Ionic closed the modal itself, for example after Escape. The signal would still
    // be true, and the next `open` would change nothing.
    this.isOpen.set(false);
    if (chosen && chosen.value !== this.currentItem()) this.optionChanged.emit(chosen);
  }
}
