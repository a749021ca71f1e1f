const LETTER_TIME = 30;
const PAUSE_TIME = 100;

/** By cell: the text that is being typed, and the texts waiting after it. */
const queues = new WeakMap<HTMLElement, string[]>();

/**
 * Types a text into a cell, letter by letter. Texts for the same cell are typed one after another, so the latest one
 * stays.
 */
export function setMonitorText(cell: HTMLElement, action: unknown): void {
  const queue = queues.get(cell) ?? [];
  queues.set(cell, queue);
  queue.push(typeof action === 'string' && action ? action : '(no action)');
  if (queue.length === 1) typeFirst(cell, queue);
}

function typeFirst(cell: HTMLElement, queue: string[]): void {
  const [text] = queue;
  let shown = 0;
  const typing = setInterval(() => {
    cell.textContent = text.slice(0, ++shown);
    if (shown < text.length) return;
    clearInterval(typing);
    setTimeout(() => {
      queue.shift();
      if (queue.length) typeFirst(cell, queue);
    }, PAUSE_TIME);
  }, LETTER_TIME);
}
