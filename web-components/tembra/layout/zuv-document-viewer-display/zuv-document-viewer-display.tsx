import {
  Component,
  Element,
  Event,
  type EventEmitter,
  Host,
  Listen,
  Method,
  Prop,
  State,
  Watch,
  h,
} from '@stencil/core';
import { isBeingReplaced } from '../../overlays/zuv-drawer/replacement';
import {
  applyFocusVisible,
  assertHTMLElement,
  makeUniqueId,
  debounce,
  prefersReducedMotion,
  toSafeMarkup,
  trackComponentUsage,
} from '../../utils';
import { type DocumentViewerPage, type PageDropDetail, type PageElementDetail, viewerText } from './page-records';

const SVG = 'http://www.w3.org/2000/svg';
const LAYER = 'zuv-document-viewer-display-page-layer';
const THUMBNAIL = 'zuv-document-viewer-thumbnail-button';
/** The list counts as settled after this many ms without scrolling. */
const SETTLE_TIME = 100;

/** The pages of `zuv-document-viewer` with their thumbnails, and a layer over each page for the host's own elements. */
@Component({ tag: 'zuv-document-viewer-display', styleUrl: 'zuv-document-viewer-display.scss', scoped: true })
export class ZuvDocumentViewerDisplay {
  @Element() private host!: HTMLElement;

  @Prop() pages: DocumentViewerPage[] = [];
  /** The percentages among which `changeZoom` chooses. */
  @Prop() zoomLevels?: number[];
  /** The viewer covers the window, and the sidebar may be wider. */
  @Prop() isFullViewport = false;
  /** The tops of the pages snap while scrolling. */
  @Prop() snap = false;

  @State() private currentPage = 0;
  @State() private currentZoom = 100;

  /** Sent while scrolling, and once more at its end. `current` counts from 0. */
  @Event() zuvCurrentPageChanged!: EventEmitter<{ current: number }>;
  @Event() zuvDropOnPage!: EventEmitter<PageDropDetail>;
  @Event() zuvElementAddedToPage!: EventEmitter<PageElementDetail>;
  @Event() zuvElementRemovedFromPage!: EventEmitter<PageElementDetail>;

  private readonly elementId = makeUniqueId('pages');
  private readonly settleSoon = debounce(() => this.settle(), SETTLE_TIME);
  private readonly safeCaptions = new Map<string, string>();
  /** The page that `goToPage` is scrolling to, until the list has arrived there. */
  private requestedPage?: number;
  private hasNewPages = false;
  private list!: HTMLElement;
  private sidebar!: HTMLZuvDrawerElement;
  /** The sidebar ignores a toggle while it moves, so each toggle waits for the previous one. */
  private lastToggle: Promise<void> = Promise.resolve();
  /** The page at the top of the list, its height, and how much of it is above the list's edge. */
  private place?: { index: number; height: number; above: number };
  /** The width of the list when `keepPlace` was last called. */
  private width = 0;
  private hasNewZoom = false;
  private readonly sizes = new ResizeObserver(() => this.keepPlace());

  connectedCallback() {
    if (this.list) this.sizes.observe(this.list);
  }

  async componentWillRender() {
    for (const { caption } of this.pages ?? []) {
      if (caption && !this.safeCaptions.has(caption)) this.safeCaptions.set(caption, await toSafeMarkup(caption));
    }
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
    applyFocusVisible(document, true);
    this.sizes.observe(this.list);
  }

  componentDidRender() {
    if (this.hasNewZoom) this.keepPlace();
    this.hasNewZoom = false;
    if (!this.hasNewPages) return;
    this.hasNewPages = false;
    this.restorePlace();
  }

  disconnectedCallback() {
    this.sizes.disconnect();
    this.settleSoon.cancel();
  }

  @Watch('pages')
  protected awaitPages() {
    this.requestedPage = undefined;
    this.hasNewPages = true;
  }

  /** Resolves when the scrolling has begun, or will begin with the next render because the pages are new. */
  @Method()
  async goToPage(pageIndex: number): Promise<void> {
    if (!this.pages?.[pageIndex]) return;
    this.requestedPage = pageIndex;
    this.restorePlace();
  }

