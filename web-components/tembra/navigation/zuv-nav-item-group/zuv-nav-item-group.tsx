import { Component, Element, Host, Listen, Method, Prop, State, Watch, forceUpdate, h } from '@stencil/core';
import { KeyCode, assertHTMLElement, getPlainAttributes, hasMethod, isTag, trackComponentUsage } from '../../utils';

const ITEM = 'zuv-nav-item';
const GROUP = 'zuv-nav-item-group';
const ARROWS = [KeyCode.LEFT, KeyCode.UP, KeyCode.RIGHT, KeyCode.DOWN];
/** The level of a group by that of the group around it. */
const LEVELS: Record<string, string> = { root: 'L1', L1: 'L2', L2: 'L2' };
/** The entries of a group that has just been opened take the focus only once they are visible. */
const OPENING_TIME = 100;

/** A heading that opens and closes the entries and groups inside; the outermost group has no heading. */
@Component({ tag: 'zuv-nav-item-group', styleUrl: 'zuv-nav-item-group.scss', scoped: true })
export class ZuvNavItemGroup {
  private navItemRef?: HTMLZuvNavItemElement;
  private content!: HTMLElement;
  private currentLevel = 'root';
  private _dark = false;
  /** The focus moves to the first entry once the group is open. */
  private isEntering = false;
  private enterTimer?: ReturnType<typeof setTimeout>;

  @Element() private host!: HTMLElement;

  @Prop() header = '';
  /** Rich text in place of `header`. */
  @Prop() htmlHeader = '';
  /** "root" for the outermost group, "L1" and "L2" for those inside; by default it depends on the groups around. */
  @Prop() level?: string;
  /** A line above the entries of the outermost group. */
  @Prop() hasDivider?: boolean;
  /** Tab goes to the heading. */
  @Prop() focusable = false;
  /** Clearing the selection leaves the group open. */
  @Prop() maintainOpen = false;
  /** All groups of the navigation start open. */
  @Prop() expandAll = false;
  /** The group starts open. */
  @Prop() initialExpand = false;
  /** The look for dark surfaces; without it the group takes that of its surroundings. */
  @Prop() isDark?: boolean;
  @Prop() compactMode = false;
  /** The heading's badge. */
  @Prop({ reflect: true }) badgeValue?: string;
  @Prop({ reflect: true }) hasBadge = false;
  /** Attributes for the heading. */
  @Prop() htmlAttributes: Record<string, unknown> = {};

  @State() expand = false;

  componentWillLoad() {
    this.findLevel();
    this.expand = this.isRoot || this.initialExpand || this.expandAll || this.holdsSelected;
  }

  componentWillRender() {
    this.findLevel();
    this.findIsDark();
  }

  componentDidRender() {
    if (!this.isEntering) return;
    this.isEntering = false;
    clearTimeout(this.enterTimer);
    this.enterTimer = setTimeout(() => this.handOn(this.navItemRef!, this.firstEntry), OPENING_TIME);
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
    if (this.isOutermost) this.ensureTabStop();
  }

  disconnectedCallback() {
    clearTimeout(this.enterTimer);
  }

  @Watch('expandAll')
  protected followExpandAll(open: boolean) {
    void this.expandOrCollapse(open);
  }

  private get isRoot() {
    return this.currentLevel === 'root';
  }

  private get isOutermost() {
    return !this.host.parentElement?.closest(GROUP);
  }

  private get items() {
    return Array.from(this.host.querySelectorAll<HTMLZuvNavItemElement>(ITEM));
  }

  private get groups() {
    return Array.from(this.host.querySelectorAll<HTMLZuvNavItemGroupElement>(GROUP));
  }

  /** Headings don't count: they are only marked because the selected entry is in their group. */
  private get holdsSelected() {
    return this.items.some(item => item.selected && !item.accordion);
  }

