import {
  Component,
  Element,
  Event,
  type EventEmitter,
  Host,
  Listen,
  Method,
  Prop,
  Watch,
  forceUpdate,
  h,
} from '@stencil/core';
import {
  type Debounced,
  KeyCode,
  SLIDER_NEXT_CLASS,
  SLIDER_PREVIOUS_CLASS,
  applyFocusVisible,
  debounce,
  getBlendedBackgroundColor,
  getSurfaceBehind,
  inheritAttributes,
  isColorLight,
  keepKeyPress,
  redirectSyntheticClick,
  renderDescribedBySpan,
  trackComponentUsage,
} from '../../utils';
import { FormButton, toButtonType } from './form-button';
import { DELEGATED, followPageChanges } from './page-changes';

const BADGE_WAIT = 100;

/** A push button. Icons go into the slots "parent-icon" and "child-icon", or "icon-only" for a round button. */
@Component({ tag: 'zuv-button', styleUrl: 'zuv-button.scss', shadow: { delegatesFocus: true } })
export class ZuvButton {
  private buttonRole = 'button';
  private tabIndex?: string;
  private innerButtonsDelegatedAttributes: Record<string, string> = {};
  private innerButton!: HTMLButtonElement;
  private tooltip?: HTMLZuvTooltipElement;
  private readonly formButton = new FormButton();
  /** Enter or Space was pressed, and the click that it causes hasn't arrived yet. */
  private isKeypress = false;
  /** The click that a key press has caused. */
  private keyClick?: MouseEvent;
  private isPassingClickOn = false;
  /** The button had the focus when it was disabled. */
  private hasLostFocus = false;
  private waitingBadgeStep?: Debounced<[]>;

  @Element() private host!: HTMLElement;

  /** With `aria-busy`, such as while a form is being sent, the disabled button keeps the focus. */
  @Prop({ reflect: true }) disabled = false;
  /** Sent with the form, together with `value`. */
  @Prop() name?: string;
  /** Takes the full width of its container. */
  @Prop({ reflect: true }) expand = false;
  /** Size in rem of the `parentIcon` of a round button. */
  @Prop() iconSize?: number;
  /** The look for dark surfaces, whatever the background. */
  @Prop() isDark = false;
  /** In a toolbar: the label stands under the icons. */
  @Prop() vertical = false;
  /** "high", "mid" or "low". */
  @Prop({ reflect: true }) emphasis = 'high';
  /** "medium" or "large". */
  @Prop({ reflect: true }) size = 'medium';
  /** What a click does to the form: "button" (nothing), "submit" or "reset". */
  @Prop() type = 'button';
  /** A round button around one icon; give it an "aria-label". */
  @Prop() iconOnly = false;
  @Prop() smallHover = false;
  /** Drawn inside an input field, without the colours of its emphasis. */
  @Prop() isInputButton = false;
  /** Name of an icon before the label. */
  @Prop({ reflect: true }) parentIcon?: string;
  /** Name of an icon after the label. */
  @Prop({ reflect: true }) childIcon?: string;
  @Prop({ reflect: true }) noMinWidth = false;
  /** Low emphasis: the label, not the box, lines up with the text around it. */
  @Prop({ reflect: true }) isOutdented = false;
  @Prop() zuvStepperNextButton = false;
  @Prop() zuvStepperPrevButton = false;
  /** Read out after the label, never shown. */
  @Prop() description: string | null = null;
  /** Tells assistive technology whether the button is `selected`. */
  @Prop() isToggle = false;
  @Prop() selected = false;
  /** Sent with the form; a button toggle reports it. */
  @Prop() value?: any;
  @Prop() inToolbar = false;
  /** The button doesn't adapt to its background: its owner sets `isDark`. */
  @Prop() manualColor = false;
  @Prop() parentIconAriaLabel: string | null = null;
  @Prop() childIconAriaLabel: string | null = null;
  @Prop() tooltipText: string | null = null;
  /** Id of the form the button belongs to, when it stands outside. */
  @Prop({ reflect: true }) form?: string;

