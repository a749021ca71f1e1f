/*
 * Works out the insight figures of a person or a team from the company's records, without storing
 * anything. A measure gives one number for a person and a month; a group's figure is the median of
 * these. The limits of a measure turn a number into a standing, which makes different units
 * comparable and decides the rating. An indicator joins the figure with its history, its rating
 * and the values for its text.
 */
import { addMonths, daysBetween, hourlyPay, today, type Company, type Person, hasLeft } from '@stand-ins/records';
import { InsightMetric, InsightRating, type Indicator } from '@tovira/communication/insights/insights-api';
import { inLanguageOf } from '../../reader-language';

/** A figure that exists for each person and each of the last months. */
interface Measure {
  name: string;
  /**
   * The current month is 0. A measure may ignore the month, as pay does, and then its history is
   * flat.
   */
  of(person: Person, company: Company, monthsAgo: number): number;
  /** The limits for "good" and "excellent". They are in descending order if less is better. */
  marks: [good: number, excellent: number];
}

/**
 * Oldest first: indicator() takes the last entry as the current value.
 */
const MONTHS = [5, 4, 3, 2, 1, 0];

export const rounded = (value: number) => Math.round(value * 10) / 10;

/**
 * Sorts a copy, so the caller's list keeps its order. For [4, 1, 3, 2] the middle is 1.5, so the
 * items at 1 and 2 give 2.5; for an odd length both indexes are the same. An empty list gives 0.
 */
export function median(values: number[]): number {
  const sorted = [...values].sort((a, b) => a - b);
  const middle = (sorted.length - 1) / 2;
  return ((sorted[Math.floor(middle)] ?? 0) + (sorted[Math.ceil(middle)] ?? 0)) / 2;
}

export const staffOf = ({ people }: Company) => people.filter(person => !hasLeft(person));

/** Made-up survey results: each person has their own level, which changes a little from month to month. */
const survey = (salt: number, lowest: number, range: number) => (person: Person, _: Company, monthsAgo: number) => {
  // From 0 to 1, and the same at each call. Employee 12 with salt 37 gives 444 % 101 = 40, so 0.4.
  // The eeid must be numeric.
  const level = ((Number(person.eeid) * salt) % 101) / 100;
  const drift = (1 + Math.sin(monthsAgo + salt)) / 2;
  // The weights add up to 1, so the result stays within the range: engagement runs from 45 to 97.
  return Math.round(lowest + range * (0.85 * level + 0.15 * drift));
};

const ENGAGEMENT: Measure = { name: 'engagement', of: survey(37, 45, 52), marks: [60, 80] };
const FATIGUE: Measure = { name: 'rest', of: survey(53, 8, 70), marks: [55, 30] };
const EXCEPTIONS: Measure = { name: 'punctuality', of: survey(71, 0, 5), marks: [3, 1] };
const TENURE: Measure = {
  name: 'experience',
  // Before the hiring date the difference is negative, so it is held at 0.
  of: ({ hiredOn }, _, monthsAgo) =>
    rounded(Math.max(0, daysBetween(hiredOn, addMonths(today(), -monthsAgo))) / 365.25),
  marks: [1, 6],
};
const PAY: Measure = {
  name: 'pay',
  // In percent of the median among staff with the same pay basis: 22 an hour against a median of
  // 20 gives 110.
  of: (person, company) => {
    const peers = staffOf(company).filter(({ payBasis }) => payBasis === person.payBasis);
    return Math.round((100 * hourlyPay(person)) / median(peers.map(hourlyPay)));
  },
  marks: [90, 110],
};
const OVERALL: Measure = {
  name: 'overall',
  // Fatigue and exceptions are turned round, so that more is better in all three parts. Engagement
  // 70, fatigue 40 and 2 exceptions give (70 + 60 + 70) / 3, so 67.
  of: (...at) => Math.round((ENGAGEMENT.of(...at) + (100 - FATIGUE.of(...at)) + (100 - 15 * EXCEPTIONS.of(...at))) / 3),
  marks: [55, 72],
};

/**
 * The turnover metrics are absent because they exist for groups only; lookups must expect
 * undefined for them.
 */
export const MEASURES: Partial<Record<InsightMetric, Measure>> = {
  overallSingle: OVERALL,
  overallDouble: OVERALL,
  overallTriple: OVERALL,
  epsScore: ENGAGEMENT,
  fatigueHigh: FATIGUE,
  fatigueLow: FATIGUE,
  exceptionMedian: EXCEPTIONS,
  payMedian: PAY,
  tenureMedian: TENURE,
};

