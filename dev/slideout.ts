import { byId, onClick } from './shared/dom';
import { send } from './shared/send';
import { setPanelWidth } from './shared/side-panel';

const WIDTHS = { 1: 95, 2: 90 };
type Panel = keyof typeof WIDTHS;

function open(panel: Panel): void {
  setPanelWidth(byId(`panel-${panel}`), WIDTHS[panel]);
  send('navigationComplete', { direction: 'forward', menu: { id: 'some.random.id', label: `Slideout-${panel}` } });
}

function close(panel: Panel): void {
  setPanelWidth(byId(`panel-${panel}`), 0);
  send('navigationComplete', { direction: 'back' });
}

for (const panel of [1, 2] as const) {
  onClick(`open-${panel}`, () => open(panel));
  onClick(`close-${panel}`, () => close(panel));
}

window.handleEventBusMessage = ({ action }) => {
  if (action === 'navigateBack') close(byId('panel-2').inert ? 1 : 2);
};
