interface ChoiceList extends HTMLElement {
  getChecked?(): Promise<unknown>;
}

/** The values that are ticked in the list inside a dialog; undefined if it contains no list. */
export async function readChoice(dialog: HTMLElement): Promise<unknown> {
  const list = dialog.querySelector<ChoiceList>('zuv-tree-menu-container, zuv-menu-container');
  const checked = await list?.getChecked?.();
  // A tree returns the values themselves, a menu its rows.
  if (list?.localName === 'zuv-tree-menu-container' || !Array.isArray(checked)) return checked;
  return (checked as { value: unknown; checked?: boolean }[]).filter(row => row.checked).map(row => row.value);
}
