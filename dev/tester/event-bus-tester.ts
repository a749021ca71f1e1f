import type { EventBusMessage } from '@shell/common/types';
import { byId, onClick } from '../shared/dom';
import { BROWSER_NOTICE, fileNameOf, handOver, listenToBus, simulateBridge } from '../shared/native-bridge';
import { setMonitorText } from './monitor';
import { getDataForType, typesMap } from './samples';

const SELECTED = 'eventBusTester.selected.item';

/** Creates a sample message, sends it as edited by the user, and shows all messages on the event bus. */
export class EventBusTester {
  private readonly list = byId<HTMLSelectElement>('samples');
  private readonly outgoing = byId<HTMLTextAreaElement>('outgoing');
  private readonly incoming = byId<HTMLTextAreaElement>('incoming');
  private readonly sender: string;
  private senderID: unknown;
  private requestID = 0;
  private shownCount = 0;

  constructor(private readonly page: Window) {
    this.sender = fileNameOf(page);
  }

  start(): void {
    const { page } = this;
    if (page.ZUVIdProvider) {
      this.senderID = page.ZUVIdProvider.getID();
      listenToBus(page, message => this.receive(message));
    } else {
      simulateBridge(page);
      console.log(BROWSER_NOTICE);
    }
    this.list.append(...[...typesMap].map(([value, label]) => new Option(label, value)));
    this.list.value = page.localStorage?.getItem(SELECTED) ?? '1';
    this.configureMessage(this.list.value);
    this.list.addEventListener('change', () => this.configureMessage(this.list.value));
    onClick('send', () => this.sendMessage());
    onClick('clear', () => this.clearResponse());
  }

  configureMessage(value: string): void {
    const label = typesMap.get(value);
    if (!label) return;
    const message = { ...this.createRequestObjectWrapper(label), data: getDataForType(label) };
    this.outgoing.value = JSON.stringify(message, null, 2);
    if (this.page.localStorage) this.page.localStorage.setItem(SELECTED, value);
    else console.log('localStorage is NULL!!!!!');
  }

  sendMessage(): void {
    let message: Partial<EventBusMessage> | null;
    try {
      message = JSON.parse(this.outgoing.value) as typeof message;
    } catch (error) {
      byId('problem').textContent = `Nothing was sent: ${(error as Error).message}`;
      return;
    }
    byId('problem').textContent = '';
    const json = JSON.stringify(message);
    console.log(`Firing event: ${json}`);
    setMonitorText(byId('monitor-outgoing'), message?.action);
    handOver(this.page, json);
  }

  clearResponse(): void {
    this.incoming.value = '';
  }

  private createRequestObjectWrapper(label: string) {
    return { sender: this.sender, senderID: this.senderID, requestID: ++this.requestID, action: label.split(' ')[0] };
  }

  private receive(message: EventBusMessage): void {
    const { action, sender, requestID } = message;
    console.log(`incoming: ${action}`);
    setMonitorText(byId('monitor-bus'), action);
    if (sender === this.sender) return console.log('bounceback.');
    setMonitorText(byId('monitor-incoming'), action);

    const data = message.data as { message?: string } | undefined;
    const shown = data?.message ? { ...message, data: { ...data, message: atob(data.message) } } : message;
    // The product app sends this message every second, which would flood the log.
    if (sender === 'web.tov' && action === 'getGlobalData' && Number(requestID) > 20) return;
    this.incoming.value += `=========\n==(${++this.shownCount})=======\n ${JSON.stringify(shown, null, 2)};`;
    this.incoming.scrollTop = this.incoming.scrollHeight;
  }
}
