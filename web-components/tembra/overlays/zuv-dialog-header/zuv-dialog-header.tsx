import { Component, Element, Host, Prop, State, h } from '@stencil/core';
import { trackComponentUsage } from '../../utils';

/** The top of a dialog: title, place for the close button (slot "cancel-noTitle"), and a row below ("bottom-content"). */
@Component({ tag: 'zuv-dialog-header', styleUrl: 'zuv-dialog-header.scss', shadow: true })
export class ZuvDialogHeader {
  @Element() private host!: HTMLElement;

  @Prop() headerTitle = '';
  /** "text" has no close button, "menu" always has one, "custom" only beside a title. */
  @Prop() headerType?: string;
  /** A rule under the header. */
  @Prop() divider = false;
  /** Leaves out the title and the close button. */
  @Prop() removeHeaderTop = false;

  @State() private hasBottomSlot = false;

  componentWillRender() {
    this.hasBottomSlot = this.host.querySelector(':scope > [slot="bottom-content"]') !== null;
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
    this.host.querySelector('zuv-searchbar')?.classList.add('zuv-menu-search');
  }

  private renderClosePlace() {
    const { headerTitle, headerType } = this;
    if (!headerTitle && headerType !== 'menu') return null;
    const place = <slot name="cancel-noTitle" />;
    return (
      <div class="zuv-dialog-header">
        {(headerType === 'menu' || headerType === 'custom') &&
          (headerTitle ? place : <div class="cancel-button-no-title">{place}</div>)}
      </div>
    );
  }

  render() {
    return (
      <Host
        class={{
          'zuv-dialog-header': true,
          'zuv-dialog-horizontal-rule': this.divider,
          'zuv-dialog-has-bottom-slot': this.hasBottomSlot,
        }}>
        <div class="rows">
          {!this.removeHeaderTop && (
            <div class="top">
              <div class="title">{this.headerTitle}</div>
              {this.renderClosePlace()}
            </div>
          )}
          <div class="bottom">
            <slot name="bottom-content" />
          </div>
        </div>
      </Host>
    );
  }
}
