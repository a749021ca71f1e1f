/*
 * Holds the state that the selection pages share: it copies the streams of the options source into
 * signals, and derives the visible rows from the loaded options and the search text. Subclasses
 * receive each loaded list in `takeOptions` and close through `finish`. `config` has to be set
 * before `ngOnInit`, which picks the source and starts the subscriptions.
 */
import {
  DestroyRef,
  Directive,
  ElementRef,
  Input,
  computed,
  effect,
  inject,
  signal,
  untracked,
  type OnInit,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { LocalizedString } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { ModalController } from '@frame/ui/overlays';
import type { Observable } from 'rxjs';
import { FilterPipe } from './filter.pipe';
import {
  sourceOf,
  type OptionSelectorConfiguration,
  type OptionsSource,
  type SelectorOption,
} from './selector-configuration';

/** Base class of the pages for single and multiple selection: loading options, searching and closing. */
@Directive()
export abstract class SelectionPage implements OnInit {
  private readonly destroyRef = inject(DestroyRef);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly modals = inject(ModalController);
  private readonly translation = inject(TranslationService);
  private readonly filter = new FilterPipe();
  private isClosing = false;

  @Input() config!: OptionSelectorConfiguration;

  protected source!: OptionsSource;
  protected readonly options = signal<readonly SelectorOption[]>([]);
  protected readonly loading = signal(false);
  protected readonly hasMore = signal(false);
  protected readonly error = signal(false);
  protected readonly searched = signal('');
  private readonly searchText = signal('');
  protected readonly rows = computed(() => this.filter.transform(this.options(), this.searchText(), 'label'));

  protected abstract readonly missingConfigMessage: string;

  constructor() {
    // The search only filters what is loaded, so it needs the other pages, too.
    effect(() => {
      // When a page has arrived and `loading` is false again, this runs once more, so the pages
      // follow one another until none is left, the search is cleared or an error stops it. Until
      // `ngOnInit` the search text is empty, so the unset `source` isn't touched. `untracked`
      // keeps signals read in `loadMore` from triggering the effect.
      if (this.searchText() && this.hasMore() && !this.loading() && !this.error())
        untracked(() => void this.source.loadMore());
    });
  }

  ngOnInit(): void {
    if (!this.config) throw new Error(this.missingConfigMessage);
    this.source = sourceOf(this.config);
    if (this.config.enableSearch) this.narrow(this.config.initialSearchValue ?? '');
    this.follow(this.source.items(), options => {
      // Comes before the signal is set, so that the subclass has updated its selection when the
      // rows are derived from the new list. Null and undefined count as an empty list.
      this.takeOptions(options ?? []);
      this.options.set(options ?? []);
    });
    this.follow(this.source.loading(), loading => this.loading.set(loading));
    this.follow(this.source.hasMore(), hasMore => this.hasMore.set(hasMore));
    this.follow(this.source.error(), error => this.error.set(!!error));
  }

  protected abstract takeOptions(options: readonly SelectorOption[]): void;

  search(text: string): void {
    this.searched.set(text.trim());
    this.narrow(text);
    this.config.onSearchInput?.(text);
  }

  protected textOf(text: LocalizedString | undefined): string {
    return this.translation.fromLocalizedStringInstant(text) ?? '';
  }

  /** Closes the page and notifies the caller, only once: there may be a second tap while it is closing. */
  protected finish(report: () => void): void {
    if (this.isClosing) return;
    this.isClosing = true;
    // The id aims at the modal around this page. Closing isn't awaited, so `report` runs while the
    // page may still be visible.
    void this.modals.dismiss(undefined, undefined, this.host.closest('ion-modal')?.id);
    report();
  }

  private narrow(text: string): void {
    // With `useClientSearchLogic` alone, the search text stays empty: the rows appear as the
    // source delivers them, and the effect loads no further pages for the search.
    if (!this.config.useClientSearchLogic || this.config.forceClientSearch) this.searchText.set(text.trim());
  }

  private follow<Value>(stream: Observable<Value>, take: (value: Value) => void): void {
    // The source may live longer than the page, so the subscription ends with the page.
    stream.pipe(takeUntilDestroyed(this.destroyRef)).subscribe(take);
  }
}