  /** Takes an index of `zoomLevels`. */
  @Method()
  async changeZoom(levelIndex: number): Promise<void> {
    const zoom = this.zoomLevels?.[levelIndex];
    if (zoom === undefined || zoom === this.currentZoom) return;
    this.rememberPlace();
    this.hasNewZoom = true;
    this.currentZoom = zoom;
    await this.waitForRender();
  }

  /** Resolves when the sidebar has stopped moving. */
  @Method()
  async toggleSidebar(): Promise<void> {
    return (this.lastToggle = this.lastToggle.then(() => this.moveSidebar()));
  }

  @Method()
  async focusNext(): Promise<void> {
    this.moveFocus(1);
  }

  @Method()
  async focusPrev(): Promise<void> {
    this.moveFocus(-1);
  }

  /** Position and size are in layer units; without a size the element spans the page. */
  @Method()
  async addElementToPage(
    el: Element,
    pageIndex = 0,
    x = 0,
    y = 0,
    width?: number | string,
    height?: number | string,
  ): Promise<void> {
    await this.waitForRender();
    const layer = this.items[pageIndex]?.querySelector(`.${LAYER}`);
    if (!layer) return;
    const formerSlot = this.slotOf(el);
    const slot = document.createElementNS(SVG, 'foreignObject');
    for (const [name, value] of Object.entries({ x, y, width, height }))
      slot.setAttribute(name, String(value ?? '100%'));
    slot.append(el);
    layer.prepend(slot);
    if (!formerSlot?.hasChildNodes()) formerSlot?.remove();
    this.zuvElementAddedToPage.emit({ el, pageIndex, pageNumber: pageIndex + 1, x, y });
  }

  @Method()
  async removeElement(el: Element): Promise<void> {
    const slot = this.slotOf(el);
    if (!slot) return;
    const detail = { el, ...this.pageOf(slot), x: slot.x.baseVal.value, y: slot.y.baseVal.value };
    slot.remove();
    this.zuvElementRemovedFromPage.emit(detail);
  }

  /** Once the user scrolls or touches the list, it no longer follows the requested page. */
  @Listen('wheel', { passive: true })
  @Listen('touchmove', { passive: true })
  @Listen('pointerdown', { passive: true })
  protected forgetRequest() {
    this.requestedPage = undefined;
  }

  @Listen('keydown')
  protected handleKeyDown(event: KeyboardEvent) {
    this.forgetRequest();
    const step = { ArrowRight: 1, ArrowDown: 1, ArrowLeft: -1, ArrowUp: -1 }[event.key];
    if (!step || !(event.target as Element).closest(`.${THUMBNAIL}`)) return;
    event.preventDefault();
    this.moveFocus(step);
  }

  @Listen('zuvDrawerDidOpen')
  protected onSidebarOpened({ target }: CustomEvent) {
    if (target !== this.sidebar || isBeingReplaced(target)) return;
    this.thumbnails[this.currentPage]?.scrollIntoView({ block: 'nearest' });
  }

  @Listen('dragenter', { passive: false })
  @Listen('dragover', { passive: false })
  protected dragHandler(event: DragEvent) {
    if (layerAt(event)) event.preventDefault();
  }

  @Listen('drop', { passive: false })
  protected dropHandler(event: DragEvent) {
    const layer = layerAt(event);
    if (!layer) return;
    event.preventDefault();
    const shown = layer.getBoundingClientRect();
    const place = this.pageOf(layer);
    const { width = 0, height = 0 } = this.pages[place.pageIndex];
    const x = ((event.clientX - shown.left) / shown.width) * width;
    const y = ((event.clientY - shown.top) / shown.height) * height;
    this.zuvDropOnPage.emit({ originalEvent: event, ...place, x, y });
  }

  private get items(): HTMLElement[] {
    return Array.from(this.list.children, item => {
      assertHTMLElement(item);
      return item;
    });
  }

