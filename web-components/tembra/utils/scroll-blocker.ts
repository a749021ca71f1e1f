const blocking = new Set<object>();
let ownOverflow = '';

interface ScrollBlocker {
  /** Turns page scrolling off until the blocker is destroyed. */
  block(): void;
  destroy(): void;
}

/** Keeps the page from scrolling. It scrolls again when the last blocker is gone. */
export function createScrollBlocker(): ScrollBlocker {
  const hold = {};
  return {
    block() {
      if (!blocking.size) {
        ownOverflow = document.body.style.overflow;
        document.body.style.overflow = 'hidden';
      }
      blocking.add(hold);
    },
    destroy() {
      if (blocking.delete(hold) && !blocking.size) document.body.style.overflow = ownOverflow;
    },
  };
}
