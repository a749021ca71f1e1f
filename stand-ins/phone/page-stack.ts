/** What the shell reads of a menu item; the rest travels with it unread. */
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

export interface ContentView {
  /** Loads the page of an item. */
  load(item: PageItem): void;
  /** Sends the page a message of the shell. */
  send(action: 'navigateInternally' | 'navigateBack', data?: { direction: Direction; menu: PageItem }): void;
  /** Another page is on top now. */
  changed(item: PageItem, depth: number): void;
}

/** How long a single-page app may take to say that it has shown a page of its own. */
const INTERNAL_NAVIGATION_TIMEOUT = 3000;

/** The pages through which the user came, the shown one last. */
export class PageStack {
  private entries: { item: PageItem; isSlideOut?: boolean }[] = [];
  /** A page that the single-page app in the view has been asked to show. */
  private awaited: { direction: Direction; item: PageItem; timer: ReturnType<typeof setTimeout> } | null = null;
  /** Documents that the view has shown since the shell last loaded one. */
  private documents = 0;

  constructor(private readonly view: ContentView) {}

  get top(): PageItem | undefined {
    return this.entries.at(-1)?.item;
  }

  /** Starts anew with one page. */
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
    // A page that is still on its way is the one to go back from.
    if (awaited?.direction === 'forward') this.settle('forward', awaited.item);
    if (this.entries.at(-1)?.isSlideOut) return this.view.send('navigateBack');
    const previous = this.entries.at(-2)?.item;
    if (!previous) return;
    if (this.isInView(previous)) return this.navigateInternally('back', previous);
    this.entries.pop();
    this.load(previous);
  }

  /** Keeps the shown page only. */
  clear(): void {
    this.entries = this.entries.slice(-1);
    this.report();
  }

  documentLoaded(): void {
    this.documents++;
  }

  /** The page in the view has navigated by itself, or as it was asked to. */
  completed(direction: Direction, item: PageItem | undefined): void {
    // The last word of a page that another one is replacing.
    if (this.documents === 0) return;
    const { awaited } = this;
    // Asked for a page while it was starting, an app first reports the page on which it comes up.
    if (awaited && item?.url && !isSamePage(awaited.item, item) && this.isFirstReportOf(item)) {
      this.entries[this.entries.length - 1] = { item };
      return this.report();
    }
    this.forgetAwaited();
    // An app that has shown the page it was asked for is past its start: what it reports from now on are steps.
    if (awaited) this.documents++;
    if (awaited) this.settle(awaited.direction, { ...awaited.item, ...item });
    else if (direction === 'back') this.settle('back');
    else if (!item?.url) this.entries.push({ item: { ...this.top, ...item }, isSlideOut: true });
    else if (this.isFirstReportOf(item) || isSamePage(this.top, item)) this.entries[this.entries.length - 1] = { item };
    // Apps report each of their pages as a step forward, also the one that their own way back leads to.
    else if (isSamePage(this.entries.at(-2)?.item, item)) this.entries.pop();
    else this.entries.push({ item });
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

  /** Whether the app of this page is the one in the view. */
  private isInView(item: PageItem): boolean {
    return !!item.spa && item.spa === this.top?.spa && this.documents > 0;
  }

  /** An app that has just been loaded names the page on which it came up: no step, but the loaded page's own name. */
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
