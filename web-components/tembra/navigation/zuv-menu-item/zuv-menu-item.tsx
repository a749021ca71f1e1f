import { Component, Element, Event, type EventEmitter, Host, Method, Prop, h } from '@stencil/core';
import { moveFocusTo, trackComponentUsage } from '../../utils';

/** An entry of a `zuv-menu`, with its label as text. It is never shown itself: the menu reads it when it opens. */
@Component({ tag: 'zuv-menu-item', styleUrl: 'zuv-menu-item.scss' })
export class ZuvMenuItem {
  @Element() private host!: HTMLElement;

  /** The menu reports it when the entry is chosen. */
  @Prop() value?: any;
  @Prop() selected?: boolean;
  @Prop() disabled = false;
  /** Called when the entry is chosen, instead of a click on this element. */
  @Prop() clickHandler?: (event: any) => void;
  /** Id of another `zuv-menu`, which opens beside the entry. */
  @Prop() opens?: string;
  @Prop() icon?: string;
  @Prop() iconColor?: string;
  /** A line above the entry. */
  @Prop() hasDivider = false;
  /** A second line of text. */
  @Prop() metaLabel?: string;
  @Prop() avatarSrc?: string;
  @Prop() avatarColor?: string;
  @Prop() avatarInitials?: string;
  /** The "Select all" entry of a menu of several choices. */
  @Prop() selectAll = false;
  /** Choosing the entry leaves the menu open. */
  @Prop() isButton = false;
  @Prop() small = false;
  /** Tells the entry apart from others when the menu changes. */
  @Prop() trackBy: any = null;
  /** Name of the entry's group, in menus that show groups. */
  @Prop() group?: string;
  /** Id of the row that shows the entry; set by the open menu. */
  @Prop() presentedElId = '';

  /** A property of the entry has changed. */
  @Event() zuvItemChanged!: EventEmitter<void>;

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  componentDidUpdate() {
    this.zuvItemChanged.emit();
  }

  /** Focuses the row that shows the entry. */
  @Method()
  async setFocus(): Promise<void> {
    if (this.presentedElId) await moveFocusTo(document.getElementById(this.presentedElId));
  }

  render() {
    return <Host></Host>;
  }
}
