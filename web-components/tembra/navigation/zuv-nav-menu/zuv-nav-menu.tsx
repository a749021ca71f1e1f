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
  forceUpdate,
  h,
} from '@stencil/core';
import { isBeingReplaced } from '../../overlays/zuv-drawer/replacement';
import {
  callAsyncWithCount,
  clearBackgroundColorCache,
  debounce,
  getPlainAttributes,
  hasProperty,
  isSelectedPath,
  setScrollShadow,
  tembraConfig,
  trackComponentUsage,
  translateComponentText,
} from '../../utils';
import { EntryScroller } from './entry-scroller';
import { carries, entriesBelow, generatePath, joinMenus, startingCounts } from './menu-entries';
import { type NavMenuOption, type NavMenuOptions, renderOptions } from './menu-options';
import { renderEntries } from './render-entries';
import type { NavMenu, NavMenuAction, NavMenuItem, NavMenuSection, NavMenuSettings, NavMenuTab } from './user-menu-api';
import { UserMenuClient } from './user-menu-client';

const GROUP = 'zuv-nav-item-group';
const FETCH_TRIES = 5;
/** How long the pointer must rest on a tab to choose it, in ms. */
const HOVER_TIME = 200;
/** Slightly longer than a group takes to open, in ms. */
const GROUP_OPENING = 501;

/** The content of a navigation drawer: tabs with a menu each, and sections below. It only reports choices. */
@Component({ tag: 'zuv-nav-menu', styleUrl: 'zuv-nav-menu.scss', scoped: true })
export class ZuvNavMenu {
  private _tabMenus: NavMenuTab[] = [];
  private _staticMenus: NavMenuSection[] = [];
  /** Part of the key of the tabs' root group, so that it is rendered anew when the tabs change. */
  private _menuUpdateTick = 0;
  private _menuUpdated = false;
  private _changedColor = false;
  private shouldScrollIntoView = false;
  private oldSelectedTab = 0;
  private integratedMenu?: NavMenu;
  private tabBar?: HTMLZuvTabBarElement;
  private menusContainer?: HTMLElement;
  private optionsMenu?: HTMLZuvMenuElement;
  private drawer?: HTMLElement | null;
  private readonly scroller = new EntryScroller(
    () => this.menusContainer!,
    () => this.findSelectedElement(),
  );
  private readonly fetchSoon = debounce(() => void this.fetchIntegratedMenu());
  private readonly onTabEnter = debounce((index: number) => void this.setActiveTab(index), HOVER_TIME);
  private readonly onTabLeave = () => this.onTabEnter.cancel();

  @Element() private host!: HTMLElement;

  /** Address of the gateway that serves the user's menu, without a slash at its end. */
  @Prop() gatewayUrl?: string;
  @Prop() authToken?: string;
  /** The application whose user menu to load. */
  @Prop() applicationName?: string;
  /** Sends no request to the gateway and shows only `applicationMenu`. */
  @Prop() isStandalone = false;
  /** The host's own tabs and sections, after the user's. Only a standalone menu follows later changes. */
  @Prop() applicationMenu?: NavMenu;
  @Prop() settings?: NavMenuSettings;
  /** The options offer to sort by name. */
  @Prop() sorting = false;
  /** Headings have a button for the options. */
  @Prop() showMenuOptions = false;
  /** Groups stay open when an entry elsewhere is chosen. */
  @Prop() maintainOpen = false;
  /** The tabs share the whole width. */
  @Prop() strechTabs = false;
  @Prop() isDark = false;

  @State() expandAll = false;
  @State() compactMode = false;
  @State() hoverTabs = false;
  @State() alphabeticalSorting = false;
  /** Index path of the selected entry. */
  @State() selected: number[] = [];
  @State() currentlySelectedTabIndex = 0;
  @State() countMap: Record<string, number> = {};

  @Event() zuvMenuLoaded!: EventEmitter<boolean>;
  /** To remember the options, store the detail and pass it to `setInitialOptionsState` next time. */
  @Event() zuvMenuOptionsChanged!: EventEmitter<NavMenuOptions>;
  @Event() zuvActionButtonClicked!: EventEmitter<void>;
  /** An entry with an `href` or a `routerLink` was chosen. */
  @Event() zuvMenuItemWithLinkClicked!: EventEmitter<NavMenuItem>;
  @Event() zuvNavMenuTabSelected!: EventEmitter<{ identifier: string; index: number }>;

