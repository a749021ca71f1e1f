/** What the app and the gateway agree on for insights. Plain data, shared with the server. */
export const InsightsPath = {
  /** GET returns a `UsageAnswer`. */
  usage: '/api/v1/insights/usage',
  /** GET returns a `TeamInsightsAnswer`. */
  person: '/api/v1/insights/people/:id',
  /** GET with `direct` returns an `IndicatorAnswer`. */
  indicator: '/api/v1/insights/people/:id/indicators/:indicator',
  /** GET with `direct`, `category`, `start` (from 0) and `count` returns a list of `InsightEmployee`. */
  employees: '/api/v1/insights/people/:id/indicators/:indicator/employees',
} as const;

export interface UsageInsights {
  /** The length of the period that ends today. */
  days: number;
  employeeCount: number;
  /** Whoever uses two platforms is in both numbers. */
  visitors: { ios: number; android: number; browser: number };
  pages: PageUsageRow[];
}

export interface UsageAnswer extends Pick<UsageInsights, 'days' | 'employeeCount'> {
  visitors?: Partial<UsageInsights['visitors']>;
  pages?: PageUsageRow[];
}

export interface PageUsageRow {
  pageId: string;
  count: number;
}

export enum InsightMetric {
  EpsScore = 'epsScore',
  ExceptionMedian = 'exceptionMedian',
  FatigueHigh = 'fatigueHigh',
  FatigueLow = 'fatigueLow',
  InvoluntaryCompare = 'involuntaryCompare',
  OverallSingle = 'overallSingle',
  OverallDouble = 'overallDouble',
  OverallTriple = 'overallTriple',
  PayMedian = 'payMedian',
  TenureMedian = 'tenureMedian',
  VoluntaryCompare = 'voluntaryCompare',
}

export enum InsightScope {
  Employee = 'employee',
  Team = 'team',
  TeamDirectOnly = 'teamDirect',
}

export enum InsightRating {
  Bad = 'bad',
  Good = 'good',
  Excellent = 'excellent',
}

export enum InsightDataState {
  Initial = 'initial',
  Fetching = 'fetching',
  Success = 'success',
  Error = 'error',
}

export enum InsightCategory {
  NeedAttention = 'needAttention',
  DeserveRecognition = 'deserveRecognition',
}

export interface InsightText {
  /** A translation key, whose placeholders are `value1` to `value3`. */
  insightId: string;
  values?: (string | number)[];
}

/** The fields that a person's name is made of. */
export interface InsightPerson {
  eeid: string;
  firstName: string;
  lastName?: string | null;
  preferredName?: string | null;
  jobTitle?: string | null;
}

export interface InsightEmployee extends InsightPerson {
  jobTitle: string;
  value: number;
}

export interface Indicator {
  metric: InsightMetric;
  value: number;
  rating?: InsightRating;
  text?: InsightText;
  /** Month by month, the oldest first. */
  history: { date: string; value: number }[];
}

export type IndicatorSummary = Omit<Indicator, 'history'> & Partial<Pick<Indicator, 'history'>>;

export interface TeamInsightsRecord {
  person: InsightPerson;
  manager?: InsightPerson | null;
  /** Whether the user may open the manager's hub. */
  canAccessManager?: boolean;
  /** The day on which the figures were worked out. */
  lastUpdate?: string;
  /** The team's lists are empty for somebody without a team. */
  indicators: Record<InsightScope, Indicator[]>;
}

export interface TeamInsightsAnswer extends Omit<TeamInsightsRecord, 'indicators'> {
  indicators?: Partial<Record<InsightScope, IndicatorSummary[]>>;
}

export interface IndicatorAnswer extends Partial<Omit<IndicatorInsights, 'categories'>> {
  categories?: (Pick<InsightEmployeeGroup, 'category'> & Partial<InsightEmployeeGroup>)[];
}

export interface IndicatorInsights {
  metric: InsightMetric;
  /** The jobs with the best values. */
  drivers: { name: string; value: number }[];
  categories: InsightEmployeeGroup[];
}

export interface InsightEmployeeGroup {
  category: InsightCategory;
  total: number;
  /** The first few. */
  employees: InsightEmployee[];
}
