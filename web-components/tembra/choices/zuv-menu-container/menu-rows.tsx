/*
 * Turns options into the rows of a list, in two steps. Arranging happens when the list is set up
 * and fixes the order, ids and attributes; drawing happens at every render and reads the state of
 * each option afresh. So a tick changes the marks at once, while rows move only when they are
 * arranged again. The id ties both steps together: the container looks up the option of a clicked
 * element by it.
 */
import { h } from '@stencil/core';
import { type MenuOption, getRowAttributes, getRowId, groupOptions } from './menu-option';

export interface Row {
  option: MenuOption;
  /**
   * Unique within the list, since the container takes the first row whose id matches the element.
   */
  id: string;
  /** Passed to the row; the same object until the list changes. */
  attributes: Record<string, string>;
  /**
   * Name of the group, given only to its first row. Rows with check boxes don't show it.
   */
  heading?: string;
  /** The last of the chosen options that stand before the others. */
  endsChosen?: boolean;
}

/**
 * The container passes itself, so these names have to match its properties.
 */
interface Arrangement {
  multiple: boolean;
  /** The options are shown in their groups. */
  group: boolean;
  /** With `multiple`: the chosen options come first. */
  groupSelectedItems: boolean;
}

export function arrangeRows(options: MenuOption[], { multiple, group, groupSelectedItems }: Arrangement): Row[] {
  const listed: Pick<Row, 'option' | 'heading'>[] = group ? groupOptions(options) : options.map(option => ({ option }));
  const chosen = multiple && groupSelectedItems ? listed.filter(({ option }) => option.selected) : [];
  // With nothing chosen this is the whole list, and the order stays as given.
  const others = chosen.length ? listed.filter(({ option }) => !option.selected) : listed;
  const ids = new Set<string>();
  return [...chosen, ...others].map(({ option, heading }, index) => {
    let id = getRowId(option, multiple);
    // Options can yield the same id, for instance two with the value "x": they become "zuv-menu-x"
    // and "zuv-menu-x-".
    while (ids.has(id)) id += '-';
    ids.add(id);
    // With one chosen option of four this is true at index 0. With none chosen it compares with
    // -1, and with all chosen there are no others, so no line is drawn.
    const endsChosen = others.length > 0 && index === chosen.length - 1;
    return { option, id, heading, endsChosen, attributes: getRowAttributes(option) };
  });
}

/** What all rows of a list have in common. */
export interface RowSettings {
  multiple: boolean;
  isInSelect: boolean;
  isInDialog: boolean;
  showIcons: boolean;
  /** The text to show in bold, instead of each option's own `highlight`. */
  highlight: string;
  /** Ticks the option for "all". */
  areAllChosen: boolean;
  /**
   * Set for the option below the list, and affects only its divider.
   */
  hasNoTopMargin?: boolean;
}

export function renderRow(row: Row, index: number, settings: RowSettings) {
  const { option, id, attributes } = row;
  const { trackBy } = option;
  // An empty `heading` on the option also counts, and hides the name of the group.
  const heading = option.heading ?? row.heading;
  const isChosen = !!option.selected;
  const hasAvatar = !!(option.avatarSrc || option.avatarInitials);
  // Tells the source element which row stands for it; this happens only once the row is drawn.
  if (option.ref) option.ref.presentedElId = id;
  return [
    option.divider && (
      <zuv-divider
        key={trackBy && `${trackBy}-divider`}
        class={{ 'zuv-margin-y-xs': true, 'zuv-no-margin-top': !!settings.hasNoTopMargin }}
        aria-hidden="true"
        hasMargin={false}></zuv-divider>
    ),
    heading && (
      <div class="container" key={trackBy && `${trackBy}-heading`}>
        {heading}
      </div>
    ),
    <zuv-select-item
      {...attributes}
      key={trackBy ?? undefined}
      id={id}
      class={{ 'zuv-menu-select-item': !settings.isInSelect }}
      attrs={attributes}
      tabindex={index === 0 ? '0' : '-1'}
      highlight={settings.highlight || option.highlight}
      iconColor={option.iconColor}
      avatarSrc={option.avatarSrc}
      avatarInitials={option.avatarInitials}
      avatarColor={option.avatarColor}
      customLabel={option.customLabel}
      disabled={!!option.disabled}
      icon={option.icon}
      value={option.value}
      label={option.label}
      metaLabel={option.metaLabel}
      inputId={option.inputId}
      isButton={!!option.isButton}
      small={!!option.small}
      selected={isChosen}
      showCheckIcon={isChosen}
      aria-selected={settings.multiple || isChosen ? String(isChosen) : undefined}
      showIcon={settings.showIcons && !hasAvatar}
      hasSubMenu={!!option.opens}
      aria-haspopup={option.opens ? 'true' : undefined}></zuv-select-item>,
  ];
}

/** A row with a check box. */
export function renderCheckRow({ option, id, attributes, endsChosen }: Row, index: number, settings: RowSettings) {
  // The box for "all" ignores its own `selected` and follows the options that are shown.
  return [
    option.divider && <zuv-divider class="zuv-margin-y-xs" aria-hidden="true" hasMargin={false}></zuv-divider>,
    <zuv-checkbox
      key={id}
      id={id}
      class={{ 'zuv-select-all': !!option.selectAll, 'zuv-menu-select-item': !settings.isInSelect }}
      role="option"
      tabindex={index === 0 ? '0' : '-1'}
      value={option.value}
      data-automation={attributes['data-automation']}
      aria-label={attributes['aria-label']}
      disabled={!!option.disabled}
      checked={option.selectAll ? settings.areAllChosen : !!option.selected}
      noRoundedCorners
      isMenuCheckbox
      isMenuDialogCheckbox={settings.isInDialog}>
      {option.label}
      {option.metaLabel && (
        <zuv-label type="tertiary" style={{ display: 'block' }}>
          {option.metaLabel}
        </zuv-label>
      )}
    </zuv-checkbox>,
    endsChosen && <zuv-divider class="zuv-group-selected-items" aria-hidden="true" hasMargin={false}></zuv-divider>,
  ];
}
