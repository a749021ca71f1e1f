import {
  Component,
  Element,
  Event,
  type EventEmitter,
  forceUpdate,
  h,
  Host,
  Method,
  Prop,
  State,
  Watch,
} from '@stencil/core';
import {
  colorNameToToken,
  renderAnnouncementSpan,
  renderLiveRegion,
  tembraConfig,
  trackComponentUsage,
} from '../../utils';
import { formatPercent, getIndicatorColor, withdrawAnnouncement } from '../progress/progress';

/** A thin bar over the full width, without text. */
@Component({ tag: 'zuv-progress-minimal', styleUrl: 'zuv-progress-minimal.scss', shadow: true })
export class ZuvProgressMinimal {
  @Element() private host!: HTMLElement;

  @Prop() isThin = false;
  /** Name of a colour, or a CSS colour; the brand's colour by default. */
  @Prop() color?: string;
  @Prop() hasTrack = true;
  /** How much of the work is done, 1 for all of it. Without a value the bar moves on its own. */
  @Prop() value?: number;
  /** Tells screen readers what is in progress. */
  @Prop() description?: string;
  /** Moves without a value. */
  @Prop() indeterminate = false;
  /** New values are not read out. */
  @Prop() disableLiveRegion = false;

  @State() hideLiveRegion = true;
  @State() isCollapsed = false;

  /** The value has reached 1. */
  @Event() zuvComplete!: EventEmitter<void>;
  /** The bar has folded away after `collapse`. */
  @Event() zuvCollapseAnimationEnd!: EventEmitter<void>;
  /** The bar has grown to its new value. */
  @Event() zuvProgressAnimationEnd!: EventEmitter<void>;

  private hasLoaded = false;
  private stopListening?: () => void;

  connectedCallback() {
    this.stopListening = tembraConfig.onChange('theme', () => void this.forceRender());
  }

  disconnectedCallback() {
    this.stopListening?.();
  }

  componentDidLoad() {
    this.hasLoaded = true;
    trackComponentUsage(this.host);
  }

  @Watch('value')
  protected handleValue(value: number | undefined) {
    // The initial value is not a change.
    if (value === undefined || !this.hasLoaded) return;
    if (value >= 1) this.zuvComplete.emit();
    if (this.disableLiveRegion) return;
    this.hideLiveRegion = false;
    withdrawAnnouncement(this);
  }

  /** Collapses the bar and sends `zuvCollapseAnimationEnd` when it is gone. */
  @Method()
  async collapse(): Promise<void> {
    this.isCollapsed = true;
  }

  @Method()
  async forceRender(): Promise<void> {
    forceUpdate(this);
  }

  private endCollapse = (event: TransitionEvent) => {
    if (event.target === this.host && event.propertyName === 'transform' && this.isCollapsed) {
      this.zuvCollapseAnimationEnd.emit();
    }
  };

  render() {
    const { color, description, isCollapsed, value } = this;
    const background = colorNameToToken(color) ?? getIndicatorColor();
    const isMoving = this.indeterminate || value === undefined;
    const fraction = Math.min(1, Math.max(0, value ?? 0));
    return (
      <Host
        onTransitionEnd={this.endCollapse}
        class={{
          'zuv-progress-minimal-thin': this.isThin,
          'zuv-progress-minimal-expanded': !isCollapsed,
          'zuv-progress-minimal-collapsed': isCollapsed,
        }}>
        {!this.disableLiveRegion &&
          renderLiveRegion(
            null,
            renderAnnouncementSpan({ show: !this.hideLiveRegion }, `${description ?? ''}, ${formatPercent(fraction)}`),
          )}
        <div
          class="progress-minimal-container"
          role="progressbar"
          aria-label={description}
          aria-valuemin={isMoving ? undefined : 0}
          aria-valuemax={isMoving ? undefined : 1}
          aria-valuenow={isMoving ? undefined : fraction}
          aria-valuetext={isMoving ? undefined : formatPercent(fraction)}>
          {this.hasTrack && <div class="zuv-progress-minimal-track"></div>}
          {isMoving ? (
            [
              <div class="zuv-progress-minimal-bar-inc" style={{ background }}></div>,
              <div class="zuv-progress-minimal-bar-dec" style={{ background }}></div>,
            ]
          ) : (
            <div
              class="zuv-progress-minimal-bar"
              style={{ width: `${100 * fraction}%`, background }}
              onTransitionEnd={() => this.zuvProgressAnimationEnd.emit()}></div>
          )}
        </div>
      </Host>
    );
  }
}
