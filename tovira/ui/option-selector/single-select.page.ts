import { Component, computed, signal } from '@angular/core';
import { ZuvIcon, ZuvRadioButton, ZuvRadioGroup, ZuvSearchbar } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { InfiniteListComponent } from '../list/infinite-list.component';
import { SelectionPage } from './selection-page';
import { isCancel, isOptionSelected, keyOf, type SelectorAction, type SelectorOption } from './selector-configuration';

const imports = [
  InfiniteListComponent,
  IonButton,
  IonButtons,
  IonContent,
  IonHeader,
  IonTitle,
  IonToolbar,
  TranslatePipe,
  ZuvIcon,
  ZuvRadioButton,
  ZuvRadioGroup,
  ZuvSearchbar,
];

@Component({
  selector: 'pla-single-select-page',
  imports,
  templateUrl: './single-select.page.html',
  styleUrl: './selection-page.css',
})
export class SingleSelectPage extends SelectionPage {
  protected readonly missingConfigMessage =
    'SingleSelectPage could not load: A valid OptionSelectorConfiguration was not provided to componentProps.';
  private hasUserChosen = false;
  protected readonly selection = signal<SelectorOption | undefined>(undefined);

  /** The place of the selection among the rows. Each list of a source may be made of new option records. */
  protected readonly selectedRow = computed(() => {
    const selection = this.selection();
    if (!selection) return null;
    const options = this.options();
    const option =
      options.find(option => option === selection) ??
      options.find(option => option.value === selection.value) ??
      options.find(option => keyOf(this.config, option) === keyOf(this.config, selection));
    const place = option ? this.rows().indexOf(option) : -1;
    return place < 0 ? null : String(place);
  });

  protected get primaryAction(): SelectorAction | undefined {
    const { actions } = this.config;
    return actions?.find(action => action.isPrimary) ?? actions?.find(action => !isCancel(action));
  }

  protected takeOptions(options: readonly SelectorOption[]): void {
    for (const option of options) {
      const isSelected = isOptionSelected(this.config, option);
      // Options out of the store are frozen.
      Reflect.set(option, 'checked', isSelected);
      if (isSelected && !this.hasUserChosen) this.selection.set(option);
    }
  }

  /** The radio group also reports the row that it was given. */
  protected chooseRow(place: string | null | undefined): void {
    if (!place || place === this.selectedRow()) return;
    this.hasUserChosen = true;
    this.selection.set(this.rows()[Number(place)]);
  }

  run(action: SelectorAction): void {
    const selection = this.selection();
    if (!selection) return;
    const report = () => {
      action.handler?.([selection]);
      this.config.onApply?.();
    };
    if (action.role) report();
    else this.finish(report);
  }

  close(): void {
    this.finish(() => {
      this.config.actions?.find(isCancel)?.handler?.(undefined);
      this.config.onDismiss?.();
    });
  }
}

/** The same page, whose button always reads "Select". */
@Component({
  selector: 'pla-selection-single-modal',
  imports,
  templateUrl: './single-select.page.html',
  styleUrl: './selection-page.css',
})
export class SelectionSingleModal extends SingleSelectPage {
  protected override get primaryAction(): SelectorAction {
    return { label: { translationKey: 'pellora.Select' }, handler: super.primaryAction?.handler };
  }
}
