/*
 * Draws one entry of a tree, opens and closes its branch, and keeps its check state in line with
 * the entries around it. A change of `checked` runs the watcher, which writes the state to the
 * members below, or in single selection unchecks the other items. In the other direction, the
 * change event of a member bubbles up, and its nearest group combines the members' states anew.
 * Whether and how items can be checked is copied from the surrounding tree while loading, and
 * later through `setState`. The open state is kept by the branch alone.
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
  forceUpdate,
  h,
} from '@stencil/core';
import { KeyCode, assertHTMLElement, tembraConfig, translateComponentText, trackComponentUsage } from '../../utils';
import { type CheckedState, combineStates } from '../../forms/toggle/checked-state';
import { findGroup, findMembers, hasBranches, isChecked, readItemState } from './tree-members';

export interface TreeSettings {
  singleSelectable?: boolean | null;
  multiSelectable?: boolean | null;
  autoCollapse?: boolean | null;
  fullWidth?: boolean | null;
}

/**
 * An entry of a tree. Its label goes into the slot "item", an icon into "icon", and the entries below it into "branch",
 * inside a `zuv-tree-branch`.
 */
@Component({ tag: 'zuv-tree-item', styleUrl: 'zuv-tree-item.scss', scoped: true })
export class ZuvTreeItem {
  @Element() private host!: HTMLElement;

  @Prop() selectable = false;
  /** Its check box represents the items below it. */
  @Prop() selectableGroup = false;
  @Prop() value = '';
  @Prop() name?: string;
  /** true, false, or "mixed" when only some of the items below are checked. */
  @Prop({ mutable: true }) checked: any = false;

  /**
   * If both kinds of selection are on, `multiSelectable` wins in the watcher, in `toggleCheck` and
   * in the mark that is drawn.
   */
  @State() private singleSelectable = false;
  @State() private multiSelectable = false;
  @State() private autoCollapse = false;
  @State() private fullWidth = false;

  @Event() zuvTreeItemChanged!: EventEmitter<{ checked: CheckedState }>;
  @Event() zuvTreeItemCreated!: EventEmitter<void>;
  /** The arrow keys continue from this item. It doesn't mean that the user chose it. */
  @Event() zuvTreeItemSelected!: EventEmitter<void>;

  /**
   * Found out once, before the first render; a link that is put into the slot later does not
   * change it.
   */
  private isALink = false;
  private subTree?: HTMLZuvTreeBranchElement | null;
  private didInit = false;
  private treeActionContent?: HTMLElement;
  private expandButton?: HTMLElement;
  /**
   * Kept to tell events of this item's own check box from those of others that bubble through.
   */
  private checkbox?: HTMLElement;
  private radioIcon?: HTMLElement;
  /** True while the item passes its state down: events from the items below are then ignored. */
  private isHandingDown = false;
  private isWaitingForMembers = false;

  componentWillLoad() {
    // The bare attribute.
    if (this.checked === '') this.checked = true;
    // Before the first render the label is still a direct child of the host. Rendering moves it
    // into the content element, which is why `handleKeyDown` has to search there instead.
    const link = this.host.querySelector<HTMLElement>(':scope > a[href][slot="item"]');
    this.isALink = !!link;
    // The arrow keys lead to the item, and Enter follows its link.
    if (link) link.tabIndex = -1;
    this.subTree = this.host.querySelector<HTMLZuvTreeBranchElement>(':scope > zuv-tree-branch[slot="branch"]');
    // The tree sends its settings to new items, but reading them now saves each item a second render.
    const tree = this.host.closest('zuv-tree');
    // The tree element itself serves as the settings object, since its properties have the same
    // names.
    if (tree) this.takeSettings(tree);
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
    this.zuvTreeItemCreated.emit();
    this.didInit = true;
    // Stencil loads children before their parent, so the members already have their states here.
    if (this.subTree) this.updateSelectableGroup(false);
  }

  private get expandable() {
    // Read from the branch each time, without a copy. The branch forces a render of this item when
    // either of its two properties changes.
    return !!this.subTree?.expandable;
  }

