/*
 * Renders a tab with its icon, label, badge and underline, and turns clicks, focus and keys into
 * requests to the surrounding `zuv-tab-bar`. The tab never sets its own `isActive`:
 * `requestSelection` emits `zuvSelectTab`, and the bar's listener does the selecting. Arrow keys,
 * Home and End only move the focus; with `setActiveOnFocus`, the focus handler of the tab they
 * reach then sends the request.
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
  forceUpdate,
  h,
} from '@stencil/core';
import { KeyCode, getSurfaceBehind, isColorDark, trackComponentUsage } from '../../utils';
import { getIndicatorColor } from '../zuv-tab-bar/indicator-color';
import { getTabs, placeTabStop } from '../zuv-tab-bar/tabs';

/** One tab of a `zuv-tab-bar`. */
@Component({ tag: 'zuv-tab', styleUrl: 'zuv-tab.scss', shadow: true })
export class ZuvTab {
  @Element() private host!: HTMLElement;

  @Prop() label?: string;
  /** Reported by the bar; in a `zuv-tab-bar-panel`, the id of the tab's container. */
  @Prop() identifier?: string;
  /** Set it on the tab that starts selected; the bar moves it from there. */
  @Prop() isActive = false;
  /**
   * A disabled tab requests no selection, and the keys of other tabs skip it.
   */
  @Prop({ reflect: true }) isDisabled = false;
  @Prop() icon?: string;
  @Prop() iconAriaLabel?: string;
  /** "leading" or "top". */
  @Prop() iconPosition = 'leading';
  @Prop() belowContent = false;
  /**
   * With an icon, the badge is handed to the icon; without one, it follows the label.
   */
  @Prop() hasBadge = false;
  @Prop() badgeValue?: string;
  @Prop() badgeColor?: string;
  /** The focus alone selects the tab. */
  @Prop() setActiveOnFocus = false;
  /** The underline keeps its own colour under a company's theme. */
  @Prop() disableTheming = false;

  /** Asks the tab bar to select this tab. */
  @Event() zuvSelectTab!: EventEmitter<void>;
  @Event() zuvTabCreated!: EventEmitter<void>;

  componentDidRender() {
    this.host.toggleAttribute('disabled', this.isDisabled);
    // Runs after each render, as a change of `isActive` or `isDisabled` can change which tab the
    // Tab key should reach.
    placeTabStop(this.bar);
  }

  componentDidLoad() {
    // The bar answers by handing down its icon position and side and by observing the tab's size,
    // so tabs added later are set up too.
    this.zuvTabCreated.emit();
    trackComponentUsage(this.host);
  }

  @Method()
  async forceRender(): Promise<void> {
    forceUpdate(this);
  }

  @Listen('click')
  protected requestSelection() {
    if (!this.isDisabled) this.zuvSelectTab.emit();
  }

  @Listen('focus')
  protected focusHandler() {
    if (this.setActiveOnFocus && !this.isActive) this.requestSelection();
  }

  @Listen('keydown')
  protected onKeyDown(event: KeyboardEvent) {
    // Combinations such as Alt+Left stay with the browser.
    if (event.altKey || event.ctrlKey || event.metaKey) return;
    const selects = event.keyCode === KeyCode.ENTER || event.keyCode === KeyCode.SPACE;
    const destination = this.findDestination(event.keyCode);
    // Otherwise Space, Home and End would also scroll the page.
    if (selects || destination) event.preventDefault();
    if (selects) this.requestSelection();
    destination?.focus();
  }

  private get bar() {
    return this.host.closest('zuv-tab-bar');
  }

  private findDestination(keyCode: number): HTMLElement | undefined {
    // This tab stays in the list even when disabled: without it `indexOf` would give -1, and the
    // step would start from the wrong place.
    const tabs: HTMLElement[] = getTabs(this.bar).filter(tab => !tab.isDisabled || tab === this.host);
    if (keyCode === KeyCode.HOME) return tabs[0];
    if (keyCode === KeyCode.END) return tabs.at(-1);
    if (keyCode !== KeyCode.LEFT && keyCode !== KeyCode.RIGHT) return undefined;
    // In a right-to-left row the next tab is on the left, so Right steps back there.
    const isForward = (keyCode === KeyCode.RIGHT) !== (getComputedStyle(this.host).direction === 'rtl');
    // Wraps at both ends. With three tabs, Right on the last gives 3 % 3 = 0, the first; Left on
    // the first gives -1 % 3 = -1, which `at` reads as the last.
    return tabs.at((tabs.indexOf(this.host) + (isForward ? 1 : -1)) % tabs.length);
  }

  render() {
    const { icon, label, isActive, hasBadge, badgeColor } = this;
    const badgeValue = String(this.badgeValue ?? '');
    const surface = getSurfaceBehind(this.host);
    const backgroundColor = getIndicatorColor(surface, !this.disableTheming);
    return (
      <Host
        role="tab"
        aria-selected={String(isActive)}
        aria-disabled={this.isDisabled ? 'true' : undefined}
        class={{
          'zuv-is-active': isActive,
          'zuv-is-dark': isColorDark(surface),
          'zuv-tab-below-content': this.belowContent,
          'zuv-top-icon': this.iconPosition === 'top',
        }}>
        <div class="zuv-tab-content">
          {icon && (
            <zuv-icon
              class="icon"
              name={icon}
              iconAriaLabel={this.iconAriaLabel}
              {...{ hasBadge, badgeValue, badgeColor }}></zuv-icon>
          )}
          {label && (
            <span class="label" part="label">
              {label}
            </span>
          )}
          {hasBadge && !icon && <zuv-badge value={badgeValue} color={badgeColor ?? 'brand'}></zuv-badge>}
        </div>
        <div class="zuv-tab-indicator">
          <div
            part="underline"
            class={{ underline: true, 'zuv-is-active': isActive }}
            style={{ backgroundColor }}></div>
        </div>
      </Host>
    );
  }
}
