import {
  Component,
  Element,
  Event,
  type EventEmitter,
  Host,
  Listen,
  Method,
  Prop,
  forceUpdate,
  h,
} from '@stencil/core';
import { KeyCode, getSurfaceBehind, isColorDark, trackComponentUsage } from '../../utils';
import { getIndicatorColor } from '../zuv-tab-bar/indicator-color';

/** One entry of a `zuv-page-content-navigation`. */
@Component({ tag: 'zuv-page-content-nav-item', styleUrl: 'zuv-page-content-nav-item.scss', shadow: true })
export class ZuvPageContentNavItem {
  @Element() private host!: HTMLElement;

  @Prop() label = '';
  /** Set it on the entry that is current at first; the navigation moves it from there. */
  @Prop() isActive = false;
  @Prop({ reflect: true }) isDisabled = false;
  /** The id of the page's part that the entry leads to. Defaults to the entry's first label. */
  @Prop({ mutable: true }) identifier?: string;
  /** The navigation's `mobileBreakpoint`, for the page's own use. */
  @Prop() breakpoint: number | string = 0;
  /** The focus alone makes the entry current. */
  @Prop() setActiveOnFocus = false;

  /** Asks the navigation to make this entry the current one. */
  @Event() zuvSelectPageContentNavItem!: EventEmitter<void>;
  @Event() zuvPageContentNavItemCreated!: EventEmitter<void>;

  componentWillLoad() {
    this.identifier ??= this.label;
  }

  componentDidRender() {
    this.host.toggleAttribute('disabled', this.isDisabled);
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
    this.zuvPageContentNavItemCreated.emit();
    if (!this.host.clientWidth) forceUpdate(this);
  }

  @Method()
  async forceRender(): Promise<void> {
    forceUpdate(this);
  }

  @Listen('click')
  protected clickHandler() {
    this.zuvSelectPageContentNavItem.emit();
  }

  @Listen('focus')
  protected focusHandler() {
    if (this.setActiveOnFocus && !this.isActive) this.zuvSelectPageContentNavItem.emit();
  }

  @Listen('keydown')
  protected onKeyDown(event: KeyboardEvent) {
    event.stopPropagation();
    const { keyCode } = event;
    if (![KeyCode.ENTER, KeyCode.SPACE, KeyCode.UP, KeyCode.DOWN].includes(keyCode)) return;
    event.preventDefault();
    if (keyCode !== KeyCode.UP && keyCode !== KeyCode.DOWN) return void this.zuvSelectPageContentNavItem.emit();
    const items = Array.from(this.host.parentElement!.querySelectorAll<HTMLElement>(`:scope > ${this.host.localName}`));
    items.at((items.indexOf(this.host) + (keyCode === KeyCode.DOWN ? 1 : -1)) % items.length)?.focus();
  }

  render() {
    const { isActive } = this;
    const surface = getSurfaceBehind(this.host);
    return (
      <Host
        role="tab"
        aria-selected={String(isActive)}
        aria-disabled={this.isDisabled ? 'true' : undefined}
        tabindex={isActive ? 0 : -1}
        class={{ 'zuv-is-active': isActive, 'zuv-is-dark': isColorDark(surface) }}>
        <div class="zuv-page-content-nav-item-container">
          <div class="zuv-page-content-nav-item-content">
            <span class={{ 'page-content-text': true, 'active-item': isActive }}>{this.label}</span>
          </div>
          <div class="zuv-page-indicator">
            <span
              class={{ underline: true, 'zuv-is-active': isActive }}
              style={{ borderRightColor: getIndicatorColor(surface) }}></span>
          </div>
        </div>
      </Host>
    );
  }
}
