import { Component, Element, Event, type EventEmitter, Host, Listen, Prop, State, Watch, h } from '@stencil/core';
import {
  ScreenBreakpoint,
  makeUniqueId,
  tembraConfig,
  trackComponentUsage,
  translateComponentText,
} from '../../../utils';
import { type CheckedState, readState } from '../checked-state';
import { HandedDown } from '../handed-down';

type Row = HTMLZuvCheckboxElement;

export interface GroupEntry {
  /** The check box's `value`, or else its label. */
  value: any;
  checked: CheckedState;
}

/** `zuv-checkbox` rows that belong together. */
@Component({ tag: 'zuv-checkbox-group', styleUrl: 'zuv-checkbox-group.scss', scoped: true })
export class ZuvCheckboxGroup {
  private readonly groupId = makeUniqueId('zuv-cbg');
  private readonly disabledRows = new HandedDown<Row, 'disabled'>('disabled');
  private readonly fullWidthRows = new HandedDown<Row, 'fullWidth'>('fullWidth');
  private readonly squareRows = new HandedDown<Row, 'noRoundedCorners'>('noRoundedCorners');
  private isReporting = false;

  @Element() private host!: HTMLElement;

  /** The checked boxes; a form sets it to what `zuvOnChecked` has reported. */
  @Prop({ mutable: true }) value?: any;
  @Prop() label?: string;
  /** Marks the label with an asterisk. */
  @Prop() required = false;
  @Prop({ reflect: true }) error?: boolean;
  /** Shown while `error` is set, in place of a general text. */
  @Prop() errorText?: string;
  @Prop() disabled?: boolean;
  @Prop() fullWidth?: boolean;
  @Prop() noRoundedCorners?: boolean;
  /** A group inside another one. */
  @Prop() isChild?: boolean;
  @Prop() hasTopMargin?: boolean;
  @Prop() hasBottomMargin?: boolean;

  /** On a narrow screen, the rows take the full width. */
  @State() private setFullWidth = false;

  /** The user has toggled a check box; lists all of the group. */
  @Event() zuvOnChecked!: EventEmitter<GroupEntry[]>;

  componentWillLoad() {
    this.measure();
    this.updateRows();
    if (Array.isArray(this.value)) this.showValue(this.checkboxes);
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  @Listen('resize', { target: 'window', passive: true })
  protected measure() {
    this.setFullWidth = window.innerWidth < ScreenBreakpoint.XS;
  }

  private get checkboxes(): Row[] {
    return Array.from(this.host.querySelectorAll('zuv-checkbox'));
  }

  @Watch('disabled')
  @Watch('fullWidth')
  @Watch('noRoundedCorners')
  protected updateRows() {
    this.handDown(this.checkboxes);
  }

  private handDown(rows: Row[]) {
    this.disabledRows.apply(rows, this.disabled);
    this.fullWidthRows.apply(rows, this.fullWidth);
    this.squareRows.apply(rows, this.noRoundedCorners);
  }

  @Listen('zuvCheckboxDidLoad')
  protected takeRow({ detail }: CustomEvent<{ element: Row }>) {
    this.handDown([detail.element]);
    if (Array.isArray(this.value)) this.showValue([detail.element]);
  }

  /** A form without a value sets an empty text: clear the rows only if there was a value before. */
  @Watch('value')
  protected followValue(value: unknown, old: unknown) {
    if (!this.isReporting && (Array.isArray(value) || Array.isArray(old))) this.showValue(this.checkboxes);
  }

  private showValue(rows: Row[]) {
    const entries: GroupEntry[] = Array.isArray(this.value) ? this.value : [];
    for (const row of rows.filter(isSingle)) {
      const value = valueOf(row);
      row.checked = entries.find(entry => entry.value === value)?.checked ?? false;
    }
  }

  @Listen('zuvCheckboxChanged')
  protected reportAll() {
    const entries = this.checkboxes
      .filter(isSingle)
      .map(row => ({ value: valueOf(row), checked: readState(row.checked) }));
    this.isReporting = true;
    this.value = entries;
    this.isReporting = false;
    this.zuvOnChecked.emit(entries);
  }

  /** Keeps the events of a nested group from being taken for those of this one. */
  private keepInside = (event: Event) => event.stopPropagation();

  render() {
    const { error, groupId } = this;
    const label = this.label ? `${groupId}-label` : null;
    const message = error ? `${groupId}-error` : null;
    return (
      <Host
        role="group"
        aria-labelledby={label}
        aria-describedby={message}
        aria-disabled={this.disabled ? 'true' : null}
        class={{
          'zuv-checkbox-group-full-width': !!this.fullWidth || this.setFullWidth,
          'zuv-checkbox-group-error': !!error,
          'zuv-has-top-margin': !!this.hasTopMargin,
          'zuv-has-bottom-margin': !!this.hasBottomMargin,
          'checkbox-children': !!this.isChild,
        }}>
        <div class="zuv-checkbox-group-container" {...{ onZuvOnChecked: this.keepInside }}>
          <div class="checkbox-group">
            {label && (
              <div class="label" id={label}>
                {this.label}
                {this.required && <span aria-hidden="true"> *</span>}
              </div>
            )}
            {message && (
              <div class="error-label" id={message} role="alert">
                {this.errorText ||
                  translateComponentText(tembraConfig.get('_t'), 'CHECKBOXGROUP.ERROR.message', 'Required Selection')}
              </div>
            )}
            <div class="group-content">
              <slot></slot>
            </div>
          </div>
        </div>
      </Host>
    );
  }
}

/** Whether the row has a state of its own, instead of representing others. */
const isSingle = (row: Row) => !row.parent && !row.isParent;

const valueOf = (row: Row) => row.value ?? row.textContent?.trim() ?? '';
