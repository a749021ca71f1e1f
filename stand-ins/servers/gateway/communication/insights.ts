/*
 * Answers the insight calls: app usage for administrators, and figures on employees for the people
 * they report to. The person in the path goes through one access check before any figure is
 * computed. The indicator and employee routes build on the same ranked team, which is split into
 * categories by rating. Nothing is cached, so a ranking is computed again for each category and
 * each call.
 */
import type { FastifyRequest } from 'fastify';
import { directReports, findPerson, manages, today, wholeTeam, type Person } from '@stand-ins/records';
import {
  InsightCategory,
  InsightMetric,
  InsightRating,
  InsightsPath,
  type IndicatorInsights,
  type InsightEmployee,
  type TeamInsightsRecord,
  type UsageAnswer,
} from '@tovira/communication/insights/insights-api';
import { badRequest, forbidden, notFound } from '../../problem';
import type { MakeGatewayArea } from '../area';
import { indicatorsOf, MEASURES, median, rate, rounded, staffOf, standing, turnoverOf } from './insight-figures';

const FIRST_EMPLOYEES = 5;
/** How often one visitor opens each page in a month. */
const VIEWS = {
  HomePage: 21.4,
  InboxPage: 8.7,
  PayStatementsPage: 4.3,
  PersonHubPage: 2.9,
  SearchPage: 2.2,
  NewsInformationHubPage: 1.6,
};

type InsightsRequest = FastifyRequest<{
  Params: { id: string; indicator: InsightMetric };
  Querystring: Record<string, string | undefined>;
}>;

/**
 * Picks the fields by name, so that the rest of the record, such as pay data, stays out of the
 * answer.
 */
const named = ({ eeid, firstName, lastName, preferredName }: Person) => ({ eeid, firstName, lastName, preferredName });

/**
 * Users may see themselves and those they manage. The first test compares objects, so findPerson
 * must return the same instance as the request's user.
 */
function personOf({ company, user, params }: InsightsRequest): Person {
  const person = findPerson(company, params.id);
  if (!person) throw notFound('No such employee.');
  if (person !== user && !manages(company, user, person)) throw forbidden('This employee does not work for you.');
  return person;
}

/** The team members with their values, best first. Empty if the figure isn't measured for single persons. */
function rankedTeam(request: InsightsRequest): (InsightEmployee & { rating: InsightRating })[] {
  const { company, params, query } = request;
  // An unknown indicator is a 404, while a known one without a measure gives an empty list further
  // down.
  if (!Object.values(InsightMetric).includes(params.indicator)) throw notFound('No such indicator.');
  // The access check sits in the argument, so it runs before the team is read. Only the exact text
  // "true" limits the team to direct reports.
  const team = (query['direct'] === 'true' ? directReports : wholeTeam)(company, personOf(request));
  const measure = MEASURES[params.indicator];
  if (!measure) return [];
  return team
    .filter(({ isNewHire }) => !isNewHire)
    .map(person => {
      const value = measure.of(person, company, 0);
      return { ...named(person), jobTitle: person.jobTitle, value, rating: rate(measure, value) };
    })
    .sort((a, b) => standing(measure, b.value) - standing(measure, a.value));
}

/**
 * Those who need attention come worst first, hence the reversal; those who deserve recognition
 * stay best first. The rating "good" belongs to neither category.
 */
function employeesIn(request: InsightsRequest, category: string | undefined): InsightEmployee[] {
  const rated = (wanted: InsightRating) => rankedTeam(request).filter(({ rating }) => rating === wanted);
  if (category === InsightCategory.NeedAttention) return rated(InsightRating.Bad).reverse();
  if (category === InsightCategory.DeserveRecognition) return rated(InsightRating.Excellent);
  throw badRequest('No such category.');
}

export const insightsArea: MakeGatewayArea = () => ({
  routes(gateway) {
    gateway.get(InsightsPath.usage, ({ company, user }): UsageAnswer => {
      if (user.account.role !== 'administrator') throw forbidden('Usage insights are for administrators.');
      const employeeCount = staffOf(company).length;
      // Rounded down: 50 employees give 31 and 10 visitors, and the home page then counts 21.4 ×
      // 41, so 877 views.
      const [ios, browser] = [0.62, 0.2].map(share => Math.floor(employeeCount * share)) as [number, number];
      const pages = Object.entries(VIEWS).map(([pageId, views]) => ({
        pageId,
        count: Math.round(views * (ios + browser)),
      }));
      // Nobody uses Android, so its number is missing.
      return { days: 30, employeeCount, visitors: { ios, browser }, pages };
    });

    gateway.get(InsightsPath.person, (request: InsightsRequest): TeamInsightsRecord => {
      const { company, user } = request;
      const person = personOf(request);
      const manager = findPerson(company, person.managerEeid);
      // New hires have no indicators of their own and don't affect the team's medians. The
      // turnover calls below get the unfiltered teams, because new hires do count towards the
      // size.
      const known = (people: Person[]) => people.filter(({ isNewHire }) => !isNewHire);
      // For the whole team, leavers may have reported to the person or to any team member, so all
      // of them are passed as managers. For the direct team it is the person alone.
      const [team, directs] = [wholeTeam(company, person), directReports(company, person)];
      return {
        person: named(person),
        manager: manager ? named(manager) : null,
        canAccessManager: !!manager && (manager === user || manages(company, user, manager)),
        lastUpdate: today(),
        indicators: {
          employee: indicatorsOf(user, company, known([person])),
          team: [...indicatorsOf(user, company, known(team)), ...turnoverOf(company, team, [person, ...team])],
          teamDirect: [...indicatorsOf(user, company, known(directs)), ...turnoverOf(company, directs, [person])],
        },
      };
    });

    gateway.get(InsightsPath.indicator, (request: InsightsRequest): IndicatorInsights => {
      const metric = request.params.indicator;
      // If the metric has no measure, this map is empty and the sort below has nothing to compare,
      // which is why the lookups there can assert a measure.
      const jobs = Map.groupBy(rankedTeam(request), ({ jobTitle }) => jobTitle);
      return {
        metric,
        drivers: [...jobs]
          .map(([name, people]) => ({ name, value: rounded(median(people.map(({ value }) => value))) }))
          .sort((a, b) => standing(MEASURES[metric]!, b.value) - standing(MEASURES[metric]!, a.value))
          .slice(0, 3),
        categories: Object.values(InsightCategory)
          .map(category => {
            // The total covers the whole category, but only the first employees are sent; the
            // employees route gives the others. Categories without anyone are dropped.
            const all = employeesIn(request, category);
            return { category, total: all.length, employees: all.slice(0, FIRST_EMPLOYEES) };
          })
          .filter(({ total }) => total > 0),
      };
    });

    gateway.get(InsightsPath.employees, (request: InsightsRequest) => {
      // A missing number becomes NaN, which fails both comparisons and so ends in the 400. Start 5
      // and count 10 give the items 5 to 14, following on from the first five in the indicator
      // answer.
      const [start, count] = [Number(request.query['start']), Number(request.query['count'])];
      if (!(start >= 0 && count >= 1)) throw badRequest('The start or the count is missing.');
      return employeesIn(request, request.query['category']).slice(start, start + count);
    });
  },
});
