import { Component, Element, Event, type EventEmitter, Host, Method, Prop, Watch, forceUpdate, h } from '@stencil/core';
import { trackComponentUsage } from '../../utils';

/** The items below an item of a tree; goes into the item's slot "branch". */
@Component({ tag: 'zuv-tree-branch', styleUrl: 'zuv-tree-branch.scss', scoped: true })
export class ZuvTreeBranch {
  @Element() private host!: HTMLElement;

  /** The branch can be closed; else it is always open. */
  @Prop() expandable = false;
  @Prop({ mutable: true }) expanded = false;

  @Event() zuvTreeBranchCreated!: EventEmitter<void>;
  /** The branch can be closed now, or no longer. */
  @Event() zuvTreeBranchUpdated!: EventEmitter<void>;
  @Event() zuvTreeBranchExpanded!: EventEmitter<void>;
  @Event() zuvTreeBranchCollapsed!: EventEmitter<void>;

  componentDidLoad() {
    trackComponentUsage(this.host);
    this.zuvTreeBranchCreated.emit();
  }

  @Watch('expandable')
  protected reportUpdate() {
    this.zuvTreeBranchUpdated.emit();
  }

  /** Updates the item's arrow, also for changes that send no event. */
  @Watch('expandable')
  @Watch('expanded')
  protected updateItem() {
    const item = this.host.parentElement?.closest('zuv-tree-item');
    if (item) forceUpdate(item);
  }

  @Method()
  async toggle(): Promise<void> {
    await (this.expanded ? this.close() : this.open());
  }

  @Method()
  async open(): Promise<void> {
    if (this.expanded) return;
    this.expanded = true;
    this.zuvTreeBranchExpanded.emit();
  }

  @Method()
  async close(): Promise<void> {
    if (!this.expanded) return;
    this.expanded = false;
    this.zuvTreeBranchCollapsed.emit();
  }

  /** Opens or closes all branches inside, without events; with `includesItself` this one as well. */
  @Method()
  async setExpandOnChildren(expanded = true, includesItself = false): Promise<void> {
    if (includesItself) this.expanded = expanded;
    for (const branch of this.host.querySelectorAll('zuv-tree-branch')) {
      if (branch.expandable) branch.expanded = expanded;
    }
  }

  // No slot: the items stay where the page put them, including those added later.
  render() {
    const isClosed = this.expandable && !this.expanded;
    return (
      <Host
        role="group"
        class={{ 'zuv-tree-branch-collapsed': isClosed }}
        aria-hidden={isClosed ? 'true' : undefined}></Host>
    );
  }
}