  private get expanded() {
    return !!this.subTree?.expanded;
  }

  private get isMarked() {
    return this.selectable || this.selectableGroup;
  }

  /** Makes this item the tab stop, from which the arrow keys continue. */
  @Method()
  async select(focus = true): Promise<void> {
    // Only this item's own tab index is set; taking the tab stop from the previous item is not
    // done here.
    this.host.tabIndex = 0;
    this.zuvTreeItemSelected.emit();
    if (focus) this.host.focus();
  }

  /** Shows the items below. */
  @Method()
  async expand(): Promise<void> {
    if (this.expandable) await this.subTree!.open();
  }

  /** Takes over what the tree says about all its items. */
  @Method()
  async setState(settings: TreeSettings): Promise<void> {
    this.takeSettings(settings);
  }

  private takeSettings(settings: TreeSettings) {
    // null and undefined keep the present value, while false counts as an answer: with true
    // stored, `{}` leaves true and `{ singleSelectable: false }` turns it off.
    this.singleSelectable = settings.singleSelectable ?? this.singleSelectable;
    this.multiSelectable = settings.multiSelectable ?? this.multiSelectable;
    this.autoCollapse = settings.autoCollapse ?? this.autoCollapse;
    this.fullWidth = settings.fullWidth ?? this.fullWidth;
  }

  // The branch

  @Listen('zuvTreeBranchCreated')
  protected onTreeBranchCreated({ target }: CustomEvent<void>) {
    const branch = target as HTMLZuvTreeBranchElement;
    // Branches further down send this event through here too, so only one whose nearest item is
    // this host is taken.
    if (branch === this.subTree || !this.isOwn(branch.parentElement)) return;
    this.subTree = branch;
    // `subTree` is no state, so assigning it would not draw the arrow.
    forceUpdate(this);
  }

  private async toggleSubTree(): Promise<void> {
    if (this.expanded) return this.subTree!.close();
    await this.expand();
    if (!this.autoCollapse) return;
    // Just the items on the same level close. Branches that are not expandable are left alone, as
    // they stay open anyway.
    for (const item of this.host.parentElement?.querySelectorAll(':scope > zuv-tree-item') ?? []) {
      if (item === this.host) continue;
      const branch = item.querySelector<HTMLZuvTreeBranchElement>(':scope > zuv-tree-branch');
      if (branch?.expandable) void branch.close();
    }
  }

  // Checking

  @Watch('checked')
  protected watchCheckedHandler(checked: CheckedState, old: CheckedState) {
    // Compared as text, because an attribute gives "true" where code gives true, and that is no
    // change.
    if (String(checked) === String(old)) return;
    if (this.didInit) this.zuvTreeItemChanged.emit({ checked });
    if (this.multiSelectable) {
      // A mixed state comes from the members, so there is nothing to pass down to them.
      if (String(checked) === 'mixed') return;
      // Each assignment runs the member's watcher at once, and its event arrives here in the
      // middle of the loop. With three unchecked members and a group set to true, the first event
      // would otherwise combine true, false, false.
      this.isHandingDown = true;
      for (const member of findMembers(this.host)) member.checked = isChecked(checked);
      this.isHandingDown = false;
    } else if (this.singleSelectable && isChecked(checked)) {
      // The items unchecked here run this watcher as well, but with false, so it ends there.
      for (const item of this.getAllSelectableItems())
        if (item !== this.host && isChecked(item.checked)) item.checked = false;
    }
  }

  private getAllSelectableItems(): HTMLZuvTreeItemElement[] {
    // Covers all levels of the nearest tree. Outside a tree the list is empty and no other item is
    // unchecked.
    const items = this.host.closest('zuv-tree')?.querySelectorAll('zuv-tree-item') ?? [];
    return Array.from(items).filter(({ selectable }) => selectable);
  }