  /** The button was used, by key, pointer or script; carries the event that did it. */
  @Event() zuvMenuTrigger!: EventEmitter<KeyboardEvent | MouseEvent>;
  @Event() zuvStepperNext!: EventEmitter<void>;
  @Event() zuvStepperPrev!: EventEmitter<void>;
  @Event() zuvFocus!: EventEmitter<void>;
  @Event() zuvBlur!: EventEmitter<void>;

  connectedCallback() {
    this.formButton.attach(this.host, this.form, this.formSettings);
  }

  disconnectedCallback() {
    this.formButton.detach();
    this.waitingBadgeStep?.cancel();
  }

  componentWillLoad() {
    this.tabIndex = this.host.getAttribute('tabindex') ?? undefined;
    this.buttonRole = inheritAttributes({ role: 'button' }, this.host, { removeFromElement: true })['role'] || 'button';
  }

  componentWillRender() {
    this.delegateAttributes();
    if (!this.isUnreachable || this.host.shadowRoot!.activeElement !== this.innerButton) return;
    this.hasLostFocus = true;
    this.innerButton.blur();
  }

  componentDidRender() {
    if (this.tooltip) this.tooltip.selector = this.innerButton;
    if (this.host.firstElementChild) this.settleIcons();
    if (this.hasLostFocus && !this.disabled) this.takeFocusBack();
  }

  componentDidLoad() {
    applyFocusVisible(this.host.shadowRoot!, true);
    trackComponentUsage(this.host);
    followPageChanges(this.host);
  }

  /** Whether the button can't have the focus. */
  private get isUnreachable() {
    return this.disabled && this.host.getAttribute('aria-busy') !== 'true';
  }

  /** Restores the focus, unless the user has moved on. */
  private takeFocusBack() {
    this.hasLostFocus = false;
    const { activeElement, body } = this.host.ownerDocument;
    if (!activeElement || activeElement === body) this.innerButton.focus({ preventScroll: true });
  }

  @Watch('disabled')
  @Watch('name')
  @Watch('type')
  @Watch('value')
  protected updateFormButton() {
    this.formButton.update(this.formSettings);
  }

  @Watch('form')
  protected changeForm() {
    if (this.host.isConnected) this.formButton.attach(this.host, this.form, this.formSettings);
  }

  private get formSettings() {
    const { type, name, value, disabled } = this;
    return { type: toButtonType(type), name, value, disabled };
  }

  @Method()
  async forceRender(): Promise<void> {
    forceUpdate(this);
  }

  @Method()
  async setFocus(): Promise<void> {
    this.innerButton?.focus();
  }

  @Method()
  async hasFocus(): Promise<boolean> {
    return this.host.matches(':focus-within');
  }

  /** Runs before the page's listeners: they get a script's click once, from the native button, or not at all. */
  @Listen('click', { capture: true })
  protected checkClick(event: MouseEvent) {
    // Noted here, because the page's listeners may move the focus. `detail` counts the clicks of a pointer: if it isn't 0,
    // the key press before didn't cause this click.
    if (this.isKeypress && event.detail === 0) this.keyClick = event;
    if (this.disabled) event.stopImmediatePropagation();
    // Clicks from before the element had loaded arrive late; the page has already received those.
    else if (event.target === this.host && event.eventPhase !== event.NONE) {
      redirectSyntheticClick(event, this.innerButton);
    }
  }

  @Listen('click')
  protected handleClick(event: MouseEvent) {
    if (this.disabled) return;
    if (this.isPassingClickOn) {
      event.stopPropagation();
      return;
    }
    this.isKeypress = false;
    if (event !== this.keyClick) this.zuvMenuTrigger.emit(event);
    this.formButton.press();
    if (this.zuvStepperNextButton) this.zuvStepperNext.emit();
    if (this.zuvStepperPrevButton) this.zuvStepperPrev.emit();
    if (this.iconOnly) this.passClickOn();
  }

  /** A round button around a checkbox or radio icon is that icon's larger target. */
  private passClickOn() {
    this.isPassingClickOn = true;
    this.host.querySelector<HTMLElement>('zuv-radio-icon, zuv-checkbox-icon')?.click();
    this.isPassingClickOn = false;
  }

