import { Component, Element, Event, type EventEmitter, Host, Listen, Prop, h } from '@stencil/core';
import { trackComponentUsage } from '../../../utils';
import { type CheckedState, combineOptions } from '../checked-state';
import type { ParentDetail, ParentOption } from '../zuv-checkbox/zuv-checkbox';

/** The inside of a `zuv-checkbox` with `parent`: a row that represents all options, and one for each of them. */
@Component({ tag: 'zuv-checkbox-parent', scoped: true })
export class ZuvCheckboxParent {
  private summary?: HTMLZuvCheckboxElement;
  private rows: HTMLZuvCheckboxElement[] = [];

  @Element() private host!: HTMLElement;

  @Prop({ mutable: true }) options?: ParentOption[];
  @Prop() disabled?: boolean;
  /** The combined state of all options. */
  @Prop({ mutable: true }) checked?: any;
  @Prop() fullWidth?: boolean;
  @Prop() noRoundedCorners?: boolean;

  /** @internal */
  @Event() zuvCheckboxParent!: EventEmitter<ParentDetail>;

  componentWillRender() {
    this.checked = combineOptions(this.options ?? []);
  }

  /** Corrects the rows: each has toggled itself on a click, even if the options have another state now. */
  componentDidRender() {
    if (this.summary && this.summary.checked !== this.checked) this.summary.checked = this.checked;
    this.options?.forEach(({ checked }, index) => {
      const row = this.rows[index];
      if (row && row.checked !== !!checked) row.checked = !!checked;
    });
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  /** Only the check box around this element reports to the page. */
  @Listen('zuvCheckboxChanged')
  protected takeChange(event: CustomEvent<{ checked: CheckedState }>) {
    event.stopPropagation();
    const { target, detail } = event;
    const checked = detail.checked === true;
    const isMeant = (option: ParentOption, index: number) =>
      target === this.summary ? !option.disabled : target === this.rows[index];
    const options = (this.options ?? []).map((option, index) =>
      isMeant(option, index) ? { ...option, checked } : option,
    );
    this.options = options;
    this.zuvCheckboxParent.emit({ checked: combineOptions(options), options });
  }

  render() {
    const { disabled, fullWidth, noRoundedCorners, options = [] } = this;
    const look = { fullWidth, noRoundedCorners };
    return (
      <Host>
        <zuv-checkbox isParent disabled={disabled} checked={this.checked} {...look} ref={row => (this.summary = row)}>
          {/* The page's label keeps the slot name "parent", so the row would only take it inside this box. */}
          <span>
            <slot></slot>
          </span>
        </zuv-checkbox>
        {options.map((option, index) => (
          <zuv-checkbox
            style={{ marginInlineStart: '2.5rem' }}
            disabled={disabled || !!option.disabled}
            checked={!!option.checked}
            value={option.value}
            {...look}
            ref={row => row && (this.rows[index] = row)}>
            {option.label ?? String(option.value ?? '')}
          </zuv-checkbox>
        ))}
      </Host>
    );
  }
}
