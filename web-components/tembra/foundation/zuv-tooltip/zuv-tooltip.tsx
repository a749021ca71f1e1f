import { Component, Element, Event, type EventEmitter, h, Host, Listen, Prop, State, Watch } from '@stencil/core';
import {
  BASE_FONT_SIZE,
  getSurfaceBehind,
  isColorDark,
  isInsideTag,
  isTouchDevice,
  KeyCode,
  trackComponentUsage,
} from '../../utils';
import { placeBeside } from './placement';

const GAP = 0.125 * BASE_FONT_SIZE;
/** Leaves room for the finger. */
const TOUCH_GAP = 2.5 * BASE_FONT_SIZE;

const SHOW_DELAY = 500;
const LEAVE_DELAY = 100;
const RECENTLY_PRESENTED_TIME = 1000;
const TOUCH_SHOW_DELAY = 500;
const TOUCH_HIDE_DELAY = 1500;

const DISMISSING_KEYS = [KeyCode.ESCAPE, KeyCode.ENTER, KeyCode.LEFT, KeyCode.UP, KeyCode.RIGHT, KeyCode.DOWN];

/** Whether the next tooltip fades in slowly. All tooltips of the page share it: going from one to the next is quick. */
let fadesSlowly = true;

type Timer = ReturnType<typeof setTimeout>;

/** A short text beside an element while the pointer rests on it, keyboard focus is on it, or after a long press. */
@Component({ tag: 'zuv-tooltip', styleUrl: 'zuv-tooltip.scss', scoped: true })
export class ZuvTooltip {
  @Element() private host!: HTMLElement;

  @Prop() text?: string;
  /** Id of the target. */
  @Prop() for?: string;
  /** The target, or a selector for it; used when `for` is not set. */
  @Prop() selector?: string | HTMLElement;
  /** "top", "bottom", "left" or "right"; without room there it takes another side. */
  @Prop() position = 'bottom';
  /** The surface is dark; without it the tooltip finds out. */
  @Prop() isDark?: boolean;
  /** Keyboard focus does not show the tooltip. */
  @Prop() hoverOnly = false;
  /** Moves the tooltip to the end of the page, out of boxes that would clip it. */
  @Prop() appendToBody?: boolean;
  @Prop() inModal = false;
  /** Raises the tooltip above others. */
  @Prop() indexModifier = 0;
  /** Milliseconds until the tooltip shows when it was shown shortly before. */
  @Prop() recentlyPresentedDelay = 150;
  /** Tells whether the tooltip is shown; the element sets it. */
  @Prop({ reflect: true, mutable: true }) zuvpresented = false;

  @State() presented = false;
  @State() recentlyPresented = false;

  @Event() zuvTooltipPresented!: EventEmitter<void>;
  @Event() zuvTooltipDismissed!: EventEmitter<void>;

  private target: HTMLElement | null = null;
  private content?: HTMLElement;
  private inOverlay = false;
  /** Removes the listeners on the target and on the content. */
  private listening?: AbortController;
  private removals?: MutationObserver;
  private showTimer?: Timer;
  private longPressTimer?: Timer;
  private resetTimer?: Timer;
  private isPointerInTarget = false;
  private isPointerInContent = false;
  private presentedAt = { x: 0, y: 0 };
  /** Gives the page its text selection back after a press. */
  private restoreSelection?: () => void;

  connectedCallback() {
    if (this.content) this.listen();
  }

  disconnectedCallback() {
    this.listening?.abort();
    this.removals?.disconnect();
    this.restoreSelection?.();
    clearTimeout(this.showTimer);
    clearTimeout(this.longPressTimer);
  }

  componentWillLoad() {
    this.detectOverlay();
    if (this.appendToBody) document.body.append(this.host);
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
    this.tooltipInit();
  }

  private detectOverlay() {
    this.inOverlay = isInsideTag('zuv-modal', this.host) || isInsideTag('zuv-dialog', this.host);
  }

  @Watch('selector')
  protected handleSelector() {
    if (this.content) this.tooltipInit();
  }

  private tooltipInit() {
    this.target = this.getTargetElement(this.host.getRootNode() as Document | ShadowRoot);
    this.listen();
  }

