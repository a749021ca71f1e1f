/** A label narrower than this, in pixels, would show nothing but its ellipsis. */
const LEAST_ROOM = 24;

/**
 * Shows how many of the chosen options' labels don't fit into the field. If not even the first one fits, the number of
 * chosen options replaces them all.
 */
export class ValueOverflow {
  /** Updates in the next frame, as the update may itself change sizes. */
  private readonly observer = new ResizeObserver(() => requestAnimationFrame(() => this.update()));

  /** @param value holds the box with the labels */
  constructor(private readonly value: HTMLElement) {
    this.observer.observe(value);
  }

  stop(): void {
    this.observer.disconnect();
  }

  update(): void {
    const { value } = this;
    const labels = Array.from(value.querySelectorAll<HTMLElement>('.zuv-select-option'));
    // The labels can't be measured while the number replaces them.
    value.classList.remove('zuv-select-display-counter');
    const right = value.querySelector('.select-text')?.getBoundingClientRect().right ?? 0;
    const boxes = labels.map(label => label.getBoundingClientRect());
    const hidden = boxes.slice(1).filter(({ left }) => left > right - LEAST_ROOM).length;
    value.classList.toggle('zuv-select-display-counter', labels.length > 1 && boxes[0].right > right + 1);
    value.dataset['hiddenCounter'] = String(hidden);
  }
}
