/*
 * Delays an image download by keeping src apart from loadSrc, the address the img element really
 * gets. The first load and each change of src start a fresh observer on the host; once it reports
 * an intersection, load copies src across and the observer is dropped. The browser's load and
 * error events are then passed on as the component's own.
 */
import { Component, Element, Event, type EventEmitter, h, Prop, State, Watch } from '@stencil/core';
import { createKzrLogger, trackComponentUsage } from '../../utils';

const DELAY_WITHOUT_OBSERVER = 200;

/** An image that is downloaded once it comes into view. Style the host to size and fit it. */
@Component({ tag: 'zuv-img', styleUrl: 'zuv-img.scss', shadow: true })
export class ZuvImg {
  @Element() private host!: HTMLElement;

  @Prop() src?: string;
  /** Describes the image for screen readers. */
  @Prop() alt?: string;
  /** "presentation" marks an image that is only decoration. */
  @Prop() accessibilityRole?: string;

  @State() loadSrc?: string;
  /**
   * Unset until load runs, so the img has no error handler before it has an address.
   */
  @State() loadError?: () => void;

  @Event() zuvImgDidLoad!: EventEmitter<void>;
  /** The image could not be loaded. */
  @Event() zuvError!: EventEmitter<void>;

  private readonly logger = createKzrLogger('img');
  private observer?: IntersectionObserver;

  componentDidLoad() {
    trackComponentUsage(this.host);
    if (!this.alt && this.accessibilityRole !== 'presentation') {
      this.logger.warn(
        '"Alt" tag is needed for accessibility with zuv-img unless "accessibilityRole" attribute is set to "presentation".',
      );
    }
    this.addIO();
  }

  @Watch('src')
  protected srcChanged() {
    this.addIO();
  }

  private addIO() {
    if (this.src === undefined) return;
    if (!('IntersectionObserver' in window)) {
      // load reads src when the timer fires, so after several quick changes the latest address is
      // used.
      setTimeout(() => this.load(), DELAY_WITHOUT_OBSERVER);
      return;
    }
    // Drops the observer of an earlier src, so at most one is watching.
    this.removeIO();
    this.observer = new IntersectionObserver(([entry]) => {
      if (!entry.isIntersecting) return;
      this.load();
      // One sighting is enough; scrolling away and back does not load again.
      this.removeIO();
    });
    this.observer.observe(this.host);
  }

  private load() {
    this.loadError = () => this.zuvError.emit();
    this.loadSrc = this.src;
  }

  private removeIO() {
    this.observer?.disconnect();
    this.observer = undefined;
  }

  render() {
    return (
      <img
        decoding="async"
        src={this.loadSrc}
        alt={this.alt}
        role={this.accessibilityRole}
        onLoad={() => this.zuvImgDidLoad.emit()}
        onError={this.loadError}
      />
    );
  }
}