  private getTargetElement(root: Document | ShadowRoot): HTMLElement | null {
    const { for: id, selector } = this;
    if (id && !/[()]/.test(id)) return root.getElementById(id);
    if (selector instanceof HTMLElement) return selector;
    return selector && !/[()]/.test(selector) ? root.querySelector<HTMLElement>(selector) : null;
  }

  private listen() {
    this.listening?.abort();
    this.listening = new AbortController();
    const { signal } = this.listening;

    this.content?.addEventListener('mouseenter', () => (this.isPointerInContent = true), { signal });
    this.content?.addEventListener('mouseleave', this.leaveContent, { signal });

    const { target } = this;
    if (!target) return;
    if (isTouchDevice) {
      target.addEventListener('touchstart', this.startLongPress, { signal, passive: true });
      target.addEventListener('touchend', this.endLongPress, { signal });
      target.addEventListener('touchcancel', this.cancelLongPress, { signal });
    } else {
      target.addEventListener('mouseenter', this.enter, { signal });
      target.addEventListener('mouseleave', this.leave, { signal });
      if (!this.hoverOnly) target.addEventListener('focusin', this.enter, { signal });
    }
    if (isTouchDevice || !this.hoverOnly) target.addEventListener('focusout', this.leave, { signal });
  }

  private enter = (event?: Event) => {
    if (event?.type === 'focusin' && !(event.target as Element).classList.contains('focus-visible')) return;
    this.isPointerInTarget = true;
    fadesSlowly = !this.recentlyPresented;
    this.showTimer = setTimeout(
      () => {
        if (!this.isPointerInTarget) return;
        this.present();
        this.handleTooltipPresented();
      },
      this.recentlyPresented ? this.recentlyPresentedDelay : SHOW_DELAY,
    );
  };

  private leave = () => {
    clearTimeout(this.showTimer);
    this.isPointerInTarget = false;
    setTimeout(() => {
      if (!this.isPointerInTarget && !this.isPointerInContent) this.dismiss();
    }, LEAVE_DELAY);
  };

  private leaveContent = () => {
    this.isPointerInContent = false;
    this.leave();
  };

  private startLongPress = () => {
    this.restoreSelection?.();
    const { style } = document.body;
    const { userSelect, webkitUserSelect } = style;
    this.restoreSelection = () => {
      Object.assign(style, { userSelect, webkitUserSelect });
      this.restoreSelection = undefined;
    };
    Object.assign(style, { userSelect: 'none', webkitUserSelect: 'none' });

    clearTimeout(this.longPressTimer);
    this.longPressTimer = setTimeout(() => {
      this.longPressTimer = undefined;
      this.enter();
    }, TOUCH_SHOW_DELAY);
  };

  private endLongPress = (event: TouchEvent) => {
    const wasTap = this.longPressTimer !== undefined;
    // After a long press the finger only lets go of the tooltip and must not press the target as well.
    if (!wasTap && event.cancelable) event.preventDefault();
    this.cancelLongPress();
  };

  /** When the finger starts to scroll, the browser cancels the touch instead of ending it. */
  private cancelLongPress = () => {
    clearTimeout(this.longPressTimer);
    this.longPressTimer = undefined;
    this.restoreSelection?.();
    setTimeout(this.leave, TOUCH_HIDE_DELAY);
  };

  private present() {
    const { host, target } = this;
    const button = target?.shadowRoot?.querySelector('.zuv-button-native');
    if (this.presented || !target || button?.getAttribute('aria-expanded') === 'true') return;
    host.style.setProperty('--zuv-tooltip-zIndex', String(this.getZIndex()));
    this.presented = true;
    this.syncPresentedAttribute();
    const { x, y } = target.getBoundingClientRect();
    this.presentedAt = { x, y };
    try {
      this.placeContent(target);
      this.watchRemovals(target);
    } catch (error) {
      console.error(error);
      this.presented = false;
      this.syncPresentedAttribute();
    }
  }

