import type { PayRates } from '@tovira/core/people/employees-api';
import { isoDay } from '@tovira/ui/formats/local-days';
import type { Change, JobHistoryRecord } from '../history/history-api';
import type { JobRecord } from './job-api';
import type { JobSalaryData } from './job-salary-form';

/** An employee's job and pay on a day. */
export interface TermsOnDay {
  job: JobRecord | undefined;
  rates: PayRates | undefined;
  payScaleCode: string | undefined;
  stepNo: number | undefined;
}

/** What a later change sets: only the job or only the pay if it leaves the other as it is. */
export interface LaterChange {
  day: string;
  job: { description: string } | undefined;
  rates: PayRates | undefined;
}

const dayOf = ({ effectiveDate }: JobHistoryRecord) => effectiveDate.slice(0, 10);

/** The next change of job or pay after this day. It stays as it is, so it may undo a raise that begins on this day. */
export function changeAfter(day: string, { history }: JobSalaryData): LaterChange | undefined {
  return history
    .filter(record => dayOf(record) > day)
    .map(record => {
      const [job, rates] = [record.jobHistoryDetail?.jobCode, record.salaryHistoryDetail?.rates];
      const description = job?.changed && job.newValue?.description;
      return {
        day: dayOf(record),
        job: description ? { description } : undefined,
        rates: (rates?.changed && rates.newValue) || undefined,
      };
    })
    .filter(({ job, rates }) => job ?? rates)
    .at(-1);
}

/** A change is based on these, and not on today's: otherwise, a small raise would undo a larger one planned before it. */
export function termsOnDay(day: string, data: JobSalaryData): TermsOnDay {
  const { history, jobInfo, jobs, payScales, salaryInfo } = data;
  const current: TermsOnDay = {
    job: jobs.find(({ code }) => code === jobInfo.jobCode),
    rates: salaryInfo?.rates,
    payScaleCode: jobInfo.payScaleCode?.code,
    stepNo: jobInfo.payScalesStepDetails?.stepNo,
  };
  const [earlier, later] = [day, isoDay()].sort();
  if (!history.some(record => dayOf(record) > earlier && dayOf(record) <= later)) return current;

  const records = history.filter(record => dayOf(record) <= day);
  const newest = <Value>(read: (record: JobHistoryRecord) => Change<Value> | undefined) =>
    records.map(read).find(Boolean)?.newValue;
  // The history has descriptions instead of codes.
  const jobName = newest(({ jobHistoryDetail }) => jobHistoryDetail?.jobCode)?.description;
  const scaleName = newest(({ jobHistoryDetail }) => jobHistoryDetail?.payScaleCode)?.description;
  const currency = newest(({ salaryHistoryDetail }) => salaryHistoryDetail?.currencyCode) ?? salaryInfo?.currencyCode;
  const rates = newest(({ salaryHistoryDetail }) => salaryHistoryDetail?.rates);
  return {
    job: jobs.find(({ description }) => description === jobName) ?? current.job,
    rates: (salaryInfo && currency === salaryInfo.currencyCode && rates) || current.rates,
    payScaleCode: payScales.find(({ description }) => description === scaleName)?.code,
    stepNo: newest(({ jobHistoryDetail }) => jobHistoryDetail?.payScaleStepNumber) ?? undefined,
  };
}
