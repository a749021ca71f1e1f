/*
 * Renders its children unchanged in a slot and logs a warning at load if there is no zuv-grid
 * directly inside.
 */
import { Component, Element, h, Host } from '@stencil/core';
import { createKzrLogger, trackComponentUsage } from '../../utils';

/** The bands (`zuv-grid`) of a page, one below the other. */
@Component({ tag: 'zuv-grid-container', styleUrl: 'zuv-grid-container.scss', scoped: true })
export class ZuvGridContainer {
  @Element() private host!: HTMLElement;

  private readonly logger = createKzrLogger('grid-container');

  componentWillLoad() {
    // A zuv-grid nested deeper doesn't count. The check runs once, before the first render, so
    // bands added or removed later are not noticed.
    if (!this.host.querySelector(':scope > zuv-grid')) {
      this.logger.warn('Grid container must have at least one zuv-grid as a child', this.host);
    }
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  render() {
    return (
      <Host>
        <slot></slot>
      </Host>
    );
  }
}
