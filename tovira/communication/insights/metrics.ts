/*
 * Gives the insights screens the translation keys for each metric, with the record type making the
 * compiler demand an entry when a metric is added.
 */
import type { InsightMetric } from './insights-api';

const SCORE = 'mobile.insights.unit.score';
const PERCENT = 'mobile.insights.unit.percent';
/**
 * Shared by the three overall metrics, which therefore read alike; wording for just one of them
 * needs its own entry.
 */
const OVERALL = { name: 'mobile.insights.metric.overall', unit: SCORE };
/**
 * The high and low variants share this entry, so the name alone doesn't tell them apart.
 */
const FATIGUE = { name: 'mobile.insights.metric.fatigue', unit: SCORE };

/** Translation keys of each metric's name, and of a `value` with its unit. */
export const METRIC_TEXTS: Record<InsightMetric, { name: string; unit: string }> = {
  epsScore: { name: 'mobile.insights.metric.engagement', unit: SCORE },
  exceptionMedian: { name: 'mobile.insights.metric.exceptions', unit: 'mobile.insights.unit.perMonth' },
  fatigueHigh: FATIGUE,
  fatigueLow: FATIGUE,
  involuntaryCompare: { name: 'mobile.insights.metric.involuntary', unit: PERCENT },
  overallSingle: OVERALL,
  overallDouble: OVERALL,
  overallTriple: OVERALL,
  payMedian: { name: 'mobile.insights.metric.pay', unit: PERCENT },
  tenureMedian: { name: 'mobile.insights.metric.tenure', unit: 'mobile.insights.unit.years' },
  voluntaryCompare: { name: 'mobile.insights.metric.voluntary', unit: PERCENT },
};
