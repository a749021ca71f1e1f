/*
 * Draws a page, panel or overlay header whose look follows its surroundings. Properties, window
 * events and the scroll position of the content below feed a few state fields, and these decide
 * what is rendered. After each render the header measures the background it now stands on and
 * renders once more if that turned from light to dark or back. The theme subscription, the scroll
 * listener and the tooltips live outside the element's own tree, so connecting and disconnecting
 * have to set them up and take them down in pairs.
 */
import {
  Component,
  Element,
  Event,
  type EventEmitter,
  Host,
  Listen,
  Prop,
  State,
  Watch,
  forceUpdate,
  h,
} from '@stencil/core';
import {
  KeyCode,
  ScreenBreakpoint,
  clearBackgroundColorCache,
  getBlendedBackgroundColor,
  getThemeBrand,
  isColorDark,
  setButtonIconColor,
  tembraConfig,
  trackComponentUsage,
  translateComponentText,
} from '../../utils';

export type HeaderScreenSize = 'mobile' | 'tablet' | 'large';

/**
 * The icon name is also the key under which the button's tooltip is remembered, so two buttons of
 * one header must not share an icon.
 */
interface HeaderButton {
  id: string;
  label: string;
  icon: string;
  /**
   * Spread onto the button last, so an entry here wins over the defaults in `renderButton`.
   */
  attributes: Record<string, unknown>;
}

/**
 * Shared by all headers of the page, so that their generated ids stay apart.
 */
let headerCount = 0;

/**
 * The bar at the top of a page, panel or overlay. Slots: "logo", "left" (before the title), "icons" and "right"
 * (actions), "for-task-drawer", and "bottom" (a row of its own).
 */
@Component({ tag: 'zuv-nav-header', styleUrl: 'zuv-nav-header.scss', scoped: true })
export class ZuvNavHeader {
  /**
   * Taken once per instance and stable over renders. The first header gets "0", so its back button
   * is "nav-back-button-0" unless `backButtonId` is set.
   */
  private readonly headerId = String(headerCount++);
  /**
   * Worked out before each render, which reads it at once; it needs no state of its own.
   */
  private hasLeftSlot = false;
  /**
   * Kept after a disconnect: it tells `connectedCallback` that there is content to follow again,
   * and the listener must come off the same element it was added to.
   */
  private mainContent: HTMLElement | null = null;
  private stopListening?: () => void;
  /** They are at the end of the page, but are added and removed together with the header. */
  private readonly tooltips: Record<string, HTMLElement | null | undefined> = {};

  @Element() private host!: HTMLElement;

  @Prop() heading?: string;
  /** Shown together with a heading only. */
  @Prop() subtitle?: string;
  /** Role of the whole header in place of that of a `header` element. */
  @Prop() headerRole: string | null = null;
  /** Level of the heading: 1 for the page's title. */
  @Prop() headerPriority = 1;
  @Prop() showBackButton = false;
  @Prop() backButtonAriaLabel = '';
  @Prop() backButtonId?: string;
  @Prop() showCloseButton?: boolean;
  @Prop() closeButtonAriaLabel = '';
  @Prop() closeButtonId?: string;
  /** By default the button shows unless the navigation is open beside the page. */
  @Prop() showMenuButton: boolean | null = null;
  @Prop() menuButtonAriaLabel = '';
  /** The light look for overlays. */
  @Prop() isOverlay = false;
  @Prop() disableGradient = false;
  /** Image of a person beside the title, on larger screens. */
  @Prop() avatarSrc?: string;
  @Prop() avatarLabel?: string;
  /** Id of the scrolling content under the header, which gets a shadow over it. */
  @Prop() headerFor?: string;
  /** Ignores the company's colours. */
  @Prop() disableTheming = false;
  @Prop() hasVerticalDivider = false;
  /** The line under an overlay's header. */
  @Prop() hasHorizontalDivider = true;
  /** Uses the height for small screens everywhere. */
  @Prop() smallHeader = false;
  /** One line each for title and subtitle. */
  @Prop() truncate = false;
  /** The host colours the buttons itself. */
  @Prop() manualColor = false;
  @Prop() isDark = false;