/** 0 at the limit for "good", 1 at the limit for "excellent". */
export const standing = ({ marks: [good, excellent] }: Pick<Measure, 'marks'>, value: number) =>
  (value - good) / (excellent - good);

/**
 * Works for both directions, because descending limits flip both signs. Fatigue 40 with limits 55
 * and 30 stands at -15 / -25 = 0.6, so it is good. The two limits must differ.
 */
export function rate(measure: Pick<Measure, 'marks'>, value: number): InsightRating {
  const place = standing(measure, value);
  return place >= 1 ? InsightRating.Excellent : place >= 0 ? InsightRating.Good : InsightRating.Bad;
}

function indicator(
  metric: InsightMetric,
  measure: Pick<Measure, 'marks'>,
  valueAt: (monthsAgo: number) => number,
  values: (string | number)[],
): Indicator {
  const history = MONTHS.map(monthsAgo => ({
    date: addMonths(today(), -monthsAgo),
    value: rounded(valueAt(monthsAgo)),
  }));
  const { value } = history.at(-1)!;
  return {
    metric,
    value,
    history,
    rating: rate(measure, value),
    text: { insightId: `mobile.insights.text.${metric}`, values },
  };
}

/** The indicators of a person or a team, compared with the company's, in the reader's language. */
export function indicatorsOf(reader: Person, company: Company, people: Person[]): Indicator[] {
  // Without this, an empty group would get medians of 0, and these would be rated.
  if (!people.length) return [];
  const medianOf = (measure: Measure, group: Person[], monthsAgo = 0) =>
    median(group.map(person => measure.of(person, company, monthsAgo)));
  const measured = (metric: InsightMetric, values?: string[]) => {
    const measure = MEASURES[metric]!;
    return indicator(
      metric,
      measure,
      monthsAgo => medianOf(measure, people, monthsAgo),
      values ?? [rounded(medianOf(measure, staffOf(company)))],
    );
  };

  const ranked = [ENGAGEMENT, FATIGUE, EXCEPTIONS, TENURE]
    .map(measure => ({ name: measure.name, place: standing(measure, medianOf(measure, people)) }))
    .sort((a, b) => b.place - a.place);
  // The best measure always counts and the next two only from 0.5, so there are one to three
  // strengths. Standings of 1.2, 0.6 and 0.4 give two, which selects OverallDouble below.
  const strengths = ranked
    .filter(({ place }, rank) => rank === 0 || (rank < 3 && place >= 0.5))
    .map(({ name }) => inLanguageOf(reader, name));
  const overall = [InsightMetric.OverallSingle, InsightMetric.OverallDouble, InsightMetric.OverallTriple][
    strengths.length - 1
  ]!;
  // Both fatigue metrics share one measure, so this changes the metric and its text but not the
  // number. A tie counts as low.
  const isTired = medianOf(FATIGUE, people) > medianOf(FATIGUE, staffOf(company));
  return [
    measured(overall, strengths),
    measured(InsightMetric.EpsScore),
    measured(isTired ? InsightMetric.FatigueHigh : InsightMetric.FatigueLow),
    measured(InsightMetric.ExceptionMedian),
    measured(InsightMetric.PayMedian),
    measured(InsightMetric.TenureMedian),
  ];
}

/**
 * The people who have left a team within a year. There is no recorded reason, so those who left within their first two
 * years count as dismissed.
 */
export function turnoverOf(company: Company, team: Person[], managers: Person[]): Indicator[] {
  if (!team.length) return [];
  const leavers = company.people.filter(hasLeft);
  // Matched by manager, as the team passed in needn't contain those who left.
  const ownLeavers = leavers.filter(({ managerEeid }) => managers.some(({ eeid }) => eeid === managerEeid));
  return [InsightMetric.VoluntaryCompare, InsightMetric.InvoluntaryCompare].map(metric => {
    const percent = (gone: Person[], size: number, monthsAgo = 0) => {
      // A window of twelve months that slides back with monthsAgo; its first day is excluded and
      // its last included.
      const [from, to] = [addMonths(today(), -monthsAgo - 12), addMonths(today(), -monthsAgo)];
      const counted = gone.filter(({ hiredOn, terminatedOn = '' }) => {
        const hasResigned = terminatedOn > addMonths(hiredOn, 24);
        return terminatedOn > from && terminatedOn <= to && hasResigned === (metric === InsightMetric.VoluntaryCompare);
      });
      // Those who left are added to today's size: one leaver and a team of 9 give 10%.
      return (100 * counted.length) / (size + counted.length);
    };
    return indicator(metric, { marks: [15, 5] }, monthsAgo => percent(ownLeavers, team.length, monthsAgo), [
      rounded(percent(leavers, staffOf(company).length)),
    ]);
  });
}
