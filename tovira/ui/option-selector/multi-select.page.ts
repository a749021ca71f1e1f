/*
 * Shows options with checkboxes and hands the values of the chosen ones to an action. The
 * selection is a set of keys rather than options, so it survives when the source delivers new
 * option objects. Lists arrive through `takeOptions`, `choose` and "select all" change the keys,
 * and `run` turns them back into values just before the page finishes. The second class reuses all
 * this but remembers the options it has seen, so that a search can't lose a selection.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { ZuvButton, ZuvCheckbox, ZuvIcon, ZuvSearchbar } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';
import { DialogService } from '@frame/ui/dialog.service';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { FooterButtonsComponent } from '../layout/footer-buttons.component';
import { InfiniteListComponent } from '../list/infinite-list.component';
import { SelectionPage } from './selection-page';
import {
  SelectorActionRole,
  isCancel,
  keyOf,
  selectedKeysOf,
  type SelectorAction,
  type SelectorOption,
} from './selector-configuration';

const imports = [
  FooterButtonsComponent,
  InfiniteListComponent,
  IonButton,
  IonButtons,
  IonContent,
  IonHeader,
  IonTitle,
  IonToolbar,
  TranslatePipe,
  ZuvButton,
  ZuvCheckbox,
  ZuvIcon,
  ZuvSearchbar,
];

const SELECT_ALL: SelectorAction = {
  label: { translationKey: 'pellora.SelectAll' },
  role: SelectorActionRole.SelectAll,
};

@Component({
  selector: 'pla-multi-select-page',
  imports,
  templateUrl: './multi-select.page.html',
  styleUrl: './selection-page.css',
})
export class MultiSelectPage extends SelectionPage {
  private readonly dialogs = inject(DialogService);
  protected readonly missingConfigMessage =
    'MultiSelectPage could not load: A valid MultiSelectConfiguration was not provided to componentProps.';
  /**
   * Set by `refresh` and cleared by the first list after it that isn't empty.
   */
  private isRefreshing = false;
  private readonly chosenKeys = signal<ReadonlySet<unknown>>(new Set());
  protected readonly count = computed(() => this.chosenKeys().size);

  protected get hasSearch(): boolean {
    return false;
  }

  protected get primaryAction(): SelectorAction {
    return this.config.actions?.find(action => action.isPrimary) ?? SELECT_ALL;
  }

  /**
   * Leaves out the first cancel action and the first primary one, compared by identity. Cancel,
   * Apply (primary) and Archive leave just Archive here.
   */
  protected get otherActions(): SelectorAction[] {
    const { actions = [] } = this.config;
    const shownElsewhere = [actions.find(isCancel), actions.find(action => action.isPrimary)];
    return actions.filter(action => !shownElsewhere.includes(action));
  }

  override ngOnInit(): void {
    // Runs before the base class initialises, so that the preselected keys are already there for
    // whatever it does with the options.
    if (this.config) this.chosenKeys.set(new Set(selectedKeysOf(this.config)));
    super.ngOnInit();
  }

  protected takeOptions(options: readonly SelectorOption[]): void {
    // A source may clear its list while it reloads.
    if (!this.isRefreshing || !options.length) return;
    this.isRefreshing = false;
    // Drops the keys of options that are gone after the reload: with 1, 2 and 3 chosen and 2, 3
    // and 4 delivered, 2 and 3 stay chosen.
    this.chosenKeys.set(
      new Set(options.filter(option => this.isChosen(option)).map(option => keyOf(this.config, option))),
    );
  }

  protected get mayBeEmpty(): boolean {
    return !!this.config.mayBeEmpty;
  }

  protected isChosen(option: SelectorOption): boolean {
    return this.chosenKeys().has(keyOf(this.config, option));
  }

  choose(option: SelectorOption, isChosen: boolean): void {
    // Works on a copy, because a signal compares by identity: changing the existing set wouldn't
    // update `count` or the checkboxes.
    const keys = new Set(this.chosenKeys());
    if (isChosen) keys.add(keyOf(this.config, option));
    else keys.delete(keyOf(this.config, option));
    this.chosenKeys.set(keys);
  }

  refresh(): void {
    this.isRefreshing = true;
    this.source.refreshData();
  }

  run(action: SelectorAction): void {
    if (action.role === SelectorActionRole.SelectAll) {
      // Adds to the selection without replacing it. Read-only options aren't added, but one that
      // was already chosen stays so. The page remains open.
      const keys = this.options().flatMap(option => (option.readonly ? [] : [keyOf(this.config, option)]));
      this.chosenKeys.update(chosen => new Set([...chosen, ...keys]));
      return;
    }
    if (!this.count() && !this.mayBeEmpty) {
      this.dialogs.show(this.textOf({ translationKey: 'mobile.common.noneSelected' }));
      return;
    }
    // Values come in the order of the options, not of the taps. Each is wrapped in an array, so a
    // value that is itself an array isn't flattened.
    const values = this.offeredOptions().flatMap(option => (this.isChosen(option) ? [option.value] : []));
    this.finish(() => {
      action.handler?.(values);
      this.config.onApply?.();
    });
  }

  close(): void {
    this.finish(() => {
      this.config.actions?.find(isCancel)?.handler?.(undefined);
      this.config.onDismiss?.();
    });
  }

  protected offeredOptions(): readonly SelectorOption[] {
    return this.options();
  }
}

/** The same page for answering a question: it has a search, and "Done" is also possible without a selection. */
@Component({
  selector: 'pla-selection-multi-modal',
  imports,
  templateUrl: './multi-select.page.html',
  styleUrl: './selection-page.css',
})
export class SelectionMultiModal extends MultiSelectPage {
  /** All options loaded so far, because a search must not remove what was selected before. */
  private readonly seen = new Map<unknown, SelectorOption>();

  protected override get hasSearch(): boolean {
    return !!this.config.enableSearch;
  }

  /**
   * Takes over the handler but not the role. Without a primary action the base falls back to
   * `SELECT_ALL`; "Done" then has no handler, and `run` still finishes the page.
   */
  protected override get primaryAction(): SelectorAction {
    return { label: { translationKey: 'pellora.Done' }, handler: super.primaryAction.handler };
  }

  protected override get mayBeEmpty(): boolean {
    return true;
  }

  protected override takeOptions(options: readonly SelectorOption[]): void {
    for (const option of options) {
      const key = keyOf(this.config, option);
      // `checked` counts only the first time an option is seen. If the user unticks it and a
      // search delivers it again, it stays unticked.
      if (option.checked && !this.seen.has(key)) this.choose(option, true);
      this.seen.set(key, option);
    }
  }

  protected override offeredOptions(): readonly SelectorOption[] {
    // Includes options that the current search hides, in the order in which they were first seen.
    return [...this.seen.values()];
  }
}
