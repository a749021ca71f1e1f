import { slideUnderline } from './slide-underline';

type Entry = HTMLElement & { identifier?: string; isActive: boolean };

interface Options<E extends Entry> {
  getEntries: () => E[];
  /** Another entry was chosen, and the underline starts to move. */
  onSelect: (detail: { identifier: string; index: number }) => void;
  /** The underline has arrived, and the entry is `isActive`. */
  onArrive: () => void;
  axis?: 'X' | 'Y';
}

/** Which entry of a tab bar is selected, with the underline that slides over to the next. */
export class SlidingSelection<E extends Entry> {
  private slide?: { target: E; end: () => void };

  constructor(private readonly options: Options<E>) {}

  /** The selected entry; while the underline moves, the one that it moves to. */
  get current(): E | undefined {
    return this.slide?.target ?? this.options.getEntries().find(entry => entry.isActive);
  }

  /** Returns false if nothing changes. */
  select(target: E): boolean {
    if (target === this.slide?.target) return false;
    this.end();
    if (target.isActive) return false;

    const { getEntries, onSelect, axis } = this.options;
    const selected = getEntries().find(entry => entry.isActive);
    if (!selected) target.isActive = true;
    onSelect({ identifier: target.identifier ?? '', index: getEntries().indexOf(target) });
    const end = selected && slideUnderline(target, selected, () => this.arriveAt(target), axis);
    if (end) this.slide = { target, end };
    return true;
  }

  /** Moves the underline to its target at once. */
  end(): void {
    this.slide?.end();
  }

  private arriveAt(target: E) {
    this.slide = undefined;
    for (const entry of this.options.getEntries()) entry.isActive = entry === target;
    this.options.onArrive();
  }
}
