/*
 * Opens and closes a side panel, sending the same state in `goModal` so that the message and the
 * panel agree.
 */
import { byId, onClick } from './shared/dom';
import { send } from './shared/send';
import { setPanelWidth } from './shared/side-panel';

function setOpen(modal: boolean): void {
  setPanelWidth(byId('panel'), modal ? 95 : 0);
  send('goModal', { modal });
}

onClick('open', () => setOpen(true));
onClick('close', () => setOpen(false));

// This page only sends messages.
window.handleEventBusMessage = () => undefined;
