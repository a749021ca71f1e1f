import {
  compareOptionValues,
  type CompareWith,
  findOptionLabel,
  isEmptyValue,
  NO_VALUE,
  type OptionElement,
  type SelectOption,
} from './select-option';

interface Select {
  value?: unknown;
  multiple: boolean;
  compareWith?: CompareWith;
}

/** Matches the value of a select with its options. */
export class SelectChoice {
  /** The page sets the value, as a form does: it takes precedence over the options' own `selected`. */
  isBound = false;
  /** Whether each option was selected when the select last marked it. */
  private readonly marks = new WeakMap<OptionElement, boolean>();
  private hasWarned = false;

  constructor(private readonly select: Select) {}

  get values(): unknown[] {
    const { value } = this.select;
    return Array.isArray(value) ? value : value == null || value === '' ? [] : [value];
  }

  /** Whether a value selects the same options as the current one. */
  isSame(value: unknown): boolean {
    const { value: chosen } = this.select;
    if (isEmptyValue(value) && isEmptyValue(chosen)) return (value === NO_VALUE) === (chosen === NO_VALUE);
    if (!Array.isArray(value)) return this.isSameValue(value, chosen);
    const { values } = this;
    return value.length === values.length && value.every(entry => values.some(other => this.isSameValue(entry, other)));
  }

  /** The value that follows from the current one and from what the page has marked as selected. */
  decide(options: SelectOption[]): unknown {
    return this.select.multiple ? this.decideSeveral(options) : this.decideOne(options);
  }

  /** Marks each option as chosen or not, and returns the first chosen one. */
  mark(options: SelectOption[]): SelectOption | undefined {
    const { values } = this;
    const simple = this.select.compareWith ? undefined : new Set(values);
    let found: SelectOption | undefined;
    for (const option of options) {
      const isChosen = simple ? simple.has(option.value) : values.some(value => this.isSameValue(option.value, value));
      option.selected = isChosen && (this.select.multiple || !found);
      found ??= option.selected ? option : undefined;
      this.marks.set(option.element, option.selected);
      if (!!option.element.selected !== option.selected) option.element.selected = option.selected;
    }
    if (!found) this.warnOfTypes(options);
    return found;
  }

  /** The labels of the chosen options, without that of "Select all". */
  getLabels(options: SelectOption[]): string[] {
    const { values } = this;
    const others = options[0]?.selectAll ? options.slice(1) : options;
    const shown = options[0]?.selectAll && values.length === options.length ? values.slice(1) : values;
    return shown.map(value => findOptionLabel(others, value, this.select.compareWith)).filter(label => label !== null);
  }

  private decideOne(options: SelectOption[]): unknown {
    const { value } = this.select;
    const selected = options.filter(option => option.selected);
    // Options that the page has marked since they were last read.
    const marked = selected.filter(({ element }) =>
      this.marks.has(element) ? !this.marks.get(element) : !this.isBound,
    );
    if (marked.length) return marked[marked.length - 1].value;
    const isOffered = options.some(option => this.isSameValue(option.value, value));
    return isOffered || !selected.length ? value : selected[selected.length - 1].value;
  }

  private decideSeveral(options: SelectOption[]): unknown {
    const given = this.values;
    const isGiven = this.isBound && given.length > 0;
    const chosen = options.filter(({ element, value, selected }) => {
      const mark = this.marks.get(element);
      if (mark === undefined ? !isGiven && selected : mark !== selected) return selected;
      return given.some(entry => this.isSameValue(value, entry));
    });
    const all = chosen[0]?.selectAll && chosen[0] === options[0] ? options : chosen;
    // Their options may not have been added yet.
    const awaited = given.filter(entry => !options.some(({ value }) => this.isSameValue(value, entry)));
    const values = [...all.map(({ value }) => value), ...awaited];
    return Array.isArray(this.select.value) && this.isSame(values) ? this.select.value : values;
  }

  private isSameValue(a: unknown, b: unknown): boolean {
    return compareOptionValues(a, b, this.select.compareWith);
  }

  private warnOfTypes([option]: SelectOption[]) {
    const [value] = this.values;
    if (this.select.compareWith || !option || isEmptyValue(value) || typeof option.value === typeof value) return;
    if (!this.hasWarned) console.warn('zuv-select need a compareWith function to compare value of different types.');
    this.hasWarned = true;
  }
}