  connectedCallback() {
    if (this.menusContainer) this.followDrawer();
  }

  disconnectedCallback() {
    this.drawer?.removeEventListener('zuvDrawerWillOpen', this.handleWillOpen);
    this.onTabLeave();
    this.scroller.stop();
  }

  componentWillLoad() {
    this.generateMenus();
    // Not awaited: a slow gateway would hold up the whole page around the menu.
    this.fetchSoon();
  }

  componentWillRender() {
    clearBackgroundColorCache();
  }

  componentDidRender() {
    this.showSelection();
    if (this._menuUpdated) void this.tabBar?.selectTab(this.currentlySelectedTabIndex);
    if (this._changedColor) for (const tab of this.host.querySelectorAll('zuv-tab, zuv-tab-bar')) forceUpdate(tab);
    if (this.shouldScrollIntoView) this.revealSelected();
    // The menu may have arrived during this render, which then has no tab bar yet.
    this._menuUpdated &&= !this.tabBar;
    this._changedColor = this.shouldScrollIntoView = false;
    this.oldSelectedTab = this.currentlySelectedTabIndex;
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
    this.followDrawer();
    this.zuvMenuLoaded.emit(true);
  }

  @Watch('isDark')
  protected handleDarkChange() {
    this._changedColor = true;
  }

  // The menus

  @Watch('gatewayUrl')
  @Watch('authToken')
  @Watch('applicationName')
  protected followGateway() {
    this.fetchSoon();
  }

  @Watch('isStandalone')
  protected followMode() {
    this.generatePathOnMenuChange();
    this.fetchSoon();
  }

  @Watch('applicationMenu')
  protected onProductMenuChange() {
    if (this.isStandalone) this.generatePathOnMenuChange();
  }

  private async fetchIntegratedMenu() {
    const { gatewayUrl, authToken, applicationName } = this;
    if (this.isStandalone || gatewayUrl == null || !applicationName) return;
    const language = tembraConfig.get('i18nextLocale');
    const client = new UserMenuClient({ gatewayUrl, authToken, language, applicationName });
    try {
      this.integratedMenu = (await callAsyncWithCount(FETCH_TRIES, () => client.getGlobalMenu()))[0];
    } catch {
      return; // The menu stays as it is.
    }
    this.generatePathOnMenuChange();
  }

  private generateMenus() {
    const sources = [this.isStandalone ? undefined : this.integratedMenu, this.applicationMenu];
    this._tabMenus = generatePath(joinMenus(...sources.map(menu => menu?.tabMenus)));
    this._staticMenus = generatePath(joinMenus(...sources.map(menu => menu?.staticMenus)), this._tabMenus.length);
    this.countMap = startingCounts(this.menus);
    this._menuUpdated = true;
  }

  /** Builds the menus again. Keeps the selected entry and the current tab, even if they have moved. */
  private generatePathOnMenuChange() {
    const [selectedId, oldTabs, oldTab] = [this.findSelectedId(), this._tabMenus, this.currentTab];
    this.generateMenus();
    if (JSON.stringify(oldTabs) !== JSON.stringify(this._tabMenus)) this._menuUpdateTick++;
    if (oldTab) {
      const index = this._tabMenus.findIndex(({ uniqueId }) => uniqueId === oldTab.uniqueId);
      this.currentlySelectedTabIndex = Math.max(index, 0);
    }
    this.selected = [];
    void this.setActiveMenuItem(null, null, !this._tabMenus[0]?.isFiltering, selectedId, true);
  }

  private get menus(): NavMenuSection[] {
    return [...this._tabMenus, ...this._staticMenus];
  }

  private get currentTab(): NavMenuTab | undefined {
    return this._tabMenus[this.currentlySelectedTabIndex];
  }

  private findRootGroup(which: 'tabs' | 'static') {
    return this.host.querySelector<HTMLZuvNavItemGroupElement>(`.zuv-${which}-root`);
  }

  /** Changes the badge of an entry that had one at the start; 0 hides it. */
  @Method()
  async updateMenuCount(uniqueId: string | null = null, count: number | null = null): Promise<void> {
    if (uniqueId === null || count === null || !(this.countMap[uniqueId] >= 0)) return;
    this.countMap = { ...this.countMap, [uniqueId]: count };
  }

