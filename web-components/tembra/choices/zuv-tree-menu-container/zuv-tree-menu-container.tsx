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
import { isChecked } from '../../data/zuv-tree-item/tree-members';
import { type CheckedState, combineStates } from '../../forms/toggle/checked-state';
import { fitSelectPopover, PRESENTED } from '../../overlays/manager';
import { KeyCode, hasMethod, trackComponentUsage, getNoOptionsText } from '../../utils';
import { ListSearch } from '../zuv-menu-container/list-search';
import { chooseNodes, filterNodes, listNodes, nestOptions, type TreeMenuNode, type TreeOption } from './tree-nodes';

/** How many items of a long list are drawn at a time, so that it opens at once and stays responsive. */
const ITEMS_AT_A_TIME = 40;

type ListOwner = HTMLElement & { isSingleSelectListBox?(): Promise<boolean> };

/**
 * The list of a select whose options form a tree. A chosen item and the OK button send "zuvDismiss" with `value` and
 * `originalEvent`.
 */
@Component({ tag: 'zuv-tree-menu-container', styleUrl: 'zuv-tree-menu-container.scss', scoped: true })
export class ZuvTreeMenuContainer {
  @Element() private host!: HTMLElement;

  @Prop() items?: TreeOption[];
  /** One choice. */
  @Prop() selectable = false;
  /** Several choices. */
  @Prop() multiple = false;
  /** Shows the search field however few options there are. */
  @Prop() filterable = false;
  /** Options that have others below them can be chosen too. */
  @Prop() parentSelectable = false;
  @Prop() searchPlaceholder = '';
  @Prop() okString?: string;
  /** The dialog around the list has an OK button. */
  @Prop() inDialog = false;
  /** The select that the list belongs to. */
  @Prop() selectRef?: ListOwner;
  /** With more options than this there is a search field. */
  @Prop() filterAt = 20;
  /** Shown when there is no option. */
  @Prop() emptyLabel?: string;

  /** How many top-level items may be drawn so far. */
  @State() private room = ITEMS_AT_A_TIME;

  /** The user has chosen: the overlay around the list closes. */
  @Event() zuvDismiss!: EventEmitter<any>;

  private popoverParent?: HTMLElement | null;
  private treeEl?: HTMLZuvTreeElement;
  private readonly search = new ListSearch(
    () => null,
    () => forceUpdate(this),
  );
  /** What the user has checked and unchecked. Kept here because a search removes items from the page. */
  private ticks = new Map<TreeOption, boolean>();
  private readonly nodes = new WeakMap<EventTarget, TreeMenuNode>();
  private isDrawing = false;
  private drawn = new Set<TreeMenuNode>();
  private isComplete = false;
  private readonly opened = new Set<TreeOption>();
  /** Branches that are open from the start because they hold a chosen option. */
  private readonly openAtFirst = new Set<TreeOption>();
  private closesOnTab = false;
  /**
   * Keeps an opened branch from pushing the OK button out of the window. Runs in the next frame because fitting changes
   * sizes again.
   */
  private readonly sizes = new ResizeObserver(() =>
    requestAnimationFrame(() => {
      const { popoverParent } = this;
      if (popoverParent?.classList.contains(PRESENTED)) fitSelectPopover(popoverParent);
    }),
  );

  connectedCallback() {
    this.sizes.observe(this.host);
  }

  disconnectedCallback() {
    this.sizes.disconnect();
  }

  componentWillLoad() {
    for (const node of listNodes(nestOptions(this.items ?? []))) {
      if (!listNodes(node.children).some(({ selected }) => selected)) continue;
      this.openAtFirst.add(node.option);
      this.opened.add(node.option);
    }
  }

  componentWillRender() {
    this.isDrawing = true;
  }

  componentDidRender() {
    this.isDrawing = false;
    this.keepTabStop();
    if (!this.isComplete) requestAnimationFrame(() => setTimeout(() => (this.room += ITEMS_AT_A_TIME)));
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
    void this.learnTab();
  }

  @Watch('items')
  protected forgetTicks() {
    this.ticks.clear();
  }

