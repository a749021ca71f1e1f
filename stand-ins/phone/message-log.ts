import type { EventBusMessage } from '@shell/common/types';
import { isRecord, withoutSecrets } from './protocol';

/** Maximum number of entries of each kind. */
const LONGEST_LOG = 300;

interface Entry {
  kind: 'sent' | 'shell' | 'refused' | 'line';
  title: string;
  details: unknown;
  element?: HTMLElement;
}

/**
 * The log next to the phone: all messages on the event bus, messages that the shell has rejected, and the pages' own
 * log entries.
 *
 * The web views share the main thread with it. While an app starts, its pages write hundreds of entries, so entries are
 * drawn only while they can be seen.
 */
export class MessageLog {
  private entries: Entry[] = [];
  /** In a small window, the log is hidden until the controls are opened. */
  private isVisible = false;

  constructor(
    private readonly list: HTMLOListElement,
    private readonly filter: HTMLInputElement,
    private readonly showLines: HTMLInputElement,
  ) {
    showLines.addEventListener('change', () => this.drawAll());
    filter.addEventListener('input', () => this.drawAll());
    new ResizeObserver(([change]) => {
      const wasVisible = this.isVisible;
      this.isVisible = change!.contentRect.width > 0;
      if (this.isVisible && !wasVisible) this.drawAll();
    }).observe(list);
  }

  /** Logs a message sent by a page (`from`) or the shell. */
  message(from: string, message: EventBusMessage): void {
    this.add(from === 'shell' ? 'shell' : 'sent', `${from}: ${message.action}`, withoutSecrets(message));
  }

  refused(from: string, reason: string, subject: unknown): void {
    console.warn(`Refused from ${from}: ${reason}`);
    this.add('refused', `${from}: refused. ${reason}`, subject);
  }

  /** Logs an entry that a page has written to the phone's own log. */
  line(from: string, text: string): void {
    let record: unknown;
    try {
      record = JSON.parse(text);
    } catch {
      record = null;
    }
    if (!isRecord(record) || typeof record['level'] !== 'number') {
      return this.refused(from, 'This is no log record.', { length: text.length });
    }
    this.add('line', `${from}: ${String(record['message'])}`, record);
  }

  clear(): void {
    this.entries = [];
    this.drawAll();
  }

  private add(kind: Entry['kind'], title: string, details: unknown): void {
    const entry: Entry = { kind, title, details };
    this.entries.push(entry);
    if (this.isShown(entry)) this.list.append(elementOf(entry));
    if (this.entries.length <= LONGEST_LOG) return;
    const alike = this.entries.filter(other => other.kind === kind);
    if (alike.length <= LONGEST_LOG) return;
    this.entries.splice(this.entries.indexOf(alike[0]!), 1);
    alike[0]!.element?.remove();
  }

  private drawAll(): void {
    this.list.replaceChildren(...this.entries.filter(entry => this.isShown(entry)).map(elementOf));
  }

  private isShown({ kind, title }: Entry): boolean {
    if (!this.isVisible || (kind === 'line' && !this.showLines.checked)) return false;
    const wanted = this.filter.value.trim().toLowerCase();
    return title.toLowerCase().includes(wanted);
  }
}

function elementOf(entry: Entry): HTMLElement {
  if (entry.element) return entry.element;
  const element = (entry.element = document.createElement('li'));
  element.className = entry.kind;
  const box = document.createElement('details');
  const summary = document.createElement('summary');
  summary.textContent = entry.title;
  const content = document.createElement('pre');
  // Rendered only when the entry is opened, which rarely happens.
  box.addEventListener('toggle', () => (content.textContent = JSON.stringify(entry.details, null, 2)), { once: true });
  box.append(summary, content);
  element.append(box);
  return element;
}
