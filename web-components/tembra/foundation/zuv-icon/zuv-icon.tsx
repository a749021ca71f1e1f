import {
  Component,
  Element,
  Event,
  type EventEmitter,
  forceUpdate,
  getAssetPath,
  h,
  Host,
  Listen,
  Method,
  Prop,
  State,
  Watch,
} from '@stencil/core';
import { colorNameToToken, getSurfaceBehind, isColorDark, tembraConfig, trackComponentUsage } from '../../utils';
import { getIconMap, getLoadedSvg, loadSvg, toAddress, toIconName } from '../icons/icon-files';
import { drawSvg } from '../icons/safe-svg';

const COLOR_NAMES = [
  'brand',
  'action',
  'success',
  'warning',
  'info',
  'important',
  'charcoal',
  'orange',
  'light-blue',
  'green',
  'yellow',
  'blue',
  'vermillion',
  'pink',
  'white',
  'disabled',
  'disabled-on-dark',
  'success-on-dark',
  'warning-on-dark',
  'info-on-dark',
  'important-on-dark',
];

/** A drawing of the icon set, or of a file, in the colour of its text. */
@Component({ tag: 'zuv-icon', styleUrl: 'zuv-icon.scss', shadow: true })
export class ZuvIcon {
  @Element() private host!: HTMLElement;

  /** Name of an icon of the set. */
  @Prop() name?: string;
  /** Used when `name` is not set. */
  @Prop() icon?: string;
  /** Address of an SVG file; wins over the names. */
  @Prop() src?: string;
  /** "s", "sm", "m", "l", "xl", "xxl", "xxxl" or "logo". */
  @Prop() size?: string;
  /** A size in rem, in place of a named one. */
  @Prop() customSize?: number;
  /** Name of a colour, or a CSS colour. */
  @Prop() color?: string;
  /** The icon sits on a dark surface. */
  @Prop() isDark = false;
  /** The icon detects whether it is on a dark surface. */
  @Prop() getBackground = false;
  /** Mirrored where text runs from right to left. */
  @Prop() flipRtl = false;
  /** Loads the drawing only once the icon comes into view. */
  @Prop() lazy = false;
  /** Accessible name; without one, the icon is decoration. */
  @Prop() iconAriaLabel?: string;
  @Prop() hasBadge = false;
  @Prop() badgeValue?: string;
  /** Colour name of the badge. */
  @Prop() badgeColor?: string;
  @Prop() badgeBorderColor?: string;
  /** "top", "middle" or "bottom". */
  @Prop() badgePosition = 'top';

  @State() svgContent = '';
  @State() isVisible = false;

  @Event() zuvIconClicked!: EventEmitter<void>;
  @Event() zuvBadgeValueChanged!: EventEmitter<string | undefined>;

  private inner!: HTMLElement;
  private drawnContent = '';
  private visibility?: IntersectionObserver;
  private stopListening?: () => void;

  connectedCallback() {
    this.stopListening = tembraConfig.onChange('assetPrefix', () => this.load());
    if (this.lazy && !this.isVisible) this.waitUntilVisible();
    else this.isVisible = true;
  }

  disconnectedCallback() {
    this.stopListening?.();
    this.visibility?.disconnect();
  }

  componentWillLoad() {
    this.load();
  }

  componentDidRender() {
    if (this.svgContent === this.drawnContent) return;
    this.drawnContent = this.svgContent;
    this.inner.replaceChildren(drawSvg(this.svgContent));
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  private waitUntilVisible() {
    this.visibility = new IntersectionObserver(entries => {
      if (!entries.some(entry => entry.isIntersecting)) return;
      this.visibility?.disconnect();
      this.isVisible = true;
      this.load();
    });
    this.visibility.observe(this.host);
  }

  @Watch('name')
  @Watch('icon')
  @Watch('src')
  protected load() {
    if (!this.isVisible) return;
    const address = this.getAddress();
    if (!address) {
      this.svgContent = '';
      return;
    }
    const loaded = getLoadedSvg(address);
    if (loaded !== undefined) {
      this.svgContent = loaded;
      return;
    }
    const show = () => {
      // The icon may have been given another drawing while this one was loading.
      if (address === this.getAddress()) this.svgContent = getLoadedSvg(address) ?? '';
    };
    loadSvg(address).then(show, show);
  }

  private getAddress(): string | undefined {
    const name = toIconName(this.name) ?? toIconName(this.icon);
    return toAddress(this.src) ?? (name ? this.getIconAddress(name) : (toAddress(this.name) ?? toAddress(this.icon)));
  }

  private getIconAddress(name: string): string {
    return getIconMap().get(name) ?? getAssetPath(`${tembraConfig.get('assetPrefix') || '.'}/svg/${name}.svg`);
  }

  @Watch('badgeValue')
  protected reportBadgeValue() {
    this.zuvBadgeValueChanged.emit(this.badgeValue);
  }

  @Listen('click')
  protected clickHandler() {
    this.zuvIconClicked.emit();
  }

  /** An icon that a page has made a button reacts to the keys of a button. */
  @Listen('keydown')
  protected pressWithKey(event: KeyboardEvent) {
    if (this.host.getAttribute('role') !== 'button' || event.repeat || (event.key !== 'Enter' && event.key !== ' '))
      return;
    event.preventDefault();
    this.host.click();
  }

  @Method()
  async forceRender(): Promise<void> {
    forceUpdate(this);
  }

  private isOnDark(): boolean {
    return this.isDark || (this.getBackground && isColorDark(getSurfaceBehind(this.host)));
  }

  private getStyle() {
    const hasNamedColor = !this.color || COLOR_NAMES.includes(this.color);
    return {
      color: hasNamedColor ? undefined : colorNameToToken(this.color),
      fontSize: this.customSize ? `${this.customSize}rem` : undefined,
    };
  }

  render() {
    const { color, size, iconAriaLabel } = this;
    return (
      <Host
        class={{
          [`zuv-icon-${size}`]: !!size && !this.customSize,
          [`zuv-color-${color}`]: !!color && COLOR_NAMES.includes(color),
          'zuv-icon-on-dark': this.isOnDark(),
          'zuv-flip-rtl': this.flipRtl && this.host.matches(':dir(rtl)'),
        }}
        style={this.getStyle()}>
        <div
          class="zuv-icon-inner"
          role={iconAriaLabel ? 'img' : undefined}
          aria-label={iconAriaLabel || undefined}
          aria-hidden={iconAriaLabel ? undefined : 'true'}
          ref={inner => (this.inner = inner!)}></div>
        {this.hasBadge && (
          <div class={`zuv-icon-badge-container zuv-${this.badgePosition}`}>
            <zuv-badge
              value={this.badgeValue}
              color={this.badgeColor}
              style={{ borderColor: colorNameToToken(this.badgeBorderColor) }}></zuv-badge>
          </div>
        )}
      </Host>
    );
  }
}