  private findLevel() {
    const outer = this.host.parentElement?.closest(`${GROUP}[data-level]`)?.getAttribute('data-level');
    const own = outer ? LEVELS[outer] : this.header || this.htmlHeader ? 'L1' : 'root';
    this.currentLevel = this.level || own || 'L2';
  }

  private findIsDark() {
    const parent = this.host.parentElement;
    if (this.isDark !== undefined) this._dark = this.isDark;
    else if (parent?.hasAttribute('data-dark')) this._dark = parent.getAttribute('data-dark') === 'true';
    else if (this.isRoot && parent?.closest('zuv-side-nav[dark]')) this._dark = true;
  }

  /** Renders the elements again that take their look from the group. */
  @Watch('isDark')
  protected async passLookOn() {
    await Promise.resolve();
    for (const element of [...this.groups, ...this.items]) forceUpdate(element);
  }

  // Open and closed

  /** Opens or closes the group and all groups inside. Groups around the selected entry stay open. */
  @Method()
  async expandOrCollapse(open: boolean, passTabStop = true): Promise<void> {
    if (!this.isRoot) this.expand = open || this.holdsSelected;
    const passes = passTabStop && !this.takeTabStop(!this.expand);
    for (const group of this.groups) void group.expandOrCollapse(open, passes);
  }

  /** Clears the selection and closes the group, and all groups inside. */
  @Method()
  async deselect(): Promise<void> {
    for (const item of this.items) item.selected = false;
    if (!this.maintainOpen) await this.setExpand(false);
    for (const group of this.groups) void group.deselect();
  }

  @Method()
  async setExpand(open: boolean): Promise<void> {
    if (this.isRoot) return;
    this.expand = open;
    if (!open) this.takeTabStop(true);
  }

  /** Moves the focus to the heading, or in the outermost group to the entry that Tab goes to. */
  @Method()
  async setFocus(): Promise<void> {
    const first = this.items.find(item => item.focusable) ?? this.firstEntry;
    (this.navItemRef ?? first)?.focus();
  }

  /**
   * Lets Tab go to the heading when it went to an entry of a group inside or, if asked, to any entry below the heading.
   * True when it did.
   */
  private takeTabStop(fromOwnEntries: boolean): boolean {
    const heading = this.navItemRef;
    const stop = this.items.find(item => item !== heading && item.focusable);
    if (!heading || !stop || (!fromOwnEntries && stop.closest(GROUP) === this.host)) return false;
    stop.focusable = false;
    heading.focusable = true;
    return true;
  }

  private ensureTabStop() {
    // These choose the tab stop themselves.
    if (this.host.closest('zuv-nav-drawer, zuv-nav-menu') || this.items.some(item => item.focusable)) return;
    const [first] = this.items;
    if (first) first.focusable = true;
  }

  // What the entries report

  @Listen('zuvNavItemChange')
  protected itemSelectedHandler({ target }: Event) {
    if (!this.isOutermost) return;
    for (const item of this.items) if (item !== target && !item.groupItem) item.selected = false;
  }

  @Listen('zuvNavAccordionExpanded')
  protected handleItemNavExpanded(event: CustomEvent<boolean>) {
    if (event.target === this.navItemRef) void this.setExpand(event.detail);
  }

  @Listen('focus')
  protected handleFocus() {
    void this.setFocus();
  }

  /** Tab goes back to the entry that had the focus last. */
  @Listen('focusin')
  protected keepOneTabStop({ target }: FocusEvent) {
    if (!this.isOutermost || !isTag(target as Element, ITEM)) return;
    for (const item of this.items) if (item !== target) item.focusable = false;
  }

  // Arrow keys

  @Listen('keydown')
  protected handleKeys(event: KeyboardEvent) {
    if (!ARROWS.includes(event.keyCode)) return;
    event.preventDefault();
    const { target } = event;
    assertHTMLElement(target);
    // The outer groups receive the key too: only the entry's own group handles it.
    if (!isTag(target, ITEM) || target.closest(GROUP) !== this.host) return;
    const item = target as HTMLZuvNavItemElement;
    if (event.keyCode === KeyCode.UP) this.verticalKeyFocus(item, -1);
    else if (event.keyCode === KeyCode.DOWN) this.verticalKeyFocus(item, 1);
    else if (event.keyCode === KeyCode.RIGHT) this.enter(item);
    else this.leave(item);
  }

