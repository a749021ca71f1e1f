import {
  Component,
  ElementRef,
  EventEmitter,
  Output,
  booleanAttribute,
  computed,
  inject,
  input,
  signal,
  type OnChanges,
} from '@angular/core';
import { ToastType } from '@frame/contracts';
import { TranslatePipe } from '@frame/language';
import { isGone, type Loadable } from '@frame/state/loadable';
import { keepCurrent } from '@frame/state/shown-data';
import { ToastService } from '../overlays/toast.service';
import { ResultCountComponent } from '../search/result-count.component';
import { ListPlaceholderComponent, type PlaceholderAction } from './list-placeholder.component';
import { ListSpinnerComponent } from './list-spinner.component';
import { LoadMoreComponent } from './load-more.component';
import { NoPermissionMessageComponent } from './no-permission-message.component';
import { NotFoundMessageComponent } from './not-found-message.component';
import { pullToRefresh } from './pull-to-refresh';
import { truthy } from './truthy';

const NOT_SET: unknown[] = [];

/**
 * Shows loaded data in one of four states: loading, error, empty, or the page's own rows, which are its content. It
 * doesn't load anything itself, but asks for it: after a failure, or a change whose response was lost, it emits `reload`
 * until the data is there (`keepCurrent`). The spinners for pull-to-refresh and for further pages stop when `loading`
 * changes to false, so set it for every request. If a further page fails, the rows stay, and a line below them lets the
 * user try again.
 */
@Component({
  selector: 'pla-infinite-list',
  imports: [
    ListPlaceholderComponent,
    ListSpinnerComponent,
    LoadMoreComponent,
    NoPermissionMessageComponent,
    NotFoundMessageComponent,
    ResultCountComponent,
    TranslatePipe,
  ],
  templateUrl: './infinite-list.component.html',
  styles: `
    :host {
      display: block;
      max-width: var(--pla-column);
      margin-inline: auto;
    }
  `,
})
export class InfiniteListComponent implements OnChanges {
  private readonly toasts = inject(ToastService);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /** The data with the state of its request: sets `items`, `loading` and `error`. Other `items` may be set beside it. */
  readonly state = input<Partial<Loadable<unknown>> | null>();
  /** A list, or the single record of a detail page. */
  readonly items = input<unknown>(NOT_SET);
  readonly loading = input(true, { transform: truthy });
  readonly hasMore = input(false, { transform: truthy });
  /** Whether `reload` loads all pages that are shown, so that no row disappears meanwhile. */
  readonly keepsPages = input(false, { transform: booleanAttribute });
  /**
   * Anything truthy is a failure. Give it the request's error: after HTTP 403 the user is told that they have no
   * permission, after 404 that there is no such page, and the page leads home instead of trying again.
   */
  readonly error = input<unknown>(false);
  readonly wrapInCard = input(true, { transform: booleanAttribute });
  readonly wrapInList = input(true, { transform: booleanAttribute });
  /** Any value except "none" shows lines between the rows. */
  readonly lines = input('none');
  readonly spinnerWrapInCard = input(true, { transform: booleanAttribute });
  /** For a section of a page: its message is in a card, and says in one line that the list is empty. */
  readonly messageWrapInCard = input(false, { transform: booleanAttribute });
  /** Shows the content with `slot="empty-template"` instead of the default message if there are no items. */
  readonly useEmptyTemplate = input(false, { transform: booleanAttribute });
  readonly lblEmptyToken = input<string | null>();
  readonly lblErrorToken = input<string | null>();
  readonly emptyIllustrationSrc = input<string | null>();
  /** The icon of the message for an empty list, if it has no illustration. */
  readonly emptyIcon = input<string>();
  /** Buttons for the error message, instead of "Try again". */
  readonly actions = input<readonly PlaceholderAction[] | null>();
  /** The search text, if the list shows search results: screen readers then announce their number. */
  readonly searched = input<string | null>();
  readonly refreshErrorToken = input('mobile.error.landingErrorMessage');

  @Output() readonly loadMore = new EventEmitter<void>();
  /** If this has a listener, the page has pull-to-refresh. */
  @Output() readonly refreshData = new EventEmitter<void>();
  @Output() readonly reload = new EventEmitter<void>();
  @Output() readonly loadingCompleted = new EventEmitter<void>();

