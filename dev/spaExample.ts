import { ExamplePages } from '../handlers/example/example-pages';
import { byId, onClick } from './shared/dom';
import { send } from './shared/send';

const LABELS = { pay: 'Pay', benefits: 'Benefits', giving: 'Giving', org: 'Org Chart' };
const ROUTE_QUERY = 'route=';

function showRoute(route: string | null, how: string): void {
  for (const name of Object.keys(LABELS)) {
    byId(name).hidden = name !== route;
    byId('content').classList.toggle(`route-${name}`, name === route);
  }
  byId('how').textContent = how;
}

showRoute(new URLSearchParams(location.search).get('route'), '(PAGE RELOADED)');

for (const [route, label] of Object.entries(LABELS)) {
  const url = `${location.href.split('?')[0]}?${ROUTE_QUERY}${route}`;
  const menu = { id: `spa.example.${route}`, label, type: 'WEB', spa: ExamplePages.spa, url };
  onClick(`show-${route}`, () => {
    showRoute(route, '(from route)');
    send('navigationComplete', { direction: 'forward', menu });
  });
}

window.handleEventBusMessage = ({ action, data }) => {
  if (action !== 'navigateInternally') return;
  const { direction, menu } = data as { direction: string; menu: { url: string } };
  showRoute(menu.url.slice(menu.url.indexOf(ROUTE_QUERY) + ROUTE_QUERY.length), '(from route)');
  send('navigationComplete', { direction, menu });
};
