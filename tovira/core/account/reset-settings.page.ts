/*
 * Lets the user choose settings and reset them together. The entries come from
 * `ResettableSettings` and bring their own `reset` function, so this class doesn't need to know
 * what a setting is. `select()` collects the values, `reset()` runs the matching functions, and
 * signals hold the selection, the missing-selection message and the open popover.
 */
import { Component, inject, signal } from '@angular/core';
import { Store } from '@ngrx/store';
import { ZuvAssistiveMessage, ZuvButton, ZuvCheckbox, ZuvIcon } from '@bindings/generated/elements';
import { ShowToastLocalized, ToastType } from '@frame/contracts';
import { TranslatePipe, TranslationService } from '@frame/language';
import { IonPopover } from '@ionic/angular/ion-popover';
import { FormComponent } from '@tovira/ui/forms';
import { ResettableSettings } from './resettable-settings';

@Component({
  selector: 'pla-reset-settings-page',
  host: { class: 'no-auth-page' },
  imports: [FormComponent, IonPopover, TranslatePipe, ZuvAssistiveMessage, ZuvButton, ZuvCheckbox, ZuvIcon],
  templateUrl: './reset-settings.page.html',
  styles: `
    .row {
      display: flex;
      align-items: center;
      justify-content: space-between;
    }

    .info {
      margin: 0;
      padding: var(--pla-gap);
    }
  `,
})
export class ResetSettingsPage {
  private readonly store = inject(Store);
  private readonly translation = inject(TranslationService);

  protected readonly entries = inject(ResettableSettings).entries;
  protected readonly selected = signal<readonly string[]>([]);
  /** Whether the user has tried to reset without selecting a setting. */
  protected readonly isMissing = signal(false);
  protected readonly popover = signal<{ event: Event; key: string } | null>(null);

  protected isPopoverShow(key: string): boolean {
    return this.popover()?.key === key;
  }

  togglePopover(event: Event, key: string): void {
    // Pressing the same key again closes the popover, and another key replaces it, so at most one
    // is open.
    this.popover.update(open => (open?.key === key ? null : { event, key }));
  }

  protected select(event: Event): void {
    const { checked, value } = (event as CustomEvent<{ checked: boolean; value: string }>).detail;
    this.isMissing.set(false);
    // The value is removed before it is added, so a repeated event can't list it twice:
    // "biometrics" checked twice stays one entry, and unchecking it leaves none.
    this.selected.update(values => [...values.filter(other => other !== value), ...(checked ? [value] : [])]);
  }

  reset(): void {
    this.isMissing.set(!this.selected().length);
    if (this.isMissing()) return;
    // The settings are reset in the order of `entries`, not in the order of selection.
    this.entries.filter(({ value }) => this.selected().includes(value)).forEach(({ reset }) => reset());
    // Another press now needs a new selection.
    this.selected.set([]);
    this.store.dispatch(
      ShowToastLocalized({
        id: 'SETTINGS_RESET',
        translationKey: 'mobile.resetSettings.done',
        type: ToastType.Success,
      }),
    );
  }

  protected infoLabel(labelKey: string): string {
    // The texts are joined without a space, so any gap has to come from the translations.
    return this.translation.instant('mobile.resetSettings.info') + this.translation.instant(labelKey);
  }
}
