import { Component, Element, Event, type EventEmitter, Host, Prop, h } from '@stencil/core';
import { tembraConfig, trackComponentUsage, translateComponentText } from '../../utils';

/** The first stop of the keyboard on a page: a link past the navigation, seen only while it has the focus. */
@Component({ tag: 'zuv-skip-to-main', styleUrl: 'zuv-skip-to-main.scss', scoped: true })
export class ZuvSkipToMain {
  @Element() private host!: HTMLElement;

  @Prop() href?: string;
  /** Called when there is no `href`. */
  @Prop() skipToMainCallback?: () => void;

  @Event() skipToMainClicked!: EventEmitter<void>;

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  private skip = () => {
    if (this.href) window.location.href = this.href;
    else this.skipToMainCallback?.();
    this.skipToMainClicked.emit();
  };

  render() {
    const text = translateComponentText(tembraConfig.get('_t'), 'SKIP_TO_MAIN.TEXT.message', 'Skip to main content');
    return (
      <Host>
        <zuv-button-group>
          <zuv-button
            class="skip-button"
            size="medium"
            emphasis="low"
            role="link"
            aria-label={text}
            onClick={this.skip}>
            {text}
          </zuv-button>
        </zuv-button-group>
      </Host>
    );
  }
}
