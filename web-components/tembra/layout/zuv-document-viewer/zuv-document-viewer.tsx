/*
 * Shows a toolbar above a display element and translates between the two. Commands go down as
 * method calls on the display, which does the scrolling, the zooming and the placing of elements.
 * The current page comes back only through the display's zuvCurrentPageChanged event, so
 * navigation asks for a page and the toolbar follows the answer. Page numbers in the public
 * methods count from 1, while currentPage and the display count from 0.
 */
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
import type { ToolbarButton } from '../../data/zuv-toolbar/zuv-toolbar';
import { closeLayer, moveFocusInto, openLayer } from '../../overlays/manager';
import { makeUniqueId, trackComponentUsage } from '../../utils';
import { type DocumentViewerPage, viewerText } from '../zuv-document-viewer-display/page-records';

/**
 * Must rise, because zoomIn moves one position on, and must contain 100, because the starting
 * level is looked up by that value. Hosts pass positions to updateZoom, so inserting a level
 * shifts the meaning of those after it.
 */
const ZOOM_LEVELS = [50, 75, 100, 125, 175, 200];
const HIDDEN_TOUCH = 'zuv-document-viewer-hidden-touch';

/** A document's pages under a toolbar. The host prints, downloads and sends it: the viewer only asks. */
@Component({ tag: 'zuv-document-viewer', styleUrl: 'zuv-document-viewer.scss', scoped: true })
export class ZuvDocumentViewer {
  @Element() private host!: HTMLElement;

  /**
   * A change needs a new array: Stencil compares the reference, so pushing into the old array
   * renders nothing.
   */
  @Prop() pages: DocumentViewerPage[] = [];
  /** The tops of the pages snap while scrolling. */
  @Prop() snap = false;
  @Prop() removePrint = false;
  @Prop() removeDownload = false;
  @Prop() removeSend = false;

  @State() private isFullViewport = false;
  /**
   * Counts from 0 and is written only by updateCurrentPage.
   */
  @State() private currentPage = 0;
  /**
   * A position in ZOOM_LEVELS, not a percentage: it starts at 2.
   */
  @State() private currentZoomLevel = ZOOM_LEVELS.indexOf(100);
  @State() private sidebarOpened = false;
  /**
   * Kept as state and rebuilt only when one of the remove properties changes, so other renders
   * pass the same array to the toolbar.
   */
  @State() private rightButtons: ToolbarButton[] = [];

  @Event() zuvPrintButtonClicked!: EventEmitter<void>;
  @Event() zuvDownloadButtonClicked!: EventEmitter<void>;
  @Event() zuvSendButtonClicked!: EventEmitter<void>;

  /**
   * Starts the ids of the toolbar's parts. Tooltips find their button by id, so two viewers in one
   * document need different ones.
   */
  private readonly elementId = makeUniqueId('toolbar');
  /**
   * Filled by the ref in render, so the methods that use it need a rendered viewer.
   */
  private display!: HTMLZuvDocumentViewerDisplayElement;
  private pageField!: HTMLZuvInputElement;

