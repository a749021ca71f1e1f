/*
 * Once the event bus is ready, shows the page's query string and, if `lumenonav` is `true` in it,
 * reports a forward navigation to this page.
 */
import { byId } from './shared/dom';
import { send } from './shared/send';

window.addEventListener('EventBusReady', () => {
  byId('parameters').textContent = location.search;
  if (new URLSearchParams(location.search).get('lumenonav') !== 'true') return;
  const menu = { id: 'example.99', label: 'Inner Nav Target', url: location.href, type: 'WEB_CORDOVA' };
  send('navigationComplete', { direction: 'forward', menu });
});

// This page only sends messages.
window.handleEventBusMessage = () => undefined;