  /**
   * Read at construction, so the first render already fits the window. No event is sent for this
   * first value.
   */
  @State() screenSize: HeaderScreenSize = findScreenSize();
  @State() isShowingMenuButton: boolean | null = null;
  /**
   * Null until a drawer reports its state, and treated like a closed drawer until then.
   */
  @State() drawerIsOpen: boolean | null = null;
  @State() hasShadow = false;
  @State() isOnDark = false;

  @Event() zuvNavBackButtonSelected!: EventEmitter<void>;
  @Event() zuvNavCloseButtonSelected!: EventEmitter<void>;
  /** The close button was used with a key; sent in addition to the event above. */
  @Event() zuvHeaderClosedViaKeyboard!: EventEmitter<void>;
  /** Comes from the menu button inside. */
  @Event() zuvNavMenuButtonSelected!: EventEmitter<boolean>;
  @Event() zuvScreenChangedEvent!: EventEmitter<HeaderScreenSize>;

  /**
   * Runs again when the element is moved or put back. The first time there is no content and no
   * tooltip yet, so only the theme subscription is made.
   */
  connectedCallback() {
    // The theme is neither property nor state, so a change of it has to ask for the render.
    this.stopListening = tembraConfig.onChange('theme', () => forceUpdate(this));
    if (this.mainContent) this.followContent();
    for (const tooltip of Object.values(this.tooltips)) if (tooltip) document.body.append(tooltip);
  }

  disconnectedCallback() {
    this.stopListening?.();
    this.mainContent?.removeEventListener('scroll', this.followScroll);
    for (const tooltip of Object.values(this.tooltips)) tooltip?.remove();
  }

  componentWillLoad() {
    // Decided before the first render, which would otherwise lack the button and need a second
    // pass.
    this.shouldShowMenuButton();
  }

  componentWillRender() {
    const { host } = this;
    // The first query finds it before the first render, the second one afterwards.
    this.hasLeftSlot =
      host.querySelector(':scope > [slot="left"]') !== null ||
      Array.from(host.children).some(({ slot }) => slot === 'left');
  }

