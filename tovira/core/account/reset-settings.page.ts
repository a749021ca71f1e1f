import { Component, inject, signal } from '@angular/core';
import { Store } from '@ngrx/store';
import { ZuvButton, ZuvCheckbox, ZuvIcon } from '@bindings/generated/elements';
import { ShowToastLocalized, ToastType } from '@frame/contracts';
import { TranslatePipe, TranslationService } from '@frame/language';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonPopover } from '@ionic/angular/ion-popover';
import { ResettableSettings } from './resettable-settings';
import { AppBarComponent } from '../../ui/app-bar/app-bar.component';
import { ContentAreaComponent } from '../../ui/layout/content-area.component';

@Component({
  selector: 'pla-reset-settings-page',
  host: { class: 'no-auth-page' },
  imports: [
    AppBarComponent,
    ContentAreaComponent,
    IonContent,
    IonHeader,
    IonPopover,
    TranslatePipe,
    ZuvButton,
    ZuvCheckbox,
    ZuvIcon,
  ],
  templateUrl: './reset-settings.page.html',
  styleUrl: './account.css',
})
export class ResetSettingsPage {
  private readonly store = inject(Store);
  private readonly translation = inject(TranslationService);

  protected readonly entries = inject(ResettableSettings).entries;
  protected readonly selected = signal<readonly string[]>([]);
  protected readonly popover = signal<{ event: Event; key: string } | null>(null);

  protected isPopoverShow(key: string): boolean {
    return this.popover()?.key === key;
  }

  togglePopover(event: Event, key: string): void {
    this.popover.update(open => (open?.key === key ? null : { event, key }));
  }

  protected select(event: Event): void {
    const { checked, value } = (event as CustomEvent<{ checked: boolean; value: string }>).detail;
    this.selected.update(values => [...values.filter(other => other !== value), ...(checked ? [value] : [])]);
  }

  reset(): void {
    this.entries.filter(({ value }) => this.selected().includes(value)).forEach(({ reset }) => reset());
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
    return this.translation.instant('mobile.resetSettings.info') + this.translation.instant(labelKey);
  }
}