  /** Opens or closes all groups. */
  @Method()
  async openMenus(expand = true): Promise<void> {
    await this.findRootGroup('static')?.expandOrCollapse(expand);
    await this.findRootGroup('tabs')?.expandOrCollapse(expand);
  }

  // The selection

  /**
   * Selects the entry that carries the attribute value, without reporting it.
   * @param reveal opens the groups around the entry and scrolls to it
   * @param selectedId the entry to select when no attribute is given
   * @param keepTab the current tab stays, also when the entry is in another
   */
  @Method()
  async setActiveMenuItem(
    attribute: string | null,
    value: string | null,
    reveal = true,
    selectedId: string | null = null,
    keepTab = false,
  ): Promise<void> {
    const wanted = attribute ? value : selectedId;
    if (wanted === null) return;
    const path = entriesBelow(this.menus).find(entry => carries(entry, attribute || 'id', wanted))?.path;
    if (!path) return;
    this.selected = [...path];
    this.shouldScrollIntoView = reveal;
    if (!keepTab && path[0] < this._tabMenus.length) await this.setActiveTab(path[0]);
  }

  @Method()
  async deselectMenuItems(): Promise<void> {
    this.selected = [];
  }

  /** Chooses the entry that has the attribute value, as if the user had pressed it. */
  @Method()
  async navigateByAttribute(attribute: string, value: string): Promise<void> {
    const element = this.host.querySelector<HTMLElement>(`[${CSS.escape(attribute)}="${CSS.escape(value)}"]`);
    if (!element) return;
    void this.setActiveMenuItem(attribute, value);
    element.click();
    this.shouldScrollIntoView = true;
  }

  private findSelectedId(): string | undefined {
    return entriesBelow(this.menus).find(({ path }) => isSelectedPath(this.selected, path!))?.uniqueId;
  }

  private findSelectedElement(): HTMLElement | null {
    const id = this.findSelectedId();
    return id ? this.host.querySelector<HTMLElement>(`[id="${CSS.escape(id)}"]`) : null;
  }

  /** Entries select themselves and groups clear them without the renderer knowing, so set the property directly. */
  private showSelection() {
    for (const item of this.host.querySelectorAll<HTMLZuvNavItemElement>('zuv-nav-item[data-path]')) {
      item.selected = item.dataset['path'] === this.selected.join();
    }
  }

  /** An item turns Enter and Space into a click, so this runs once for any kind of press. */
  private handleItemSelection(entry: NavMenuItem) {
    this.selected = [...entry.path!];
    entry.onClick?.();
    const { href, routerLink } = getPlainAttributes(entry.attributes);
    if (href || routerLink) this.zuvMenuItemWithLinkClicked.emit(entry);
  }

  /** A choice in one root group closes the groups of the other. */
  @Listen('zuvNavItemChange')
  protected deselectOtherRoot({ target }: Event) {
    const [tabs, sections] = [this.findRootGroup('tabs'), this.findRootGroup('static')];
    if (tabs?.contains(target as Node)) void sections?.deselect();
    else if (sections?.contains(target as Node)) void tabs?.deselect();
  }

  private runAction({ onClick }: NavMenuAction) {
    this.selected = [];
    onClick?.();
    this.zuvActionButtonClicked.emit();
  }

  // Scrolling

  private followDrawer() {
    // Listen on the drawer itself: its events bubble up from there and never reach the elements inside it.
    this.drawer = this.host.closest('zuv-drawer') ?? this.host.parentElement;
    this.drawer?.addEventListener('zuvDrawerWillOpen', this.handleWillOpen);
  }

  private handleWillOpen = ({ target }: Event) => {
    if (!isBeingReplaced(target)) this.scroller.reach(0);
  };

  private revealSelected() {
    let group = this.findSelectedElement()?.closest(GROUP);
    for (; group; group = group.parentElement?.closest(GROUP)) void group.setExpand(true);
    this.scroller.reach(this.oldSelectedTab === this.currentlySelectedTabIndex ? GROUP_OPENING : 0);
  }

  // Tabs

  @Method()
  async setActiveTab(index = 0): Promise<void> {
    this.currentlySelectedTabIndex = index;
    await this.tabBar?.selectTab(index);
  }

  @Listen('zuvTabSelected')
  protected handleTabSelected({ target, detail }: CustomEvent<{ identifier: string; index: number }>) {
    if (target !== this.tabBar) return;
    this.currentlySelectedTabIndex = detail.index;
    if (!this.shouldScrollIntoView) this.menusContainer?.scrollTo({ top: 0 });
    this.zuvNavMenuTabSelected.emit(detail);
  }