  private get thumbnails(): HTMLElement[] {
    return Array.from(this.sidebar.querySelectorAll(`.${THUMBNAIL}`));
  }

  private slotOf(placed: Element) {
    return this.host.contains(placed) ? placed.closest<SVGForeignObjectElement>(`.${LAYER} > *`) : null;
  }

  private pageOf(inside: Element) {
    const pageIndex = this.items.findIndex(item => item.contains(inside));
    return { pageIndex, pageNumber: pageIndex + 1 };
  }

  /** New pages and a new zoom are only there after the next render. */
  private async waitForRender() {
    while (this.host.isConnected && (this.hasNewPages || this.hasNewZoom)) await new Promise(requestAnimationFrame);
  }

  private async moveSidebar() {
    const { sidebar } = this;
    const end = (await sidebar.isDrawerOpen()) ? 'zuvDrawerDidClose' : 'zuvDrawerDidOpen';
    const hasEnded = new Promise<void>(resolve => {
      const listener = ({ target }: globalThis.Event) => {
        if (target !== sidebar || isBeingReplaced(target)) return;
        sidebar.removeEventListener(end, listener);
        resolve();
      };
      sidebar.addEventListener(end, listener);
    });
    await sidebar.triggerDrawer();
    await hasEnded;
  }

  private rememberPlace() {
    const { list, items } = this;
    // The list has just been resized, but still has its old scroll position. `sizes` will call `keepPlace`.
    if (list.offsetWidth !== this.width) return;
    const index = items.findIndex(({ offsetTop, offsetHeight }) => offsetTop + offsetHeight > list.scrollTop);
    if (index < 0) return;
    this.place = { index, height: items[index].offsetHeight, above: list.scrollTop - items[index].offsetTop };
  }

  /** Shows the same place of the document after a zoom, or when the list has another size. */
  private keepPlace() {
    this.width = this.list.offsetWidth;
    if (this.requestedPage !== undefined) return this.restorePlace();
    if (!this.place) return;
    const { index, height, above } = this.place;
    const item = this.items[index] as HTMLElement | undefined;
    // The space between pages doesn't grow with them.
    if (item) this.list.scrollTop = item.offsetTop + (above > 0 ? (above * item.offsetHeight) / height : above);
  }

  private followScrolling() {
    this.rememberPlace();
    this.findCurrentPage();
    this.settleSoon();
  }

  private findCurrentPage() {
    const { items } = this;
    const { scrollTop, clientHeight, scrollHeight } = this.list;
    this.currentPage = Math.max(0, Math.min(this.currentPage, items.length - 1));
    let threshold = clientHeight / 2;
    for (const [index, { offsetTop, offsetHeight }] of items.entries()) {
      threshold = Math.min(threshold, offsetHeight);
      const top = offsetTop - scrollTop;
      if (top < 0 || top >= threshold || index === this.currentPage) continue;
      this.currentPage = index;
      this.zuvCurrentPageChanged.emit({ current: index });
    }
    const isAtEnd = scrollTop > 0 && Math.ceil(scrollTop + clientHeight) >= scrollHeight;
    if (isAtEnd && this.requestedPage === undefined) this.currentPage = items.length - 1;
  }

  private settle() {
    this.currentPage = this.requestedPage ?? this.currentPage;
    if (!this.awaitsImages) this.requestedPage = undefined;
    this.zuvCurrentPageChanged.emit({ current: this.currentPage });
  }

  /** Stops at the ends. */
  private moveFocus(step: number) {
    const { thumbnails } = this;
    const focused = thumbnails.findIndex(thumbnail => thumbnail.matches(':focus'));
    const next = thumbnails[(focused < 0 ? this.currentPage : focused) + step];
    next?.focus();
    if (next) for (const thumbnail of thumbnails) thumbnail.tabIndex = thumbnail === next ? 0 : -1;
  }

  private resetTabIndexToSelected() {
    this.thumbnails.forEach((thumbnail, index) => (thumbnail.tabIndex = index === this.currentPage ? 0 : -1));
  }

