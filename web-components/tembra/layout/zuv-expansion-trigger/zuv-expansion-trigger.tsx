import { Component, Element, Event, type EventEmitter, Host, Prop, Watch, h } from '@stencil/core';
import { KeyCode, trackComponentUsage } from '../../utils';

/** The header of a `zuv-expansion-panel`: asks it to toggle. */
@Component({ tag: 'zuv-expansion-trigger', styleUrl: 'zuv-expansion-trigger.scss', scoped: true })
export class ZuvExpansionTrigger {
  private listening?: AbortController;

  @Element() private host!: HTMLElement;

  /** Selector of the descendant that the user presses. */
  @Prop() triggerElement?: string;

  @Event() zuvExpansionTriggered!: EventEmitter<void>;

  componentDidLoad() {
    this.listen();
    trackComponentUsage(this.host);
  }

  @Watch('triggerElement')
  protected listen() {
    this.listening?.abort();
    const { signal } = (this.listening = new AbortController());
    const pressed = this.triggerElement ? this.host.querySelector<HTMLElement>(this.triggerElement) : null;
    pressed?.addEventListener('click', () => this.zuvExpansionTriggered.emit(), { signal });
    pressed?.addEventListener('keydown', this.triggerByKey, { signal });
  }

  private triggerByKey = (event: KeyboardEvent) => {
    const isEnter = event.keyCode === KeyCode.ENTER;
    if (!isEnter && event.keyCode !== KeyCode.SPACE) return;
    // On a button the key also causes a click, which would toggle the panel back.
    const makesClick = (event.composedPath()[0] as HTMLElement).matches(isEnter ? 'button, a[href]' : 'button');
    if (!makesClick) this.zuvExpansionTriggered.emit();
  };

  render() {
    return (
      <Host>
        <div class="trigger-container">
          <slot></slot>
        </div>
      </Host>
    );
  }
}