  /** The value of the chosen option, or the values of all chosen ones. */
  @Method()
  async getChecked(): Promise<any> {
    const chosen = listNodes(this.createTreeList()).filter(node => node.selected && this.isChoice(node));
    return this.selectable ? chosen[0]?.value : chosen.map(({ value }) => value);
  }

  /** Whether the option itself can be chosen, and not only what is below it. */
  private isChoice({ children }: TreeMenuNode) {
    return !children.length || (this.parentSelectable && !this.multiple);
  }

  private isGroup({ children }: TreeMenuNode) {
    return children.length > 0 && this.parentSelectable && this.multiple;
  }

  private createTreeList(): TreeMenuNode[] {
    const list = nestOptions(this.items ?? []);
    for (const node of listNodes(list)) node.selected = this.ticks.get(node.option) ?? node.selected;
    return list;
  }

  private getState(node: TreeMenuNode): CheckedState {
    return this.isGroup(node) ? combineStates(node.children.map(child => this.getState(child))) : !!node.selected;
  }

  /** In a large tree, the items of a closed branch are only drawn when it opens. */
  @Listen('zuvTreeBranchExpanded')
  protected drawBranch({ target }: CustomEvent<void>) {
    const item = (target as Element).parentElement;
    const node = item && this.nodes.get(item);
    if (!node || this.opened.has(node.option)) return;
    this.opened.add(node.option);
    forceUpdate(this);
  }

  /** A branch that the user has closed is no longer open from the start, but a search opens it again. */
  @Listen('zuvTreeBranchCollapsed')
  protected forgetBranch({ target }: CustomEvent<void>) {
    const item = (target as Element).parentElement;
    const node = item && this.nodes.get(item);
    if (node && this.openAtFirst.delete(node.option)) forceUpdate(this);
  }

  @Listen('zuvTreeItemChanged')
  protected onItemChange(event: CustomEvent<{ checked: unknown }>) {
    const node = event.target && this.nodes.get(event.target);
    const { checked: state } = event.detail;
    if (!node || String(state) === 'mixed') return;
    const checked = isChecked(state);
    // Checking a group checks all items below it, including those that are not drawn yet.
    if (this.isGroup(node)) for (const { option } of listNodes(node.children)) this.ticks.set(option, checked);
    if (!this.isChoice(node)) return;
    this.ticks.set(node.option, checked);
    // A change caused by new options is not a choice by the user.
    if (checked && this.selectable && !this.isDrawing) {
      this.zuvDismiss.emit({ value: node.value, originalEvent: event });
    }
  }

  private handleOkClick = async (originalEvent: MouseEvent) => {
    this.zuvDismiss.emit({ value: await this.getChecked(), originalEvent });
  };

  // Search and keyboard

  private handleSearchKey = (event: KeyboardEvent) => {
    const { keyCode, shiftKey } = event;
    // Tab leads to the button that clears the search first.
    if (keyCode !== KeyCode.DOWN && (keyCode !== KeyCode.TAB || shiftKey)) return;
    event.preventDefault();
    this.host.querySelector<HTMLElement>('zuv-tree-item[tabindex="0"]')?.focus();
  };

  /** The button that clears the search goes away with its text, and the focus would go with it. */
  private handleFocusOut = ({ relatedTarget }: FocusEvent) => {
    const next = relatedTarget as Element | null;
    if (next?.closest('zuv-button') && this.search.own?.contains(next)) void this.search.own.setFocus();
  };

  /** Tab leads to one item. A search may have taken it away. */
  private keepTabStop() {
    const current = this.host.querySelector<HTMLElement>('zuv-tree-item[tabindex="0"]');
    if (current?.getClientRects().length) return;
    const first = this.treeEl?.querySelector('zuv-tree-item');
    if (!first || first === current) return;
    if (current) current.tabIndex = -1;
    first.tabIndex = 0;
    // Tells the tree and the select around it.
    void first.select(false);
  }

  @Listen('focusin')
  protected async learnTab(): Promise<void> {
    // Asked in advance: on the key press, the answer would come too late to stop the focus from moving.
    const owner = this.selectRef;
    this.closesOnTab = !!owner && 'isSingleSelectListBox' in owner && (await owner.isSingleSelectListBox!());
  }