  componentWillLoad() {
    // Stencil does not run watchers for the initial property values, so the first list is built
    // here.
    this.chooseButtons();
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  disconnectedCallback() {
    // A viewer that is removed while it covers the window would otherwise leave its layer open.
    this.leaveFullscreen();
  }

  /** Takes a page's number, from 1. */
  @Method()
  async goToPage(pageNumber: number): Promise<void> {
    // Numbers such as 0, 1.5 or one beyond the last page are ignored without an error.
    if (!this.hasPage(pageNumber)) return;
    // New pages may not have been passed on by a render yet.
    this.display.pages = this.pages;
    await this.display.goToPage(pageNumber - 1);
  }

  @Method()
  async prevPage(): Promise<void> {
    // The index from 0 equals the previous page's number from 1: on page 3 it is 2. On the first
    // page it is 0, which goToPage ignores.
    await this.goToPage(this.currentPage);
  }

  @Method()
  async nextPage(): Promise<void> {
    // One step turns the index into a number, the other moves on: on page 3 the index 2 gives 4.
    // On the last page goToPage ignores the result.
    await this.goToPage(this.currentPage + 2);
  }

  @Method()
  async toggleSidebar(): Promise<void> {
    const button = this.host.querySelector<HTMLZuvButtonElement>(`[id="${this.elementId}_sidebar"]`);
    // Flipped before the wait, so that quick calls each start from the result of the one before.
    this.sidebarOpened = !this.sidebarOpened;
    await this.display.toggleSidebar();
    // Set on the element itself, since render passes only aria-expanded to this button. The state
    // is read again after the wait: a call that a later one has overtaken writes the newest state,
    // not its own.
    if (button) button.selected = this.sidebarOpened;
  }

  /** Takes the index of a level: 0 is 50 %, 2 is 100 %, 5 is 200 %. */
  @Method()
  async updateZoom(levelIndex: number): Promise<void> {
    // This check also stops the zoom at both ends: zoomOut at 0 asks for -1 and zoomIn at 5 asks
    // for 6, and neither exists. NaN finds no level either.
    if (ZOOM_LEVELS[levelIndex] === undefined || levelIndex === this.currentZoomLevel) return;
    await this.display.changeZoom(levelIndex);
    // Follows the display: if changeZoom fails, the toolbar keeps the old level.
    this.currentZoomLevel = levelIndex;
  }

  @Method()
  async zoomOut(): Promise<void> {
    await this.updateZoom(this.currentZoomLevel - 1);
  }

  @Method()
  async zoomIn(): Promise<void> {
    await this.updateZoom(this.currentZoomLevel + 1);
  }

  /** The viewer covers the window, or returns to its place. Escape and Back also return it. */
  @Method()
  async toggleFullscreen(): Promise<void> {
    if (this.isFullViewport) return this.leaveFullscreen();
    this.isFullViewport = true;
    // The overlay manager gets the way back as a callback, so that it can end full screen without
    // a call to toggleFullscreen.
    openLayer(this.host, () => this.leaveFullscreen());
    moveFocusInto(this.host, this.host, { trap: true, first: false });
  }

  private leaveFullscreen() {
    // The toggle, the layer's callback and the removal of the viewer all lead here, so a repeated
    // call must do nothing. The state changes before closeLayer for the same reason: a call that
    // came back through the callback would end at this check.
    if (!this.isFullViewport) return;
    this.isFullViewport = false;
    closeLayer(this.host);
  }

  /** The page's number counts from 1. Position and size are in layer units; without a size the element spans the page. */
  @Method()
  async addElementToPage(
    el: Element,
    pageNumber = 1,
    x = 0,
    y = 0,
    width?: number | string,
    height?: number | string,
  ): Promise<void> {
    if (!this.hasPage(pageNumber)) return;
    // As in goToPage, the display needs the new pages before it gets an index into them, for
    // example when the host has just added page 4 and places an element there.
    this.display.pages = this.pages;
    await this.display.addElementToPage(el, pageNumber - 1, x, y, width, height);
  }

  @Method()
  async removeElement(el: Element): Promise<void> {
    await this.display.removeElement(el);
  }

  @Method()
  async printDocument(): Promise<void> {
    // The toolbar button calls this method too, so the host gets the same event for a click and
    // for a call.
    this.zuvPrintButtonClicked.emit();
  }

  @Method()
  async downloadDocument(): Promise<void> {
    this.zuvDownloadButtonClicked.emit();
  }

  @Method()
  async sendDocument(): Promise<void> {
    this.zuvSendButtonClicked.emit();
  }

  /**
   * The display also reports pages that the user reaches by scrolling, so the field and the
   * buttons stay in step with the list.
   */
  @Listen('zuvCurrentPageChanged')
  protected updateCurrentPage({ detail }: CustomEvent<{ current: number }>) {
    this.currentPage = detail.current;
  }

  @Watch('removePrint')
  @Watch('removeDownload')
  @Watch('removeSend')
  protected chooseButtons() {
    const button = (icon: string, tooltip: string, clickHandler: () => unknown): ToolbarButton => ({
      icon,
      tooltip,
      clickHandler,
      iconOnly: true,
      emphasis: 'low',
    });
    // A removed action leaves false in its place, which the filter drops: with removePrint the
    // list is full screen, download, send. The labels are looked up when the list is built, not in
    // each render.
    this.rightButtons = [
      {
        ...button('fullscreen', viewerText('FULL_SCREEN_LABEL', 'Full screen'), () => this.toggleFullscreen()),
        id: `${this.elementId}-fullscreen-button`,
      },
      !this.removePrint && button('print', viewerText('PRINT_LABEL', 'Print'), () => this.printDocument()),
      !this.removeDownload &&
        button('download', viewerText('DOWNLOAD_LABEL', 'Download'), () => this.downloadDocument()),
      !this.removeSend && button('send', viewerText('SEND_LABEL', 'Send'), () => this.sendDocument()),
    ].filter(shown => shown !== false);
  }

  private get pageCount(): number {
    // Without pages, also when the host sets null, the count is 0 and hasPage refuses every
    // number.
    return this.pages?.length ?? 0;
  }

  private hasPage(pageNumber: number): boolean {
    return Number.isInteger(pageNumber) && pageNumber >= 1 && pageNumber <= this.pageCount;
  }

  /** Only Enter and leaving the field commit it: on the way to 12 the user types 1. */
  private handlePageChange(event: KeyboardEvent | FocusEvent) {
    // Serves two events: leaving the field has no key and passes, while a released key passes only
    // if it is Enter.
    if ('key' in event && event.key !== 'Enter') return;
    const pageNumber = Number(this.pageField.value);
    // Written straight into the field, because currentPage has not changed and no render would
    // replace the refused number. The second branch skips the current page, so leaving the field
    // after Enter does not scroll again once the display has reported the page.
    if (!this.hasPage(pageNumber)) this.pageField.value = String(this.currentPage + 1);
    else if (pageNumber !== this.currentPage + 1) void this.goToPage(pageNumber);
  }

  /**
   * The button has no visible text, so the same text serves as its accessible name and as its
   * tooltip. The attributes in state come last and win over those above them.
   */
  private renderButton(ending: string, icon: string, text: string, press: () => unknown, state: object) {
    const id = this.elementId + ending;
    return [
      <zuv-button
        id={id}
        inToolbar
        iconOnly
        emphasis="low"
        size="medium"
        parentIcon={icon}
        aria-label={text}
        onClick={press}
        {...state}></zuv-button>,
      <zuv-tooltip for={id} text={text}></zuv-tooltip>,
    ];
  }

  private renderGroup(...buttons: unknown[]) {
    return (
      <zuv-button-group class={HIDDEN_TOUCH} noMargin noWrap forIcons>
        {buttons}
      </zuv-button-group>
    );
  }

  private renderDivider() {
    return <zuv-divider class={HIDDEN_TOUCH} direction="vertical" hasMargin={false}></zuv-divider>;
  }

  private renderPaging() {
    // With three pages, the next button is disabled at index 2. Without pages both are disabled,
    // because 0 >= -1 holds. The --digits variable carries the number of digits in the page count,
    // at least 2: 300 pages give 3.
    const { currentPage, pageCount } = this;
    return [
      this.renderGroup(
        this.renderButton(
          '_prev_page',
          'go-up',
          viewerText('PREV_PAGE_LABEL', 'Previous page'),
          () => this.prevPage(),
          { disabled: currentPage === 0 },
        ),
        this.renderButton('_next_page', 'go-down', viewerText('NEXT_PAGE_LABEL', 'Next page'), () => this.nextPage(), {
          disabled: currentPage >= pageCount - 1,
        }),
      ),
      <zuv-input-container
        class="zuv-document-viewer-page-selector"
        style={{ '--digits': String(Math.max(String(pageCount).length, 2)) }}
        size="extra-small"
        height="small"
        noBottomMargin>
        <zuv-icon slot="start" name="document"></zuv-icon>
        <zuv-input
          ref={field => (this.pageField = field!)}
          id={`${this.elementId}_focused_page_number`}
          type="number"
          smallFont
          min="1"
          max={String(pageCount)}
          value={String(currentPage + 1)}
          aria-label={viewerText('FOCUSED_PAGE_NUMBER_LABEL', 'Focused page number')}
          onFocusout={event => this.handlePageChange(event)}
          onKeyUp={event => this.handlePageChange(event)}></zuv-input>
      </zuv-input-container>,
      <div class="zuv-document-viewer-total">
        <span class="zuv-document-viewer-total-text">{viewerText('OF', 'of')}&nbsp;</span>
        <span class="zuv-document-viewer-total-text">{pageCount}</span>
      </div>,
    ];
  }

  private renderZoom() {
    // The options carry positions as values, not percentages: choosing 175% hands 4 to updateZoom.
    const level = this.currentZoomLevel;
    const label = viewerText('ZOOM_LEVEL_LABEL', 'Zoom level');
    return [
      this.renderGroup(
        this.renderButton('_zoom_out', 'remove', viewerText('ZOOM_OUT_LABEL', 'Zoom out'), () => this.zoomOut(), {
          disabled: level === 0,
        }),
        this.renderButton('_zoom_in', 'add', viewerText('ZOOM_IN_LABEL', 'Zoom in'), () => this.zoomIn(), {
          disabled: level === ZOOM_LEVELS.length - 1,
        }),
      ),
      <zuv-input-container class={`zoom-selector ${HIDDEN_TOUCH}`} size="extra-small" height="small" noBottomMargin>
        <zuv-icon slot="start" name="zoom-in"></zuv-icon>
        <zuv-select
          id={`${this.elementId}_zoom_level`}
          smallFont
          selectState="secondary"
          aria-label={label}
          header={label}
          value={level}
          onZuvChange={({ detail }) => this.updateZoom(parseInt(String(detail.value), 10))}>
          {ZOOM_LEVELS.map((percent, index) => (
            <zuv-select-option value={index} label={`${percent}%`} selected={index === level}></zuv-select-option>
          ))}
        </zuv-select>
      </zuv-input-container>,
    ];
  }

  render() {
    // The display gets the pages with each render; only goToPage and addElementToPage hand them
    // over earlier, because they cannot wait for it.
    return (
      <Host class={{ 'zuv-document-viewer-fullscreen': this.isFullViewport }}>
        <div class="zuv-document-viewer-toolbar">
          <zuv-toolbar disableWrap disableVerticalPadding rightButtons={this.rightButtons}>
            <div slot="left" class="zuv-document-viewer-toolbar-leftbuttons">
              {this.renderGroup(
                this.renderButton(
                  '_sidebar',
                  'sidebar-pageview',
                  viewerText('SIDEBAR_LABEL', 'Toggle sidebar'),
                  () => this.toggleSidebar(),
                  { 'aria-expanded': String(this.sidebarOpened) },
                ),
              )}
              {this.renderDivider()}
              {this.renderPaging()}
              {this.renderDivider()}
              {this.renderZoom()}
            </div>
          </zuv-toolbar>
        </div>
        <div class="zuv-document-viewer-content">
          <zuv-document-viewer-display
            ref={display => (this.display = display!)}
            pages={this.pages}
            zoomLevels={ZOOM_LEVELS}
            snap={this.snap}
            isFullViewport={this.isFullViewport}></zuv-document-viewer-display>
        </div>
      </Host>
    );
  }
}