  componentDidRender() {
    // Tried again after each render, because the content may be added to the page later than the
    // header, or be replaced by a new element with the same id.
    if (this.headerFor && !this.mainContent?.isConnected) this.followContent();
    this.findSurface();
    if (!this.manualColor) this.changeIconColors();
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  // Menu button

  @Watch('showMenuButton')
  protected decideAgain() {
    this.shouldShowMenuButton();
  }

  private shouldShowMenuButton(override: boolean | null = null) {
    // Only null and undefined fall through, so `showMenuButton` set to false hides the button
    // whatever the drawer does.
    this.isShowingMenuButton = override ?? this.showMenuButton ?? !this.isBesideOpenNavigation();
  }

  private isBesideOpenNavigation(): boolean {
    const navigation = document.querySelector<HTMLElement & { windowSmallTrigger?: number }>('zuv-side-nav');
    if (!navigation?.contains(this.host) || !this.drawerIsOpen) return false;
    // With a trigger of 1000 and an open drawer, a window 1200 wide gives true and the menu button
    // goes; at 900 it comes back.
    return window.innerWidth >= (navigation.windowSmallTrigger ?? ScreenBreakpoint.XXL);
  }

  @Listen('drawerStateChanged', { target: 'window' })
  protected handleDrawerState({ detail }: CustomEvent<{ state: boolean }>) {
    // Stored first, because the decision below reads it.
    this.drawerIsOpen = detail.state;
    this.shouldShowMenuButton();
  }

  @Listen('resize', { target: 'window', passive: true })
  protected onScreenResize() {
    // Asked on each resize, not only when the size name changes: the navigation's trigger width
    // can lie anywhere within one of the sizes.
    this.shouldShowMenuButton();
    const screenSize = findScreenSize();
    if (screenSize === this.screenSize) return;
    // Set before the event goes out, so listeners that look at the header find the new size.
    this.screenSize = screenSize;
    this.zuvScreenChangedEvent.emit(screenSize);
  }

  // Shadow

  @Watch('headerFor')
  protected followContent() {
    // Without this, the former content would go on switching the shadow after `headerFor` has
    // changed.
    this.mainContent?.removeEventListener('scroll', this.followScroll);
    this.mainContent = this.headerFor ? document.getElementById(this.headerFor) : null;
    this.mainContent?.addEventListener('scroll', this.followScroll, { passive: true });
    // The content may already be scrolled when it is found; without content this clears the
    // shadow.
    this.followScroll();
  }

  /**
   * An arrow function in a field, so that adding and removing the listener use the same reference.
   */
  private followScroll = () => {
    this.hasShadow = (this.mainContent?.scrollTop ?? 0) > 0;
  };

  // Colours

  private get themeBrand() {
    // Null makes the readers fall back to their defaults: no inline colours and no brand colour
    // for the icons.
    return this.disableTheming || this.isOverlay ? null : getThemeBrand();
  }

  private get hasGradient() {
    return !this.disableGradient && !this.isOverlay && !this.themeBrand?.background;
  }

  /** The colours of title and buttons depend on what the header has just been drawn on. */
  private findSurface() {
    clearBackgroundColorCache();
    const isOnDark = isColorDark(getBlendedBackgroundColor(this.host.querySelector('.header-container')));
    // Ends the cycle: a changed value triggers a render, which measures again, finds the same
    // answer and stops here. It also spares the buttons a forced render each time.
    if (isOnDark === this.isOnDark) return;
    this.isOnDark = isOnDark;
    // None of the buttons' own properties changed, so they have to be told. The query also reaches
    // buttons that the page put into the slots.
    for (const button of this.host.querySelectorAll('zuv-button')) forceUpdate(button);
  }

  private changeIconColors() {
    // Covers buttons inside an element with the "icons" slot as well as buttons that carry the
    // slot themselves.
    setButtonIconColor(
      this.host.querySelectorAll('[slot="icons"] zuv-button, zuv-button[slot="icons"]'),
      this.isOverlay,
    );
  }

  // Rendering

  private emitEvent(button: 'back' | 'close') {
    if (button === 'back') this.zuvNavBackButtonSelected.emit();
    else this.zuvNavCloseButtonSelected.emit();
  }

  /**
   * Reports the key only; the close event itself comes from the click handler.
   */
  private reportKey = ({ keyCode }: KeyboardEvent) => {
    if (keyCode === KeyCode.ENTER || keyCode === KeyCode.SPACE) this.zuvHeaderClosedViaKeyboard.emit();
  };

  /**
   * Gives the button and, if there is a label, its tooltip, which finds the button by id. The id
   * may come from the page and is therefore escaped: unescaped, "nav.close" would mean an element
   * "nav" with the class "close".
   */
  private renderButton({ id, label, icon, attributes }: HeaderButton) {
    return [
      <zuv-button
        key={id}
        id={id}
        data-automation={id}
        emphasis="low"
        iconOnly
        aria-label={label}
        manualColor={this.manualColor}
        isDark={this.isDark}
        {...attributes}>
        <zuv-icon slot="icon-only" name={icon} color={this.iconColor}></zuv-icon>
      </zuv-button>,
      label && (
        <zuv-tooltip
          key={`${id}-tooltip`}
          ref={tooltip => (this.tooltips[icon] = tooltip)}
          selector={`#${CSS.escape(id)}`}
          text={label}
          appendToBody></zuv-tooltip>
      ),
    ];
  }

  private get iconColor() {
    // Undefined leaves the colour to the host or, without a brand, to the icon's default.
    return this.manualColor ? undefined : this.themeBrand?.contrast;
  }

  private renderButtons() {
    const { headerId, manualColor, isDark } = this;
    // `text('BACK_BUTTON_TEXT')` looks up "NAVIGATION.BACK_BUTTON_TEXT.message". The translations
    // are fetched anew on each render.
    const text = (key: string) => translateComponentText(tembraConfig.get('_t'), `NAVIGATION.${key}.message`);
    return (
      <div class="icons">
        {this.isShowingMenuButton && (
          <zuv-nav-menu-button
            buttonAriaLabel={this.menuButtonAriaLabel}
            manualColor={manualColor}
            isDark={isDark}
            color={this.iconColor}></zuv-nav-menu-button>
        )}
        {this.showBackButton &&
          this.renderButton({
            id: this.backButtonId || `nav-back-button-${headerId}`,
            label: this.backButtonAriaLabel || text('BACK_BUTTON_TEXT'),
            icon: 'go-back',
            attributes: { onClick: () => this.emitEvent('back') },
          })}
        {this.showCloseButton &&
          this.renderButton({
            id: this.closeButtonId || `nav-close-button-${headerId}`,
            label: this.closeButtonAriaLabel || text('CLOSE_BUTTON_TEXT'),
            icon: 'close',
            attributes: {
              tabindex: '0',
              'aria-describedby': `header-title-${headerId}`,
              onClick: () => this.emitEvent('close'),
              onKeyDown: this.reportKey,
            },
          })}
        <slot name="logo"></slot>
      </div>
    );
  }

  /**
   * The heading's id is the one that the close button names in `aria-describedby`, so the two must
   * change together.
   */
  private renderTitle() {
    const { hasLeftSlot, heading, headerId, isOnDark, isOverlay, subtitle } = this;
    const Heading = `h${this.headerPriority}`;
    const look = isOnDark || isOverlay ? '' : '-light';
    // An empty string removes an inline colour set earlier, and the class decides again.
    const style = { color: this.themeBrand?.contrast ?? '' };
    return (
      <div class={{ headings: !hasLeftSlot, 'left-slot': hasLeftSlot, 'headings-truncate': this.truncate }}>
        <div class="header-truncate">
          {hasLeftSlot && <slot name="left"></slot>}
          {heading && (
            <Heading id={`header-title-${headerId}`} class={`title nav-title${look}`} style={style}>
              {heading}
            </Heading>
          )}
          {heading && subtitle && (
            <div id={`header-subtitle-${headerId}`} class={`subtitle nav-subtitle${look}`} style={style}>
              {subtitle}
            </div>
          )}
        </div>
      </div>
    );
  }

  render() {
    const { avatarSrc, hasLeftSlot, headerRole, isOverlay, isShowingMenuButton } = this;
    // A `header` element brings a role of its own, which would compete with the one on the host.
    const Container = headerRole ? 'div' : 'header';
    return (
      <Host
        role={headerRole ?? undefined}
        class={{
          'zuv-has-gradient': this.hasGradient,
          'zuv-has-subtitle': !!this.subtitle,
          'zuv-is-overlay': isOverlay,
          'zuv-mobile': this.screenSize === 'mobile',
          'zuv-has-shadow': this.hasShadow,
          'zuv-has-truncate': this.truncate,
          'zuv-has-verical-divider': this.hasVerticalDivider,
          'zuv-small-header': this.smallHeader,
        }}>
        <Container
          style={{ backgroundColor: this.themeBrand?.background ?? '' }}
          class={{
            'header-container': true,
            'has-menu': !!isShowingMenuButton,
            'has-icons': this.showBackButton || !!this.showCloseButton,
            'has-avatar': !!avatarSrc,
          }}>
          <div class={{ 'zuv-nav-header-top': true, 'has-left-slot': hasLeftSlot }}>
            {this.renderButtons()}
            {this.hasVerticalDivider && (
              <zuv-divider class="zuv-nav-divider" direction="vertical" hasMargin={false}></zuv-divider>
            )}
            {avatarSrc && this.screenSize !== 'mobile' && (
              <zuv-avatar class="avatar" avatarAriaLabel={this.avatarLabel} src={avatarSrc} size="s"></zuv-avatar>
            )}
            {this.renderTitle()}
            <div class="content">
              <slot name="icons"></slot>
              <slot name="right"></slot>
              <slot name="for-task-drawer"></slot>
            </div>
          </div>
          <div class="zuv-nav-header-bottom">
            <slot name="bottom"></slot>
          </div>
        </Container>
        {isOverlay && this.hasHorizontalDivider && <zuv-divider class="zuv-no-margin-y"></zuv-divider>}
      </Host>
    );
  }
}

/**
 * The limits belong to the larger size: a width of exactly `ScreenBreakpoint.XS` is "tablet", and
 * exactly `ScreenBreakpoint.L` is "large".
 */
function findScreenSize(): HeaderScreenSize {
  const { innerWidth } = window;
  return innerWidth < ScreenBreakpoint.XS ? 'mobile' : innerWidth < ScreenBreakpoint.L ? 'tablet' : 'large';
}
