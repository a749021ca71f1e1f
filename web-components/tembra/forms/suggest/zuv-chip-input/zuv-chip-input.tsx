/*
 * Turns typed text or picked options into chips, with `chips` as the list that everything else
 * follows. Typed text goes through `addTypedChip`, a pick in a combobox through
 * `onAutocompleteSelect`, and a select reports its whole set of ids to `handleSelect`; these end
 * in `addChip` or `removeChip`, which replace the list and then emit the change. The watchers on
 * `chips` and `options` keep the `hidden` flags of a combobox in step by writing to the option
 * objects themselves. Keys move the focus between the field and the chips, by matching positions
 * in the list to rendered elements.
 */
import { Component, Element, Event, type EventEmitter, Host, Listen, Prop, State, Watch, h } from '@stencil/core';
import {
  ScreenBreakpoint,
  createKzrLogger,
  makeUniqueId,
  tembraConfig,
  trackComponentUsage,
  translateComponentText,
  getNoOptionsText,
} from '../../../utils';

/** All but the first three are passed to the `zuv-chip` unchanged. */
export interface ChipRecord {
  /**
   * `addChip` ignores a chip whose id is already in the list. A select also finds the option of a
   * chip by it.
   */
  id?: string;
  label?: string;
  /** Ties a chip to its option in a combobox. */
  value?: any;
  /** False for a chip that cannot be removed. */
  isDismissible?: boolean;
  avatarProps?: Record<string, unknown>;
  avatarSrc?: string;
  disabled?: boolean;
  dismissAriaLabel?: string;
  dismissAttribute?: string;
  error?: boolean;
  icon?: string;
  isDraggable?: boolean;
  nonActionable?: boolean;
  selected?: boolean;
  /**
   * Enter and Space on a focused chip lead here too, because they click its element.
   */
  onClick?: (event: MouseEvent) => void;
}

export interface ChipOption extends ChipRecord {
  /** Not offered; a combobox sets it while the option is a chip. */
  hidden?: boolean;
}

export interface ChipChange {
  chip: ChipRecord;
  /** There are more chips than `maxNumberOfChips`. */
  overMaxChips: boolean;
}

/**
 * Keys that leave the list of a combobox closed. ArrowDown is not among them, so it opens the list
 * even while the field is empty.
 */
const QUIET_KEYS = ['Tab', 'Shift', 'ArrowRight', 'ArrowUp', 'Backspace', 'Escape'];

/**
 * An option without a value matches no chip. Otherwise it would match each typed chip, as these
 * have no value either.
 */
const standsFor = (option: ChipOption) => (chip: ChipRecord) =>
  option.value !== undefined && chip.value === option.value;

/** Collects several values as chips. Put it into a `zuv-input-container`, with a `zuv-label`. */
@Component({ tag: 'zuv-chip-input', styleUrl: 'zuv-chip-input.scss', scoped: true })
export class ZuvChipInput {
  private readonly logger = createKzrLogger('zuv-chip-input');
  private readonly inputId = `${makeUniqueId('chip-input')}-input`;
  /**
   * Has to stay above `isMobile`, whose initial value reads it.
   */
  private readonly mq = window.matchMedia(`(min-width: ${ScreenBreakpoint.XS}px)`);
  /**
   * Set while rendering, and undefined in a select, which has no text field of its own.
   */
  private input?: HTMLZuvInputElement;
  private autocomplete?: HTMLZuvAutocompleteElement;

  @Element() private host!: HTMLElement;

  /** Chips are typed ("input"), typed or picked from `options` ("combobox"), or only picked ("select"). */
  @Prop() variant = 'input';
  /** Replaced by a new list with each change. */
  @Prop({ mutable: true }) chips: ChipRecord[] = [];
  /** A combobox tells them apart by `value`, a select by `id`. */
  @Prop() options: ChipOption[] = [];
  @Prop() disabled = false;
  @Prop() error = false;
  @Prop() required = false;
  /** More chips can be added, and are reported with `overMaxChips`. False or 0 for no limit. */
  @Prop() maxNumberOfChips: any = false;
  /** Rewrites a chip that was typed, before it is added. */
  @Prop() customAddChip?: (chip: ChipRecord) => ChipRecord | Promise<ChipRecord>;
  /** A key that adds a chip, besides Enter. */
  @Prop() addChipTrigger = 'Enter';
  /** The list of a select has a search field. */
  @Prop() filter = false;
  @Prop() searchPlaceholder?: string;

  @State() private isMobile = !this.mq.matches;
  @State() private searchText = '';

