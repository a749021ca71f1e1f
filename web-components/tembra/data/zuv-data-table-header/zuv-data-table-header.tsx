/*
 * Renders a title and a bar that holds the selection count and slotted controls. Before each
 * render it looks for content in the left and right slots, and the result decides, together with
 * `selected`, whether the bar can be seen and which class the title gets.
 */
import { Component, Element, Host, Prop, h } from '@stencil/core';
import { tembraConfig, trackComponentUsage, translateComponentText } from '../../utils';

/** The bar above a table: its title, how many rows are selected, and the slots "selection-bar", "left" and "right". */
@Component({ tag: 'zuv-data-table-header', styleUrl: 'zuv-data-table-header.scss', scoped: true })
export class ZuvDataTableHeader {
  @Element() private host!: HTMLElement;

  @Prop() heading?: string;
  @Prop() headingLevel = 1;
  /** Id of the title, for the table's "aria-labelledby". */
  @Prop() headerId?: string;
  @Prop() selectionNumber?: number;
  /** The word after the number. */
  @Prop() selectionLabel = 'selected';
  /** Shows the number of selected rows. */
  @Prop() selected = false;
  /** Highlights that number even if it is zero. */
  @Prop() checked = false;
  @Prop({ mutable: true }) hasLeftSlot = false;
  @Prop({ mutable: true }) hasRightSlot = false;

  /**
   * Content that is added later counts from the next render on; adding it does not cause one here.
   * Values that a page sets on these two properties are overwritten.
   */
  componentWillRender() {
    this.hasLeftSlot = !!this.host.querySelector('[slot="left"]');
    this.hasRightSlot = !!this.host.querySelector('[slot="right"]');
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  /**
   * The default word doubles as the sign that a translation is wanted; a different label is shown
   * as given.
   */
  private get label() {
    if (this.selectionLabel !== 'selected') return this.selectionLabel;
    return translateComponentText(tembraConfig.get('_t'), 'DATA_TABLE.SELECTION_LABEL.message', 'selected').trim();
  }

  render() {
    // Yields a tag from h1 to h6 for whatever number is given: 2.7 becomes 2, 9 becomes 6, and 0
    // or NaN becomes 1.
    const Heading = `h${Math.min(Math.max(Math.trunc(this.headingLevel) || 1, 1), 6)}`;
    const count = this.selectionNumber ?? 0;
    // If none of these holds, the bar is still rendered and only marked invisible. The status
    // element thus stays in the document, which screen readers need to announce a later change of
    // its text.
    const hasBar = this.selected || this.hasLeftSlot || this.hasRightSlot;
    return (
      <Host>
        <div class="zuv-table-header-wrapper">
          {this.heading && (
            <Heading
              key="heading"
              id={this.headerId}
              class={hasBar ? 'zuv-table-header-heading-slotted' : 'zuv-table-header-heading'}>
              {this.heading}
            </Heading>
          )}
          <div key="bar" class={{ 'zuv-selection-bar': true, 'zuv-selection-bar-invisible': !hasBar }}>
            <span
              role="status"
              class={{
                'zuv-selection-number': true,
                [count || this.checked ? 'zuv-selection-text--active' : 'zuv-selection-text--normal']: true,
                'zuv-selection-text--invisible': !this.selected,
              }}>
              {`${count} ${this.label}`}
            </span>
            <div class="zuv-selection-bar-content">
              <slot name="selection-bar"></slot>
            </div>
            <div class="zuv-toolbar-left-slot">
              <slot name="left"></slot>
            </div>
            <div>
              <slot name="right"></slot>
            </div>
          </div>
        </div>
      </Host>
    );
  }
}
