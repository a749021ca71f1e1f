/** One choice in a list. */
export interface MenuOption {
  label?: string;
  /** Reported when the option is chosen. */
  value?: any;
  id?: string;
  /** Chosen. A list of several choices changes it with every tick. */
  selected?: boolean;
  disabled?: boolean;
  /** Left out of the list. */
  hidden?: boolean;
  /** The part of the label to show in bold. */
  highlight?: string;
  /** A line before the option. */
  divider?: boolean;
  /** A text before the option, in lists of one choice. */
  heading?: string;
  icon?: string;
  iconColor?: string;
  avatarSrc?: string;
  avatarInitials?: string;
  avatarColor?: string;
  /** The label as markup. */
  customLabel?: string;
  /** Second line. */
  metaLabel?: string;
  inputId?: string;
  /** Choosing it leaves the list open. */
  isButton?: boolean;
  small?: boolean;
  /** Id of a `zuv-menu` that opens beside the option. */
  opens?: string;
  /** Called with the click; in a list of several choices with the new state of the option. */
  onClick?: (event: any) => void;
  /** The element that the option was read from. */
  ref?: HTMLElement & { presentedElId?: string; selected?: boolean };
  attributes?: Record<string, string | null | undefined>;
  /** The "Select all" option of a list of several choices. */
  selectAll?: boolean;
  /** Name of the group, for lists that show groups. */
  group?: string;
  /** Tells the option apart from others when the list changes. */
  trackBy?: any;
}

/** Whether an option is chosen. */
export interface MenuCheckedValue {
  label?: string;
  checked?: boolean;
  value?: any;
  selectAll?: boolean;
}

/** The options whose label contains the text. "Select all" stays while there are others. */
export function findOptions(options: MenuOption[], text: string): MenuOption[] {
  const searched = text.toLowerCase();
  const found = options.filter(
    ({ hidden, selectAll, label }) => !hidden && (selectAll || !searched || label?.toLowerCase().includes(searched)),
  );
  return searched && found.every(({ selectAll }) => selectAll) ? [] : found;
}

/** The options of each group together, groups in the order in which they first come up. */
export function groupOptions(options: MenuOption[]): { option: MenuOption; heading?: string }[] {
  const groups = new Map<string, MenuOption[]>();
  for (const option of options) {
    const name = option.group ?? '';
    groups.set(name, [...(groups.get(name) ?? []), option]);
  }
  return [...groups].flatMap(([name, members]) =>
    members.map((option, index) => ({ option, heading: index === 0 && name ? name : undefined })),
  );
}

/** Options of one choice are numbered below this. */
const NUMBERS = 100_000;
let lastNumber = 0;
const numbers = new WeakMap<object, string>();

/** An id for an option that has none; it keeps it for as long as it is listed. */
function numberOf(option: MenuOption): string {
  const owner = option.ref ?? option;
  let number = numbers.get(owner);
  if (!number) {
    number = String((lastNumber = (lastNumber + 1) % NUMBERS));
    numbers.set(owner, number);
  }
  return number;
}

export function getRowId(option: MenuOption, isMultiple: boolean): string {
  const { id, value } = option;
  if (!isMultiple) return `zuv-menu-${id || numberOf(option)}`;
  const name = typeof value === 'object' && value !== null ? numberOf(option) : value;
  return id ? `zuv-menu-${id}_${name}` : `zuv-menu-${name}`;
}

const RESERVED = /^(on|(style|class|id|key|ref|slot|innerhtml|tabindex)$)/i;

/** The attributes that an option passes to its row, except those that would add listeners or change its behaviour. */
export function getRowAttributes({ attributes }: MenuOption): Record<string, string> {
  const given = Object.entries(attributes ?? {}).filter(
    (entry): entry is [string, string] => entry[1] != null && !RESERVED.test(entry[0]),
  );
  const result = Object.fromEntries(given);
  if (result['data-automation']) result['data-automation'] += '-item';
  return result;
}
