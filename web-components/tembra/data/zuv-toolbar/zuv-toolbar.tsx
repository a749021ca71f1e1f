import { Component, Element, Event, type EventEmitter, Host, Listen, Prop, State, Watch, h } from '@stencil/core';
import {
  createKzrLogger,
  findTarget,
  isElementNode,
  tembraConfig,
  trackComponentUsage,
  translateComponentText,
  makeUniqueId,
} from '../../utils';

export interface ToolbarButton {
  id?: string;
  /** Text of the button; without it the button shows its icon only. */
  label?: string;
  /** Name and tooltip of a button without a label. */
  tooltip?: string;
  icon?: string;
  iconOnly?: boolean;
  emphasis?: string;
  disabled?: boolean;
  /** Id of the `zuv-menu` that the button opens, in place of `clickHandler`. */
  opens?: string;
  clickHandler?: (event?: Event) => void;
  /** Each click switches the selected look. */
  selectable?: boolean;
  /** A line before the button. */
  hasDivider?: boolean;
  /** The button is always in the menu for the buttons that do not fit. */
  hidden?: boolean;
  value?: unknown;
  /** Accessible name in that menu. */
  ariaLabel?: string;
}

/** A button that has moved from the bar into the menu. */
interface OverflowedButton {
  element: HTMLElement;
  /** With the gap beside it. */
  width: number;
  data: ToolbarButton;
}

interface Menu extends HTMLElement {
  present(event: Event, target?: HTMLElement): Promise<unknown>;
}

type Side = 'left' | 'right';

/** Room for the button that opens the menu, plus a margin so that buttons don't move back and forth. */
const MENU_BUTTON_WIDTH = 44;
const OFFSET = 32;
const SELECTED = 'zuv-toolbar-btn-selected';

const logger = createKzrLogger('zuv-toolbar');
const isShown = ({ style }: HTMLElement) => style.display !== 'none';

/**
 * A bar with two sides, each with content of the page (slots "left" and "right") or a list of buttons. Buttons that do
 * not fit move into a menu.
 */
@Component({ tag: 'zuv-toolbar', styleUrl: 'zuv-toolbar.scss', scoped: true })
export class ZuvToolbar {
  private readonly overflowMenuButtonID = makeUniqueId('overflowMenuButton');
  private readonly overflowMenuID = makeUniqueId('overflowMenu');
  private hasLeftSlot = false;
  private hasRightSlot = false;
  private bar!: HTMLElement;
  private resizes?: ResizeObserver;
  private nextFrame = 0;
  private hasNewButtons = false;

  @Element() private host!: HTMLElement;

  /** The two sides always share a row, and the buttons leave room for the other side. */
  @Prop() disableWrap = false;
  @Prop() disableVerticalPadding = false;
  @Prop() leftButtons?: ToolbarButton[];
  @Prop() rightButtons?: ToolbarButton[];

  /** The leftmost first. */
  @State() overflowedButtons: OverflowedButton[] = [];
  /** The sides stand one above the other. */
  @State() toolbarDirectionColumns = false;

  /** A button is about to move into the menu because the bar has become narrower. */
  @Event() zuvItemAdded!: EventEmitter<{ element: HTMLElement }>;
  /** A button has come back from the menu. */
  @Event() zuvItemRemoved!: EventEmitter<{ element: HTMLElement }>;

  connectedCallback() {
    if (this.resizes) this.resizes.observe(this.host);
  }

  disconnectedCallback() {
    this.resizes?.disconnect();
    cancelAnimationFrame(this.nextFrame);
  }

  componentWillLoad() {
    this.hasLeftSlot = this.host.querySelector('[slot="left"]') !== null;
    this.hasRightSlot = this.host.querySelector('[slot="right"]') !== null;
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
    this.calculateWidthOnLoad();
    this.resizes = new ResizeObserver(() => this.calculateWidthOnResize());
    this.resizes.observe(this.host);
  }

  @Watch('leftButtons')
  @Watch('rightButtons')
  protected startAgain() {
    // Before the first render, there is nothing to start again.
    if (!this.resizes) return;
    for (const { element } of this.overflowedButtons) element.style.display = '';
    for (const divider of this.dividers) divider.style.display = '';
    this.overflowedButtons = [];
    this.hasNewButtons = true;
  }

  async componentDidRender() {
    if (!this.hasNewButtons || !this.resizes) return;
    this.hasNewButtons = false;
    await Promise.all(this.shownButtons.map(button => button.componentOnReady()));
    this.calculateWidthOnLoad();
  }

  // What moves

  /** The side whose buttons move into the menu. */
  private get overflowingSide(): Side | undefined {
    return this.leftButtons ? 'left' : this.rightButtons ? 'right' : undefined;
  }

  private get overflowingData(): ToolbarButton[] {
    return this.leftButtons ?? this.rightButtons ?? [];
  }

  private get hiddenData(): ToolbarButton[] {
    return this.overflowingData.filter(({ hidden }) => hidden);
  }

  private get hasOverflowMenu() {
    return this.overflowedButtons.length > 0 || this.hiddenData.length > 0;
  }

