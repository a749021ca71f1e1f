const COLLAPSED = 'zuv-table-row-expandable';
const EXPANDED = 'zuv-table-row-expanded';
const HIDDEN = 'zuv-table-row-hidden';
const CONTROL = 'zuv-table-row-button';
const CONTROL_SUFFIX = '-button';

interface TreeSettings {
  indentedColumn: number;
  indentationScaler: number;
  hasChildRowBorders: boolean;
}

export interface ZebraPattern {
  numberOfNonTintedRows: number;
  numberOfTintedRows: number;
}

/**
 * The tree in a table's rows as they stand now. A row's name is one of its classes: its parent's name, or the table's
 * id, with "-1", "-2" and so on. Its control has the class of that name with "-button". A first child with the attribute
 * `hidden` stands for rows that load when the user expands their parent: nobody knows yet how many there are.
 */
export class ExpandableRows {
  /** Looked up once: with a query for each row, the time would grow with the square of the number of rows. */
  private readonly named = new Map<string, HTMLElement>();

  constructor(table: HTMLElement) {
    for (const element of table.querySelectorAll<HTMLElement>(`tr[class], [class*="${CONTROL_SUFFIX}"]`)) {
      for (const name of element.classList) if (!this.named.has(name)) this.named.set(name, element);
    }
  }

  /** Hides, indents and labels the rows below a name. Returns how many rows are directly below it. */
  prepare(parentName: string, settings: TreeSettings, level = 1, isInCollapsed = false): number {
    const rows = this.getChildren(parentName);
    for (const { name, row } of rows) {
      const isCollapsed = row.classList.contains(COLLAPSED);
      if (isInCollapsed) setHidden(row, true);
      if (!settings.hasChildRowBorders) row.style.borderTop = level > 1 ? '0' : '';
      const count = this.prepare(name, settings, level + 1, isInCollapsed || isCollapsed);

      const control = this.named.get(name + CONTROL_SUFFIX);
      const cell = row.children[settings.indentedColumn - 1] as HTMLElement | undefined;
      if (!cell) continue;
      cell.classList.add('zuv-table-tree-cell');
      if (settings.indentationScaler > 0) {
        const topLevel = control ? 0.5 : 1;
        cell.style.paddingLeft = `${level === 1 ? topLevel : (1.75 + 1.5 * (level - 2)) * settings.indentationScaler}rem`;
      }
      if (control) prepareControl(control, cell, !isCollapsed, this.named.get(`${name}-1`)?.hidden ? null : count);
      else if (count) cell.setAttribute('aria-label', `${count} ${count > 1 ? 'rows are' : 'row is'} contained within`);
    }
    return rows.length;
  }

  /** Expands or collapses the row of a control. */
  toggle(controlName: string): 'toggled' | 'missing' | 'fixed' {
    const name = controlName.slice(0, -CONTROL_SUFFIX.length);
    const [control, row] = [this.named.get(controlName), this.named.get(name)];
    if (!control || !row) return 'missing';
    const expands = row.classList.contains(COLLAPSED);
    if (!expands && !row.classList.contains(EXPANDED)) return 'fixed';
    row.classList.toggle(COLLAPSED, !expands);
    row.classList.toggle(EXPANDED, expands);
    control.setAttribute('aria-expanded', String(expands));
    this.showChildren(name, expands && !row.classList.contains(HIDDEN));
    return 'toggled';
  }

  private showChildren(parentName: string, isShown: boolean) {
    for (const { name, row } of this.getChildren(parentName)) {
      setHidden(row, !isShown);
      this.showChildren(name, isShown && !row.classList.contains(COLLAPSED));
    }
  }

  private getChildren(parentName: string) {
    const children: { name: string; row: HTMLElement }[] = [];
    for (;;) {
      const name = `${parentName}-${children.length + 1}`;
      const row = this.named.get(name);
      if (!row) return children;
      children.push({ name, row });
    }
  }
}

function setHidden(row: HTMLElement, isHidden: boolean) {
  row.classList.toggle(HIDDEN, isHidden);
  row.setAttribute('aria-hidden', String(isHidden));
}

/** The last texts set on each control: a `zuv-button` removes these attributes, and renders again for every write. */
const described = new WeakMap<HTMLElement, string>();

function prepareControl(
  control: HTMLElement & { disabled?: boolean },
  cell: HTMLElement,
  isExpanded: boolean,
  count: number | null,
) {
  control.classList.add(CONTROL);
  control.addEventListener('keydown', pressWithSpace);
  const contents = count === null ? '' : ` contains ${count} ${count > 1 ? 'rows' : 'row'}`;
  const label = `${cell.textContent?.trim()}${contents}`;
  const description = [control.disabled, isExpanded, label].join();
  if (described.get(control) === description) return;
  described.set(control, description);
  control.setAttribute('aria-hidden', String(!!control.disabled));
  if (control.disabled) return;
  for (const element of [cell, control]) element.setAttribute('aria-expanded', String(isExpanded));
  control.setAttribute('aria-label', label);
}

/** Buttons handle Space themselves, and cancelling it would suppress their click. */
function pressWithSpace(event: KeyboardEvent) {
  const control = event.currentTarget as HTMLElement;
  if (event.key !== ' ' || control.matches('button, zuv-button, zuv-icon[role="button"]')) return;
  event.preventDefault();
  if (!event.repeat) control.click();
}

/** Tints the shown rows in blocks, so that collapsing does not break the pattern. */
export function updateCustomZebraPattern(table: HTMLElement, pattern: ZebraPattern): void {
  const { numberOfNonTintedRows: plain, numberOfTintedRows: tinted } = pattern;
  table.querySelectorAll(`tbody > tr:not(.${HIDDEN})`).forEach((row, position) => {
    if (position > 0) row.classList.toggle('zuv-row-highlight', position % (plain + tinted) >= plain);
  });
}
