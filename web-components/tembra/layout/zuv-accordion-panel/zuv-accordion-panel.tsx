/*
 * Renders a heading button over a collapsible body and keeps both in step through `active`.
 * Clicks, keys and the public methods end in trigger(), which sets `active` and emits; the next
 * render hands the value to the expansion panel. The expansion content answers with its own
 * events, which turn the arrow and become this panel's "will" and "did" events. Those handlers
 * compare the event's target with the panel's own content, because events from panels nested in
 * the body can bubble up to them.
 */
import { Component, Element, Event, type EventEmitter, Host, Listen, Method, Prop, State, h } from '@stencil/core';
import { getChildElements, inheritAttributes, makeUniqueId } from '../../utils';
import type { AccordionPanelState } from '../zuv-accordion/accordion-panel-state';

/** A section whose heading opens and closes its body. Slots: "header", "secondary", and the body. */
@Component({ tag: 'zuv-accordion-panel', styleUrl: 'zuv-accordion-panel.scss', scoped: true })
export class ZuvAccordionPanel {
  /**
   * Made once per instance, so the links between button and body (aria-controls, aria-labelledby)
   * hold across renders and between panels.
   */
  private readonly panelId = makeUniqueId('expansion-panel');
  private readonly buttonId = makeUniqueId('expansion-panel-trigger');
  private bodyAttributes: Record<string, string> = { role: 'group' };
  private isMouseDown = false;
  /**
   * Set by the ref in render(), so it is undefined before the first render.
   */
  private content!: HTMLZuvExpansionContentElement;

  @Element() private host!: HTMLElement;

  /** The heading, unless an element fills the slot "header". */
  @Prop() header?: string;
  /** The user cannot open or close it; its methods still do. */
  @Prop() disabled = false;
  /** Open, or opening. */
  @Prop({ reflect: true, mutable: true }) active = false;
  /** Inside an accordion, the accordion's setting applies instead. */
  @Prop() noContentPadding = false;

  @State() headingLevel = '2';
  @State() headingStyle = 'regular';
  @State() leadingIcon = false;
  @State() fullWidth = false;
  @State() grayBg = false;
  @State() removeDivider = true;
  /**
   * Unset until the content first opens or closes; until then the icon gets no arrow class.
   */
  @State() arrow?: 'expanded' | 'collapsed';

  @Event() zuvAccordionPanelWillLoad!: EventEmitter<void>;
  /** The user or a method changed `active`. Doesn't bubble out of an accordion. */
  @Event() zuvAccordionPanelTriggered!: EventEmitter<{ isExpanded: boolean }>;
  @Event() zuvAccordionPanelWillOpen!: EventEmitter<void>;
  @Event() zuvAccordionPanelWillClose!: EventEmitter<void>;
  @Event() zuvAccordionPanelDidOpen!: EventEmitter<void>;
  @Event() zuvAccordionPanelDidClose!: EventEmitter<void>;

  componentWillLoad() {
    this.zuvAccordionPanelWillLoad.emit();
  }

  componentWillRender() {
    // The earlier result goes in again, because attributes taken off the host in one render can't
    // be read there in the next.
    this.bodyAttributes = inheritAttributes(this.bodyAttributes, this.host, { removeFromElement: true });
  }

  /**
   * Changes only the fields that are given: null or undefined keeps the current value, while false
   * counts. `{ leadingIcon: false }` moves the icon and leaves the rest alone.
   */
  @Method()
  async setState(state: Partial<AccordionPanelState>): Promise<void> {
    this.headingLevel = state.headingLevel ?? this.headingLevel;
    this.headingStyle = state.headingStyle ?? this.headingStyle;
    this.leadingIcon = state.leadingIcon ?? this.leadingIcon;
    this.fullWidth = state.fullWidth ?? this.fullWidth;
    this.grayBg = state.grayBg ?? this.grayBg;
    this.removeDivider = state.removeDivider ?? this.removeDivider;
  }

  @Method()
  async togglePanel(): Promise<void> {
    this.trigger(!this.active);
  }

  /**
   * Asks the content rather than `active`, and emits nothing when it is already open.
   */
  @Method()
  async expandPanel(): Promise<void> {
    if (!(await this.content.isOpen())) this.trigger(true);
  }

  @Method()
  async collapsePanel(): Promise<void> {
    if (await this.content.isOpen()) this.trigger(false);
  }

  /**
   * Sets `active` first, so a listener already reads the new value. Setting the `active` property
   * from outside skips this method and so emits no zuvAccordionPanelTriggered.
   */
  private trigger(isExpanded: boolean) {
    this.active = isExpanded;
    this.zuvAccordionPanelTriggered.emit({ isExpanded });
  }

  /**
   * The mousedown comes before the focus it causes, so onFocus can tell a click from the keyboard
   * and leave out the focus mark.
   */
  @Listen('mousedown', { passive: true })
  @Listen('mouseup', { passive: true })
  protected followMouse({ type }: MouseEvent) {
    this.isMouseDown = type === 'mousedown';
  }

  @Listen('zuvExpansionContentWillTrigger')
  protected announceChange({ target, detail }: CustomEvent<{ open: boolean }>) {
    // `open` is the state before the change: true means the content is about to close.
    if (target === this.content)
      (detail.open ? this.zuvAccordionPanelWillClose : this.zuvAccordionPanelWillOpen).emit();
  }

  /**
   * `active` was changed before the content began to move, so here it tells which way the move
   * went.
   */
  private reportChange = ({ target }: CustomEvent) => {
    if (target === this.content) (this.active ? this.zuvAccordionPanelDidOpen : this.zuvAccordionPanelDidClose).emit();
  };