  // Options

  /** Restores the options that the host has stored, without an event. */
  @Method()
  async setInitialOptionsState(
    expandAll: boolean,
    compactMode: boolean,
    hoverTabs: boolean | null = null,
    alphabeticalSorting: boolean | null = null,
  ): Promise<void> {
    this.expandAll = expandAll;
    this.compactMode = compactMode;
    this.hoverTabs = hoverTabs ?? this.hoverTabs;
    this.alphabeticalSorting = alphabeticalSorting ?? this.alphabeticalSorting;
  }

  private get options(): NavMenuOptions {
    const { expandAll, compactMode: compact, hoverTabs, alphabeticalSorting } = this;
    return { expandAll, compact, hoverTabs, alphabeticalSorting };
  }

  private openOptionsMenu = (event: MouseEvent) => {
    void this.optionsMenu?.present(event, event.currentTarget as HTMLElement);
  };

  private onOptionsChange = ({ detail }: CustomEvent<{ value: unknown }>) => {
    if (!hasProperty(detail?.value, 'type')) return;
    const { type, value } = detail.value as NavMenuOption;
    if (type === 'item') this.setExpandAll(value);
    else if (type === 'layout') this.compactMode = value;
    else if (type === 'sort') this.alphabeticalSorting = value;
    else this.hoverTabs = value;
    this.zuvMenuOptionsChanged.emit(this.options);
  };

  private setExpandAll(expand: boolean) {
    // The groups would see no change, but the user may have opened or closed some since.
    if (this.expandAll === expand) {
      for (const group of this.host.querySelectorAll(GROUP)) void group.expandOrCollapse(expand);
    }
    this.expandAll = expand;
  }

  // Rendering

  private renderTabBar() {
    const tabs = this._tabMenus;
    if (!tabs.length) return undefined;
    return (
      <div key={`tabs-${tabs.map(({ uniqueId }) => uniqueId).join()}`}>
        <zuv-tab-bar class="tab-bar" hasDivider isStretched={this.strechTabs} ref={this.keepTabBar}>
          {tabs.map(({ uniqueId, label, icon, attributes }, index) => (
            <zuv-tab
              {...getPlainAttributes(attributes)}
              id={uniqueId}
              identifier={uniqueId}
              aria-label={label}
              icon={icon}
              setActiveOnFocus
              onMouseEnter={() => this.hoverTabs && this.onTabEnter(index)}
              onMouseLeave={this.onTabLeave}></zuv-tab>
          ))}
        </zuv-tab-bar>
        {tabs.map(({ uniqueId, label }) => (
          <zuv-tooltip for={uniqueId} text={label}></zuv-tooltip>
        ))}
      </div>
    );
  }

  /** When a tab bar is replaced, the old one's ref callback runs after the new one's. */
  private keepTabBar = (bar?: HTMLZuvTabBarElement) => {
    this.tabBar = bar ?? this.tabBar;
  };

  private getLabel(section?: NavMenuSection): string | undefined {
    return section ? section.label : (this.currentTab?.label ?? this.settings?.heading);
  }

  /** A section's heading is inside a menu bar, which may only contain menu items. */
  private renderHeading(section?: NavMenuSection) {
    const label = this.getLabel(section);
    if (!label) return undefined;
    const owner = (this.currentTab ?? section)?.uniqueId ?? 'nav-menu';
    const text = translateComponentText(
      tembraConfig.get('_t'),
      'NAVIGATION.NAVIGATION_OPTIONS.message',
      'Navigation options',
    );
    return (
      <div key={`${section?.uniqueId ?? 'main'}-heading`} class="zuv-nav-menu-heading-row">
        <h2
          class={`zuv-nav-menu-heading zuv-nav-menu-title-${this.isDark ? 'dark' : 'light'}`}
          role={section && 'presentation'}>
          {label}
        </h2>
        <zuv-button
          id={`${owner.trim().replace(/\s+/g, '-')}-options-button`}
          class={{ 'options-menu-button': true, 'zuv-not-offered': !this.showMenuOptions }}
          role={section && 'menuitem'}
          emphasis="low"
          smallHover
          iconOnly
          isDark={this.isDark}
          aria-label={text}
          aria-haspopup="menu"
          tooltipText={text}
          onClick={this.openOptionsMenu}>
          <zuv-icon slot="icon-only" name="menu-overflow" isDark={this.isDark}></zuv-icon>
        </zuv-button>
      </div>
    );
  }

