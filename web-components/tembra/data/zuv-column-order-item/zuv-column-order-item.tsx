/*
 * Draws a card with a column's name and two move buttons, and disables a button when the row is
 * already at that end of its parent's children. It moves nothing itself: a click emits an event
 * without a detail, and a listener has to reorder the elements. The place in the document is
 * neither a prop nor state, so moving a row does not render it again; `updateIndex` has to be
 * called on the rows whose place has changed.
 */
import { Component, Element, Event, type EventEmitter, Host, Method, Prop, forceUpdate, h } from '@stencil/core';
import { getChildElements, makeUniqueId, tembraConfig, trackComponentUsage, translateComponentText } from '../../utils';

/** A row of a `zuv-column-order-group`: a column's name and the buttons that move it. */
@Component({ tag: 'zuv-column-order-item', styleUrl: 'zuv-column-order-item.scss', scoped: true })
export class ZuvColumnOrderItem {
  @Element() private host!: HTMLElement;

  @Prop() columnName = '';
  /** Not shown; the group reports it. */
  @Prop() columnKey = '';
  /** Also the button's name for screen readers. */
  @Prop() goUpButtonTooltipText = '';
  /** Also the button's name for screen readers. */
  @Prop() goDownButtonTooltipText = '';

  @Event() zuvReorderColumnUpClicked!: EventEmitter<void>;
  @Event() zuvReorderColumnDownClicked!: EventEmitter<void>;
  @Event() zuvColumnOrderItemLoaded!: EventEmitter<void>;

  componentWillLoad() {
    // Needed before the first render, because the button ids are built from it. An id set by the
    // page is kept.
    this.host.id ||= makeUniqueId('column-order-item');
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
    this.zuvColumnOrderItemLoaded.emit();
  }

  /** Brings the buttons up to date with the row's place. */
  @Method()
  async updateIndex(): Promise<void> {
    forceUpdate(this);
  }

  private renderButton(icon: string, label: string, disabled: boolean, clicked: EventEmitter<void>) {
    // The tooltip finds its button by this id: a host id of "a" gives "a-go-up-icon".
    const id = `${this.host.id}-${icon}-icon`;
    return [
      <zuv-button
        id={id}
        class={`zuv-column-${icon}-icon`}
        iconOnly
        parentIcon={icon}
        iconSize={1.5}
        aria-label={label}
        disabled={disabled}
        onClick={() => clicked.emit()}></zuv-button>,
      <zuv-tooltip for={id} text={label}></zuv-tooltip>,
    ];
  }

  render() {
    const rows = this.host.parentElement ? getChildElements(this.host.parentElement) : [];
    const translate = tembraConfig.get('_t');
    // An empty text counts as not set, so the default '' leads to the translation.
    const up =
      this.goUpButtonTooltipText || translateComponentText(translate, 'COLUMN_ORDER.MOVE_UP.message', 'Move up');
    const down =
      this.goDownButtonTooltipText || translateComponentText(translate, 'COLUMN_ORDER.MOVE_DOWN.message', 'Move down');
    // A row that is not found in the list gives -1, which is treated as the first place.
    const index = Math.max(rows.indexOf(this.host), 0);
    return (
      <Host class="zuv-column-order-item">
        <zuv-card class="column-order-item-card" hasBorder hasSmallRadius aria-label={this.columnName}>
          <div class="zuv-column-order-item-container">
            <zuv-label class="zuv-column-label">{this.columnName}</zuv-label>
            {this.renderButton('go-up', up, index === 0, this.zuvReorderColumnUpClicked)}
            {this.renderButton('go-down', down, index === rows.length - 1, this.zuvReorderColumnDownClicked)}
          </div>
        </zuv-card>
      </Host>
    );
  }
}
