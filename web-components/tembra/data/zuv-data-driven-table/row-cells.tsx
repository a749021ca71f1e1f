/*
 * Turns one value of a table record into a `td`, and supplies the class names that tie header and
 * body cells to their column. A value with a `component` becomes an element, built recursively
 * with its children; other values are shown as text. The functions keep no state, so the result
 * depends on the arguments, apart from the language of the date button's label.
 */
import { type VNode, h } from '@stencil/core';
import { getPickerTitle } from '../../dates/date-language';
import { type DataTableCell, isCellRecord } from './data-table-row';

export interface Column {
  key: string;
  /** Hidden columns count too. */
  position: number;
  label: string;
  align: string;
  sticky?: string;
  isSortable: boolean;
}

const FORM_FIELDS = ['zuv-input', 'zuv-input-container', 'zuv-select', 'zuv-textarea'];

/**
 * Header and body cells share these classes. Without `sticky` the last key reads
 * "zuv-is-sticky--undefined", but its value is false, so the class is not set.
 */
export const getColumnClasses = ({ position, sticky }: Column) => ({
  'data-cell': true,
  [`zuv-data-table-col-${position}`]: true,
  [`zuv-is-sticky--${sticky}`]: !!sticky,
});

export function renderAvatarCell(value: unknown, isSticky: boolean): VNode {
  const avatar = typeof value === 'string' ? value : '';
  // Up to two characters count as initials, so "AB" is shown as letters and a longer text is used
  // as the picture's source. A value that is not a text gives empty initials.
  const isInitials = avatar.length < 3;
  return (
    <td key="avatar-column" class={{ 'zuv-table-column-avatar': true, 'zuv-is-sticky--left': isSticky }}>
      <div class={{ 'data-sticky-cell-wrapper': isSticky }}>
        <zuv-avatar
          class="zuv-data-table-avatar"
          avatarAriaLabel="avatar"
          size="s"
          initials={isInitials ? avatar : ''}
          src={isInitials ? '' : avatar}></zuv-avatar>
      </div>
    </td>
  );
}

/**
 * Null and undefined give an empty cell, while 0 is shown as "0", because `??` replaces only the
 * first two.
 */
export function renderDataCell(value: unknown, column: Column): VNode {
  const { key, position, sticky, align } = column;
  const record = isCellRecord(value) ? value : undefined;
  return (
    <td
      key={key}
      style={{ textAlign: align }}
      class={{
        ...getColumnClasses(column),
        [`sticky-${sticky}-${position}`]: !!sticky,
        'zuv-form-field-data-cell': FORM_FIELDS.includes(record?.component ?? ''),
        'zuv-badge-data-cell': record?.component === 'zuv-badge',
        'zuv-icon-data-cell': record?.component === 'zuv-icon',
        'zuv-data-cell-icon-only': !!record?.props?.['iconOnly'],
      }}>
      <div
        class={{
          [`zuv-data-table-col-${position}-wrapper`]: true,
          'data-cell-wrapper': true,
          'data-sticky-cell-wrapper': !!sticky,
        }}>
        {record ? renderCellComponent(record) : String(value ?? '')}
      </div>
    </td>
  );
}

/**
 * `props` are spread last, so an `id` in them wins over the cell's own `id`. For inputs and
 * selects the styles go to the container around the field, and `text` is not used.
 */
function renderCellComponent({ component, props, id, children = [], text, cssStyles }: DataTableCell): VNode {
  const Tag = component.toLowerCase();
  const style = { ...cssStyles };
  if (Tag !== 'zuv-input' && Tag !== 'zuv-select') {
    return (
      <Tag style={style} id={id} {...props}>
        {text || undefined}
        {children.map(renderCellComponent)}
      </Tag>
    );
  }
  // Only a date input gets the small container and the calendar button; other inputs and selects
  // fill the cell's width setting with "maximum".
  const isDate = Tag === 'zuv-input' && props?.['type'] === 'date';
  return (
    <zuv-input-container size={isDate ? 'small' : 'maximum'} height="small" noBottomMargin style={style}>
      <Tag smallFont id={id} {...props}>
        {Tag === 'zuv-select' && children.map(renderCellComponent)}
      </Tag>
      {isDate && (
        <zuv-button slot="end" smallHover iconOnly parentIcon="calendar" aria-label={getPickerTitle()}></zuv-button>
      )}
    </zuv-input-container>
  );
}
