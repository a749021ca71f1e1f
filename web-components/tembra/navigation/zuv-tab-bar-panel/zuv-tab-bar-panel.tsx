/*
 * Switches containers through their inline `display` alone. A created tab shows or hides its own
 * container, and a selected tab hides the one remembered in `currentActiveContainer` before it
 * shows its own. A tab without a matching container changes nothing, so the former one stays
 * shown.
 */
import { Component, Element, Listen, h } from '@stencil/core';
import { trackComponentUsage } from '../../utils';

/** Around a `zuv-tab-bar` and its containers: shows the one whose id is the selected tab's `identifier`. */
@Component({ tag: 'zuv-tab-bar-panel', styleUrl: 'zuv-tab-bar-panel.scss', shadow: true })
export class ZuvTabBarPanel {
  private currentActiveContainer?: HTMLElement;

  @Element() private host!: HTMLElement;

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  @Listen('zuvTabCreated')
  protected onTabCreated({ target }: CustomEvent<void>) {
    const { identifier, isActive } = target as HTMLZuvTabElement;
    const container = this.findContainer(identifier);
    if (!container) return;
    container.style.display = isActive ? '' : 'none';
    if (isActive) this.currentActiveContainer = container;
  }

  @Listen('zuvTabSelected')
  protected onTabSelected({ detail }: CustomEvent<{ identifier: string }>) {
    const container = this.findContainer(detail.identifier);
    if (!container) return;
    // Hiding comes first, so that a container that is selected again ends up shown.
    if (this.currentActiveContainer) this.currentActiveContainer.style.display = 'none';
    container.style.display = '';
    this.currentActiveContainer = container;
  }

  private findContainer(identifier: string | undefined) {
    // Unescaped, an id such as "3 gamma" would make the selector invalid, as it starts with a
    // digit and contains a space.
    return identifier ? this.host.querySelector<HTMLElement>(`#${CSS.escape(identifier)}`) : null;
  }

  render() {
    return <slot></slot>;
  }
}
