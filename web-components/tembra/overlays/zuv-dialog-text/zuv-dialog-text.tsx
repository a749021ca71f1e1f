import { Component, Element, Event, type EventEmitter, Host, Prop, h } from '@stencil/core';
import { KeyCode, trackComponentUsage } from '../../utils';

/** The text of a dialog, with its own Cancel and Ok. A press on either closes the dialog. */
@Component({ tag: 'zuv-dialog-text', styleUrl: 'zuv-dialog-text.scss', scoped: true })
export class ZuvDialogText {
  @Element() private host!: HTMLElement;

  @Prop() okString?: string;
  /** Without it there is no Cancel button. */
  @Prop() cancelString?: string;
  /** Called with the label of the pressed button, before the dialog closes. */
  @Prop() buttonsHandler?: (label?: string) => void;
  @Prop() hasFooter = true;
  /** A rule over the buttons. */
  @Prop() divider = false;

  /** A button was pressed; carries its label. */
  @Event() zuvDismiss!: EventEmitter<string | undefined>;

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  private handleButtons(label?: string) {
    this.buttonsHandler?.(label);
    this.zuvDismiss.emit(label);
  }

  private pressOnEnter(event: KeyboardEvent, label?: string) {
    if (event.keyCode !== KeyCode.ENTER) return;
    // Suppress the click that the key would cause, and ignore repeats while the key is held down.
    event.preventDefault();
    if (!event.repeat) this.handleButtons(label);
  }

  private renderFooter() {
    const { okString, cancelString } = this;
    return (
      <zuv-dialog-footer class="dialog-text-footer" divider={this.divider}>
        {cancelString && (
          <zuv-button
            slot="button1"
            emphasis="mid"
            id="zuv-dialog-text-cancel-button"
            aria-label={cancelString}
            data-automation="zuv-dialog-button-cancel"
            onClick={() => this.handleButtons(cancelString)}
            onKeyDown={event => this.pressOnEnter(event, cancelString)}>
            {cancelString}
          </zuv-button>
        )}
        <zuv-button
          slot="button2"
          aria-label={okString}
          data-automation="zuv-dialog-button-ok"
          onClick={() => this.handleButtons(okString)}
          onKeyDown={event => this.pressOnEnter(event, okString)}>
          {okString}
        </zuv-button>
      </zuv-dialog-footer>
    );
  }

  render() {
    return (
      <Host>
        <div class="zuv-dialog-text-container">
          <div class={{ 'dialog-text': true, 'dialog-text-divider': this.divider }}>
            <slot />
          </div>
          {this.hasFooter && this.renderFooter()}
        </div>
      </Host>
    );
  }
}
