import { Component, Element, Host, Listen, Method, Prop, h } from '@stencil/core';
import type { AccordionPanelState } from './accordion-panel-state';

/** Stacks the `zuv-accordion-panel` elements right inside it and gives them one look. */
@Component({ tag: 'zuv-accordion', styleUrl: 'zuv-accordion.scss', scoped: true })
export class ZuvAccordion {
  private isClosingOthers = false;
  private removesDividerByDefault = false;

  @Element() private host!: HTMLElement;

  /** Opening one panel closes the others. */
  @Prop() single = false;
  /** The arrow stands before the heading. */
  @Prop() leadingIcon = false;
  @Prop() headingLevel = '2';
  /** "regular", "small", or a class of the page. */
  @Prop() headingStyle = 'regular';
  @Prop() grayBg = false;
  /** The header rows reach the edges. */
  @Prop() fullWidth = false;
  /** Unless set: true for grey panels that are not full width. */
  @Prop() removeDivider?: boolean;
  /** Passed to each panel when it loads. */
  @Prop() noContentPadding = false;

  componentWillLoad() {
    this.removesDividerByDefault = this.grayBg && !this.fullWidth;
  }

  componentWillUpdate() {
    for (const panel of this.panels) void panel.setState(this.panelState);
  }

  @Listen('zuvAccordionPanelWillLoad')
  protected setUpPanel(event: CustomEvent<void>) {
    event.stopPropagation();
    const panel = event.target as HTMLZuvAccordionPanelElement;
    panel.noContentPadding = this.noContentPadding;
    void panel.setState(this.panelState);
  }

  @Listen('zuvAccordionPanelTriggered')
  protected async keepSingle(event: CustomEvent<{ isExpanded: boolean }>) {
    event.stopPropagation();
    if (!this.single || !event.detail.isExpanded || this.isClosingOthers) return;
    this.isClosingOthers = true;
    const others = this.enabledPanels.filter(panel => !panel.contains(event.target as Node));
    for (const panel of others) await panel.collapsePanel();
    this.isClosingOthers = false;
  }

  @Method()
  async expandAll(): Promise<void> {
    await Promise.all(this.enabledPanels.map(panel => panel.expandPanel()));
  }

  @Method()
  async collapseAll(): Promise<void> {
    for (const panel of this.enabledPanels) await panel.collapsePanel();
  }

  private get panels() {
    return Array.from(this.host.querySelectorAll<HTMLZuvAccordionPanelElement>(':scope > zuv-accordion-panel'));
  }

  private get enabledPanels() {
    return this.panels.filter(panel => !panel.disabled);
  }

  private get panelState(): AccordionPanelState {
    const { leadingIcon, headingLevel, grayBg, headingStyle, fullWidth } = this;
    const removeDivider = this.removeDivider ?? this.removesDividerByDefault;
    return { leadingIcon, headingLevel, grayBg, headingStyle, fullWidth, removeDivider };
  }

  render() {
    return <Host></Host>;
  }
}
