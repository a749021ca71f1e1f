/** The fields of a menu item that the shell uses. The others are passed on unchanged. */
export interface PageItem {
  id?: string;
  type?: string;
  label?: string;
  url?: string;
  showToolbar?: boolean;
  showFooter?: boolean;
  clearPageStack?: boolean;
  supportsUnsavedData?: boolean;
  /** Name of the single-page app that the page belongs to. */
  spa?: string;
  openInSystemBrowser?: boolean;
}

export type Direction = 'forward' | 'back';

interface ContentView {
  /** Loads the page of an item. */
  load(item: PageItem): void;
  /** Sends the page a message of the shell. */
  send(action: 'navigateInternally' | 'navigateBack', data?: { direction: Direction; menu: PageItem }): void;
  /** Called when another page is at the top of the stack. */
  changed(item: PageItem, depth: number): void;
}

/** How long the shell waits for a single-page app to report that it has opened a page, in ms. */
const INTERNAL_NAVIGATION_TIMEOUT = 3000;

/** The back stack of pages. The visible page is the last entry. */
export class PageStack {
  private entries: { item: PageItem; isSlideOut?: boolean }[] = [];
  /** The page that the open single-page app has been asked to show. */
  private awaited: { direction: Direction; item: PageItem; timer: ReturnType<typeof setTimeout> } | null = null;
  /** Number of documents that have loaded in the view since the shell last loaded a page. */
  private documents = 0;

  constructor(private readonly view: ContentView) {}

  get top(): PageItem | undefined {
    return this.entries.at(-1)?.item;
  }

  /** Resets the stack to a single page. */
  start(item: PageItem): void {
    this.entries = [];
    this.open(item);
  }

  forward(item: PageItem): void {
    this.forgetAwaited();
    this.entries = this.entries.filter(entry => !entry.isSlideOut);
    if (this.isInView(item)) this.navigateInternally('forward', item);
    else this.open(item);
  }

  back(): void {
    const { awaited } = this;
    this.forgetAwaited();
    // If the user was going forward, go back from the page that is still loading.
    if (awaited?.direction === 'forward') this.settle('forward', awaited.item);
    if (this.entries.at(-1)?.isSlideOut) return this.view.send('navigateBack');
    const previous = this.entries.at(-2)?.item;
    if (!previous) return;
    if (this.isInView(previous)) return this.navigateInternally('back', previous);
    this.entries.pop();
    this.load(previous);
  }

  /** Removes all pages except the visible one. */
  clear(): void {
    this.entries = this.entries.slice(-1);
    this.report();
  }

  documentLoaded(): void {
    this.documents++;
  }

  /** Called when the open page reports a navigation, whether the shell asked for it or not. */
  completed(direction: Direction, item: PageItem | undefined): void {
    // Ignore reports from a page that is being replaced.
    if (this.documents === 0) return;
    const { awaited } = this;
    // If the app was still starting when it was asked for a page, it reports its first page before that.
    if (awaited && item?.url && !isSamePage(awaited.item, item) && this.isFirstReportOf(item)) {
      this.entries[this.entries.length - 1] = { item };
      return this.report();
    }
    this.forgetAwaited();
    // The app has finished starting once it has shown the requested page. Later reports are navigations.
    if (awaited) this.documents++;
    if (direction === 'back') this.settle('back');
    else if (!item?.url) this.entries.push({ item: { ...this.top, ...item }, isSlideOut: true });
    else if (!awaited && this.isFirstReportOf(item)) this.entries[this.entries.length - 1] = { item };
    // The user has already gone back from the page that has just opened.
    else if (awaited?.direction === 'back' && isSamePage(this.top, item)) return this.report();
    else this.settle('forward', item);
    this.report();
  }

  private open(item: PageItem): void {
    if (item.clearPageStack) this.entries = [];
    this.entries.push({ item });
    this.load(item);
  }

  private load(item: PageItem): void {
    this.documents = 0;
    this.view.load(item);
    this.report();
  }

  private navigateInternally(direction: Direction, item: PageItem): void {
    const timer = setTimeout(() => {
      this.awaited = null;
      this.settle(direction, item);
      this.load(item);
    }, INTERNAL_NAVIGATION_TIMEOUT);
    this.awaited = { direction, item, timer };
    this.view.send('navigateInternally', { direction, menu: item });
  }

  private settle(direction: Direction, item?: PageItem): void {
    if (direction === 'back') {
      if (this.entries.length > 1) this.entries.pop();
    } else if (item) {
      if (item.clearPageStack) this.entries = [];
      this.entries.push({ item });
    }
  }

  private forgetAwaited(): void {
    clearTimeout(this.awaited?.timer);
    this.awaited = null;
  }

  /** Whether this page belongs to the app that is open. */
  private isInView(item: PageItem): boolean {
    return !!item.spa && item.spa === this.top?.spa && this.documents > 0;
  }

  /**
   * After loading, an app first reports its initial page. That is the page that the shell has loaded, not a navigation.
   */
  private isFirstReportOf(item: PageItem): boolean {
    const { spa = item.spa } = this.top ?? {};
    const isFirst = this.documents === 1 && !!item.spa && item.spa === spa;
    if (isFirst) this.documents++;
    return isFirst;
  }

  private report(): void {
    if (this.top) this.view.changed(this.top, this.entries.length);
  }
}

const isSamePage = (a: PageItem | undefined, b: PageItem) => !!a && a.id === b.id && a.url === b.url;
