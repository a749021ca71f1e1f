/*
 * Checks the way from one article to a related one and back, with the real routes of the area and
 * a server that picks the article by the id in the request.
 */
import { Location } from '@angular/common';
import { provideState } from '@ngrx/store';
import { openPage } from '@tovira/testing';
import * as area from '../../communication.area';
import { inboxFeature } from '../../inbox/inbox.slice';
import { HrsdPath, type Article } from '../knowledge-base-api';

const article = (id: string, title: string): Article => ({
  id,
  categories_ids: ['pay'],
  versions: [{ language_code: 'en-US', title, body: `<p>All about ${title}.</p>` }],
});
/**
 * Both share the category 'pay', which is what makes each related to the other.
 */
const ARTICLES = [article('a1', 'Bonuses'), article('a2', 'Payslips')];

test('a related article opens as a page of its own, and Back leads to the first', async () => {
  const app = await openPage('knowledge-base/articles/a1', {
    area,
    providers: [provideState(inboxFeature)],
    flags: ['HRSD_HR_HELP'],
    server: server =>
      server
        .on('GET', HrsdPath.articles, ARTICLES)
        .on('GET', HrsdPath.article, ({ params }) => ARTICLES.find(({ id }) => id === params['id'])!)
        .on('GET', HrsdPath.category, { id: 'pay', slug: 'pay', versions: [] }),
  });
  await app.shows('All about Bonuses');
  // On the page of a1 the first list item has to be a2; if an article were listed as related to
  // itself, this would reopen Bonuses.
  (await app.find('zuv-list-item')).dispatchEvent(new CustomEvent('zuvListItemClicked'));
  await app.shows('All about Payslips');
  app.get(Location).back();
  await app.shows('All about Bonuses');
});
