/*
 * Adds single selection to the shared page. Each new list of options passes through `takeOptions`,
 * which looks up the selected option and renews the `checked` marks. The page then ends with
 * either `choose` or `close`, and as both use the inherited `finish`, only the first of them
 * reaches the configuration's callbacks.
 */
import { Component, signal } from '@angular/core';
import { ZuvIcon, ZuvSearchbar } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { InfiniteListComponent } from '../list/infinite-list.component';
import { SelectionPage } from './selection-page';
import { applyOf, isCancel, isOptionSelected, type SelectorOption } from './selector-configuration';

/** Lets the user search many options and select one. A tap selects it and closes the page. */
@Component({
  selector: 'pla-single-select-page',
  imports: [
    InfiniteListComponent,
    IonButton,
    IonButtons,
    IonContent,
    IonHeader,
    IonTitle,
    IonToolbar,
    TranslatePipe,
    ZuvIcon,
    ZuvSearchbar,
  ],
  templateUrl: './single-select.page.html',
  styleUrl: './selection-page.css',
})
export class SingleSelectPage extends SelectionPage {
  protected readonly missingConfigMessage =
    'SingleSelectPage could not load: A valid OptionSelectorConfiguration was not provided to componentProps.';
  protected readonly selected = signal<SelectorOption | undefined>(undefined);

  protected takeOptions(options: readonly SelectorOption[]): void {
    // If several options match, the first one counts. If none does, for instance because its page
    // isn't loaded yet, this stays undefined until a later list contains it.
    this.selected.set(options.find(option => isOptionSelected(this.config, option)));
    // Options from the store are frozen: this leaves them as they are, where an assignment would throw.
    for (const option of options) Reflect.set(option, 'checked', isOptionSelected(this.config, option));
  }

  protected choose(option: SelectorOption): void {
    this.finish(() => {
      // The handler expects a list, even for one option. With the actions Cancel and Done, neither
      // of them primary, `applyOf` skips Cancel and finds Done.
      applyOf(this.config)?.handler?.([option]);
      this.config.onApply?.();
    });
  }

  close(): void {
    this.finish(() => {
      // Without a cancel action, only `onDismiss` is called.
      this.config.actions?.find(isCancel)?.handler?.(undefined);
      this.config.onDismiss?.();
    });
  }
}

/**
 * `SelectionModalService` imports the page by this name.
 */
export { SingleSelectPage as SelectionSingleModal };
