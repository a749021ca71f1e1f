import { Component, Element, Event, type EventEmitter, Host, Method, Prop, h } from '@stencil/core';
import { trackComponentUsage } from '../../utils';

/** A month or a year to choose in a `zuv-calendar-grid`. */
@Component({ tag: 'zuv-calendar-grid-cell', styleUrl: 'zuv-calendar-grid-cell.scss', scoped: true })
export class ZuvCalendarGridCell {
  @Element() private host!: HTMLElement;

  private button?: HTMLButtonElement;

  @Prop() selected = false;
  @Prop() disabled = false;
  /** The month or year of today. */
  @Prop() current = false;
  /** Tab reaches it. */
  @Prop({ mutable: true }) focusable = false;
  /** A month from 0 to 11, or a year. */
  @Prop() value?: string;
  @Prop() gridCellAriaLabel?: string;

  /** The choice is the target's `value`. */
  @Event() zuvItemSelected!: EventEmitter<void>;

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  @Method()
  async setFocus(): Promise<void> {
    this.focusable = true;
    this.button?.focus();
  }

  render() {
    return (
      <Host
        role="gridcell"
        aria-selected={String(this.selected)}
        class={{ 'zuv-selected': this.selected, 'zuv-disabled': this.disabled, 'zuv-current': this.current }}>
        <button
          class="zuv-calendar-grid-cell-button"
          type="button"
          aria-label={this.gridCellAriaLabel}
          disabled={this.disabled}
          tabindex={this.focusable ? 0 : -1}
          value={this.value}
          onClick={() => this.zuvItemSelected.emit()}
          ref={button => (this.button = button)}>
          <slot></slot>
        </button>
      </Host>
    );
  }
}
