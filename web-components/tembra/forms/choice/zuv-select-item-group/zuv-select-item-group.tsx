import { Component, Element, Host, Listen, Method, Prop, h } from '@stencil/core';
import { isElementNode, KeyCode, moveFocusTo, trackComponentUsage } from '../../../utils';

const ROWS = 'zuv-select-item:not(.empty-state-item), zuv-checkbox';

/** The list box around the rows of a select or menu. The arrow keys and the pointer move the focus in it. */
@Component({ tag: 'zuv-select-item-group', styleUrl: 'zuv-select-item-group.scss', scoped: true })
export class ZuvSelectItemGroup {
  @Element() private host!: HTMLElement;

  /** Rows can be chosen. */
  @Prop() selectable = false;
  /** The rows are `zuv-select-item` elements, not check boxes. */
  @Prop() singleSelect = false;
  /** More rows come as the user scrolls. */
  @Prop() infiniteScroll = false;
  /** Attributes for the list, in place of its own. */
  @Prop() attrs?: Record<string, unknown>;

  /** The mouse is moving. A list that opens or scrolls under a mouse at rest leaves the focus to the keyboard. */
  private isPointing = false;

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  /** Focuses the chosen row, or else the first. */
  @Method()
  async focusOnChild(): Promise<void> {
    const { rows } = this;
    const chosen = rows.find(row => row.matches('.zuv-ssi-selected, [aria-selected="true"], [aria-checked="true"]'));
    await moveFocusTo(chosen ?? rows.find(isUsable) ?? rows[0]);
  }

  /** Takes the focus away from the list. */
  @Method()
  async blurChild(): Promise<void> {
    this.focusedRow?.blur();
  }

  @Method()
  async setFocus(): Promise<void> {
    await this.focusOnChild();
  }

  private get rows() {
    return Array.from(this.host.querySelectorAll<HTMLElement>(ROWS));
  }

  private get focusedRow(): HTMLElement | undefined {
    const { activeElement } = this.host.getRootNode() as Document | ShadowRoot;
    return activeElement instanceof HTMLElement && this.host.contains(activeElement) ? activeElement : undefined;
  }

  @Listen('keydown')
  protected moveByKey(event: KeyboardEvent) {
    const { keyCode, target } = event;
    this.isPointing = false;
    if (!isElementNode(target) || !target.matches(ROWS)) return;
    // Space presses the row and must not also scroll the list.
    if (keyCode === KeyCode.SPACE) event.preventDefault();
    if (keyCode !== KeyCode.DOWN && keyCode !== KeyCode.UP) return;
    event.preventDefault();
    const rows = this.rows.filter(row => row === target || isUsable(row));
    void moveFocusTo(rows[rows.indexOf(target as HTMLElement) + (keyCode === KeyCode.DOWN ? 1 : -1)]);
  }

  @Listen('zuvMousedOver')
  protected followPointer({ target }: Event) {
    if (!this.isPointing) return;
    const row = isElementNode(target) ? target.closest<HTMLElement>(ROWS) : null;
    const { focusedRow } = this;
    // While the focus is in the search field, the user is typing.
    if (!row || !focusedRow || row === focusedRow || !isUsable(row)) return;
    void moveFocusTo(row, false);
  }

  /** The pointer may still be on a row that the user has since left with the keyboard. */
  @Listen('mousemove', { passive: true })
  protected returnToPointer(event: MouseEvent) {
    // Older Android web views always give 0: there, a mouse doesn't take the focus back from the keyboard.
    // eslint-disable-next-line browsers/browser-support
    if (!event.movementX && !event.movementY) return;
    this.isPointing = true;
    this.followPointer(event);
  }

  // No slot: the rows stay where the page put them, including those added later, and long lists render faster.
  render() {
    return <Host role="listbox" aria-multiselectable={this.singleSelect ? undefined : 'true'} {...this.attrs}></Host>;
  }
}

function isUsable(row: HTMLElement): boolean {
  return row.getAttribute('aria-disabled') !== 'true';
}
