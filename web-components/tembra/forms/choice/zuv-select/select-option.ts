import type { MenuOption } from '../../../choices/zuv-menu-container/menu-option';

/** An option element of a select: a `zuv-select-option`, or the browser's own. */
export type OptionElement = HTMLZuvSelectOptionElement | HTMLOptionElement;

/** What a select has read from one of its option elements. */
export interface SelectOption {
  element: OptionElement;
  label: string;
  value: unknown;
  selected: boolean;
  disabled: boolean;
  selectAll: boolean;
}

export type OptionAvatar = Pick<MenuOption, 'avatarSrc' | 'avatarInitials' | 'avatarColor'>;

export function hasAvatar({ element }: SelectOption): boolean {
  const { avatarSrc, avatarInitials } = element as OptionAvatar;
  return !!(avatarSrc || avatarInitials);
}

/** A row of the list. In a tree `parent` is the value of the row above it. */
export interface SelectRow extends MenuOption {
  parent?: string;
}

/** Tells whether two values mean the same option: by a member that both have, or as the function says. */
export type CompareWith = string | ((a: unknown, b: unknown) => boolean) | undefined;

/** The value of an option for "none": choosing it leaves the field empty. */
export const NO_VALUE = 'zuv-no-value';

export function isEmptyValue(value: unknown): boolean {
  return value == null || value === '' || value === NO_VALUE || (Array.isArray(value) && value.length === 0);
}

export function compareOptionValues(a: unknown, b: unknown, compareWith: CompareWith): boolean {
  if (typeof compareWith === 'function') return compareWith(a, b);
  if (compareWith) return memberOf(a, compareWith) === memberOf(b, compareWith);
  return a === b;
}

function memberOf(value: unknown, name: string): unknown {
  return (value as Record<string, unknown> | null | undefined)?.[name];
}

/** The text shown for a value; null when no option has it. */
export function findOptionLabel(options: SelectOption[], value: unknown, compareWith: CompareWith): string | null {
  const option = options.find(option => compareOptionValues(option.value, value, compareWith));
  if (!option) return null;
  return option.value === NO_VALUE ? '' : option.label;
}

export function readOption(element: OptionElement): SelectOption {
  // An element that has not loaded yet lacks its defaults.
  const { label = '', value = label, selected, disabled } = element as Partial<HTMLZuvSelectOptionElement>;
  const selectAll = 'selectAll' in element && !!element.selectAll;
  return { element, label, value, selected: !!selected, disabled: !!disabled, selectAll };
}

const HANDED_ON = /^(data|aria)-/;

/** The row that shows an option in the list. */
export function toRow({ element, label, value, selected, disabled, selectAll }: SelectOption): SelectRow {
  const attributes = Array.from(element.attributes).filter(({ name }) => HANDED_ON.test(name));
  const row: SelectRow = {
    id: element.id,
    label,
    value,
    selected,
    disabled,
    selectAll,
    attributes: Object.fromEntries(attributes.map(({ name, value }) => [name, value])),
  };
  if (element instanceof HTMLOptionElement) return row;
  const { metaLabel, icon, parent, avatarSrc, avatarInitials, avatarColor } = element;
  return { ...row, metaLabel, icon: icon ?? undefined, parent, avatarSrc, avatarInitials, avatarColor };
}