  private sideElement(side: Side | undefined): HTMLElement | null {
    return side ? this.bar.querySelector(`:scope > .zuv-toolbar-slot-${side}`) : null;
  }

  private get buttons(): HTMLZuvButtonElement[] {
    return Array.from(this.sideElement(this.overflowingSide)?.querySelectorAll('zuv-button.zuv-toolbar-button') ?? []);
  }

  private get shownButtons() {
    return this.buttons.filter(isShown);
  }

  private get dividers(): HTMLElement[] {
    return Array.from(this.sideElement(this.overflowingSide)?.querySelectorAll('zuv-divider') ?? []);
  }

  /** The line that belongs to a button stands right before it. */
  private dividerOf(button: HTMLElement): HTMLElement | null {
    const before = button.previousElementSibling;
    return before?.localName === 'zuv-divider' ? (before as HTMLElement) : null;
  }

  private get room() {
    const other = this.sideElement(this.overflowingSide === 'left' ? 'right' : 'left');
    const taken = this.disableWrap && other ? other.offsetWidth : 0;
    return this.bar.clientWidth - MENU_BUTTON_WIDTH - OFFSET - taken;
  }

  private get gap() {
    const group = this.buttons[0]?.parentElement;
    return (group && parseFloat(getComputedStyle(group).columnGap)) || 0;
  }

  private widthOf(element: HTMLElement) {
    return element.clientWidth + this.gap;
  }

  private get usedWidth() {
    return [...this.shownButtons, ...this.dividers.filter(isShown)].reduce((sum, item) => sum + this.widthOf(item), 0);
  }

  // Moving

  /** Moves everything that doesn't fit into the menu at once. */
  private calculateWidthOnLoad() {
    while (this.usedWidth > this.room && this.hideLastButton());
    this.switchColumns();
  }

  /** One button at a time, a frame each, until nothing moves. */
  private calculateWidthOnResize() {
    cancelAnimationFrame(this.nextFrame);
    const hasMoved = this.overflowingSide !== undefined && this.moveOneButton();
    this.switchColumns();
    if (hasMoved) this.nextFrame = requestAnimationFrame(() => this.calculateWidthOnResize());
  }

  private moveOneButton(): boolean {
    const { room, usedWidth } = this;
    if (usedWidth > room) {
      const element = this.shownButtons.at(-1);
      if (element) this.zuvItemAdded.emit({ element });
      return this.hideLastButton();
    }
    const [first, ...others] = this.overflowedButtons;
    if (!first || usedWidth + first.width >= room) return false;
    this.overflowedButtons = others;
    first.element.style.display = '';
    this.dividerOf(first.element)?.style.removeProperty('display');
    this.zuvItemRemoved.emit({ element: first.element });
    return true;
  }

  private hideLastButton(): boolean {
    const { buttons } = this;
    const element = buttons.filter(isShown).at(-1);
    if (!element) return false;
    const data = this.overflowingData.filter(({ hidden }) => !hidden)[buttons.indexOf(element)]!;
    const divider = this.dividerOf(element);
    const width = this.widthOf(element) + (divider ? this.widthOf(divider) : 0);
    if (divider) divider.style.display = 'none';
    element.style.display = 'none';
    this.overflowedButtons = [{ element, width, data }, ...this.overflowedButtons];
    return true;
  }

  /** Two sides that do not fit into a row get one each. */
  private switchColumns() {
    const [left, right] = [this.sideElement('left'), this.sideElement('right')];
    if (this.disableWrap || !left || !right) {
      this.toolbarDirectionColumns = false;
      return;
    }
    const { paddingLeft, paddingRight } = getComputedStyle(this.bar);
    const room = this.bar.clientWidth - parseFloat(paddingLeft) - parseFloat(paddingRight);
    this.toolbarDirectionColumns = room > 0 && contentWidth(left) + contentWidth(right) > room + 1;
  }

  // Using the buttons

  private press(button: ToolbarButton, event: MouseEvent) {
    button.clickHandler?.();
    if (button.selectable) (event.currentTarget as HTMLElement).classList.toggle(SELECTED);
  }

  private presentMenu(id: string, event: Event, target?: HTMLElement) {
    const root = this.host.getRootNode() as Document | ShadowRoot;
    void findTarget<Menu>(root, `#${CSS.escape(id)}`)?.present(event, target);
  }

  /** The button whose menu is open looks selected. */
  @Listen('zuvMenuPresented', { target: 'document' })
  protected handleMenuPresented() {
    const popover = document.querySelector<HTMLElement & { targetSource?: unknown }>('zuv-interactive-popover');
    const source = popover?.targetSource;
    if (!popover || !isElementNode(source) || !this.host.contains(source)) return;
    const button = source.closest('zuv-button') ?? source;
    button.classList.add(SELECTED);
    popover.addEventListener('zuvPopoverWillDismiss', () => button.classList.remove(SELECTED), { once: true });
  }

  // Rendering

