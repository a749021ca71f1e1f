/** A cell that holds an element. */
export interface DataTableCell {
  /** The element's tag. */
  component: string;
  props?: Record<string, unknown>;
  id?: string;
  children?: DataTableCell[];
  text?: string;
  cssStyles?: Record<string, string>;
}

export interface DataTableRow {
  /** A text, a number or a `DataTableCell` by column key; "avatar" holds initials or the address of a picture. */
  data: Record<string, unknown>;
  selected?: boolean;
  /** The place in the whole list, from 0. */
  index?: number;
}

export interface DataTableColumn {
  label?: string;
  /** "asc" or "desc": the table starts sorted by this column. */
  sorted?: string;
  /** "left", "center" or "right". */
  align?: string;
  /** "left" or "right". */
  sticky?: string;
  /** False leaves the column out of a table's sorting. */
  sortable?: boolean;
  visible?: boolean;
}

/** By column key, in the order of the columns: the label, or more settings. */
export type DataTableColumns = Record<string, string | DataTableColumn>;

export const isCellRecord = (value: unknown): value is DataTableCell =>
  typeof value === 'object' && value !== null && 'component' in value;
