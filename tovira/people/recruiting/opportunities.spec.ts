/*
 * Runs the page against a simulated server to check paging and the display of refused requests.
 * The tests go through store, effects and service, and judge by what the page shows, the requests
 * sent and the URL.
 */
import { openPage, refusal } from '@tovira/testing';
import * as area from '../people.area';
import { OPPORTUNITIES_SEARCH_PATH, type OpportunitySearch } from './opportunities-api';
import { LoadOpportunities, ReloadOpportunities, getOpportunitiesTotal } from './opportunities.slice';

test('further pages are appended, but not to a list that is being reloaded', async () => {
  const app = await openPage('opportunities', {
    area,
    flags: ['RECRUITING_OPPORTUNITIES_VIEW', 'DEV_RECRUITING_OPPORTUNITIES'],
    // Ids and titles derive from `skip`, so each page has rows of its own and every page is full.
    server: server =>
      server.on('POST', OPPORTUNITIES_SEARCH_PATH, ({ body }) =>
        Array.from({ length: 30 }, (_item, index) => ({
          id: `${(body as OpportunitySearch).skip}-${index}`,
          title: `Baker ${Number((body as OpportunitySearch).skip) + index}.`,
          applicantCount: 4,
        })),
      ),
  });
  await app.shows('Baker 29.');
  expect(app.server.requests('POST', OPPORTUNITIES_SEARCH_PATH)[0].body).toEqual({
    search_locale: 'en_US',
    top: '30',
    skip: '0',
    'opportunity-search': '',
    'sharing-filter': 0,
    filters: [],
  });
  app.store.dispatch(LoadOpportunities());
  await app.shows('Baker 59.');

  // The reload cancels the request at offset 60, and the last load is dropped because `next` is
  // null by then. That leaves 30 rows, not 60 or more.
  for (const action of [LoadOpportunities(), ReloadOpportunities(), LoadOpportunities()]) app.store.dispatch(action);
  await vi.waitFor(() => expect(app.store.selectSignal(getOpportunitiesTotal)()).toBe(30));
});

test.each([
  [403, /^Opportunities .*You don’t have permission to view this page\. Home$/],
  [404, /^Opportunities .*the page you seek has gone off the grid.* Home$/],
])('after HTTP %i, the page says why and leads home', async (status, text) => {
  const app = await openPage('opportunities', {
    area,
    server: server => server.on('POST', OPPORTUNITIES_SEARCH_PATH, refusal(status)),
  });
  await app.shows(text);
  // The placeholder's button reacts to this custom event, not to a click.
  (await app.find('pla-list-placeholder zuv-button')).dispatchEvent(new Event('zuvMenuTrigger'));
  await vi.waitFor(() => expect(app.url).toBe('/home'));
});
