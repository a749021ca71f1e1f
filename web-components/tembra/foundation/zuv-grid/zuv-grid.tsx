import { Component, Element, h, Host, Prop } from '@stencil/core';
import { isTag, trackComponentUsage } from '../../utils';

/**
 * One band of a page. Elements in it take their width from classes, one for each range of viewport widths:
 * `zuv-col-sm-1` to `-4`, `zuv-col-md-1` to `-8`, `zuv-col-lg-1` to `-12`.
 */
@Component({ tag: 'zuv-grid', styleUrl: 'zuv-grid.scss', scoped: true })
export class ZuvGrid {
  @Element() private host!: HTMLElement;

  /** "default", "large-width", "full-width" or "full-bleed". */
  @Prop() size = 'default';
  /** Below 960px the items wrap in reverse order. */
  @Prop({ reflect: true }) wrapReverse = false;
  @Prop({ reflect: true }) brandBg = false;
  @Prop({ reflect: true }) grayBg = false;
  /** Shows the band and its columns. */
  @Prop() debug = false;
  @Prop() noTopPadding = false;
  @Prop() noBottomPadding = false;
  /** "wrap", "wrap-center" or "wrap-end". */
  @Prop() wrap = 'none';

  componentWillLoad() {
    const { parentElement } = this.host;
    if (parentElement && !isTag(parentElement, 'zuv-grid-container')) {
      console.warn('zuv-grid: Grid must be within a zuv-grid-container', this.host);
    }
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  render() {
    const { host, size, wrap } = this;
    return (
      <Host
        class={{
          'zuv-default-width': size === 'default',
          'zuv-large-width': size === 'large-width',
          'zuv-full-width': size === 'full-width',
          'zuv-full-bleed': size === 'full-bleed',
          'zuv-gray-bg': this.grayBg,
          'zuv-brand-bg': this.brandBg,
          'zuv-wrap-reverse': this.wrapReverse,
          'zuv-grid-is-first': host.previousElementSibling?.tagName !== host.tagName,
          'zuv-grid-is-last': host.nextElementSibling?.tagName !== host.tagName,
          'zuv-no-top-padding': this.noTopPadding,
          'zuv-no-bottom-padding': this.noBottomPadding,
          'zuv-wrap': wrap === 'wrap',
          'zuv-wrap-center': wrap === 'wrap-center',
          'zuv-wrap-end': wrap === 'wrap-end',
          'zuv-debug': this.debug,
        }}>
        <div class="grid-row-container">
          <div class="grid-row">
            <div class="grid-items">
              <slot></slot>
            </div>
          </div>
        </div>
      </Host>
    );
  }
}
