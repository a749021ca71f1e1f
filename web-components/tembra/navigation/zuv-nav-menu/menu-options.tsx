/*
 * Holds the choices of the options menu in a fixed table and draws those that are offered. An
 * option's type and value decide whether it gets the tick, and the same object is the value of its
 * menu item.
 */
import { h } from '@stencil/core';
import { tembraConfig, translateComponentText } from '../../utils';

export interface NavMenuOptions {
  expandAll: boolean;
  compact: boolean;
  hoverTabs: boolean;
  alphabeticalSorting: boolean;
}

export interface NavMenuOption {
  type: 'item' | 'sort' | 'layout' | 'hover';
  value: boolean;
}

/**
 * The two options of a pair must stay next to each other, because the dividers are placed by
 * counting in twos.
 */
const OPTIONS: [NavMenuOption, key: string, english: string][] = [
  [{ type: 'item', value: true }, 'NAVIGATION.EXPAND_NAVIGATION.message', 'Expand all'],
  [{ type: 'item', value: false }, 'NAVIGATION.COLLAPSE_NAVIGATION.message', 'Collapse all'],
  [{ type: 'sort', value: true }, 'NAVIGATION.ALPHABETICAL_SORTING.message', 'Sort alphabetically'],
  [{ type: 'sort', value: false }, 'NAVIGATION.DEFAULT_SORTING.message', 'Default order'],
  [{ type: 'layout', value: false }, 'NAVIGATION.STANDARD_VIEW_NAVIGATION.message', 'Standard view'],
  [{ type: 'layout', value: true }, 'NAVIGATION.COMPACT_VIEW_NAVIGATION.message', 'Compact view'],
  [{ type: 'hover', value: true }, 'NAVIGATION.HOVER_ON_NAVIGATION.message', 'Open tabs on hover'],
  [{ type: 'hover', value: false }, 'NAVIGATION.HOVER_OFF_NAVIGATION.message', 'Open tabs on click'],
];

/** The entries of the options menu: pairs of opposites, with a tick at the current one. */
export function renderOptions(current: NavMenuOptions, offered: { sort: boolean; hover: boolean }) {
  // Expanding and collapsing are actions without a lasting state: null equals neither true nor
  // false, so that pair has no tick.
  const ticked = { item: null, sort: current.alphabeticalSorting, layout: current.compact, hover: current.hoverTabs };
  const isOffered = { item: true, layout: true, ...offered };
  // The index counts after the filter. With all pairs the dividers come before 2, 4 and 6; without
  // sorting, the layout pair moves up to 2 and still gets one.
  return OPTIONS.filter(([{ type }]) => isOffered[type]).map(([option, key, english], index) => (
    <zuv-menu-item
      key={key}
      value={option}
      icon={ticked[option.type] === option.value ? 'checkmark' : undefined}
      hasDivider={index > 0 && index % 2 === 0}>
      {translateComponentText(tembraConfig.get('_t'), key, english)}
    </zuv-menu-item>
  ));
}
