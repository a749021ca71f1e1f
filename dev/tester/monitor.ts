const LETTER_TIME = 30;
const RETRY_TIME = 100;

const busy = new WeakSet<HTMLElement>();

/** Types a text into a cell, letter by letter. Texts for one cell follow each other and are never mixed. */
export function setMonitorText(cell: HTMLElement, action: unknown): void {
  if (busy.has(cell)) return void setTimeout(() => setMonitorText(cell, action), RETRY_TIME);
  const text = typeof action === 'string' && action ? action : '(no action)';
  let shown = 0;
  busy.add(cell);
  const typing = setInterval(() => {
    cell.textContent = text.slice(0, ++shown);
    if (shown < text.length) return;
    clearInterval(typing);
    busy.delete(cell);
  }, LETTER_TIME);
}
