/*
 * Shows the chosen range in a field that acts as a button and opens a menu of ranges. The choice
 * is kept as an id and looked up among the page's items and the last custom range. A choice takes
 * effect after the menu has closed: `closing` notes the id, then `handleDismissed` compares it,
 * sends `zuvChange` and returns the focus. The row for a custom date merely sets a flag, and the
 * calendar opens once the menu is gone.
 */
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
  forceUpdate,
  h,
} from '@stencil/core';
import { ListField } from '../../choices/list-field';
import type { MenuOption } from '../../choices/zuv-menu-container/menu-option';
import { FieldName } from '../../forms/choice/field-name';
import type { FieldState } from '../../forms/field/field-state';
import { type DismissDetail, openedFrom } from '../../overlays/manager';
import { trackComponentUsage } from '../../utils';
import { followDateLanguage, formatDay, waitForDateLanguage } from '../date-language';
import type { DateRangeValue } from '../days';
import type { DatePickerOptions } from '../present-date-picker';

/** A range to choose. */
export interface DateRangeItem {
  /**
   * Should be unique, as the first item with an id is the one found. "custom-date" is taken by the
   * range from the calendar.
   */
  id: string;
  /** Without one the range itself is shown. */
  label?: string;
  value: DateRangeValue;
  /**
   * Read when `rangeItems` is set; the first selected item wins.
   */
  selected?: boolean;
  disabled?: boolean;
  /** Leaves out the second line, with the range. */
  noMetaLabel?: boolean;
}

const CUSTOM_DATE_ID = 'custom-date';

/**
 * A missing date is left out together with the dash: 2026-04-01 and 2026-04-06 give "04/01/2026 –
 * 04/06/2026" in US English, the start alone "04/01/2026".
 */
function formatRangeLabel({ startDate, endDate }: DateRangeValue): string {
  return [startDate, endDate]
    .filter(Boolean)
    .map(date => formatDay(date, 'L'))
    .join(' – ');
}

/** Chooses one of the page's ranges of dates, or any range in a calendar. Put it into a `zuv-input-container`. */
@Component({ tag: 'zuv-date-range-selector', styleUrl: 'zuv-date-range-selector.scss', scoped: true })
export class ZuvDateRangeSelector {
  private fieldName!: FieldName;
  private datePickerController?: HTMLZuvDatePickerControllerElement;
  /**
   * Carries the click on the custom row over to `handleDismissed`, which resets it.
   */
  private clickedCustomDateOption = false;
  private stopFollowing?: () => void;
  private readonly list = new ListField(() => this.host, {
    focused: () => this.zuvFocus.emit(),
    opened: overlay => this.focusList(overlay),
    // Also overwritten when the menu closes without data, so an earlier choice is not applied a
    // second time.
    closing: ({ data }) => (this.chosenId = data?.value),
    closed: wasOpen => wasOpen && this.handleDismissed(),
  });
  private chosenId?: unknown;

  @Element() private host!: HTMLElement;

  @Prop() rangeItems: DateRangeItem[] | null = null;
  /** Offers only `rangeItems`. */
  @Prop() noCustomOption = false;
  /** An element of the page that replaces the selector's own field, which is then hidden. Call `open` for the menu. */
  @Prop() targetSource: HTMLElement | null = null;
  /** Properties for the calendar of a custom range, such as `minDate`. */
  @Prop() dateRangePickerProps: DatePickerOptions | null = null;

  /**
   * May name an id that no item has, for example after `rangeItems` changed; the field is then
   * empty.
   */
  @State() private selectedId?: string;
  @State() private customDate?: DateRangeItem;

  @Event() zuvPresented!: EventEmitter<void>;
  @Event() zuvDismissed!: EventEmitter<void>;
  @Event() zuvFocus!: EventEmitter<void>;
  /** The user has chosen another range. */
  @Event() zuvChange!: EventEmitter<{ id: string; value: DateRangeValue }>;
  /** @internal */
  @Event() zuvStyle!: EventEmitter<FieldState>;

  connectedCallback() {
    this.stopFollowing = followDateLanguage(() => forceUpdate(this));
  }

  disconnectedCallback() {
    this.stopFollowing?.();
  }

  async componentWillLoad() {
    this.fieldName = new FieldName(this.host);
    // The watcher does not run for the first value. The language is awaited afterwards so that the
    // first render can already format dates.
    this.followItems();
    await waitForDateLanguage();
  }

