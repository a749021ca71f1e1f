import { Component, Element, Event, type EventEmitter, Host, Listen, Prop, State, h } from '@stencil/core';
import { moveFocusTo, trackComponentUsage } from '../../../utils';
import type { FieldState } from '../field-state';

const CONTROLS = 'zuv-input, zuv-textarea, zuv-select, zuv-select-custom, zuv-search, zuv-checkbox-icon';
const PRESSABLE = 'a, button, input, select, textarea, zuv-button, zuv-chip, [role="button"]';

/**
 * The row of a form field, drawn by the frame around it. It shows the state of the controls it holds, which send it with
 * "zuvStyle".
 */
@Component({ tag: 'zuv-item', styleUrl: 'zuv-item.scss', scoped: true })
export class ZuvItem {
  @Element() private host!: HTMLElement;

  /** The whole row is a button. */
  @Prop() hasButton = false;
  @Prop() detail = false;
  @Prop() disabled = false;
  /** The whole row is a link to this address. */
  @Prop() href?: string;
  @Prop() lines?: string;
  /** Draws a line around the row only for focus and errors. */
  @Prop() hideBorder = false;

  @State() private states: ReadonlyMap<Element, FieldState> = new Map();
  @State() private hasFocus = false;

  /** "is-disabled" while a control in the row is disabled. */
  @Event() itemDisabledState!: EventEmitter<string>;

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  @Listen('zuvStyle')
  protected takeState(event: CustomEvent<FieldState>) {
    const sender = this.findSender(event);
    if (!sender) return;
    const others = [...this.states].filter(([control]) => control !== sender && this.host.contains(control));
    this.states = new Map([...others, [sender, event.detail]]);
    this.itemDisabledState.emit(this.classes['item-is-disabled'] ? 'is-disabled' : 'is-enabled');
  }

  /** Events from before the row had loaded arrive late: in a shadow tree, their target is then the tree's host. */
  private findSender({ target, detail }: CustomEvent<FieldState>): Element | null {
    const sender = target as HTMLElement | null;
    if (sender && this.host.contains(sender)) return sender;
    return this.host.querySelector(detail['label'] ? 'zuv-label' : CONTROLS);
  }

  @Listen('zuvInputRequired')
  protected markLabel({ detail }: CustomEvent<{ required: boolean }>) {
    const label = this.host.querySelector('zuv-label');
    if (label) label.isRequired = detail.required;
  }

  @Listen('focus', { capture: true })
  protected handleFocus() {
    this.hasFocus = true;
  }

  @Listen('blur', { capture: true })
  protected handleBlur() {
    this.hasFocus = false;
  }

  /** A press beside the focused control would close a phone's keyboard, only to open it again. */
  @Listen('mousedown', { passive: false })
  protected keepFocus(event: MouseEvent) {
    if (this.hasFocus && this.getControlBeside(event)) event.preventDefault();
  }

  @Listen('click')
  protected async useControl(event: MouseEvent): Promise<void> {
    const control = this.getControlBeside(event);
    if (!control) return;
    if (this.states.get(control)?.['select']) control.click();
    else await moveFocusTo(control);
  }

  /** The control that a press on the label or the free space of the row is meant for. */
  private getControlBeside({ target }: MouseEvent): HTMLElement | undefined {
    const control = this.controls[0] as HTMLElement | undefined;
    const pressed = target as Element;
    const isPressable = this.host.contains(pressed.closest(PRESSABLE));
    return isPressable || this.controls.some(control => this.isPressed(control, pressed)) ? undefined : control;
  }

  /** The free line below the text of a text area does not take the focus by itself. */
  private isPressed(control: Element, pressed: Element): boolean {
    return control.contains(pressed) && !(control === pressed && this.states.get(control)?.['textarea']);
  }

  private get controls(): Element[] {
    return [...this.states].filter(([, state]) => !state['label']).map(([control]) => control);
  }

  private get classes(): Record<string, boolean> {
    const names = [...this.states.values()].flatMap(state => Object.keys(state).filter(name => state[name]));
    return Object.fromEntries(names.map(name => [`item-${name}`, true]));
  }

  render() {
    const Inner = this.href ? 'a' : this.hasButton ? 'button' : 'div';
    const hasNativeSelect = !!this.host.querySelector('select');
    const hasChipInput = !!this.host.querySelector('zuv-chip-input');
    return (
      <Host
        class={{
          ...this.classes,
          ...(hasNativeSelect && { 'html-select': true, 'item-select': true }),
          'item-has-focus': this.hasFocus,
          'zuv-item-disabled': this.disabled,
          'zuv-hide-border': this.hideBorder,
          'zuv-item-multiple-inputs': this.controls.length > 1,
          'zuv-has-chip-input': hasChipInput,
        }}>
        <Inner class="item-native" {...(this.href ? { href: this.href } : this.hasButton && { type: 'button' })}>
          <slot name="start"></slot>
          <div class="item-inner">
            <div class="input-wrapper">
              <slot></slot>
            </div>
          </div>
          {(hasNativeSelect || (!!this.classes['item-select'] && !hasChipInput)) && (
            <zuv-icon class="zuv-dropdown-icon" name="menu-caret-down"></zuv-icon>
          )}
          <div class="zuv-item-slot-container">
            <slot name="end"></slot>
          </div>
        </Inner>
      </Host>
    );
  }
}
