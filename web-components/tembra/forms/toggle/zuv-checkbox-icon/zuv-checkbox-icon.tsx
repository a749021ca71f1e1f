import { Component, Element, Event, type EventEmitter, Host, Listen, Prop, Watch, h } from '@stencil/core';
import {
  createHiddenInput,
  findFieldLabel,
  findOwningForm,
  inheritAttributes,
  isInsideTag,
  tembraConfig,
  trackComponentUsage,
  translateComponentText,
} from '../../../utils';
import { type CheckedState, readState } from '../checked-state';

export interface CheckboxDetail {
  checked: CheckedState;
  label: string;
  value: any;
}

const TICK =
  'M9,16.17 L5.53,12.7 C5.14,12.31 4.51,12.31 4.12,12.7 C3.73,13.09 3.73,13.72 4.12,14.11 L8.3,18.29 ' +
  'C8.69,18.68 9.32,18.68 9.71,18.29 L20.29,7.71 C20.68,7.32 20.68,6.69 20.29,6.3 C19.9,5.91 19.27,5.91 18.88,6.3 ' +
  'L9,16.17 Z';
const BAR =
  'M18,13 L6,13 C5.45,13 5,12.55 5,12 C5,11.45 5.45,11 6,11 L18,11 C18.55,11 19,11.45 19,12 C19,12.55 18.55,13 18,13 Z';

let boxCount = 0;

/** The box of a check box, without a label. It doesn't handle keys: the element around it turns them into clicks. */
@Component({ tag: 'zuv-checkbox-icon', styleUrl: 'zuv-checkbox-icon.scss', shadow: true })
export class ZuvCheckboxIcon {
  private readonly boxId = `zuv-cb-icon-${boxCount++}`;
  private role = 'checkbox';
  private hasLoaded = false;
  private hiddenInput?: HTMLInputElement;

  @Element() private host!: HTMLElement;

  /** true, false, or "mixed" if the box represents several items and only some are checked. */
  @Prop({ mutable: true }) checked: any = false;
  @Prop() disabled = false;
  /** A click does not toggle the box: its owner sets `checked`. */
  @Prop() parent = false;
  /** Keeps a click that toggles the box from what is around it. */
  @Prop() stopPropagation = true;
  /** Reports nothing. */
  @Prop() stopEmission = false;
  /** Id of the form that the box belongs to, when it stands outside. */
  @Prop({ reflect: true }) form?: string;
  /** Sent with the form while the box is checked, together with `value` or "on". */
  @Prop() name?: string;
  @Prop() value?: any;
  /** Accessible name of a box that is used on its own. */
  @Prop() label?: string;

  /** The box was clicked. */
  @Event() zuvCheckboxChanged!: EventEmitter<CheckboxDetail>;
  /** `checked` has changed, by the user or the page. */
  @Event() zuvCheckboxCheckedChanged!: EventEmitter<CheckboxDetail>;

  connectedCallback() {
    this.hiddenInput ??= createHiddenInput(this.name, this.value === undefined ? 'on' : String(this.value ?? ''));
    this.joinForm();
  }

  disconnectedCallback() {
    this.hiddenInput?.remove();
  }

  componentWillLoad() {
    this.role = inheritAttributes({ role: 'checkbox' }, this.host)['role'] || 'checkbox';
    this.hasLoaded = true;
  }

  componentWillRender() {
    const { checked, disabled } = this;
    // A "mixed" box is neither checked nor unchecked.
    const isChecked = checked === true || checked === 'true' || checked === '';
    if (this.hiddenInput) this.hiddenInput.disabled = !isChecked || disabled;
    const fieldLabel = findFieldLabel(this.host);
    if (fieldLabel) fieldLabel.id ||= `${this.boxId}-lbl`;
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  @Watch('form')
  protected joinForm() {
    if (this.hiddenInput && this.host.isConnected) findOwningForm(this.host, this.form)?.append(this.hiddenInput);
  }

  @Watch('checked')
  protected reportState() {
    if (this.hasLoaded && !this.stopEmission) this.zuvCheckboxCheckedChanged.emit(this.detail);
  }

  private get detail(): CheckboxDetail {
    return { checked: readState(this.checked), label: this.host.textContent ?? '', value: this.value };
  }

  @Listen('click')
  protected toggle(event: MouseEvent) {
    if (!this.parent && !this.disabled) {
      if (this.stopPropagation) event.stopPropagation();
      this.checked = !readState(this.checked);
    }
    if (!this.stopEmission) this.zuvCheckboxChanged.emit(this.detail);
  }

  private get aria() {
    const { role, disabled, label } = this;
    if (role === 'none' || role === 'presentation') return { role };
    const name = translateComponentText(tembraConfig.get('_t'), 'CHECKBOX.ARIA_LABEL.message', 'Checkbox Icon');
    return {
      role,
      'aria-label': label || name,
      'aria-disabled': disabled ? 'true' : null,
      'aria-checked': String(readState(this.checked)),
    };
  }

  render() {
    const state = readState(this.checked);
    return (
      <Host
        {...this.aria}
        class={{
          interactive: true,
          'zuv-checkbox-checked': state !== false,
          'zuv-checkbox-parent': state === 'mixed',
          'zuv-checkbox-disabled': this.disabled,
          'zuv-in-item': isInsideTag('zuv-item', this.host),
        }}>
        <div class="box">
          <svg class="checkbox-icon" viewBox="0 0 24 24" aria-hidden="true">
            {state !== false && <path d={state === 'mixed' ? BAR : TICK} fill="#000000" fill-rule="nonzero"></path>}
          </svg>
        </div>
      </Host>
    );
  }
}