  /** A chip was removed by key. With its close icon, the chip's own event of this name arrives here. */
  @Event() zuvOnDismiss!: EventEmitter<void>;
  /** The text field has lost the focus. */
  @Event() zuvOnBlur!: EventEmitter<void>;
  @Event() zuvChipAdded!: EventEmitter<ChipChange>;
  @Event() zuvChipRemoved!: EventEmitter<ChipChange>;

  /**
   * Stencil does not run watchers for the initial values, so the first pass is made by hand.
   */
  componentWillLoad() {
    this.hideTakenOptions();
  }

  /**
   * Drops the chips of a select that have no option with their id, without emitting
   * `zuvChipRemoved`. The lengths are compared because `filter` returns a new array each time,
   * which would count as a change even if nothing was dropped.
   */
  componentWillRender() {
    if (this.variant !== 'select') return;
    const offered = this.chips.filter(chip => this.options.some(({ id }) => id === chip.id));
    if (offered.length < this.chips.length) this.chips = offered;
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  @Listen('resize', { target: 'window', passive: true })
  protected followWindow() {
    this.isMobile = !this.mq.matches;
  }

  @Watch('chips')
  protected followChips(_: ChipRecord[], before: ChipRecord[] = []) {
    // The options of all former chips are freed first, and those still in use are hidden again
    // afterwards. From "ant", "Banana" to "ant", both are freed and "ant" is hidden once more; the
    // reverse order would offer it although it is a chip.
    for (const option of this.options) if (before.some(standsFor(option))) option.hidden &&= false;
    this.hideTakenOptions();
  }

  @Watch('options')
  protected hideTakenOptions() {
    if (this.variant !== 'combobox') return;
    for (const option of this.options) if (this.chips.some(standsFor(option))) option.hidden = true;
  }

  /**
   * In the order of `chips`, so an index into that list also finds the element once the list has
   * been rendered.
   */
  private get chipElements() {
    return Array.from(this.host.querySelectorAll('zuv-chip'));
  }

  /**
   * Counts the list as it is now, so it must be read after the change. False and text that is not
   * a number fail `limit > 0` and mean no limit.
   */
  private get overMaxChips() {
    const limit = Number(this.maxNumberOfChips);
    return limit > 0 && this.chips.length > limit;
  }

  private addChip(chip: ChipRecord) {
    if (this.chips.some(({ id }) => id !== undefined && id === chip.id)) return;
    // Needs a new array: Stencil compares by reference, so a `push` would neither render nor run
    // the watcher.
    this.chips = [...this.chips, chip];
    this.zuvChipAdded.emit({ chip, overMaxChips: this.overMaxChips });
  }

  /** False for a chip that cannot be removed. */
  private removeChip(chip: ChipRecord): boolean {
    if (chip.isDismissible === false) return false;
    // Compares objects, not ids, so the caller has to pass the very object that is in the list.
    this.chips = this.chips.filter(other => other !== chip);
    this.zuvChipRemoved.emit({ chip, overMaxChips: this.overMaxChips });
    return true;
  }

  /**
   * Copies the option, so that `hidden` can be deleted from the chip while the option keeps it. An
   * option without an id gets a different one on each call.
   */
  private toChip(option: ChipOption): ChipRecord {
    const chip = { ...option, id: option.id ?? makeUniqueId('chip'), isDismissible: option.isDismissible ?? true };
    delete chip.hidden;
    return chip;
  }

  private async addTypedChip() {
    const label = this.input?.value;
    if (!label) return;
    // Compares the exact `value`, not the label: "ant" finds the option of that value, while "Ant"
    // becomes a chip of its own.
    const option = this.variant === 'combobox' ? this.options.find(({ value }) => value === label) : undefined;
    const chip = { ...this.toChip(option ?? { label }), isDismissible: true };
    // Emptied before the wait below, so that the next text can be typed while `customAddChip` is
    // still working.
    this.input!.value = '';
    void this.autocomplete?.dismiss();
    // Checked by value, since an option without an id has just been given a new one that `addChip`
    // could not recognise.
    if (option && this.chips.some(standsFor(option))) return;
    try {
      this.addChip(this.customAddChip ? await this.customAddChip(chip) : chip);
    } catch (failure) {
      this.logger.error('"customAddChip" has failed.', failure);
      // Puts the text back only if the field is still empty; whatever was typed during the wait
      // takes precedence.
      this.input!.value ||= label;
    }
  }

  private onAutocompleteSelect = ({ detail }: CustomEvent<{ value: unknown }>) => {
    this.input!.value = '';
    const option = this.options.find(({ value }) => value === detail.value);
    if (option) this.addChip(this.toChip(option));
  };

  /**
   * Receives all ticked ids, not just the change. Removals come first, so that swapping one chip
   * for another under a limit of 1 goes from 1 to 0 to 1 and is not reported as over the limit.
   * Options that are chips already are passed on as well, and `addChip` skips them by id.
   */
  private handleSelect = ({ detail }: CustomEvent<{ value: unknown[] }>) => {
    for (const chip of this.chips) if (!detail.value.includes(chip.id)) this.removeChip(chip);
    for (const option of this.options) if (detail.value.includes(option.id)) this.addChip(this.toChip(option));
  };

  /** Focuses the chip at the index, or the field after the last chip. */
  private focusChip(index: number) {
    const chip = this.chipElements[index];
    if (chip) void chip.setFocus();
    else if (this.input) void this.input.setFocus();
    else this.host.querySelector('zuv-select')?.focus();
  }

  private focusOnLastChip() {
    if (this.chips.length) this.focusChip(this.chips.length - 1);
  }

  private handleKeyDownOnInput = (event: KeyboardEvent) => {
    const { key, isComposing, repeat } = event;
    const field = event.target as HTMLInputElement;
    // During composition, Enter confirms the composed text and must not add a chip.
    if (isComposing) return;
    if (key === 'Enter' || key === this.addChipTrigger) {
      // Keeps the trigger character out of the field. It also prevents the `beforeinput` event, so
      // `addOnTrigger` does not handle the same key again.
      event.preventDefault();
      void this.addTypedChip();
    } else if (key === 'Backspace' && !field.value) {
      // A key held to erase the text stops before the chips.
      if (!repeat) this.focusOnLastChip();
    } else if (key === 'ArrowLeft' && field.selectionStart === 0) {
      this.focusOnLastChip();
    } else if (!QUIET_KEYS.includes(key)) {
      void this.autocomplete?.present();
    }
  };

  /** The `keydown` events of Android's on-screen keyboard don't say which key was pressed. */
  @Listen('beforeinput')
  protected addOnTrigger(event: InputEvent) {
    if (event.data !== this.addChipTrigger || !this.input?.contains(event.target as Node)) return;
    event.preventDefault();
    void this.addTypedChip();
  }

  private handleKeyDownSelectInput = ({ key, target, currentTarget }: KeyboardEvent) => {
    // Keys pressed in an element inside the select bubble up with another target and keep their
    // usual effect.
    if (target === currentTarget && (key === 'Backspace' || key === 'ArrowLeft')) this.focusOnLastChip();
  };

  /**
   * ArrowLeft stops at the first chip, while ArrowRight on the last one reaches the field. Other
   * keys, such as Tab, return early and keep their default action.
   */
  private handleKeyDownOnChip(event: KeyboardEvent, chip: ChipRecord) {
    const index = this.chips.indexOf(chip);
    const { key } = event;
    if (key === 'ArrowLeft') {
      this.focusChip(Math.max(index - 1, 0));
    } else if (key === 'ArrowRight') {
      this.focusChip(index + 1);
    } else if (key === 'Enter' || key === ' ') {
      this.chipElements[index].click();
    } else if (key === 'Backspace' || key === 'Delete') {
      // A held key removes one chip only. As the focus moves on with each removal, repeats would
      // clear the rest of the row.
      if (!event.repeat && this.dismiss(chip)) this.zuvOnDismiss.emit();
    } else {
      return;
    }
    event.preventDefault();
  }

  /** Removes the chip and focuses the next one, or the field. */
  private dismiss(chip: ChipRecord): boolean {
    if (this.disabled || chip.disabled || chip.isDismissible === false) return false;
    const index = this.chips.indexOf(chip);
    // Done before the removal, while the index still fits the rendered elements; afterwards the
    // focused element would be gone. Of "ab", "c", "d", removing "c" at 1 focuses "d" at 2. If the
    // focus is elsewhere, it stays there.
    if (this.chipElements[index]?.matches(':focus-within')) this.focusChip(index + 1);
    return this.removeChip(chip);
  }

  /**
   * `filter` makes a new array, so sorting leaves the order of `options` alone. Options in use are
   * not left out here; their copies carry `hidden`.
   */
  private get searchResults() {
    const highlight = this.searchText.toLowerCase();
    return this.options
      .filter(({ label = '' }) => label.toLowerCase().includes(highlight))
      .sort(({ label: a = '' }, { label: b = '' }) => (a < b ? -1 : Number(a > b)))
      .map(option => ({ ...option, highlight, inputId: this.inputId }));
  }

  /**
   * The key holds the id, so a chip keeps its element, and with it the focus, when one before it
   * is removed. The index only fills in for a missing id.
   */
  private renderChip = (chip: ChipRecord, index: number) => {
    const { id, label, value, avatarProps, avatarSrc, dismissAttribute, error, icon, isDraggable, nonActionable } =
      chip;
    const translate = tembraConfig.get('_t');
    return (
      <zuv-chip
        key={`${id ?? index}-${label}`}
        {...{ id, value, avatarProps, avatarSrc, dismissAttribute, error, icon, isDraggable, nonActionable }}
        role="listitem"
        tabindex="-1"
        selected={chip.selected}
        disabled={this.disabled || !!chip.disabled}
        isDismissible={chip.isDismissible ?? true}
        dismissAriaLabel={
          chip.dismissAriaLabel ??
          translateComponentText(translate, 'UPLOAD.DELETE.a11y', `Delete ${label}`, { file: label })
        }
        dismissHandler={() => this.dismiss(chip)}
        onKeyDown={event => this.handleKeyDownOnChip(event, chip)}
        onClick={event => {
          event.stopPropagation();
          chip.onClick?.(event);
        }}>
        {label}
      </zuv-chip>
    );
  };

  private renderInput() {
    return (
      <zuv-input
        id={this.inputId}
        error={this.error}
        disabled={this.disabled}
        required={this.required}
        smallFont={!this.isMobile}
        onKeyDown={this.handleKeyDownOnInput}
        onZuvChange={({ detail }) => (this.searchText = detail.value)}
        onZuvInput={({ detail }) => {
          // Backspace only corrects the text.
          if (this.searchText && !detail.inputType?.endsWith('Backward')) void this.autocomplete?.present();
        }}
        onZuvBlur={() => this.zuvOnBlur.emit()}
        ref={input => (this.input = input)}></zuv-input>
    );
  }

  /**
   * The list opens only through `present`, on a click, a key or typed text. Without text it shows
   * the options that are not hidden in their given order, with text the sorted matches.
   */
  private renderCombobox() {
    return (
      <zuv-autocomplete
        manuallyPresent
        triggerElement={this.host.closest<HTMLElement>('zuv-input-container') ?? undefined}
        focusableId={this.inputId}
        noResultsLabel={getNoOptionsText()}
        scrollingElement="body"
        initialResults={this.options.filter(({ hidden }) => !hidden)}
        searchResults={this.searchText ? this.searchResults : []}
        showSearchResults={!!this.searchText}
        onClick={() => this.autocomplete?.present()}
        onZuvSelect={this.onAutocompleteSelect}
        ref={autocomplete => (this.autocomplete = autocomplete)}>
        {this.renderInput()}
      </zuv-autocomplete>
    );
  }

  /**
   * The ticks are derived from `chips`. An option that is not dismissible can be ticked, but is
   * disabled once it is a chip, so it cannot be unticked.
   */
  private renderSelect() {
    const ids = this.chips.map(({ id }) => id);
    return [
      <zuv-select
        class="chip-input-select"
        multiple
        isChipInput
        value={ids}
        filter={this.filter}
        disabled={this.disabled}
        required={this.required}
        searchPlaceholder={this.searchPlaceholder}
        selectState={this.error ? 'error' : 'secondary'}
        onKeyDown={this.handleKeyDownSelectInput}
        onZuvChange={this.handleSelect}>
        {this.options.map(({ id, label, isDismissible }) => (
          <zuv-select-option
            key={id}
            value={id}
            label={label}
            disabled={isDismissible === false && ids.includes(id)}></zuv-select-option>
        ))}
      </zuv-select>,
      <zuv-icon class="caret" name="menu-caret-down" aria-hidden="true"></zuv-icon>,
    ];
  }

  render() {
    const { variant, chips } = this;
    // Only a label in the default slot counts, not one assigned to a named slot.
    const hasLabel = !!this.host.closest('zuv-input-container')?.querySelector('zuv-label:is(:not([slot]), [slot=""])');
    return (
      <Host class={{ [`zuv-chip-input-${variant}`]: true, 'zuv-has-label': hasLabel }}>
        <zuv-chip-group class={{ 'zuv-has-chips': chips.length > 0, 'zuv-chip-input-has-label': hasLabel }}>
          {/* These two boxes keep the order: the group's slot would put chips added later behind the field. */}
          <div class="chips">{chips.map(this.renderChip)}</div>
          <div class={variant === 'select' ? 'chips' : 'field'} role="listitem">
            {variant === 'input' && this.renderInput()}
            {variant === 'combobox' && this.renderCombobox()}
            {variant === 'select' && this.renderSelect()}
          </div>
        </zuv-chip-group>
      </Host>
    );
  }
}
