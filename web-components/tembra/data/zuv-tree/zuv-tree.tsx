import { Component, Element, Host, Listen, Method, Prop, State, Watch, h } from '@stencil/core';
import { KeyCode, trackComponentUsage } from '../../utils';
import { isChecked } from '../zuv-tree-item/tree-members';

/** A list of `zuv-tree-item` that open and close, and from which the user may choose one or several. */
@Component({ tag: 'zuv-tree', styleUrl: 'zuv-tree.scss', scoped: true })
export class ZuvTree {
  @Element() private host!: HTMLElement;

  /** At most one item is checked. */
  @Prop() singleSelectable = false;
  /** Several items can be checked, and groups follow their items. */
  @Prop() multiSelectable = false;
  /** Opening an item closes its neighbours. */
  @Prop() autoCollapse = false;
  /** Rows take the full width. */
  @Prop() fullWidth = false;

  /** Tab leads to an item. Until there is such an item it leads to the tree. */
  @State() private hasCurrent = true;

  componentDidLoad() {
    trackComponentUsage(this.host);
    this.hasCurrent = !!this.host.querySelector('zuv-tree-item[tabindex="0"]');
  }

  @Watch('singleSelectable')
  @Watch('multiSelectable')
  @Watch('autoCollapse')
  @Watch('fullWidth')
  protected updateItems() {
    for (const item of this.getItems()) void item.setState(this.settings);
  }

  private get settings() {
    const { singleSelectable, multiSelectable, autoCollapse, fullWidth } = this;
    return { singleSelectable, multiSelectable, autoCollapse, fullWidth };
  }

  /** Moves to the item below; without `focus`, only the tab stop moves. */
  @Method()
  async selectNext(focus = true): Promise<void> {
    const items = this.getVisibleTreeItems();
    await items[this.findCurrent(items) + 1]?.select(focus);
  }

  @Method()
  async selectPrev(focus = true): Promise<void> {
    const items = this.getVisibleTreeItems();
    await items[this.findCurrent(items) - 1]?.select(focus);
  }

  @Method()
  async selectFirst(focus = true): Promise<void> {
    await this.getVisibleTreeItems()[0]?.select(focus);
  }

  @Method()
  async selectLast(focus = true): Promise<void> {
    const items = this.getVisibleTreeItems();
    await items[items.length - 1]?.select(focus);
  }

  /** Moves from the focused item to the first one below it. */
  @Method()
  async selectNextChild(focus = true): Promise<void> {
    if (this.getFocused()?.querySelector('zuv-tree-branch')) await this.selectNext(focus);
  }

  /** Moves to the next item that begins with the letter, or to the first item. */
  @Method()
  async selectNextMatch(letter: string, focus = true): Promise<void> {
    const items = this.getVisibleTreeItems();
    const following = items.slice(this.findCurrent(items) + 1);
    const match = following.find(item => getLabel(item).toLowerCase().startsWith(letter)) ?? items[0];
    await match?.select(focus);
  }

  /** Opens the focused item and its neighbours. */
  @Method()
  async expandSiblingsTreeItems(): Promise<void> {
    const items = this.getFocused()?.parentElement?.querySelectorAll<HTMLZuvTreeItemElement>(':scope > zuv-tree-item');
    await Promise.all(Array.from(items ?? [], item => item.expand()));
  }

  /** Opens or closes everything in the tree. */
  @Method()
  async setExpandedOnChildren(expanded = true): Promise<void> {
    const branches = Array.from(this.host.querySelectorAll('zuv-tree-branch')).filter(({ expandable }) => expandable);
    await Promise.all(branches.map(branch => (expanded ? branch.open() : branch.close())));
  }

  /** The value of the checked item, or a list of them where several can be checked; null where none can. */
  @Method()
  async getTreeValue(): Promise<string | string[] | null | undefined> {
    if (!this.singleSelectable && !this.multiSelectable) return null;
    const chosen = this.getItems().filter(
      ({ checked, selectableGroup }) => isChecked(checked) && !isChecked(selectableGroup),
    );
    return this.singleSelectable ? chosen[0]?.value : chosen.map(({ value }) => value);
  }

  @Listen('zuvTreeItemCreated')
  protected onTreeItemCreated({ target }: CustomEvent<void>) {
    void (target as HTMLZuvTreeItemElement).setState(this.settings);
  }

  @Listen('zuvTreeItemSelected')
  protected onTreeItemSelected({ target }: CustomEvent<void>) {
    for (const item of this.host.querySelectorAll<HTMLElement>('zuv-tree-item[tabindex="0"]')) {
      if (item !== target) item.tabIndex = -1;
    }
    this.hasCurrent = true;
  }

  @Listen('keydown')
  protected handleKeyDown(event: KeyboardEvent) {
    const { key, keyCode, ctrlKey, metaKey, altKey } = event;
    if (ctrlKey || metaKey || altKey) return;
    if (/^[a-z]$/i.test(key)) {
      void this.selectNextMatch(key.toLowerCase());
      return;
    }
    if (keyCode === KeyCode.RIGHT) {
      void this.selectNextChild();
      return;
    }
    const move = this.findMove(key, keyCode);
    if (!move) return;
    event.preventDefault();
    void move();
  }

  private findMove(key: string, keyCode: number): (() => Promise<void>) | undefined {
    if (key === '*') return () => this.expandSiblingsTreeItems();
    switch (keyCode) {
      case KeyCode.DOWN:
        return () => this.selectNext();
      case KeyCode.UP:
        return () => this.selectPrev();
      case KeyCode.PAGE_UP:
      case KeyCode.HOME:
        return () => this.selectFirst();
      case KeyCode.PAGE_DOWN:
      case KeyCode.END:
        return () => this.selectLast();
      default:
        return undefined;
    }
  }

  private getItems(): HTMLZuvTreeItemElement[] {
    return Array.from(this.host.querySelectorAll('zuv-tree-item'));
  }

  private getVisibleTreeItems(): HTMLZuvTreeItemElement[] {
    return this.getItems().filter(item => item.getClientRects().length > 0);
  }

  private findCurrent(items: HTMLZuvTreeItemElement[]): number {
    return items.findIndex(({ tabIndex }) => tabIndex === 0);
  }

  private getFocused(): HTMLElement | undefined {
    const focused = document.activeElement;
    return focused?.localName === 'zuv-tree-item' && this.host.contains(focused) ? (focused as HTMLElement) : undefined;
  }

  // No slot: the items stay where the page put them, including those added later.
  render() {
    return (
      <Host
        role="tree"
        tabindex={this.hasCurrent ? undefined : '0'}
        aria-multiselectable={this.multiSelectable && !this.singleSelectable ? 'true' : undefined}></Host>
    );
  }
}

/** An item's own text comes before that of the items below it. */
function getLabel(item: HTMLElement): string {
  return item.querySelector('.zuv-tree-item-content')?.textContent?.trim() ?? '';
}