  /** Takes the state that follows from the items below. */
  private updateSelectableGroup(announce = true) {
    if (!this.selectableGroup || !this.multiSelectable) return;
    const members = findMembers(this.host);
    // A group without members keeps the state it was given.
    if (!members.length) return;
    const state = combineStates(members.map(({ checked }) => readItemState(checked)));
    if (state === this.checked) return;
    // The members agree with it already.
    this.isHandingDown = true;
    this.checked = state;
    this.isHandingDown = false;
    if (announce) this.zuvTreeItemChanged.emit({ checked: state });
  }

  @Listen('zuvTreeItemChanged')
  protected onChildTreeItemChanged({ target }: CustomEvent) {
    // The host also hears its own event. Only the nearest group reacts; groups further up follow
    // when that group reports its own change.
    if (target !== this.host && !this.isHandingDown && findGroup(target as Element) === this.host) {
      this.updateSelectableGroup();
    }
  }

  /** Items added later count too. Many can be added at once. */
  @Listen('zuvTreeItemCreated')
  protected countNewMembers({ target }: CustomEvent) {
    if (target === this.host || !this.selectableGroup || !this.didInit || this.isWaitingForMembers) return;
    this.isWaitingForMembers = true;
    // The first new item schedules the count and the others find the flag set, so fifty new items
    // lead to one count.
    setTimeout(() => {
      this.isWaitingForMembers = false;
      this.updateSelectableGroup(false);
    });
  }

  private toggleCheck() {
    // "mixed" is not checked, so pressing a mixed group gives true, and pressing it again gives
    // false. In single selection a press never unchecks.
    if (!this.singleSelectable || this.multiSelectable) this.checked = !isChecked(this.checked);
    else if (!isChecked(this.checked)) this.checked = true;
    // Choosing the current item again also counts: it closes the list of a select.
    else this.zuvTreeItemChanged.emit({ checked: true });
  }

  @Listen('zuvCheckboxChanged')
  protected onInternalCheckboxChanged(event: CustomEvent) {
    if (event.target !== this.checkbox) return;
    // Outside the item, `zuvTreeItemChanged` stands for this change.
    event.stopPropagation();
    this.toggleCheck();
  }

  @Listen('zuvRadioIconChecked')
  protected onRadioButtonValueChange({ target }: CustomEvent) {
    // A click on the radio icon reaches `onClick` too; once that has checked the item, this event
    // must not count as another choice.
    if (target === this.radioIcon && !isChecked(this.checked)) this.toggleCheck();
  }

  // Keys and clicks

  @Listen('keydown')
  protected handleKeyDown(event: KeyboardEvent) {
    const { code, keyCode, target } = event;
    this.host.classList.remove('zuv-tree-item-focus-hidden');
    const isPress = code === 'Enter' || code === 'Space';
    const take = () => {
      // Space would scroll the page, and without the stop the items above would handle the same
      // key again.
      event.preventDefault();
      event.stopPropagation();
    };
    // If this item has no label, the search can find one of an item below, hence the `isOwn` test.
    const link = this.host.querySelector<HTMLElement>('.zuv-tree-item-content [slot="item"]');
    if ((code === 'Enter' || (code === 'Space' && !this.isMarked)) && link?.hasAttribute('href') && this.isOwn(link)) {
      take();
      link.click();
    } else if (this.isMarked && isPress) {
      // Enter and Space check a marked item, so its branch opens with the right arrow key only.
      take();
      this.toggleCheck();
    } else if (this.expandable && !this.expanded && (keyCode === KeyCode.RIGHT || isPress)) {
      take();
      void this.toggleSubTree();
    } else if (this.expandable && this.expanded && (keyCode === KeyCode.LEFT || isPress)) {
      // A left arrow key that a leaf or closed item below did not use bubbles up to here. It first
      // moves the focus to this item; pressed again, it closes the branch.
      take();
      void (target === this.host ? this.subTree!.close() : this.select());
    }
  }

  @Listen('mousedown', { passive: true })
  protected onMousedown({ target }: MouseEvent) {
    if (this.isOwn(target as Element)) this.host.classList.add('zuv-tree-item-focus-hidden');
  }

