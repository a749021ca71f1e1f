import type { EventBusMessage } from '@shell/common/types';
import { withoutSecrets } from './protocol';

const LONGEST_LOG = 400;
type Kind = 'sent' | 'shell' | 'refused' | 'line';

/** The log beside the phone: every message on the bus, what the shell refused, and the pages' own log lines. */
export class MessageLog {
  constructor(
    private readonly list: HTMLOListElement,
    private readonly filter: HTMLInputElement,
  ) {
    filter.addEventListener('input', () => {
      for (const entry of this.list.children) this.applyFilter(entry as HTMLElement);
    });
  }

  /** A message that a page (`from`) or the shell sent. */
  message(from: string, message: EventBusMessage): void {
    this.add(from === 'shell' ? 'shell' : 'sent', `${from}: ${message.action}`, withoutSecrets(message));
  }

  refused(from: string, reason: string, subject: unknown): void {
    console.warn(`Refused from ${from}: ${reason}`);
    this.add('refused', `${from}: refused. ${reason}`, subject);
  }

  /** A line that a page wrote to the phone's own log. */
  line(from: string, text: string): void {
    this.add('line', `${from}: ${text}`);
  }

  clear(): void {
    this.list.replaceChildren();
  }

  private add(kind: Kind, title: string, details?: unknown): void {
    const entry = document.createElement('li');
    entry.dataset['kind'] = kind;
    if (details === undefined) entry.textContent = title;
    else {
      const box = document.createElement('details');
      const summary = document.createElement('summary');
      summary.textContent = title;
      const content = document.createElement('pre');
      // Written when it is opened: most entries never are.
      box.addEventListener('toggle', () => (content.textContent = JSON.stringify(details, null, 2)), { once: true });
      box.append(summary, content);
      entry.append(box);
    }
    this.applyFilter(entry);
    const isAtEnd = this.list.scrollHeight - this.list.scrollTop - this.list.clientHeight < 8;
    this.list.append(entry);
    if (this.list.childElementCount > LONGEST_LOG) this.list.firstElementChild!.remove();
    if (isAtEnd) this.list.scrollTop = this.list.scrollHeight;
  }

  private applyFilter(entry: HTMLElement): void {
    const wanted = this.filter.value.trim().toLowerCase();
    entry.hidden = !(entry.textContent ?? '').toLowerCase().includes(wanted);
  }
}