  @Listen('keydown')
  protected handleKeyDown(event: KeyboardEvent) {
    const isSpace = event.keyCode === KeyCode.SPACE;
    if ((!isSpace && event.keyCode !== KeyCode.ENTER) || this.disabled || this.isSliderButton) return;
    if (isSpace && this.buttonRole === 'link') {
      event.preventDefault(); // Space would scroll the page; it doesn't follow links.
      return;
    }
    // A key that is held down repeats, but presses the button only once: "Clock on" may have become "Clock off".
    if (event.repeat) return event.preventDefault();
    keepKeyPress(this.host, event);
    this.zuvMenuTrigger.emit(event);
    // Check this last: a listener may have moved the focus away and back, as the browser's own dialogs do.
    this.isKeypress = this.host.matches(':focus-within');
  }

  private reportFocus = () => {
    // What the page's descriptions say may have changed since the last render.
    if (this.describedBy.length) forceUpdate(this);
    this.host.addEventListener('blur', this.reportBlur, { once: true });
    this.zuvFocus.emit();
  };

  private reportBlur = () => {
    this.isKeypress = false;
    this.zuvBlur.emit();
  };

  private get isSliderButton() {
    const { classList } = this.host;
    return classList.contains(SLIDER_NEXT_CLASS) || classList.contains(SLIDER_PREVIOUS_CLASS);
  }

  private delegateAttributes() {
    for (const name of DELEGATED) {
      const value = this.host.getAttribute(name);
      if (value === null) continue;
      this.host.removeAttribute(name);
      if (value) this.innerButtonsDelegatedAttributes[name] = value;
    }
    const own = [this.tooltipText && 'btn-tooltip', this.description && 'btn-desc'].filter(Boolean);
    if (own.length) this.innerButtonsDelegatedAttributes['aria-describedby'] = own.join(' ');
  }

  /** Ids of the page's elements that describe the button. */
  private get describedBy(): string[] {
    if (this.tooltipText || this.description) return [];
    return this.innerButtonsDelegatedAttributes['aria-describedby']?.split(/\s+/).filter(Boolean) ?? [];
  }

  /** Ids of the page can't be referenced from inside a shadow tree, so the page's descriptions are copied into it. */
  private renderPageDescriptions() {
    const page = this.host.getRootNode() as Document | ShadowRoot;
    return this.describedBy.map(id => renderDescribedBySpan({ id }, page.getElementById?.(id)?.textContent));
  }

  private settleIcons() {
    for (const icon of this.host.querySelectorAll('[slot="parent-icon"], [slot="child-icon"]')) {
      if (icon.getAttribute('role') !== 'presentation') icon.setAttribute('role', 'presentation');
    }
    this.updateBadgeSpace();
  }

  /** Makes room for the badge of an icon. It measures, so it waits until the changes have paused. */
  private updateBadgeSpace = () => {
    this.waitingBadgeStep ??= debounce(() => this.badgeValueChange(), BADGE_WAIT);
    this.waitingBadgeStep();
  };

  private async badgeValueChange() {
    const icon = this.host.querySelector('zuv-icon');
    if (!icon) return;
    await icon.componentOnReady();
    const width = icon.shadowRoot?.querySelector<HTMLElement>('zuv-badge')?.offsetWidth ?? 0;
    const hasBadge = icon.hasBadge && width > 0;
    const room = width - 20 + (icon.badgePosition === 'middle' ? 6 : 2);
    this.host.classList.toggle('zuv-has-badge', hasBadge);
    this.host.style.paddingRight = hasBadge ? `calc(0.25rem + ${room}px)` : '';
  }

  private get background() {
    if (this.manualColor) return undefined;
    const parent = this.host.parentElement;
    // Cells are only tinted, and measuring each of them would go through all rows of the table every time.
    const table = parent?.localName === 'td' ? parent.closest('zuv-data-table, zuv-data-driven-table') : null;
    return table ? getBlendedBackgroundColor(table) : getSurfaceBehind(this.host);
  }

  private holdsOne(selector: string) {
    return !!this.host.firstElementChild && this.host.querySelectorAll(selector).length === 1;
  }