  @Listen('click')
  protected onClick({ target }: MouseEvent) {
    assertHTMLElement(target);
    if (!this.isOwn(target)) return;
    // The arrow keys continue from the row that was pressed last.
    void this.select();
    // Has to come before the link case, which would leave the arrow of a link item without effect.
    if (this.expandButton?.contains(target)) void this.toggleSubTree();
    else if (this.isALink) {
      // A click on the label follows the link, so only the radio icon checks here; the check box
      // reports through its own event.
      if (this.isMarked && this.radioIcon?.contains(target)) this.toggleCheck();
    } else if (this.treeActionContent?.contains(target)) {
      // The check box already calls `toggleCheck` through its event. Doing it here as well would
      // turn false into true and back.
      if (this.isMarked && !this.checkbox?.contains(target)) this.toggleCheck();
      else if (!this.isMarked && this.expandable) void this.toggleSubTree();
    }
  }

  /** Whether the element belongs to this item itself and not to one below it. */
  private isOwn(element: Element | null) {
    return element?.closest('zuv-tree-item') === this.host;
  }

  /** Removes the space for the arrows if nothing in the tree can be opened. */
  private removeIndent() {
    const tree = this.host.parentElement?.closest('zuv-tree');
    // Any branch counts, even one that cannot be closed. Outside a tree the space stays.
    return !!tree && !hasBranches(tree);
  }

  /**
   * Hidden from assistive technology and the tab order, since the host carries `aria-expanded` and
   * handles the keys.
   */
  private renderExpandButton() {
    return (
      <zuv-button
        class="zuv-tree-item-expand-button"
        iconOnly
        parentIcon="expand-more"
        manualColor
        aria-hidden="true"
        tabindex="-1"
        ref={button => (this.expandButton = button)}></zuv-button>
    );
  }

  private renderMark() {
    const checked = readItemState(this.checked);
    if (this.multiSelectable) {
      return (
        <zuv-checkbox-icon
          aria-hidden="true"
          role="presentation"
          class="zuv-tree-item-select-icon"
          tabindex="-1"
          stopPropagation={false}
          parent={this.selectableGroup}
          value={this.value}
          name={this.name}
          checked={checked}
          ref={(checkbox?: HTMLElement) => (this.checkbox = checkbox)}></zuv-checkbox-icon>
      );
    }
    // Without a kind of selection, even a selectable item shows no mark.
    if (!this.singleSelectable) return undefined;
    return (
      <zuv-radio-icon
        aria-hidden="true"
        class="zuv-tree-item-select-icon"
        value={this.value}
        checked={checked !== false}
        focusable={false}
        ref={radioIcon => (this.radioIcon = radioIcon)}></zuv-radio-icon>
    );
  }

  render() {
    const { expandable, expanded, isMarked } = this;
    return (
      <Host
        role="treeitem"
        aria-expanded={expandable ? String(expanded) : undefined}
        aria-checked={isMarked ? String(this.checked) : undefined}
        class={{
          'zuv-tree-item-expandable': expandable,
          'zuv-tree-item-expanded': expandable && expanded,
          'zuv-tree-item-selectable': isMarked,
          'zuv-selectable-tree': this.singleSelectable || this.multiSelectable,
          'zuv-tree-item-link': this.isALink,
          'zuv-tree-item-remove-indent': this.removeIndent(),
          'zuv-tree-item-full-width': this.fullWidth,
        }}>
        {expandable && isMarked && this.renderExpandButton()}
        <div
          class={{ 'zuv-tree-action-content': expandable || isMarked }}
          ref={content => (this.treeActionContent = content)}>
          {expandable && !isMarked && this.renderExpandButton()}
          <div class="zuv-tree-item-content">
            {isMarked && this.renderMark()}
            <slot name="icon"></slot>
            <slot name="item"></slot>
            <slot></slot>
            {this.isALink && (
              <span class="zuv-tree-item-a11y-label">
                {translateComponentText(tembraConfig.get('_t'), 'TREE.LINK_INDICATOR.message', '(link)')}
              </span>
            )}
          </div>
        </div>
        <slot name="branch"></slot>
      </Host>
    );
  }
}
