import {
  Component,
  Element,
  Event,
  type EventEmitter,
  Host,
  Listen,
  Method,
  Prop,
  State,
  Watch,
  h,
} from '@stencil/core';
import { ScreenBreakpoint, tembraConfig, trackComponentUsage, translateComponentText } from '../../../utils';
import { HandedDown } from '../handed-down';

type Row = HTMLZuvRadioButtonElement;

let groupCount = 0;

/** `zuv-radio-button` rows of which one is chosen. */
@Component({ tag: 'zuv-radio-group', styleUrl: 'zuv-radio-group.scss', scoped: true })
export class ZuvRadioGroup {
  private readonly groupId = `zuv-rg-${groupCount++}`;
  private readonly observer = new MutationObserver(() => this.followRows());
  private readonly disabledRows = new HandedDown<Row, 'disabled'>('disabled');
  private readonly horizontalRows = new HandedDown<Row, 'isHorizontal'>('isHorizontal');
  private readonly fullWidthRows = new HandedDown<Row, 'fullWidth'>('fullWidth');
  private readonly squareRows = new HandedDown<Row, 'noRoundedCorners'>('noRoundedCorners');
  private rows: Row[] = [];
  private isMarking = false;
  private hasLoaded = false;

  @Element() private host!: HTMLElement;

  /** Shared by all rows; by default the group creates one. */
  @Prop() name?: string;
  /** The `value` of the chosen row. */
  @Prop({ mutable: true }) value?: any;
  @Prop() label?: string;
  /** Marks the label with an asterisk. */
  @Prop() required = false;
  /** Shown while `error` is set, in place of a general text. */
  @Prop() errorMessage?: string;
  @Prop() error?: boolean;
  @Prop() disabled?: boolean;
  /** Rows side by side. */
  @Prop() horizontal?: boolean;
  @Prop() fullWidth?: boolean;
  @Prop() noRoundedCorners?: boolean;
  @Prop() hasTopMargin?: boolean;
  @Prop() hasBottomMargin?: boolean;

  /** On a narrow screen, the rows take the full width. */
  @State() private setFullWidth = false;

  /** The user has chosen another row. */
  @Event() zuvChange!: EventEmitter<{ value: any }>;
  /** `value` has changed, by the user or the page. */
  @Event() zuvRadioGroupValueSet!: EventEmitter<{ value: any }>;

  connectedCallback() {
    this.observer.observe(this.host, { childList: true, subtree: true });
    if (this.hasLoaded) this.followRows();
  }

  disconnectedCallback() {
    this.observer.disconnect();
  }

  componentWillLoad() {
    this.measure();
    this.hasLoaded = true;
    this.followRows();
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  @Method()
  async getValue(): Promise<any> {
    return this.value;
  }

  @Listen('resize', { target: 'window', passive: true })
  protected measure() {
    this.setFullWidth = window.innerWidth < ScreenBreakpoint.XS;
  }

  private followRows() {
    const rows = Array.from(this.host.querySelectorAll('zuv-radio-button'));
    if (rows.length === this.rows.length && rows.every((row, index) => row === this.rows[index])) return;
    this.rows = rows;
    this.updateRows();
  }

  @Watch('name')
  @Watch('disabled')
  @Watch('horizontal')
  @Watch('fullWidth')
  @Watch('noRoundedCorners')
  protected updateRows() {
    const { rows } = this;
    const name = this.name || rows.find(row => row.name)?.name || this.groupId;
    for (const row of rows) row.name = name;
    this.disabledRows.apply(rows, this.disabled);
    this.horizontalRows.apply(rows, this.horizontal);
    this.fullWidthRows.apply(rows, this.fullWidth);
    this.squareRows.apply(rows, this.noRoundedCorners);
    this.markChosen();
  }

  @Watch('value')
  protected followValue() {
    if (!this.hasLoaded) return;
    this.markChosen();
    this.zuvRadioGroupValueSet.emit({ value: this.value });
  }

  /** If the group has no value, a row that the page has checked stays checked. */
  @Listen('zuvRadioButtonValueChange')
  protected markChosen() {
    this.isMarking = true;
    const chosen = this.rows.find(row => isSame(row.value, this.value));
    for (const row of this.rows) {
      if (row !== chosen && (chosen || this.value !== undefined)) row.checked = false;
    }
    if (chosen) chosen.checked = true;
    this.isMarking = false;
  }

  @Listen('zuvSelect')
  protected takeChoice({ target }: Event) {
    // A row that is checked in the page's markup reports this before the group has looked for its rows.
    this.followRows();
    const row = this.rows.find(row => row === target);
    if (!row?.checked || isSame(row.value, this.value)) return;
    // A row that the page has checked in its markup says so before its first render.
    const isByUser = !!row.querySelector('zuv-radio-icon');
    this.value = row.value;
    if (isByUser) this.zuvChange.emit({ value: this.value });
  }

  /** The page has cleared the chosen row: choosing it again counts as a change. */
  @Listen('zuvRadioButtonCleared')
  protected forgetChoice(event: Event) {
    event.stopPropagation();
    const row = this.rows.find(row => row === event.target);
    if (row && !this.isMarking && isSame(row.value, this.value)) this.value = undefined;
  }

  /** Keeps the events of a text field in a row from being taken for the group's own. */
  private keepInside = (event: Event) => event.stopPropagation();

  render() {
    const { error, groupId } = this;
    const label = this.label ? `${groupId}-label` : null;
    const message = error ? `${groupId}-error` : null;
    return (
      <Host
        role="radiogroup"
        aria-required={this.required ? 'true' : null}
        aria-labelledby={label}
        aria-describedby={message}
        aria-invalid={error ? 'true' : null}
        aria-disabled={this.disabled ? 'true' : null}
        class={{
          'zuv-horizontal': !!this.horizontal,
          'zuv-radio-group-full-width': !!this.fullWidth || this.setFullWidth,
          'zuv-radio-group-error': !!error,
          'zuv-has-top-margin': !!this.hasTopMargin,
          'zuv-has-bottom-margin': !!this.hasBottomMargin,
        }}>
        <div class="zuv-radio-group-container" {...{ onZuvChange: this.keepInside }}>
          <div class="radio-group">
            {label && (
              <div class="label" id={label}>
                {this.label}
                {this.required && <span aria-hidden="true"> *</span>}
              </div>
            )}
            {message && (
              <div class="error-label" id={message} role="alert">
                {this.errorMessage ||
                  translateComponentText(tembraConfig.get('_t'), 'RADIOGROUP.ERROR.message', 'Required Selection')}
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

/** An attribute gives a row's value as text. */
function isSame(one: unknown, other: unknown): boolean {
  if (one == null || other == null) return false;
  return one === other || (typeof one !== 'object' && typeof other !== 'object' && String(one) === String(other));
}
