/*
 * Draws a card's title and subtitle in a shadow root, with a slot beside them for actions. The
 * title is also sent out as an event while the component loads; a later change of it redraws the
 * text but sends nothing.
 */
import { Component, Element, Event, type EventEmitter, Host, Listen, Prop, h } from '@stencil/core';
import { inheritAttributes, trackComponentUsage } from '../../utils';
import { containClick } from '../zuv-card/contain-click';

/** The title and subtitle of a card; its children are the actions beside them. */
@Component({ tag: 'zuv-card-header', styleUrl: 'zuv-card-header.scss', shadow: true })
export class ZuvCardHeader {
  @Element() private host!: HTMLElement;

  @Prop() cardTitle?: string;
  @Prop() subtitle?: string;

  /** Sent once, before the first render, with the title. */
  @Event() zuvCardHeader!: EventEmitter<string | undefined>;

  componentWillLoad() {
    this.zuvCardHeader.emit(this.cardTitle);
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  @Listen('click')
  protected keepClick(event: MouseEvent) {
    // A click on the title is retargeted from the shadow root to the host, so it passes on to the
    // card; a slotted button stays the target and is stopped.
    containClick(event, this.host);
  }

  render() {
    const { role, ariaLevel } = inheritAttributes({ role: 'heading', 'aria-level': '2' }, this.host);
    return (
      <Host role={role} aria-level={role === 'heading' ? ariaLevel : undefined}>
        <div class="zuv-header-container">
          <div class="titles">
            <zuv-card-title>{this.cardTitle}</zuv-card-title>
            <zuv-card-subtitle>{this.subtitle}</zuv-card-subtitle>
          </div>
          <slot></slot>
        </div>
      </Host>
    );
  }
}
