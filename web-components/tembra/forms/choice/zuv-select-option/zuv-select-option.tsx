import { Component, Element, Event, type EventEmitter, Prop, Watch } from '@stencil/core';
import { trackComponentUsage } from '../../../utils';

/** One option of a `zuv-select`. It shows nothing itself. */
@Component({ tag: 'zuv-select-option', styleUrl: 'zuv-select-option.scss', shadow: true })
export class ZuvSelectOption {
  @Element() private host!: HTMLElement;

  /** Text of the option. */
  @Prop() label = '';
  /** What the select reports, of any type. Without one it is the label. */
  @Prop({ reflect: true, mutable: true }) value?: any;
  /** Chosen. */
  @Prop({ reflect: true }) selected = false;
  @Prop() disabled = false;
  /** A second, smaller line. */
  @Prop() metaLabel?: string;
  /** Makes this the "Select all" option. Put it first. */
  @Prop() selectAll = false;
  /** Name of an icon before the label. */
  @Prop() icon: string | null = null;
  /** In a tree: the value of the parent option. */
  @Prop() parent?: string;
  @Prop() avatarSrc?: string;
  /** Shown where there is no picture. */
  @Prop() avatarInitials?: string;
  /** Name of a colour of the library. */
  @Prop() avatarColor?: string;

  /** @internal */
  @Event() zuvSelectOptionWillLoad!: EventEmitter<void>;
  /** @internal */
  @Event() zuvSelectOptionLoaded!: EventEmitter<void>;
  /** @internal The label or the selection has changed. */
  @Event() zuvSelectStatusChanged!: EventEmitter<void>;
  /** @internal */
  @Event() zuvSelectValueChanged!: EventEmitter<void>;

  private hasLoaded = false;

  componentWillLoad() {
    if (this.value === undefined) this.value = this.label;
    this.zuvSelectOptionWillLoad.emit();
  }

  componentDidLoad() {
    this.hasLoaded = true;
    trackComponentUsage(this.host);
    setTimeout(() => this.zuvSelectOptionLoaded.emit());
  }

  @Watch('label')
  @Watch('selected')
  protected reportStatus() {
    if (this.hasLoaded) this.zuvSelectStatusChanged.emit();
  }

  @Watch('value')
  protected reportValue() {
    if (this.hasLoaded) this.zuvSelectValueChanged.emit();
  }

  render() {
    return null;
  }
}
