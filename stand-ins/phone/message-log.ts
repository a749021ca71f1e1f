import type { EventBusMessage } from '@shell/common/types';
import { isRecord, withoutSecrets } from './protocol';

/** Maximum number of entries of each kind. */
const LONGEST_LOG = 300;
type Kind = 'sent' | 'shell' | 'refused' | 'line';

/**
 * The log next to the phone: all messages on the event bus, messages that the shell has rejected, and the pages' own
 * log entries.
 */
export class MessageLog {
  constructor(
    private readonly list: HTMLOListElement,
    private readonly filter: HTMLInputElement,
    showLines: HTMLInputElement,
  ) {
    showLines.addEventListener('change', () => list.classList.toggle('has-lines', showLines.checked));
    filter.addEventListener('input', () => {
      for (const entry of this.list.children) this.applyFilter(entry as HTMLElement);
    });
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
    this.list.replaceChildren();
  }

  private add(kind: Kind, title: string, details: unknown): void {
    const entry = document.createElement('li');
    entry.className = kind;
    const box = document.createElement('details');
    const summary = document.createElement('summary');
    summary.textContent = title;
    const content = document.createElement('pre');
    // Rendered only when the entry is opened, which rarely happens.
    box.addEventListener('toggle', () => (content.textContent = JSON.stringify(details, null, 2)), { once: true });
    box.append(summary, content);
    entry.append(box);
    this.applyFilter(entry);
    const isAtEnd = this.list.scrollHeight - this.list.scrollTop - this.list.clientHeight < 8;
    this.list.append(entry);
    const alike = this.list.getElementsByClassName(kind);
    if (alike.length > LONGEST_LOG) alike[0]!.remove();
    if (isAtEnd) this.list.scrollTop = this.list.scrollHeight;
  }

  private applyFilter(entry: HTMLElement): void {
    const wanted = this.filter.value.trim().toLowerCase();
    entry.hidden = !(entry.textContent ?? '').toLowerCase().includes(wanted);
  }
}
