/*
 * Turns a set of buttons into one control that keeps their selection and reports it. A click
 * bubbles up to the host, which first updates the buttons according to `type` and then sends the
 * event. The selection itself lives in the buttons' `selected` property; the two private fields
 * hold what the next event reports.
 */
import { Component, Element, Event, type EventEmitter, Host, Listen, Prop, h } from '@stencil/core';
import { assertElement, hasProperty, isTag, trackComponentUsage } from '../../utils';

type Button = HTMLZuvButtonElement;

/** Joins the toggle buttons inside it into one control: `zuv-button` elements with `is-toggle` and a `value`. */
@Component({ tag: 'zuv-button-toggle', scoped: true })
export class ZuvButtonToggle {
  private readonly buttonTag = 'zuv-button';
  /**
   * Set on load and by `selectOnly`. A custom toggle reports the value of this button, so there it
   * stays the one found on load.
   */
  private currentSelectedButton?: Button;
  private currentSelectedButtons?: unknown[];

  @Element() private host!: HTMLElement;

  /** "single", "multiple", or "custom" when the page selects. */
  @Prop() type = 'single';

  /** The value of the selected button; of a multiple toggle the list of all selected values. */
  @Event() zuvButtonToggled!: EventEmitter<unknown>;

  /**
   * The buttons inside have loaded by now, so the classes they put on themselves can be read. With
   * a single toggle button, both end classes go to it.
   */
  componentDidLoad() {
    trackComponentUsage(this.host);
    const toggles = this.buttons.filter(button => button.classList.contains('zuv-is-toggle'));
    toggles[0]?.classList.add('zuv-first-toggle-btn');
    toggles[toggles.length - 1]?.classList.add('zuv-last-toggle-btn');
    const selected = toggles.filter(button => button.classList.contains('zuv-selected'));
    if (selected.length > 1) this.currentSelectedButtons = selected.map(button => button.value);
    else this.currentSelectedButton = selected[0];
  }

  componentDidRender() {
    // A role set by the page wins, and one set here stays through later renders.
    if (!this.host.hasAttribute('role'))
      this.host.setAttribute('role', this.kind === 'single' ? 'radiogroup' : 'group');
  }

  private get kind() {
    return this.type.toLowerCase();
  }

  /**
   * Queried anew each time, so buttons added later take part in the selection.
   */
  private get buttons() {
    return Array.from(this.host.querySelectorAll<Button>(this.buttonTag));
  }

  @Listen('click')
  protected onButtonClick({ target }: MouseEvent) {
    assertElement(target);
    // Clicks between the buttons or on other content change nothing and send nothing.
    if (!isTag(target, this.buttonTag) || !hasProperty(target, 'value')) return;
    const { value } = target;
    if (this.kind === 'single') this.selectOnly(value);
    if (this.kind === 'multiple') this.flip(value);
    if (this.kind === 'single' || this.kind === 'custom') this.zuvButtonToggled.emit(this.currentSelectedButton?.value);
    if (this.kind === 'multiple') this.zuvButtonToggled.emit(this.currentSelectedButtons);
  }

  /**
   * Buttons are matched by value, so two with the same value are both selected, and the last of
   * them is remembered.
   */
  private selectOnly(value: unknown) {
    for (const button of this.buttons) {
      button.selected = button.value === value;
      if (button.selected) this.currentSelectedButton = button;
    }
  }

  private flip(value: unknown) {
    for (const button of this.buttons) {
      if (button.value === value) button.selected = !button.selected;
    }
    // Rebuilt from the buttons, so the values come in page order, not in the order of the clicks;
    // with nothing selected the list is empty.
    this.currentSelectedButtons = this.buttons.filter(button => button.selected).map(button => button.value);
  }

  // No slot: the buttons stay where the page put them.
  render() {
    return <Host></Host>;
  }
}