  private get look() {
    const { disabled, iconOnly, inToolbar, isDark, background } = this;
    const isVertical = inToolbar && this.vertical;
    const emphasis = isVertical ? 'low' : ['mid', 'low'].includes(this.emphasis) ? this.emphasis : 'high';
    const size = this.size === 'large' && !inToolbar ? 'large' : 'medium';
    const hasParentIcon = !!this.parentIcon || this.holdsOne('[slot="parent-icon"], [slot="icon-only"]');
    const hasChildIcon = !!this.childIcon || this.holdsOne('[slot="child-icon"]');
    const hasIcons = hasParentIcon && hasChildIcon;
    const hasText = !isVertical && !!this.host.textContent?.trim();
    const isIconButton = !hasText && hasParentIcon !== hasChildIcon;
    const isOnLight = isColorLight(background);
    return {
      // Otherwise Ionic doesn't find the button when it keeps the Tab key within a modal.
      'ion-focusable': true,
      'zuv-color': !this.isInputButton && !iconOnly && !disabled,
      [`zuv-button-${size}`]: !iconOnly,
      [`zuv-button-${emphasis}-emphasis`]: !iconOnly,
      'zuv-icon-only': iconOnly || (isVertical && isIconButton),
      'zuv-button-disabled': disabled,
      'zuv-on-light': !isDark && isOnLight,
      'zuv-on-dark': isDark || (!!background && !isOnLight),
      'zuv-small-hover': this.smallHover,
      'zuv-no-min-width': this.noMinWidth || isVertical || emphasis === 'low' || (!hasText && hasIcons),
      'zuv-outdent': emphasis === 'low' && this.isOutdented,
      'zuv-has-icons': hasIcons,
      'zuv-button-icon': isIconButton,
      'zuv-no-button-text': !hasText,
      'zuv-button-expand': this.expand,
      'zuv-is-toggle': this.isToggle,
      'zuv-selected': this.selected,
      'zuv-in-toolbar': inToolbar,
      'zuv-button-vertical': isVertical,
    };
  }

  render() {
    const { disabled, isUnreachable, buttonRole, isDark, tooltipText } = this;
    const isVertical = this.inToolbar && this.vertical;
    // Most buttons hold only text, and a page can hold many buttons: what icons need comes with the first element.
    const hasElements = !!this.host.firstElementChild;
    return (
      <Host
        class={this.look}
        onFocus={this.reportFocus}
        onZuvBadgeValueChanged={hasElements ? this.updateBadgeSpace : undefined}>
        {this.description && renderDescribedBySpan({ id: 'btn-desc' }, this.description)}
        {this.renderPageDescriptions()}
        <button
          {...this.innerButtonsDelegatedAttributes}
          class="zuv-button-native"
          part="native"
          disabled={isUnreachable}
          aria-disabled={disabled && !isUnreachable ? 'true' : undefined}
          type={buttonRole === 'link' ? 'button' : toButtonType(this.type)}
          role={buttonRole}
          aria-pressed={this.isToggle ? String(this.selected) : undefined}
          tabindex={isUnreachable ? '-1' : this.tabIndex}
          ref={button => (this.innerButton = button!)}>
          <span class="zuv-button-inner">
            {this.parentIcon && (
              <zuv-icon
                part="parent-icon"
                class="zuv-button-parent-icon"
                name={this.parentIcon}
                role="presentation"
                iconAriaLabel={this.parentIconAriaLabel ?? undefined}
                customSize={this.iconOnly && this.iconSize ? this.iconSize : 0}
                isDark={isDark}></zuv-icon>
            )}
            {hasElements && <slot name="parent-icon"></slot>}
            {hasElements && <slot name="icon-only"></slot>}
            {!isVertical && <slot></slot>}
            {hasElements && <slot name="child-icon"></slot>}
            {this.childIcon && (
              <zuv-icon
                part="child-icon"
                class="zuv-button-child-icon"
                name={this.childIcon}
                role="presentation"
                iconAriaLabel={this.childIconAriaLabel ?? undefined}
                isDark={isDark}></zuv-icon>
            )}
          </span>
          {isVertical && <slot></slot>}
        </button>
        {tooltipText && (
          <zuv-tooltip
            id="btn-tooltip"
            text={tooltipText}
            selector={this.innerButton}
            ref={tooltip => (this.tooltip = tooltip)}></zuv-tooltip>
        )}
      </Host>
    );
  }
}