  @Listen('keydown', { target: 'document' })
  protected async keyDownHandler(event: KeyboardEvent): Promise<void> {
    const popover = this.popoverParent;
    if (event.keyCode !== KeyCode.TAB || !this.closesOnTab || !popover?.contains(event.target as Node)) return;
    event.preventDefault();
    if (hasMethod(popover, 'dismiss')) await popover.dismiss();
    this.selectRef?.focus();
  }

  // Drawing

  private generateTree(list: TreeMenuNode[], level = 0) {
    if (!list.length && level === 0) {
      return (
        <div class="empty-label" role="treeitem" aria-disabled="true">
          {this.emptyLabel ?? getNoOptionsText()}
        </div>
      );
    }
    return list.map(node => {
      if (!this.drawn.has(node)) return undefined;
      const isParent = node.children.length > 0;
      const { ['data-automation']: automation } = node.attributes ?? {};
      const automationId = typeof automation === 'object' ? automation?.value : automation;
      return (
        <zuv-tree-item
          key={String(node.value)}
          tabindex="-1"
          value={node.value}
          checked={this.getState(node)}
          selectable={this.isChoice(node)}
          selectableGroup={this.isGroup(node)}
          data-automation={automationId ? `${automationId}-item` : undefined}
          style={{ display: !isParent && node.hidden ? 'none' : '' }}
          ref={item => item && this.nodes.set(item, node)}>
          {node.icon && <zuv-icon slot="icon" name={node.icon}></zuv-icon>}
          <div slot="item">{generateLabel(node.highlight || this.search.text, node.label)}</div>
          {isParent && (
            <zuv-tree-branch slot="branch" expandable expanded={!!node.nodes || this.openAtFirst.has(node.option)}>
              {this.generateTree(node.children, level + 1)}
            </zuv-tree-branch>
          )}
        </zuv-tree-item>
      );
    });
  }

  private renderSearch() {
    const isPlainMenu = this.popoverParent?.classList.contains('zuv-menu') && !this.selectable && !this.multiple;
    return this.search.render({
      isPlainMenu,
      class: 'tree-search',
      height: 'large',
      isBorderless: true,
      debounce: 100,
      placeholder: this.searchPlaceholder,
      onKeyUp: (event: KeyboardEvent) => event.stopPropagation(),
      onKeyDown: this.handleSearchKey,
    });
  }

  render() {
    this.popoverParent ??= this.host.closest<HTMLElement>('zuv-interactive-popover');
    const { selectable, multiple, search } = this;
    const options = this.createTreeList();
    const list = search.text ? filterNodes(options, search.text) : options;
    this.drawn = chooseNodes(list, this.room, this.opened);
    this.isComplete = this.room >= list.length;
    return (
      <Host>
        {(this.filterable || (this.items?.length ?? 0) > this.filterAt) && this.renderSearch()}
        <zuv-tree
          class="zuv-select-tree"
          singleSelectable={selectable}
          multiSelectable={multiple && !selectable}
          fullWidth
          onFocusout={this.handleFocusOut}
          ref={tree => (this.treeEl = tree)}>
          {this.generateTree(list)}
        </zuv-tree>
        {multiple && !this.inDialog && (
          <div>
            <zuv-divider hasMargin={false}></zuv-divider>
            <div class="zuv-select-footer">
              <zuv-button
                data-automation="zuv-menu-container-button-ok"
                aria-label={this.okString}
                emphasis="low"
                size="medium"
                onClick={this.handleOkClick}>
                {this.okString}
              </zuv-button>
            </div>
          </div>
        )}
      </Host>
    );
  }
}

/** The label with the first place that holds the text in bold. */
function generateLabel(highlight?: string, label = '') {
  const start = highlight ? label.toLowerCase().indexOf(highlight.toLowerCase()) : -1;
  if (!highlight || start < 0) return label;
  const end = start + highlight.length;
  return [label.slice(0, start), <b>{label.slice(start, end)}</b>, label.slice(end)];
}
