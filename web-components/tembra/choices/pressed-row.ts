import { BACKDROP } from '../overlays/manager';

/**
 * The row that was pressed just before a tap outside closed the list. Rows report a press with a short delay, and the
 * choice still counts if the user taps outside before it has passed.
 */
export function findPressedChoice(
  overlay: Element | undefined,
  role: string | undefined,
): { value: unknown } | undefined {
  const row = overlay?.querySelector<HTMLZuvSelectItemElement>('.zuv-item-selected-animation');
  if (role !== BACKDROP || !row || row.disabled || row.hasSubMenu || row.isButton) return undefined;
  return { value: row.value };
}
