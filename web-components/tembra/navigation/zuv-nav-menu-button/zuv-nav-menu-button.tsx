import { Component, Element, Event, type EventEmitter, Host, Prop, h } from '@stencil/core';
import { tembraConfig, trackComponentUsage, translateComponentText } from '../../utils';

const BUTTON_ID = 'nav-menu-button';

/** Asks the side navigation around it to open or close. */
@Component({ tag: 'zuv-nav-menu-button', scoped: true })
export class ZuvNavMenuButton {
  @Element() private host!: HTMLElement;

  /** Accessible name and tooltip. */
  @Prop() buttonAriaLabel = '';
  /** Colour of the icon. */
  @Prop() color?: string;
  /** The button doesn't adapt to its background: its owner sets `isDark`. */
  @Prop() manualColor = false;
  @Prop() isDark = false;

  /** The button was used: true with a pointer, false with a key or by a script. */
  @Event() zuvNavMenuButtonSelected!: EventEmitter<boolean>;

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  render() {
    const label =
      this.buttonAriaLabel || translateComponentText(tembraConfig.get('_t'), 'NAVIGATION.BUTTON_TEXT.message');
    return (
      <Host>
        <zuv-button
          id={BUTTON_ID}
          data-automation={BUTTON_ID}
          emphasis="low"
          iconOnly
          aria-label={label}
          manualColor={this.manualColor}
          isDark={this.isDark}
          onClick={event => this.zuvNavMenuButtonSelected.emit(event.detail !== 0)}>
          <zuv-icon slot="icon-only" name="menu-main" color={this.color}></zuv-icon>{' '}
        </zuv-button>
        {label && <zuv-tooltip for={BUTTON_ID} text={label} recentlyPresentedDelay={500}></zuv-tooltip>}
      </Host>
    );
  }
}
