import { Component, Element, Host, Listen, Prop, State, Watch, h } from '@stencil/core';
import { trackComponentUsage } from '../../utils';

type Row = HTMLZuvListItemElement;

/**
 * Rows below each other, with `zuv-list-section` headings between groups of them.
 *
 * With the role "list", screen readers tell how many rows there are. Headings between them then don't belong there.
 */
// A shadow root, for its native slot: Stencil's own relocation of slotted nodes walks the whole list once for each row.
@Component({ tag: 'zuv-list', styleUrl: 'zuv-list.scss', shadow: true })
export class ZuvList {
  /** With `rovingTabindex`: the row's button that is the tab stop. */
  private current?: HTMLElement;
  private hasBeenUsed = false;
  private readonly changes = new MutationObserver(() => this.keepTabStop());

  @Element() private host!: HTMLElement;

  /** Up to this window width in pixels, the texts of an inline list are below each other after all. */
  @Prop() breakpoint?: number;
  /** The texts of each row stand side by side. */
  @Prop() isInline = false;
  @Prop() noTopPadding = false;
  @Prop() noBottomPadding = false;
  /** On narrow screens the list keeps to its parent's width instead of reaching the screen's edges. */
  @Prop() noNegativeMargin = false;
  /** The list is one stop for Tab, and the arrow keys lead from row to row. Set it from the start. */
  @Prop() rovingTabindex = false;

  @State() private isMobile = false;

  connectedCallback() {
    this.handleResize();
    if (this.rovingTabindex) {
      this.changes.observe(this.host, { childList: true, subtree: true, attributeFilter: ['disabled'] });
    }
  }

  disconnectedCallback() {
    this.changes.disconnect();
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  @Watch('breakpoint')
  @Listen('resize', { target: 'window', passive: true })
  protected handleResize() {
    this.isMobile = this.breakpoint !== undefined && window.innerWidth <= this.breakpoint;
  }

  @Watch('isInline')
  @Watch('isMobile')
  protected alignRows() {
    for (const row of this.rows) void row.updateInline(this.isInline && !this.isMobile);
  }

  /** Before the row is drawn, so that its texts don't jump. */
  @Listen('zuvListItemwillLoad')
  protected handleItemWillLoaded({ target }: CustomEvent<void>) {
    if (this.isInline) (target as Row).isInline = !this.isMobile;
  }

  @Listen('zuvListItemLoaded')
  protected handleItemLoaded() {
    if (this.rovingTabindex && !this.hasBeenUsed) this.moveTabStop(this.buttons[0]);
  }

  @Listen('focusin')
  protected followFocus({ target }: FocusEvent) {
    const button = this.buttons.find(candidate => candidate === target);
    if (!this.rovingTabindex || !button) return;
    this.hasBeenUsed = true;
    this.moveTabStop(button);
  }

  @Listen('keydown')
  protected moveFocus(event: KeyboardEvent) {
    if (!this.rovingTabindex || event.ctrlKey || event.metaKey || event.altKey) return;
    const { buttons } = this;
    const index = buttons.findIndex(button => button === event.target);
    const goals: Record<string, number> = {
      ArrowDown: index + 1,
      ArrowUp: index - 1,
      Home: 0,
      End: buttons.length - 1,
    };
    if (index < 0 || !(event.key in goals)) return;
    event.preventDefault();
    buttons[goals[event.key]]?.focus();
  }

  private get rows(): Row[] {
    return Array.from(this.host.querySelectorAll('zuv-list-item'));
  }

  private get buttons(): HTMLElement[] {
    return Array.from(this.host.querySelectorAll('zuv-list-item > .pressable:not([aria-disabled])'));
  }

  /** Moves the tab stop to the first row if its own row is gone or disabled. */
  private keepTabStop() {
    const { buttons } = this;
    if (!this.current || !buttons.includes(this.current)) this.moveTabStop(buttons[0]);
  }

  private moveTabStop(button: HTMLElement | undefined) {
    if (this.current) this.current.tabIndex = -1;
    this.current = button;
    if (button) button.tabIndex = 0;
  }

  render() {
    return (
      <Host>
        <div
          class={{
            'zuv-list-container': true,
            'no-top-padding': this.noTopPadding,
            'no-bottom-padding': this.noBottomPadding,
            'zuv-no-negative-margin': this.noNegativeMargin,
          }}>
          <slot></slot>
        </div>
      </Host>
    );
  }
}
