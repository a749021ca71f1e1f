import { Component, Element, Host, Prop, h } from '@stencil/core';
import { trackComponentUsage } from '../../utils';

/** The round marker of a step, around its number or icon. Its owner adapts it by the `--zuv-step-button-*` properties. */
@Component({ tag: 'zuv-step-button', styleUrl: 'zuv-step-button.scss', shadow: true })
export class ZuvStepButton {
  @Element() private host!: HTMLElement;

  @Prop() isActive = true;
  @Prop() isCompleted = false;
  @Prop({ reflect: true }) disabled = false;

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  render() {
    return (
      <Host
        class={{
          'zuv-disabled': this.disabled,
          'zuv-is-active': this.isActive && !this.disabled,
          'zuv-is-completed': this.isCompleted,
        }}>
        <slot></slot>
        <div class="focus-border"></div>
      </Host>
    );
  }
}