  /** Moves the focus to the next entry of the level, wrapping around at the ends. */
  private verticalKeyFocus(item: HTMLZuvNavItemElement, step: 1 | -1) {
    const entry = item === this.navItemRef ? this.host : item;
    const level = this.entriesIn(entry.parentElement!);
    const next = level[(level.indexOf(entry) + step + level.length) % level.length];
    this.handOn(item, next);
  }

  private enter(item: HTMLZuvNavItemElement) {
    if (item !== this.navItemRef) return;
    this.expand = true;
    this.isEntering = true;
    forceUpdate(this);
  }

  private leave(item: HTMLZuvNavItemElement) {
    const left =
      item === this.navItemRef ? this.host.parentElement?.closest<HTMLZuvNavItemGroupElement>(GROUP) : this.host;
    const heading = left?.querySelector<HTMLZuvNavItemElement>(`:scope > .zuv-group-container > ${ITEM}`);
    if (!heading) return;
    this.handOn(item, heading);
    void (left as HTMLZuvNavItemGroupElement).setExpand(false);
  }

  private handOn(from: HTMLZuvNavItemElement, to: HTMLElement | undefined) {
    if (!to || !hasMethod(to, 'focus')) return;
    from.focusable = false;
    to.focus();
  }

  /** Looks deeper than the children: the page may have wrapped the entries in a box. */
  private get firstEntry(): HTMLElement | undefined {
    const block = this.content.querySelector(`${ITEM}, ${GROUP}`)?.parentElement;
    return block ? this.entriesIn(block)[0] : undefined;
  }

  /** The entries and groups right inside a block, without those of tabs that are not shown. */
  private entriesIn(block: HTMLElement): HTMLElement[] {
    return Array.from(block.querySelectorAll<HTMLElement>(`:scope > ${ITEM}, :scope > ${GROUP}`)).filter(
      entry => !entry.classList.contains('zuv-not-visible') && entry.getClientRects().length > 0,
    );
  }

  private renderHeader() {
    return (
      <zuv-nav-item
        {...getPlainAttributes(this.htmlAttributes)}
        ref={item => (this.navItemRef = item)}
        focusable={this.focusable}
        badgeValue={this.badgeValue}
        isDark={this._dark}
        value={this.header}
        htmlValue={this.htmlHeader}
        accordion
        groupItem
        expand={this.expand}
        level={this.currentLevel}
        selected={this.holdsSelected}
        maintainOpen={this.maintainOpen}
        compactMode={this.compactMode}></zuv-nav-item>
    );
  }

  render() {
    const { currentLevel, isRoot } = this;
    const dark = String(this._dark);
    return (
      <Host
        role={isRoot ? 'menubar' : 'group'}
        aria-label={isRoot ? undefined : this.header || undefined}
        aria-orientation={isRoot ? 'vertical' : undefined}
        tabindex="-1"
        data-level={currentLevel}
        data-dark={dark}>
        <div class={{ 'zuv-group-container': true, 'zuv-hide': !this.expand, 'zuv-dark': this._dark }}>
          {isRoot && this.hasDivider && (
            <zuv-divider
              nav-item
              class={this.isDark ? 'zuv_sys_color_text_highEmphasis_onDark' : 'zuv-on-light'}></zuv-divider>
          )}
          {!isRoot && this.renderHeader()}
          <div
            ref={content => (this.content = content!)}
            data-level={currentLevel}
            data-dark={dark}
            class={{
              'zuv-accordion-group': currentLevel === 'L1',
              'zuv-accordion-group-l3': currentLevel === 'L2',
            }}>
            <slot></slot>
          </div>
        </div>
      </Host>
    );
  }
}