  private renderButton(button: ToolbarButton) {
    const { disabled, emphasis, icon, label, opens, tooltip } = button;
    if (!label && !tooltip) {
      logger.warn(
        'Toolbar Icon Button does not have a tooltip\n' +
          "Make sure to add the tooltip key to the toolbarButton\n\nFor example:\ntooltip: 'Add item'",
      );
    }
    return (
      <zuv-button
        class="zuv-toolbar-button"
        inToolbar
        id={button.id ?? (label ? undefined : makeUniqueId('button-key'))}
        emphasis={emphasis}
        disabled={disabled}
        aria-label={label || tooltip}
        aria-expanded={opens ? 'false' : undefined}
        {...(label ? {} : { size: 'medium', iconOnly: button.iconOnly, tooltipText: tooltip })}
        onClick={opens ? undefined : event => this.press(button, event)}
        onZuvMenuTrigger={
          opens
            ? event => this.presentMenu(opens, event, label ? undefined : (event.currentTarget as HTMLElement))
            : undefined
        }>
        {icon && <zuv-icon slot="parent-icon" name={icon}></zuv-icon>}
        {label && <span class="zuv-toolbar-button-label">{label}</span>}
        {opens && <zuv-icon slot="child-icon" name="menu-caret-down"></zuv-icon>}
      </zuv-button>
    );
  }

  private renderMenuItem(button: ToolbarButton, hasDivider: boolean) {
    const { ariaLabel, clickHandler, disabled, icon, id, label, opens, tooltip, value } = button;
    return (
      <zuv-menu-item
        aria-label={ariaLabel}
        icon={icon}
        id={id}
        value={value}
        opens={opens}
        disabled={disabled}
        clickHandler={clickHandler}
        hasDivider={hasDivider}>
        {label || tooltip}
      </zuv-menu-item>
    );
  }

  private renderOverflowMenu() {
    const translate = tembraConfig.get('_t');
    const label = translateComponentText(translate, 'TOOLBAR.TOOLTIP_TEXT.message', 'More');
    const menuLabel = translateComponentText(translate, 'TOOLBAR.MENU_ARIALABEL.message', 'Toolbar menu');
    return [
      <zuv-button
        key="overflow-button"
        class={{ 'zuv-toolbar-overflow-menu': true, 'zuv-toolbar-overflow-menu-visible': this.hasOverflowMenu }}
        inToolbar
        id={this.overflowMenuButtonID}
        emphasis="low"
        tooltipText={label}
        aria-label={label}
        onZuvMenuTrigger={event => this.presentMenu(this.overflowMenuID, event)}>
        <zuv-icon slot="parent-icon" name="menu-overflow"></zuv-icon>
      </zuv-button>,
      <zuv-menu key="overflow-menu" popoverLabel={menuLabel} id={this.overflowMenuID}>
        {this.overflowedButtons.map(({ data }, index) => this.renderMenuItem(data, !!data.hasDivider && index > 0))}
        {this.hiddenData.map(data => this.renderMenuItem(data, false))}
      </zuv-menu>,
    ];
  }

  private renderSide(side: Side) {
    const buttons = side === 'left' ? this.leftButtons : this.rightButtons;
    const hasSlot = side === 'left' ? this.hasLeftSlot : this.hasRightSlot;
    if (!hasSlot && !buttons) return null;
    return (
      <div key={side} class={`zuv-toolbar-slot-${side}`}>
        {hasSlot ? (
          <slot name={side}></slot>
        ) : (
          <zuv-button-group noMargin class="zuv-responsive-toolbar-button-group">
            {buttons!
              .filter(({ hidden }) => !hidden)
              .map(button => [
                button.hasDivider && <zuv-divider direction="vertical" hasMargin={false}></zuv-divider>,
                this.renderButton(button),
              ])}
            {side === this.overflowingSide && this.renderOverflowMenu()}
          </zuv-button-group>
        )}
      </div>
    );
  }

  render() {
    const { hasLeftSlot, hasRightSlot, leftButtons, rightButtons } = this;
    const isRightFirst = !leftButtons && (!!rightButtons || (hasRightSlot && !hasLeftSlot));
    return (
      <Host>
        <div
          ref={bar => (this.bar = bar!)}
          class={{
            'zuv-toolbar-wrapper': true,
            'zuv-toolbar-wrapper-vertical-unpadded': this.disableVerticalPadding,
            'zuv-toolbar-display-column': this.toolbarDirectionColumns,
            [`zuv-toolbar-slot-${isRightFirst ? 'right' : 'left'}-priority`]: true,
          }}>
          {this.renderSide('left')}
          {this.renderSide('right')}
        </div>
      </Host>
    );
  }
}

/** The width that a side's content takes, however wide the side itself is. */
function contentWidth(side: HTMLElement): number {
  const items = Array.from(side.querySelectorAll<HTMLElement>(':scope > *, :scope > zuv-button-group > *'));
  const boxes = items.filter(item => item.localName !== 'zuv-button-group').map(item => item.getBoundingClientRect());
  const shown = boxes.filter(({ width }) => width > 0);
  if (!shown.length) return 0;
  return Math.max(...shown.map(({ right }) => right)) - Math.min(...shown.map(({ left }) => left));
}