  /** A page without a size has no height until its image has loaded: the requested page will still move down. */
  private get awaitsImages() {
    const above = this.items.slice(0, this.requestedPage ?? 0);
    return above.some(item => !item.querySelector('img')!.complete);
  }

  /**
   * Goes to the requested page, or else finds out which page the list shows now. New pages must be rendered first.
   */
  private restorePlace() {
    if (this.hasNewPages) return;
    const { requestedPage, currentPage } = this;
    if (requestedPage === undefined) {
      this.findCurrentPage();
      if (this.currentPage === currentPage) return;
    } else {
      const { offsetTop: top } = this.items[requestedPage];
      this.list.scrollTo({ top, behavior: prefersReducedMotion() ? 'auto' : 'smooth' });
    }
    this.settleSoon();
  }

  private renderThumbnail({ uri }: DocumentViewerPage, index: number) {
    const isSelected = index === this.currentPage;
    const word = viewerText('PAGE', 'Page');
    return (
      <li class="zuv-document-viewer-thumbnail">
        <figure class="zuv-document-viewer-thumbnail-fig">
          <button
            type="button"
            class={{ [THUMBNAIL]: true, 'is-selected': isSelected }}
            tabindex={isSelected ? 0 : -1}
            aria-current={isSelected ? 'page' : null}
            onClick={() => this.goToPage(index)}>
            <img class="zuv-document-viewer-thumbnail-img" src={uri} alt={`${word} ${index + 1}`} />
          </button>
          <figcaption class="zuv-document-viewer-thumbnail-caption">
            <span class="unseen">{word}&nbsp;</span>
            {index + 1}
          </figcaption>
        </figure>
      </li>
    );
  }

  private renderPage({ uri, alt, caption, width = 0, height = 0 }: DocumentViewerPage, index: number) {
    const id = `${this.elementId}_${index}`;
    const words = [
      `${viewerText('PAGE', 'Page')} ${index + 1}`,
      alt,
      caption && viewerText('EXTENDED_DESCRIPTION', 'Extended description below'),
    ];
    return (
      <li
        id={id}
        key={id}
        class={`zuv-document-viewer-display-page zuv-document-viewer-display-zoom_${this.currentZoom}`}>
        <figure role={caption ? 'group' : undefined}>
          <img
            key={`${id}_img`}
            src={uri}
            alt={words.filter(Boolean).join('. ')}
            style={width && height ? { aspectRatio: `auto ${width} / ${height}` } : {}}
            onLoad={() => this.restorePlace()}
            onError={() => this.restorePlace()}
          />
          <svg key={`${id}_svg`} class={LAYER} viewBox={`0 0 ${width} ${height}`} preserveAspectRatio="none"></svg>
          {caption && <figcaption class="unseen" innerHTML={this.safeCaptions.get(caption)}></figcaption>}
        </figure>
      </li>
    );
  }

  render() {
    const pages = this.pages ?? [];
    return (
      <Host class={{ 'zuv-document-viewer-display-fullscreen': this.isFullViewport }}>
        <zuv-drawer-container>
          <zuv-drawer
            ref={drawer => (this.sidebar = drawer!)}
            class="zuv-document-viewer-sidebar"
            position="left"
            visualState="push"
            role="toolbar"
            aria-orientation="vertical"
            aria-label={viewerText('SUMMARY', 'Document summary')}>
            <ol class="zuv-document-viewer-thumbnails" tabindex={-1} onFocusout={() => this.resetTabIndexToSelected()}>
              {pages.map((page, index) => this.renderThumbnail(page, index))}
            </ol>
          </zuv-drawer>
          <ol
            ref={list => (this.list = list!)}
            slot="base-main-content"
            class={{ 'zuv-document-viewer-display': true, 'zuv-document-viewer-display-snap': this.snap }}
            tabindex={0}
            aria-label={viewerText('CONTENT', 'Document content')}
            onScroll={() => this.followScrolling()}>
            {pages.map((page, index) => this.renderPage(page, index))}
          </ol>
        </zuv-drawer-container>
      </Host>
    );
  }
}

const layerAt = ({ target }: DragEvent) => (target as Element).closest(`.${LAYER}`);
