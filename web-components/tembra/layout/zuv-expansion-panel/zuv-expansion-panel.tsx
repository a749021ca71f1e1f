/*
 * Connects a trigger and a content that know nothing of each other: events from the trigger become
 * calls on the content, and the content's report becomes the panel's own event. The content alone
 * holds the open state, so `expanded` does not follow what the user does.
 */
import { Component, Element, Event, type EventEmitter, Host, Listen, Method, Prop, Watch, h } from '@stencil/core';
import { trackComponentUsage } from '../../utils';

/** Owns one `zuv-expansion-content` and toggles it for the `zuv-expansion-trigger` inside. */
@Component({ tag: 'zuv-expansion-panel', styleUrl: 'zuv-expansion-panel.scss', scoped: true })
export class ZuvExpansionPanel {
  /**
   * Until a content has announced itself, the methods do nothing and isOpen answers false.
   */
  private content?: HTMLZuvExpansionContentElement;
  private hasLoaded = false;

  @Element() private host!: HTMLElement;

  /** At load: whether the content starts open. After that every change toggles it. */
  @Prop() expanded = false;

  @Event() zuvExpansionPanelInit!: EventEmitter<HTMLElement>;
  /** The content has finished opening or closing. */
  @Event() zuvExpansionPanelActivated!: EventEmitter<{ open: boolean; element: HTMLElement }>;

  componentWillLoad() {
    this.zuvExpansionPanelInit.emit(this.host);
  }

  componentDidLoad() {
    this.hasLoaded = true;
    if (this.expanded) void this.content?.expand(false, false);
    trackComponentUsage(this.host);
  }

  @Watch('expanded')
  protected followExpanded() {
    // An earlier change needs no toggle, since componentDidLoad reads the value.
    if (this.hasLoaded) void this.toggle();
  }

  @Listen('zuvExpansionContentInit')
  protected adoptContent(event: CustomEvent<HTMLElement>) {
    // Keeps a panel further out from adopting this content.
    event.stopPropagation();
    // An inner content that comes later is ignored; one that came first is replaced by the content
    // around it.
    if (!this.content?.contains(event.detail)) this.content = event.detail as HTMLZuvExpansionContentElement;
  }

  @Listen('zuvExpansionContentWasTriggered')
  protected reportChange(event: CustomEvent<{ open: boolean }>) {
    event.stopPropagation();
    if (event.target === this.content)
      this.zuvExpansionPanelActivated.emit({ open: event.detail.open, element: this.host });
  }

  @Listen('zuvExpansionTriggered')
  @Listen('zuvExpansionTriggerActivated')
  protected followTrigger(event: CustomEvent<void>) {
    // Otherwise a panel around this one would toggle too.
    event.stopPropagation();
    void this.toggle();
  }

  @Method()
  async collapse(): Promise<void> {
    await this.content?.collapse();
  }

  @Method()
  async expand(): Promise<void> {
    await this.content?.expand();
  }

  @Method()
  async toggle(): Promise<void> {
    await this.content?.toggle();
  }

  @Method()
  async isOpen(): Promise<boolean> {
    return (await this.content?.isOpen()) ?? false;
  }

  render() {
    return <Host></Host>;
  }
}
