const VISIBILITY_CHECK = 50;

/** Scrolls a menu to its selected entry. */
export class EntryScroller {
  private timer?: ReturnType<typeof setTimeout>;

  constructor(
    private readonly getList: () => HTMLElement,
    private readonly findEntry: () => HTMLElement | null,
  ) {}

  /** Waits until the entry is visible: its tab, its group or the drawer may still be opening. */
  reach(delay: number, tries = 10): void {
    this.stop();
    const entry = this.findEntry();
    if (!entry || !tries) return;
    this.timer = setTimeout(() => {
      if (getComputedStyle(entry).visibility === 'hidden') this.reach(delay, tries - 1);
      else this.timer = setTimeout(() => this.scrollTo(entry), delay);
    }, VISIBILITY_CHECK);
  }

  stop(): void {
    clearTimeout(this.timer);
  }

  /** Scrolls only the list; `scrollIntoView` would also scroll the page. */
  private scrollTo(entry: HTMLElement) {
    const list = this.getList();
    const [frame, box] = [list.getBoundingClientRect(), entry.getBoundingClientRect()];
    list.scrollTop += Math.min(box.top - frame.top, 0) || Math.max(box.bottom - frame.bottom, 0);
  }
}