  componentWillRender() {
    this.zuvStyle.emit({ select: true, 'has-value': !!this.selectedRangeItem });
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  @Watch('rangeItems')
  protected followItems() {
    // A new list without a selected item keeps the current choice.
    this.selectedId = this.rangeItems?.find(({ selected }) => selected)?.id ?? this.selectedId;
  }

  /** Opens the menu; does nothing if it is already open. */
  @Method()
  async open(): Promise<HTMLElement | undefined> {
    if (this.list.isOpen) return undefined;
    return this.list.open(() => this.createList(), openedFrom(this.opener));
  }

  private createList() {
    // The rows are built at each opening, so they mark the current choice and include the latest
    // custom range.
    return this.list.createPopover({
      targetSource: this.anchor,
      component: 'zuv-menu-container',
      maxWidth: 'calc(100vw - 1rem)',
      ariaLabel: this.fieldName.text || null,
      componentProps: {
        items: this.presets.map(this.toRow),
        dateSelectorFooter: this.noCustomOption ? undefined : this.customRow,
        selectable: true,
        isSelect: this.host,
        focusOnPresent: true,
        attrs: { role: 'menu' },
      },
    });
  }

  private async focusList(overlay: HTMLElement) {
    this.zuvPresented.emit();
    await overlay.querySelector('zuv-menu-container')?.lockSize();
    await overlay.querySelector('zuv-select-item-group')?.focusOnChild();
  }

  /** Clears the choice without an event. A custom range stays in the menu. */
  @Method()
  async clear(): Promise<void> {
    // `customDate` is left alone, which is why its row remains.
    this.selectedId = undefined;
  }

  @Method()
  async getValue(): Promise<{ id?: string; value?: DateRangeValue }> {
    const { id, value } = this.selectedRangeItem ?? {};
    return { id, value };
  }

  /** Marks the range with the id as chosen, without an event. */
  @Method()
  async setSelected(id: string): Promise<void> {
    this.selectedId = id;
  }

  private get presets(): DateRangeItem[] {
    // The custom range comes last, in a new array, so the page's own list is not changed.
    return [...(this.rangeItems ?? []), ...(this.customDate ? [this.customDate] : [])];
  }

  private get selectedRangeItem() {
    return this.presets.find(({ id }) => id === this.selectedId);
  }

  private get opener() {
    return this.targetSource ?? this.host;
  }

  private get anchor() {
    // The menu and the calendar are placed at the whole frame if there is one, while the focus
    // returns to `opener`, the field itself.
    return this.targetSource ?? this.host.closest<HTMLElement>('zuv-input-container') ?? this.host;
  }

  /**
   * An arrow function, so that it keeps `this` when passed to `map`. The id is also the value,
   * which comes back as `chosenId` on closing. An item "March" shows its dates as a second line;
   * an item without a label shows them as the first and has no second.
   */
  private toRow = ({ id, label, value, disabled = false, noMetaLabel }: DateRangeItem): MenuOption => ({
    id,
    value: id,
    label: label || formatRangeLabel(value),
    metaLabel: label && !noMetaLabel ? formatRangeLabel(value) : undefined,
    selected: id === this.selectedId,
    disabled,
    attributes: { role: 'menuitem' },
  });

  private get customRow(): MenuOption {
    return {
      id: 'zuv-custom-date-range',
      label: 'Custom Date...',
      icon: 'calendar',
      divider: true,
      attributes: { role: 'menuitem' },
      // The row has no value of its own, so closing the menu through it does not choose a preset.
      onClick: () => (this.clickedCustomDateOption = true),
    };
  }

  private choose({ id, value }: DateRangeItem) {
    // Set before the event, so that a listener calling `getValue` gets the new range.
    this.selectedId = id;
    this.zuvChange.emit({ id, value });
  }

  private handleDismissed() {
    const chosen = this.presets.find(({ id }) => id === this.chosenId);
    // Choosing the current range again sends no event.
    if (chosen && chosen.id !== this.selectedId) this.choose(chosen);
    this.opener.focus();
    this.zuvDismissed.emit();
    // Comes after the focus has returned and `zuvDismissed` is sent, so the menu is finished
    // before the calendar starts.
    if (this.clickedCustomDateOption) this.openDateRangePicker();
    this.clickedCustomDateOption = false;
  }

  private openDateRangePicker() {
    const onWillClose = ({ data }: DismissDetail) => {
      const [startDate, endDate] = data?.data ?? [];
      // Closing without a start changes nothing. There is no comparison of ids here, since every
      // custom range has the same one: 1 to 5 April followed by 1 to 6 April must send two events.
      if (startDate) this.choose((this.customDate = { id: CUSTOM_DATE_ID, value: { startDate, endDate } }));
      this.opener.focus();
    };
    // The fixed options come last, so the page's properties cannot turn the range or the popover
    // off.
    const options = { ...this.dateRangePickerProps, isRange: true, useModal: false };
    void this.datePickerController?.present(options, { onWillClose }, { target: this.anchor }, null, true);
  }

  @Listen('click')
  protected onClick() {
    void this.open();
  }

  @Listen('keydown')
  protected openByKey(event: KeyboardEvent) {
    if (this.list.isOpenedBy(event)) void this.open();
  }

  @Listen('focus')
  protected onExternalFocus() {
    this.list.focus();
  }

  @Listen('blur')
  protected onExternalBlur() {
    this.list.blur();
  }

  render() {
    const item = this.selectedRangeItem;
    // Trimming the label for screen readers removes the space that would be left when no range is
    // chosen or the field has no name.
    const label = item ? item.label || formatRangeLabel(item.value) : '';
    return (
      <Host
        role="button"
        tabindex="0"
        aria-label={`${this.fieldName.text} ${label}`.trim()}
        aria-haspopup="menu"
        aria-expanded={this.list.isOpen ? 'true' : null}
        class={{ 'zuv-date-range-custom': !!this.targetSource }}>
        <div class="zuv-date-range-selector-value" data-selected-counter={label}>
          {label}
        </div>
        {!this.noCustomOption && (
          <zuv-date-picker-controller ref={controller => (this.datePickerController = controller)} />
        )}
      </Host>
    );
  }
}
