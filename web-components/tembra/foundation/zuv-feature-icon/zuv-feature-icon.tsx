/*
 * Turns a name into the address of an SVG file, fetches it and writes the markup into the shadow
 * root. Loading starts when the component loads, when the name changes and when the shared asset
 * prefix changes; all three go through loadIcon. The address requested last is kept in svgFilePath
 * and decides which response may be shown.
 */
import { Component, Element, getAssetPath, h, Host, Prop, State, Watch } from '@stencil/core';
import { inheritAttributes, tembraConfig, trackComponentUsage } from '../../utils';
import { toSafeSvg } from '../icons/safe-svg';

/** A large icon for a feature of the product, 40 pixels square. */
@Component({ tag: 'zuv-feature-icon', styleUrl: 'zuv-feature-icon.scss', shadow: true })
export class ZuvFeatureIcon {
  @Element() private host!: HTMLElement;

  /** The feature's name, also its accessible name unless the page gives an `aria-label`. */
  @Prop() name?: string;

  @State() svgFilePath = '';
  @State() svgContent = '';

  private readonly featureIconIdentifier = '-40';
  private attrs: Record<string, string | undefined> = {};
  private stopListening?: () => void;

  connectedCallback() {
    // Subscribes on each connection and unsubscribes on disconnection, so an element moved in the
    // page doesn't pile up listeners.
    this.stopListening = tembraConfig.onChange('assetPrefix', () => void this.loadIcon());
  }

  disconnectedCallback() {
    this.stopListening?.();
  }

  componentWillLoad() {
    this.attrs = { role: 'img', 'aria-label': this.name };
    // Not awaited, so the first render doesn't wait for the network.
    void this.loadIcon();
  }

  componentWillRender() {
    this.attrs = inheritAttributes(this.attrs, this.host, {});
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  @Watch('name')
  protected async loadIcon() {
    // Without a name nothing is requested, and a picture already shown stays.
    if (!this.name) return;
    this.svgFilePath = this.getSVGPath(this.name);
    await this.getSvgContent();
  }

  private getSVGPath(name: string): string {
    // With the name "pay" and no prefix, the path is ./svg/pay-40.svg. An empty prefix counts as
    // none.
    return getAssetPath(`${tembraConfig.get('assetPrefix') || '.'}/svg/${name}${this.featureIconIdentifier}.svg`);
  }

  private async getSvgContent() {
    const path = this.svgFilePath;
    let content: string;
    try {
      const response = await fetch(path);
      // A status of 300 or above gives empty content, which removes the previous picture.
      content = response.status < 300 ? toSafeSvg(await response.text()) : '';
    } catch {
      return; // Offline: the picture shown so far is better than none.
    }
    // Responses can arrive out of order. If the name went from "pay" to "people", a late answer
    // for "pay" no longer matches svgFilePath and is dropped.
    if (path === this.svgFilePath) this.svgContent = content;
  }

  render() {
    return (
      <Host {...this.attrs}>
        <span innerHTML={this.svgContent}></span>
      </Host>
    );
  }
}
