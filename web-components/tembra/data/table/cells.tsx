import { type FunctionalComponent, type VNode, h } from '@stencil/core';
import type { CheckedState } from '../../forms/toggle/checked-state';
import { tembraConfig, translateComponentText } from '../../utils';

export type SortDirection = 'none' | 'asc' | 'desc';

export const NEXT_DIRECTION = { none: 'asc', asc: 'desc', desc: 'none' } as const;
export const ARIA_SORT = { none: 'none', asc: 'ascending', desc: 'descending' } as const;

export interface SortChangeDetail {
  key: string;
  isAsc: boolean | 'none';
}

export const toSortChange = (key: string, direction: SortDirection): SortChangeDetail => ({
  key,
  isAsc: direction === 'none' ? 'none' : direction === 'asc',
});

/** A column's label and, while the column is sorted, its arrow. */
export const ColumnLabel: FunctionalComponent<{ align: string; direction: SortDirection; isKey?: boolean }> = (
  { align, direction, isKey = false },
  children,
) => {
  const isSorted = direction === 'asc' || direction === 'desc';
  const arrow = isSorted && (
    <div key="arrow" class="icon-container">
      <zuv-icon name={direction === 'asc' ? 'arrow-up' : 'arrow-down'} customSize={0.75}></zuv-icon>
    </div>
  );
  return (
    <div class={{ 'column-container': true, [`align-${align}`]: true, 'zuv-sentence-case': isKey }}>
      {align === 'right' && arrow}
      {align === 'center' && isSorted && <div key="balance" class="icon-container"></div>}
      <span key="label">{children}</span>
      {align !== 'right' && arrow}
    </div>
  );
};

interface SelectBoxProps {
  id?: string;
  value: string;
  label: string;
  checked: CheckedState;
  /** If set, a press calls this to open a menu, and doesn't toggle the box. */
  openMenu?: (event: Event, button: HTMLElement) => void;
}

/** The check box of a row or of all rows. The button is the control; the icon only draws it and reports the change. */
export const SelectBox: FunctionalComponent<SelectBoxProps> = ({ id, value, label, checked, openMenu }): VNode => (
  <zuv-button
    key={openMenu ? 'menu' : 'box'}
    class="zuv-data-table-checkbox-button"
    role="checkbox"
    aria-checked={String(checked)}
    aria-label={label}
    iconOnly={!openMenu}
    emphasis="low"
    childIcon={openMenu && 'menu-caret-down'}
    onZuvMenuTrigger={({ detail, target }) => openMenu?.(detail, target)}>
    <zuv-checkbox-icon
      slot="icon-only"
      id={id}
      value={value}
      role="none"
      aria-hidden="true"
      tabindex="-1"
      parent={!!openMenu}
      stopEmission={!!openMenu}
      // On every render: the icon toggles itself, so it may differ even if this value hasn't changed.
      ref={icon => icon && (icon.checked = checked)}></zuv-checkbox-icon>
  </zuv-button>
);

export const selectAllText = (): string =>
  translateComponentText(tembraConfig.get('_t'), 'DATA_TABLE.SELECT_ALL.message', 'Select all');

export const LoadingBar: FunctionalComponent = () => (
  <zuv-progress-minimal
    key="loading"
    description={translateComponentText(tembraConfig.get('_t'), 'DATA_TABLE.TABLE_LOADING.message', 'Table loading')}
    hasTrack={false}
    isThin></zuv-progress-minimal>
);

/** The header that an arrow key moves to, wrapping around at the ends. */
export function findNeighbour<E extends Element>(headers: E[], current: E, isRight: boolean): E | undefined {
  return headers.at((headers.indexOf(current) + (isRight ? 1 : -1)) % headers.length);
}