  private generateRootMenu(menu: NavMenuSection, hidden = false) {
    const { alphabeticalSorting, compactMode, isDark, selected, countMap, expandAll } = this;
    return renderEntries(
      menu,
      {
        ...{ alphabeticalSorting, compactMode, isDark, selected, countMap, expandAll },
        maintainOpen: this.maintainOpen || expandAll,
        choose: entry => this.handleItemSelection(entry),
      },
      hidden,
    );
  }

  private renderAction(action: NavMenuAction) {
    return (
      <zuv-button
        role="menuitem"
        size="medium"
        emphasis="mid"
        isDark={this.isDark}
        aria-label={action.text}
        onClick={() => this.runAction(action)}>
        {action.text}
      </zuv-button>
    );
  }

  private generateTabMenus() {
    return this._tabMenus.map(tab => {
      const { uniqueId, tabEmptyState, actionButton } = tab;
      const hidden = tab !== this.currentTab;
      const entries = this.generateRootMenu(tab, hidden);
      return [
        entries,
        !entries.length && tabEmptyState && (
          <div
            key={`${uniqueId}-empty`}
            class={{
              [`zuv-nav-empty-container-on-${this.isDark ? 'dark' : 'light'}`]: true,
              'zuv-not-offered': hidden,
            }}>
            <p id="zuv-empty-state-text">{tabEmptyState.text}</p>
            {tabEmptyState.actionButton && this.renderAction(tabEmptyState.actionButton)}
          </div>
        ),
        !hidden && actionButton && (
          <div key={`${uniqueId}-action`} class="tab-menu-action-button">
            {this.renderAction(actionButton)}
          </div>
        ),
      ];
    });
  }

  private generateStaticMenu() {
    return this._staticMenus.map((section, index) => {
      const entries = this.generateRootMenu(section);
      if (!entries.length) return undefined;
      return [
        (this._tabMenus.length > 0 || index > 0) && (
          <zuv-divider key={`${section.uniqueId}-divider`} nav-item bg={this.isDark ? 'dark' : 'light'}></zuv-divider>
        ),
        this.renderHeading(section),
        entries,
      ];
    });
  }

  private renderRootGroup(which: 'tabs' | 'static') {
    const isTabs = which === 'tabs';
    return (
      <zuv-nav-item-group
        key={isTabs ? `tabs-root-${this._menuUpdateTick}` : 'static-root'}
        class={`zuv-${which}-root`}
        level="root"
        data-automation="zuv-root-nav-group"
        maintainOpen={this.maintainOpen}
        expandAll={this.expandAll}
        compactMode={this.compactMode}
        isDark={this.isDark}>
        {/* Entries can be reordered, which the renderer (Stencil 4.45) only handles correctly outside a slot. */}
        <div>{isTabs ? this.generateTabMenus() : this.generateStaticMenu()}</div>
      </zuv-nav-item-group>
    );
  }

  render() {
    const hasTabs = this._tabMenus.length > 0;
    const heading = this.renderHeading();
    return (
      <Host class={{ 'zuv-is-dark': this.isDark }}>
        <slot name="nav-top-content"></slot>
        <div class="zuv-nav-content-container">
          {this.renderTabBar()}
          <div
            key="menus"
            class={{
              'zuv-menus-container': true,
              zuv_sys_helper_scrollbarShowOnHover: true,
              zuv_sys_helper_scrollbarDark: this.isDark,
            }}
            ref={list => (this.menusContainer = list)}
            onScroll={() => setScrollShadow(this.tabBar, this.menusContainer!.scrollTop !== 0)}>
            {heading}
            <div key="tab-content" hidden={!heading}>
              <slot name="zuv-tab-content"></slot>
            </div>
            {hasTabs && this.renderRootGroup('tabs')}
            {this.renderRootGroup('static')}
          </div>
        </div>
        <zuv-menu
          id="options-menu"
          popoverLabel="options-menu"
          ref={menu => (this.optionsMenu = menu)}
          onZuvMenuChanged={this.onOptionsChange}>
          {renderOptions(this.options, { sort: this.sorting, hover: hasTabs })}
        </zuv-menu>
      </Host>
    );
  }
}
