import { Component, Element, Host, Listen, Method, Prop, State, forceUpdate, h } from '@stencil/core';
import { isTag, makeUniqueId, trackComponentUsage } from '../../../utils';

/**
 * The frame of a form field: a `zuv-label` and a control, with decorations in the slots "start" and "end" and
 * `zuv-assistive-message` elements in the slot "message". With `doubleInput` a second label and control go into
 * "second-input" and what follows them into "container-end".
 */
@Component({ tag: 'zuv-input-container', styleUrl: 'zuv-input-container.scss', scoped: true })
export class ZuvInputContainer {
  private readonly id = makeUniqueId('input-container');
  private endElement: Element | null = null;
  private hasMessage = false;

  @Element() private host!: HTMLElement;

  /** Width: "large", "medium", "small", "extra-small", "fit-content" or "maximum". */
  @Prop() size = 'maximum';
  /** Height of a field without a label: "large", "medium" or "small". */
  @Prop() height = 'medium';
  /** Leaves a gap to the next field of a group. */
  @Prop() rightMargin = false;
  /** Write the attribute to make the field a full line of its own. */
  @Prop() block = false;
  @Prop() noBottomMargin = false;
  /** Two labels and controls side by side in one frame. */
  @Prop() doubleInput = false;
  @Prop() borderless = false;
  /** The look of a `doubleInput` that cannot be changed. */
  @Prop() readOnly = false;
  @Prop() isLabeledSearch = false;

  @State() private focusedInput: Element | null = null;
  @State() private isDisabled = false;

  componentWillRender() {
    this.endElement = this.host.querySelector('[slot="container-end"]');
    this.hasMessage = !!this.host.querySelector('zuv-assistive-message');
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  /** Updates the frame after a message or an element in "container-end" was added or removed. */
  @Method()
  async forceRender(): Promise<void> {
    forceUpdate(this);
  }

  /** Rows report with every change of their control: a message may have come with it. */
  @Listen('itemDisabledState')
  protected followRow(event: CustomEvent<string>) {
    event.stopPropagation();
    this.isDisabled = event.detail === 'is-disabled';
    forceUpdate(this);
  }

  @Listen('zuvInputRequired')
  protected keepInside(event: Event) {
    event.stopPropagation();
  }

  @Listen('zuvFocus')
  protected followFocus(event: Event) {
    const target = event.target as HTMLElement;
    if (isTag(target, 'zuv-input')) this.focusedInput = target;
  }

  @Listen('zuvBlur')
  protected followBlur(event: Event) {
    const target = event.target as HTMLElement;
    if (isTag(target, 'zuv-input') || isTag(target, 'zuv-button')) this.focusedInput = null;
  }

  /** A ring around half of the frame replaces the line beside it. */
  private hasRing(row: string): boolean {
    const input = this.host.querySelector<HTMLZuvInputElement>(`${row} zuv-input`);
    return !!input && (input === this.focusedInput || input.error || !!input.errorDetail);
  }

  render() {
    const { isDisabled, doubleInput, borderless, readOnly } = this;
    const isSecondRinged = this.hasRing('.zuv-second-item');
    return (
      <Host
        aria-disabled={String(isDisabled)}
        class={{
          'zuv-input-container-is-disabled': isDisabled,
          'zuv-input-container-is-read-only': readOnly,
          [`zuv-input-${this.size}`]: true,
          'zuv-double-input': doubleInput,
          'zuv-labeled-search-input': this.isLabeledSearch,
          'zuv-input-container-no-bottom-margin': this.noBottomMargin,
        }}>
        <div
          class={{
            'input-container': true,
            'input-container-right-margin': this.rightMargin,
            [`input-container-height-${this.height}`]: true,
          }}>
          <zuv-item
            hideBorder={doubleInput || borderless}
            class={{ 'zuv-input-container-item': true, 'zuv-first-item': true, 'zuv-item-borderless': borderless }}>
            <slot name="start" slot="start"></slot>
            <slot></slot>
            <slot name="end" slot="end"></slot>
          </zuv-item>
          {doubleInput && (
            <div class="second-half">
              <zuv-item hideBorder class="zuv-input-container-item zuv-second-item">
                <slot name="second-input"></slot>
              </zuv-item>
              <zuv-divider
                direction="vertical"
                class={{ divider: true, invisible: isSecondRinged || this.hasRing('.zuv-first-item') }}
                hasMargin={false}
                darker={!readOnly && !isDisabled}></zuv-divider>
            </div>
          )}
          {doubleInput && this.endElement && (
            <div class="zuv-second-end-slot-container">
              <slot name="container-end"></slot>
              <zuv-divider
                direction="vertical"
                class={{ 'zuv-no-margin-left': true, 'zuv-no-margin-right': true, invisible: isSecondRinged }}
                darker
                disabled={isDisabled}></zuv-divider>
            </div>
          )}
        </div>
        <zuv-live-region
          id={`${this.id}-assistive`}
          class={{
            'zuv-input-container-assistive': true,
            'zuv-input-container-assistive-empty': !this.hasMessage,
          }}
          show
          ariaAtomic="false"
          ariaRelevant="text"
          ariaLive="assertive">
          <slot name="assistive"></slot>
          <slot name="message"></slot>
        </zuv-live-region>
      </Host>
    );
  }
}