  /**
   * Stops only the events of the panel's own content; those of other content inside the body pass
   * on untouched.
   */
  private turnArrow(event: CustomEvent, arrow: 'expanded' | 'collapsed') {
    if (event.target !== this.content) return;
    event.stopPropagation();
    this.arrow = arrow;
  }

  private mark(event: UIEvent, mark: 'hover' | 'focus', on: boolean) {
    event.stopPropagation();
    // While disabled, a mark can be removed but not added.
    this.host.classList.toggle(`zuv-accordion-panel-has-${mark}`, on && !this.disabled);
  }

  private toggleByClick = () => {
    this.host.classList.remove('zuv-accordion-panel-has-focus');
    if (!this.disabled) void this.togglePanel();
  };

  /**
   * Arrows move between sibling panels and wrap around: with three panels, ArrowDown on the third
   * finds no next sibling and goes to the first. Outside an accordion the list is empty, so Home
   * and End lead nowhere.
   */
  private handleKey = (event: KeyboardEvent) => {
    const accordion = this.host.closest('zuv-accordion');
    const all = accordion ? getChildElements(accordion) : [];
    const destinations: Record<string, Element | undefined> = {
      ArrowDown: this.host.nextElementSibling ?? all[0],
      ArrowUp: this.host.previousElementSibling ?? all.at(-1),
      Home: all[0],
      End: all.at(-1),
    };
    const toggles = event.key === 'Enter' || event.key === ' ';
    if (!toggles && !(event.key in destinations)) return;
    // Without this, Enter would also click the button and toggle the panel straight back, and the
    // arrows would scroll the page.
    event.preventDefault();
    // A disabled heading has tabindex -1, so Tab skips it, but focus() still reaches it from here.
    if (!toggles) destinations[event.key]?.querySelector('button')?.focus();
    else if (!this.disabled) void this.togglePanel();
  };

  private renderHeading() {
    const { disabled, leadingIcon, headingStyle } = this;
    // Anything but a single digit from 1 to 6 falls back to h2: "3" gives h3, "7" gives h2.
    const Heading = /^[1-6]$/.test(this.headingLevel) ? `h${this.headingLevel}` : 'h2';
    return (
      <Heading
        class={{
          'zuv-accordion-heading-wrapper': true,
          [`zuv-accordion-heading-${headingStyle}`]: true,
          'zuv-accordion-icon-left': leadingIcon,
          [headingStyle]: headingStyle !== 'regular' && headingStyle !== 'small',
        }}>
        <button
          type="button"
          id={this.buttonId}
          class={{ 'zuv-accordion-panel-button': true, 'zuv-accordion-panel-button-disabled': disabled }}
          aria-disabled={String(disabled)}
          aria-expanded={String(this.active)}
          aria-controls={this.panelId}
          tabindex={disabled ? '-1' : '0'}
          onClick={this.toggleByClick}
          onKeyDown={this.handleKey}
          onMouseOver={event => this.mark(event, 'hover', true)}
          onMouseOut={event => this.mark(event, 'hover', false)}
          onFocus={event => this.mark(event, 'focus', !this.isMouseDown)}
          onBlur={event => this.mark(event, 'focus', false)}>
          <span class="zuv-accordion-panel-header-text">
            <slot name="header">{this.header}</slot>
          </span>
          <zuv-icon
            class={{
              'zuv-accordion-panel-header-icon': true,
              'zuv-accordion-panel-header-icon-disabled': disabled,
              [`zuv-icon-accordion-${this.arrow}`]: !!this.arrow,
            }}
            name={leadingIcon ? 'paginate-right' : 'expand-more'}></zuv-icon>
        </button>
      </Heading>
    );
  }

  render() {
    const { leadingIcon, fullWidth, grayBg } = this;
    // The default role "group" gets no label; only "region" is named by the heading button.
    const { role } = this.bodyAttributes;
    return (
      <Host
        class={{
          'zuv-accordion-panel': true,
          'zuv-accordion-panel-full-width': fullWidth,
          'zuv-accordion-panel-gray-bg': grayBg,
          'zuv-accordion-panel-disabled': this.disabled,
          'zuv-accordion-panel-no-padding': this.noContentPadding,
        }}>
        <zuv-expansion-panel id={this.panelId} expanded={this.active} class={{ 'zuv-expansion-panel-gray-bg': grayBg }}>
          <div
            class={{ 'zuv-accordion-panel-container': true, 'zuv-accordion-panel-container-icon-left': leadingIcon }}>
            {this.renderHeading()}
            <div
              class={{
                'zuv-accordion-header-secondary': true,
                'zuv-accordion-header-secondary-icon-right': !leadingIcon,
              }}>
              <slot name="secondary"></slot>
            </div>
          </div>
          <zuv-expansion-content
            ref={content => (this.content = content!)}
            onZuvExpansionContentIsExpanding={event => this.turnArrow(event, 'expanded')}
            onZuvExpansionContentIsCollapsing={event => this.turnArrow(event, 'collapsed')}
            onZuvExpansionContentWasTriggered={this.reportChange}>
            <div
              class={{
                'zuv-accordion-expansion-content': true,
                'zuv-accordion-expansion-content-icon-left': leadingIcon,
                'zuv-accordion-expansion-content-full-width': fullWidth,
                'zuv-accordion-expansion-content-gray-bg': grayBg,
              }}
              role={role}
              aria-labelledby={role === 'region' ? this.buttonId : undefined}>
              <slot></slot>
            </div>
          </zuv-expansion-content>
        </zuv-expansion-panel>
        {!this.removeDivider && <zuv-divider hasMargin={false}></zuv-divider>}
      </Host>
    );
  }
}