  private placeContent(target: HTMLElement) {
    const { host, content } = this;
    if (!content) return;
    const moveTo = (top: number, left: number) => {
      content.style.setProperty('--zuv-tooltip-pos-top', `${top}px`);
      content.style.setProperty('--zuv-tooltip-pos-left', `${left}px`);
    };
    content.style.setProperty('--zuv-tooltip-pos-top', '0');
    content.style.setProperty('--zuv-tooltip-pos-left', '0');
    // Inside an animated or contained box, "fixed" counts from that box and not from the viewport.
    const origin = content.getBoundingClientRect();
    const gap = isTouchDevice ? TOUCH_GAP : GAP;
    const { side, top, left, bridge } = placeBeside(content, target, this.position, gap, left =>
      moveTo(0, left - origin.left),
    );
    moveTo(top - origin.top, left - origin.left);
    content.style.setProperty('--zuv-tooltip-gap', bridge);
    host.style.setProperty('--zuv-tooltip-transition-duration', fadesSlowly ? '300ms' : '50ms');
    host.classList.add(`tooltip-${side}`);
  }

  private watchRemovals(target: HTMLElement) {
    this.removals = new MutationObserver(() => {
      if (!target.isConnected) this.dismissTooltip();
    });
    this.removals.observe(document.documentElement, { childList: true, subtree: true });
  }

  private dismiss(): boolean {
    if (!this.presented) return false;
    try {
      this.presented = false;
      this.syncPresentedAttribute();
      this.handleTooltipDismissed();
      this.removals?.disconnect();
    } catch (error) {
      console.error(error);
      this.presented = true;
      this.syncPresentedAttribute();
    }
    return true;
  }

  /** Hides the tooltip when its target is no longer where it was. */
  private dismissTooltip() {
    if (!this.presented) return;
    const { x, y } = this.target?.getBoundingClientRect() ?? {};
    if (x !== this.presentedAt.x || y !== this.presentedAt.y) this.dismiss();
  }

  private handleTooltipPresented() {
    clearTimeout(this.resetTimer);
    this.recentlyPresented = true;
    this.zuvTooltipPresented.emit();
  }

  private handleTooltipDismissed() {
    clearTimeout(this.resetTimer);
    this.resetTimer = setTimeout(() => (this.recentlyPresented = false), RECENTLY_PRESENTED_TIME);
    this.zuvTooltipDismissed.emit();
  }

  private syncPresentedAttribute() {
    this.zuvpresented = this.presented;
  }

  private getZIndex(): number {
    return 20_000 + document.querySelectorAll('.zuv-overlay-presented').length + this.indexModifier + 1;
  }

  @Listen('resize', { target: 'window', passive: true })
  protected handleResize() {
    this.dismissTooltip();
  }

  @Listen('scroll', { target: 'window', capture: true, passive: true })
  protected onScroll() {
    this.dismissTooltip();
  }

  @Listen('keyup', { target: 'window', capture: true })
  protected keyDownHandler(event: KeyboardEvent) {
    this.handleTextKeyEvents(event);
  }

  private handleTextKeyEvents(event: KeyboardEvent) {
    if (!DISMISSING_KEYS.includes(event.keyCode)) return;
    // Escape closes the tooltip alone, not the dialog around it.
    if (event.keyCode === KeyCode.ESCAPE && this.presented) event.stopPropagation();
    this.dismiss();
  }

  @Listen('mouseup', { target: 'window', passive: true })
  protected handleClick() {
    clearTimeout(this.showTimer);
    this.dismiss();
  }

  private getBgColor(): boolean {
    return this.isDark ?? (!!this.target && isColorDark(getSurfaceBehind(this.target)));
  }

  render() {
    return (
      <Host
        role="tooltip"
        aria-hidden="true"
        tabindex="-1"
        class={{
          presented: this.presented,
          zuv_sys_color_text_highEmphasis_onDark: this.getBgColor(),
          'zuv-tooltip-in-overlay': this.inModal || this.inOverlay,
        }}>
        <div class="tooltip-wrapper">
          <div class="tooltip-content" ref={content => (this.content = content)}>
            <div class="tooltip-text">{this.text}</div>
          </div>
        </div>
      </Host>
    );
  }
}
