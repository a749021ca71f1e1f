import { Component, Element, h, Host, Prop, State } from '@stencil/core';
import { inheritAttributes, trackComponentUsage } from '../../utils';

/** Chips in a wrapping row, with a label above and an error line. */
@Component({ tag: 'zuv-chip-group', styleUrl: 'zuv-chip-group.scss', scoped: true })
export class ZuvChipGroup {
  @Element() private host!: HTMLElement;

  /** "right" packs the chips to the end of the row. */
  @Prop() align = 'left';
  /** Shows the error line. */
  @Prop({ reflect: true }) error = false;
  @Prop() errorLabel = '';
  /** "centered" or "spaced": the chips share the width equally. */
  @Prop() fittedType = 'none';
  @Prop() label = '';

  @State() attrs: Record<string, string | null> = { role: 'list' };

  componentWillRender() {
    const { role } = inheritAttributes({ role: 'list' }, this.host);
    if (role !== this.attrs.role) this.attrs = { role };
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  render() {
    const { align, error, fittedType, label } = this;
    return (
      <Host
        {...this.attrs}
        class={{
          'zuv-align-right': align === 'right',
          'zuv-center-fitted': fittedType === 'centered',
          'zuv-spaced-fitted': fittedType === 'spaced',
          'zuv-has-error': error,
          'zuv-has-label': !!label,
        }}>
        {label && <div class="group-label">{label}</div>}
        {error && (
          <div class="error-label">
            <zuv-icon size="s" color="important" icon="warning"></zuv-icon> {this.errorLabel}
          </div>
        )}
        <div class="chip-group-container" role="presentation">
          <slot></slot>
        </div>
      </Host>
    );
  }
}
