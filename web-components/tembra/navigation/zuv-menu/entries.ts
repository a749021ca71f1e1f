/*
 * Turns the entry elements of a menu into plain option objects. The result is a snapshot: after a
 * change to an entry, the menu has to be read again. Each option keeps its element in ref.
 */
import type { MenuOption } from '../../choices/zuv-menu-container/menu-option';

const ENTRY = 'zuv-menu-item';
/**
 * Also used when an entry's colour is an empty string.
 */
const ICON_COLOR = '$zuv-icon-enabled-on-light';

/** Reads a menu's options from the entries inside it, without those of a menu nested in it. */
export function readEntries(menu: HTMLElement, showsMarkup: boolean): MenuOption[] {
  return Array.from(menu.querySelectorAll<HTMLZuvMenuItemElement>(ENTRY))
    .filter(entry => entry.closest('zuv-menu') === menu)
    .map(entry => readEntry(entry, showsMarkup));
}

function readEntry(entry: HTMLZuvMenuItemElement, showsMarkup: boolean): MenuOption {
  const { value, opens, icon, metaLabel, avatarSrc, avatarInitials, avatarColor, group, trackBy } = entry;
  // An attribute such as data-id with the value 3 is passed on under its full name, while class or
  // slot is left out.
  const attributes = Array.from(entry.attributes).filter(({ name }) => /data|aria/.test(name));
  // In the label, each run of spaces and line feeds becomes one space, so markup may be indented
  // freely.
  return {
    value,
    opens,
    icon,
    metaLabel,
    avatarSrc,
    avatarInitials,
    avatarColor,
    group,
    trackBy,
    selected: !!entry.selected,
    iconColor: entry.iconColor || ICON_COLOR,
    onClick: entry.clickHandler,
    label: (entry.innerText || entry.textContent || '').replace(/\s+/g, ' ').trim(),
    customLabel: showsMarkup ? entry.innerHTML : undefined,
    id: entry.id,
    divider: entry.hasDivider,
    disabled: entry.disabled,
    attributes: Object.fromEntries(attributes.map(attribute => [attribute.name, attribute.value])),
    selectAll: entry.selectAll,
    isButton: entry.isButton,
    small: entry.small,
    ref: entry,
  };
}
