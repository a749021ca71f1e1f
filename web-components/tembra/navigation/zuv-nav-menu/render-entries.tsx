/*
 * Turns a tab or section into the elements of its entries, down through nested groups. Each level
 * is filtered and sorted first, then an entry becomes a group or a single item, and a group's
 * children take the same way again. The same state is handed down to all levels, while visibility
 * and the tab stop are given at the first level only.
 */
import { h, type VNode } from '@stencil/core';
import { getClassMap, getPlainAttributes, isSelectedPath } from '../../utils';
import { shownEntries, toBadgeValue } from './menu-entries';
import type { NavMenuItem, NavMenuSection } from './user-menu-api';

interface MenuState {
  alphabeticalSorting: boolean;
  compactMode: boolean;
  isDark: boolean;
  /** Index path of the selected entry. */
  selected: number[];
  /** The badges' numbers, by the entries' ids. */
  countMap: Record<string, number>;
  expandAll: boolean;
  maintainOpen: boolean;
  /**
   * Runs on a click on a single item; a group gets no such handler here.
   */
  choose: (entry: NavMenuItem) => void;
}

/** How an entry at the first level of a tab or section is shown. */
interface FirstLevel {
  hidden: boolean;
  focusable: boolean;
}

/** The entries of a tab or section; `hidden` while another tab is shown. */
export function renderEntries(menu: NavMenuSection, state: MenuState, hidden: boolean): VNode[] {
  // The index counts the entries as shown, after hiding and sorting. If the first of three is
  // hidden, the second has index 0 and becomes the tab stop.
  return shownEntries(menu, state.alphabeticalSorting).map((entry, index) =>
    renderEntry(entry, state, { hidden, focusable: !hidden && index === 0 }),
  );
}

function renderEntry(entry: NavMenuItem, state: MenuState, firstLevel?: FirstLevel): VNode {
  // An empty list of children counts as none, so such an entry is drawn as an item, not as a group
  // that opens onto nothing.
  if (!entry.children?.length) return renderItem(entry, state, firstLevel);
  return (
    <zuv-nav-item-group
      key={entry.uniqueId}
      id={entry.uniqueId}
      class={visibilityClass(firstLevel)}
      header={entry.label}
      htmlHeader={entry.htmlLabel}
      htmlAttributes={entry.attributes}
      maintainOpen={state.maintainOpen || !!entry.setExpandOverride}
      initialExpand={entry.setExpandOverride}
      expandAll={state.expandAll}
      compactMode={state.compactMode}
      isDark={state.isDark}
      focusable={firstLevel?.focusable}>
      <div>{shownEntries(entry, state.alphabeticalSorting).map(child => renderEntry(child, state))}</div>
    </zuv-nav-item-group>
  );
}

/**
 * The entry needs its path, as generatePath sets it; without one, joining it throws.
 */
function renderItem(entry: NavMenuItem, state: MenuState, firstLevel?: FirstLevel): VNode {
  const { uniqueId, label, path } = entry;
  const attributes = getPlainAttributes(entry.attributes);
  // With an address the label goes into a link inside the element and the value stays unset,
  // otherwise the text would appear twice.
  const href = attributes['href'] as string | undefined;
  return (
    <zuv-nav-item
      {...attributes}
      key={`${uniqueId}-${firstLevel ? 'root' : 'group'}-item`}
      id={uniqueId}
      data-path={path!.join()}
      class={{ ...getClassMap(attributes['class'] as string | undefined), ...visibilityClass(firstLevel) }}
      value={href ? undefined : label}
      htmlValue={entry.htmlLabel}
      compactMode={state.compactMode}
      isDark={state.isDark}
      showAccordionIcon={false}
      selected={isSelectedPath(state.selected, path!)}
      badgeValue={toBadgeValue(state.countMap[uniqueId])}
      focusable={firstLevel?.focusable}
      onClick={() => state.choose(entry)}>
      {href && (
        <a class="nav-anchor" href={href}>
          {label}
        </a>
      )}
    </zuv-nav-item>
  );
}

/** The arrow keys skip elements with the class "zuv-not-visible". */
function visibilityClass(firstLevel?: FirstLevel): Record<string, boolean> {
  // An entry inside a group has no first-level data and gets neither class.
  return firstLevel ? { [firstLevel.hidden ? 'zuv-not-visible' : 'zuv-visible']: true } : {};
}