  protected readonly shownItems = computed(() => (this.items() === NOT_SET ? this.state()?.value : this.items()));
  protected readonly isLoading = computed(() => this.state()?.loading ?? this.loading());
  protected readonly failure = computed(() => this.state()?.error ?? this.error());
  private wasLoading?: boolean;

  /** The refresher whose spinner is visible, until loading has finished. */
  protected readonly refreshing = signal<HTMLIonRefresherElement | null>(null);
  /** A detail page can have lines, too, but its single record isn't a list. */
  protected readonly isList = computed(
    () => this.wrapInCard() && this.wrapInList() && this.lines() !== 'none' && Array.isArray(this.shownItems()),
  );
  protected readonly found = computed(() => {
    const items = this.shownItems() ?? [];
    return this.searched() && !this.isLoading() && !this.failure() && Array.isArray(items) ? items.length : undefined;
  });
  protected readonly status = computed(() => (this.failure() as { status?: number } | null)?.status);
  protected readonly hasItems = computed(() => hasItems(this.shownItems()) && !isGone(this.failure()));
  /** Whether the last request was for a further page. */
  protected readonly isNextPage = signal(false);
  private hasAskedForNextPage = false;
  protected readonly retryAction: PlaceholderAction = {
    label: { translationKey: 'mobile.common.tryAgain' },
    handler: () => this.retry(),
  };

  constructor() {
    keepCurrent(
      () => {
        // The end of the list tries again itself.
        const isAnswer = this.canReload() && !this.isNextPage();
        return {
          loaded: this.hasItems(),
          loading: isAnswer && this.isLoading(),
          error: isAnswer ? this.failure() : null,
        };
      },
      () => this.retry(),
      { losesPlace: () => this.isNextPage() && !this.keepsPages() },
    );
    pullToRefresh(
      () => this.refreshData.observed,
      ({ target }) => {
        this.refreshing.set(target);
        this.refreshData.emit();
      },
    );
  }

  ngOnChanges(): void {
    if (this.isLoading() === this.wasLoading) {
      // The next page may have come before the list was redrawn. The next request is then another one.
      this.hasAskedForNextPage &&= this.isLoading();
      return;
    }
    this.wasLoading = this.isLoading();
    if (this.isLoading()) {
      this.isNextPage.set(this.hasAskedForNextPage);
      this.hasAskedForNextPage = false;
      // A reload replaces all pages by the first one. The list keeps its height until the others are back.
      if (this.loadMore.observed && !this.isNextPage() && !this.refreshing() && hasItems(this.shownItems()))
        this.host.style.minHeight = `${this.host.offsetHeight}px`;
      return;
    }
    this.loadingCompleted.emit();
    if (this.refreshing() && this.failure()) {
      this.toasts.showToastLocalized({ translationKey: this.refreshErrorToken(), type: ToastType.Danger });
    }
    void this.refreshing()?.complete();
    this.refreshing.set(null);
    if (this.host.style.minHeight) requestAnimationFrame(() => this.refill());
  }

  /** Loads the pages up to where the user is. Near there, the end of the list does that. */
  private refill(): void {
    const end = this.host.querySelector('pla-load-more')?.getBoundingClientRect();
    if (!end || !this.hasMore() || this.failure() || end.top > innerHeight) this.host.style.minHeight = '';
    else if (end.bottom < 0) this.askForNextPage();
  }

  /** A section or a form is only a part of what the user has opened. */
  protected isWholePage(): boolean {
    return !this.messageWrapInCard() && !this.host.closest('pla-section, pla-form, ion-modal');
  }

  protected askForNextPage(): void {
    this.hasAskedForNextPage = true;
    this.loadMore.emit();
  }

  protected canReload(): boolean {
    return this.reload.observed || this.refreshData.observed;
  }

  /** A page without a `reload` listener uses `refreshData` for another attempt, too. */
  protected retry(): void {
    (this.reload.observed ? this.reload : this.refreshData).emit();
  }
}

const hasItems = (items: unknown): boolean => (Array.isArray(items) ? items.length > 0 : !!items);
