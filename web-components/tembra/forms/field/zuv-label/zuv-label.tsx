import { Component, Element, Event, type EventEmitter, Host, Prop, Watch, h } from '@stencil/core';
import { createColorClasses, trackComponentUsage } from '../../../utils';
import type { FieldState } from '../field-state';

/** The label of a form field, or a line of text in a list row. */
@Component({ tag: 'zuv-label', styleUrl: 'zuv-label.scss', scoped: true })
export class ZuvLabel {
  @Element() private host!: HTMLElement;

  /** Name of a colour of the library. */
  @Prop() color?: string;
  /** Keeps the text on one line. */
  @Prop() noWrap = false;
  /** Shows no asterisk, even when the field is required. */
  @Prop() noAsterisk = false;
  /** Look of a line in a list row: "primary", "secondary" or "tertiary". */
  @Prop() type?: string;
  /** Set by the field when its control is required. */
  @Prop() isRequired?: boolean;

  /** @internal */
  @Event() zuvStyle!: EventEmitter<FieldState>;

  componentWillLoad() {
    this.sendState();
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  private get hasAsterisk() {
    return !!this.isRequired && !this.noAsterisk;
  }

  @Watch('isRequired')
  protected sendState() {
    this.zuvStyle.emit({ label: true, 'zuv-label-required': this.hasAsterisk });
  }

  render() {
    return (
      <Host
        aria-required={this.isRequired ? 'true' : null}
        class={{
          ...createColorClasses(this.color),
          [`zuv-line-${this.type}`]: !!this.type,
          'zuv-has-label-wrapping': !this.noWrap,
        }}>
        {this.hasAsterisk && (
          <span class="asterisk" aria-hidden="true">
            {' *'}
          </span>
        )}
      </Host>
    );
  }
}
