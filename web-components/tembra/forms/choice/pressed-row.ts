import { BACKDROP } from '../../overlays/manager';

/**
 * What was chosen in a list that a tap beside it closes. A row reports a moment after the press: quick users tap beside
 * the list before, and have chosen all the same.
 */
export function findPressedChoice(
  overlay: Element | undefined,
  role: string | undefined,
): { value: unknown } | undefined {
  const row = overlay?.querySelector<HTMLZuvSelectItemElement>('.zuv-item-selected-animation');
  if (role !== BACKDROP || !row || row.disabled || row.hasSubMenu || row.isButton) return undefined;
  return { value: row.value };
}
