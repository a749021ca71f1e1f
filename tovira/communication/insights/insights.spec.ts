/*
 * These tests open the pages of the communication area at a URL, answer their requests with fixed
 * data and check the text that appears. Most start from the same team page for person 1, whose
 * record, indicator details and further employees come from the constants below. A test that needs
 * other answers registers them after that page has opened and then navigates on, so state left by
 * the first person is present when the second one is shown.
 */
import { Location } from '@angular/common';
import { Router } from '@angular/router';
import { openPage, refusal } from '@tovira/testing';
import * as area from '../communication.area';
import {
  InsightCategory,
  InsightMetric,
  InsightRating,
  InsightsPath,
  type Indicator,
  type IndicatorInsights,
  type TeamInsightsRecord,
} from './insights-api';

/**
 * The two numbers differ on purpose of the checks: 71 is the score shown as "71 / 100", while 64
 * only fills the median sentence.
 */
const ENGAGEMENT: Indicator = {
  metric: InsightMetric.EpsScore,
  value: 71,
  rating: InsightRating.Good,
  text: { insightId: 'mobile.insights.text.epsScore', values: [64] },
  history: [],
};
const RECORD: TeamInsightsRecord = {
  person: { eeid: '1', firstName: 'Ada', lastName: 'Lind' },
  indicators: { employee: [], team: [ENGAGEMENT], teamDirect: [ENGAGEMENT] },
};
/**
 * The first name doubles as the id, so employees need different first names to count as different
 * people.
 */
const employee = (firstName: string) => ({
  eeid: firstName,
  firstName,
  lastName: 'Berg',
  jobTitle: 'Baker',
  value: 40,
});
const INDICATOR: IndicatorInsights = {
  metric: InsightMetric.EpsScore,
  drivers: [],
  categories: [{ category: InsightCategory.NeedAttention, total: 2, employees: [employee('Bo')] }],
};

const openTeam = () =>
  openPage('team-insights/1', {
    area,
    // The first employees come with the indicator (Bo), later ones from a separate path (Cy), so a
    // text with Cy proves that the second request was made.
    server: server =>
      server
        .on('GET', InsightsPath.person, RECORD)
        .on('GET', InsightsPath.indicator, INDICATOR)
        .on('GET', InsightsPath.employees, [employee('Cy')]),
  });

test('further employees join those of their category', async () => {
  const app = await openTeam();
  await app.shows('The company’s median score is 64.');
  await app.shows('Bo Berg');
  // Plain tags don't emit the element's click event.
  (await app.find('pla-infinite-list .pla-buttons zuv-button')).dispatchEvent(new Event('zuvMenuTrigger'));
  // The order matters: Cy has to follow Bo, so replacing the list or putting new employees in
  // front fails here.
  await app.shows(/Bo Berg.*Cy Berg/);
});

test('the figures of one person are not shown for another, even if those fail to load', async () => {
  const app = await openTeam();
  await app.shows('Ada Lind');
  await app.shows('71 / 100');
  // From here on records are refused, so any figure seen for person 2 could only be left over from
  // person 1.
  app.server.on('GET', InsightsPath.person, refusal(403));
  await app.get(Router).navigateByUrl('/team-insights/2');
  await app.shows('You don’t have permission to view this page.');
  expect(app.text()).not.toMatch(/Ada Lind|71/);

  // The record is still refused at this point, so what reappears must come from the data loaded
  // before.
  app.get(Location).back();
  await app.shows('Ada Lind');
  await app.shows('71 / 100');
});

test('indicators without rating, text and history are shown, and unknown ones left out', async () => {
  const { metric, value } = ENGAGEMENT;
  const app = await openTeam();
  // This answer leaves out whole parts: the other scopes, the drivers and the employees of the
  // category. The entry with metric 'new' comes first, so the known one is shown at once only if
  // the unknown one is dropped.
  app.server
    .on('GET', InsightsPath.person, {
      person: { ...RECORD.person, lastName: null },
      indicators: {
        team: [
          { metric: 'new', value },
          { metric, value, rating: 'GOOD', text: null, history: null },
        ],
      },
    })
    .on('GET', InsightsPath.indicator, { metric, categories: [{ category: 'needAttention', total: 2 }] });
  await app.get(Router).navigateByUrl('/team-insights/2');
  await app.shows(/Ada\s*Employee insights/);
  await app.shows(/71 \/ 100\s*Good/);
  await app.shows('Need attention (2)');
});

test('the views of an unknown page are still listed', async () => {
  // Each number is different, so "12 views" can only come from the entry of the unknown page.
  const usage = {
    days: 30,
    employeeCount: 9,
    visitors: { ios: 3 },
    pages: [{ pageId: 'GonePage', count: 12 }],
  };
  const app = await openPage('insights', {
    area,
    flags: ['CORE_USAGE_INSIGHTS'],
    server: server => server.on('GET', InsightsPath.usage, usage),
  });
  await app.shows(/Other page\s*12 views/);
});
