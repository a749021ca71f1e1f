import {
  Component,
  EventEmitter,
  Output,
  booleanAttribute,
  computed,
  inject,
  input,
  signal,
  type OnChanges,
  type SimpleChanges,
} from '@angular/core';
import { ToastType } from '@frame/contracts';
import { TranslatePipe } from '@frame/language';
import { ToastService } from '../overlays/toast.service';
import { ResultCountComponent } from '../search/result-count.component';
import { ListPlaceholderComponent, type PlaceholderAction } from './list-placeholder.component';
import { ListSpinnerComponent } from './list-spinner.component';
import { LoadMoreComponent } from './load-more.component';
import { pullToRefresh } from './pull-to-refresh';
import { truthy } from './truthy';

/**
 * The frame of whatever is loaded, in its four states; the page's rows are its content. It loads nothing itself. The
 * spinners of a pull and of a further page end when `loading` changes to false: set it for every load. If a further page
 * fails, the rows stay and a line below them offers another try.
 */
@Component({
  selector: 'pla-infinite-list',
  imports: [ListPlaceholderComponent, ListSpinnerComponent, LoadMoreComponent, ResultCountComponent, TranslatePipe],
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

  /** A list, or the one record of a detail page. */
  readonly items = input<unknown>([]);
  readonly loading = input(true, { transform: truthy });
  readonly hasMore = input(false, { transform: truthy });
  readonly error = input(false, { transform: truthy });
  readonly wrapInCard = input(true, { transform: booleanAttribute });
  readonly wrapInList = input(true, { transform: booleanAttribute });
  /** Anything but "none" draws a line between rows. */
  readonly lines = input('none');
  readonly spinnerWrapInCard = input(true, { transform: booleanAttribute });
  readonly messageWrapInCard = input(false, { transform: booleanAttribute });
  /** Shows the content with `slot="empty-template"` in place of the empty message. */
  readonly useEmptyTemplate = input(false, { transform: booleanAttribute });
  readonly lblEmptyToken = input<string | null>();
  readonly lblErrorToken = input<string | null>();
  readonly emptyIllustrationSrc = input<string | null>();
  /** Icon of the empty message where it has no illustration. */
  readonly emptyIcon = input<string>();
  /** Buttons of the error message in place of "Try again". */
  readonly actions = input<readonly PlaceholderAction[] | null>();
  /** The text that the user searches for, where the list answers a search: screen readers hear how much was found. */
  readonly searched = input<string | null>();
  readonly refreshErrorToken = input('mobile.error.landingErrorMessage');

  @Output() readonly loadMore = new EventEmitter<void>();
  /** With a listener the page can be pulled to refresh. */
  @Output() readonly refreshData = new EventEmitter<void>();
  @Output() readonly reload = new EventEmitter<void>();
  @Output() readonly loadingCompleted = new EventEmitter<void>();

  /** The refresher while it waits for the end of the load that it began. */
  protected readonly refreshing = signal<HTMLIonRefresherElement | null>(null);
  /** A detail page can have lines, too: its one record is no list. */
  protected readonly isList = computed(
    () => this.wrapInCard() && this.wrapInList() && this.lines() !== 'none' && Array.isArray(this.items()),
  );
  protected readonly found = computed(() => {
    const items = this.items() ?? [];
    return this.searched() && !this.loading() && !this.error() && Array.isArray(items) ? items.length : undefined;
  });
  protected readonly hasItems = computed(() => hasItems(this.items()));

  constructor() {
    pullToRefresh(
      () => this.refreshData.observed,
      ({ target }) => {
        this.refreshing.set(target);
        this.refreshData.emit();
      },
    );
  }

  ngOnChanges(changes: SimpleChanges): void {
    if (!changes['loading'] || this.loading()) return;
    this.loadingCompleted.emit();
    if (this.refreshing() && this.error()) {
      this.toasts.showToastLocalized({ translationKey: this.refreshErrorToken(), type: ToastType.Danger });
    }
    void this.refreshing()?.complete();
    this.refreshing.set(null);
  }

  /** A page that only listens for pulls loads the same way after a failure. */
  protected retry(): void {
    (this.reload.observed ? this.reload : this.refreshData).emit();
  }
}

const hasItems = (items: unknown): boolean => (Array.isArray(items) ? items.length > 0 : !!items);
