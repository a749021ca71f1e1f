import { Injectable, inject, type Type } from '@angular/core';
import { LoggerService, environment, type LocalizedString } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { injectRememberPage } from '@frame/navigation/inject-page';
import { ModalController, closeUnseenUnless } from '@frame/ui/overlays';
import {
  NEVER,
  combineLatest,
  defer,
  filter,
  firstValueFrom,
  map,
  of,
  startWith,
  switchMap,
  take,
  timer,
  type Observable,
  type Subscription,
} from 'rxjs';
import { ActionMenuService } from './action-menu.service';
import {
  SelectorMode,
  applyOf,
  isCancel,
  isOptionSelected,
  sourceOf,
  type OptionSelectorConfiguration,
  type SelectorOption,
} from './selector-configuration';

const MOST_OPTIONS_IN_SHEET = 8;
/** How long to wait for an empty source to start loading, in ms. */
const EMPTY_SOURCE_WAIT = 500;

/**
 * Lets the user select options. A single choice among a few options opens a sheet, anything else a page. In a single
 * choice, tapping an option selects it and closes the sheet or page.
 */
@Injectable({ providedIn: 'root' })
export class OptionSelectorService {
  private readonly modals = inject(ModalController);
  private readonly menus = inject(ActionMenuService);
  private readonly translation = inject(TranslationService);
  private readonly logger = inject(LoggerService);
  private readonly pageSize = inject(environment).defaultPageSize ?? Infinity;
  private waiting?: Subscription;
  private readonly rememberPage = injectRememberPage();
  /** Whether a selector is opening for the page that is shown. */
  private isOpening = () => false;

  show(config: OptionSelectorConfiguration, singleSelectAlwaysModal = false): void {
    // Doesn't log the options, because they are often people and their data.
    const context = { mode: config.mode, title: config.title };
    if (!config.options && !config.optionsSource) {
      this.logger.warn('OptionSelectorService: must provide either `options` or `optionsSource`', { context });
      return;
    }
    if (config.options && config.optionsSource) {
      this.logger.warn('OptionSelectorService: only specify either `options` or `optionsSource` but not both.', {
        context,
      });
    }
    // If the user taps several times while options are loading, only the last tap opens something.
    this.waiting?.unsubscribe();
    if (config.mode === SelectorMode.MULTI_SELECT) {
      void this.showPage(config, async () => (await import('./multi-select.page')).MultiSelectPage);
    } else if (config.mode === SelectorMode.SINGLE_SELECT) {
      const isPageShown = this.rememberPage();
      this.waiting = this.firstOutcome(config).subscribe(options => {
        if (!isPageShown()) return;
        if (!Object.hasOwn(config, 'enableSearch') && options.length >= this.pageSize) {
          Reflect.set(config, 'enableSearch', true);
        }
        const fitsSheet = options.length > 0 && options.length <= MOST_OPTIONS_IN_SHEET && !singleSelectAlwaysModal;
        void (fitsSheet ? this.showSheet(config, options) : this.showSingleSelectModal(config));
      });
    }
  }

  /** Opens the sheet, however many options there are. @public */
  async showSingleSelectDialog(config: OptionSelectorConfiguration): Promise<void> {
    const options = await firstValueFrom(this.firstOutcome(config), { defaultValue: [] });
    await (options.length ? this.showSheet(config, options) : this.showSingleSelectModal(config));
  }

  showSingleSelectModal(config: OptionSelectorConfiguration): Promise<void> {
    return this.showPage(config, async () => (await import('./single-select.page')).SingleSelectPage);
  }

  /** The options that are there before the user has opened the selector. @public */
  getInitialOptions(config: OptionSelectorConfiguration): Observable<readonly SelectorOption[]> {
    if (config.options) return of(config.options);
    return sourceOf(config)
      .items()
      .pipe(
        filter((items): items is readonly SelectorOption[] => !!items?.length),
        take(1),
      );
  }

  /** The same as the function, for code that gets this service injected. */
  isOptionSelected(config: OptionSelectorConfiguration, option: SelectorOption): boolean {
    return isOptionSelected(config, option);
  }

  getLocalizedStringValue(text?: LocalizedString | null): string | undefined {
    return text?.translationKey ? this.translation.instant(text.translationKey, text.interpolateParams) : text?.value;
  }

  /** The first options. Empty if the source has failed or has none; the page then shows a message. */
  private firstOutcome(config: OptionSelectorConfiguration): Observable<readonly SelectorOption[]> {
    if (config.options) return of(config.options);
    const source = sourceOf(config);
    return defer(() =>
      combineLatest([
        source.items().pipe(startWith(null)),
        source.loading().pipe(startWith(true)),
        source.error().pipe(startWith(false)),
      ]),
    ).pipe(
      switchMap(([items, isLoading, error]) => {
        if (items?.length) return of(items);
        if (error) return of([]);
        return isLoading ? NEVER : timer(EMPTY_SOURCE_WAIT).pipe(map(() => []));
      }),
      take(1),
    );
  }

  private async showSheet(config: OptionSelectorConfiguration, options: readonly SelectorOption[]): Promise<void> {
    if (this.isOpening()) return;
    const isPageShown = (this.isOpening = this.rememberPage());
    const menu = {
      title: this.getLocalizedStringValue(config.title),
      menuOptions: options.map(option => ({
        title: this.getLocalizedStringValue(option.label) ?? '',
        uid: option,
        disabled: option.readonly,
      })),
      selected: options.find(option => isOptionSelected(config, option)) ?? null,
    };
    const chosen = await this.menus.show(menu).finally(() => this.endOpening(isPageShown));
    if (chosen) applyOf(config)?.handler?.([chosen]);
    else config.actions?.find(isCancel)?.handler?.(undefined);
  }

  private async showPage(config: OptionSelectorConfiguration, load: () => Promise<Type<unknown>>): Promise<void> {
    if (this.isOpening()) return;
    const isPageShown = (this.isOpening = this.rememberPage());
    try {
      const component = await load();
      if (!isPageShown()) return;
      const modal = await this.modals.create({
        component,
        componentProps: { config },
        cssClass: 'tmb-filter',
        htmlAttributes: { 'aria-label': this.getLocalizedStringValue(config.title) },
      });
      closeUnseenUnless(isPageShown, modal);
      await modal.present();
    } finally {
      this.endOpening(isPageShown);
    }
  }

  private endOpening(isPageShown: () => boolean): void {
    if (this.isOpening === isPageShown) this.isOpening = () => false;
  }
}
