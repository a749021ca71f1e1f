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

/** A change is based on these, and not on today's: otherwise, a small raise would undo a larger one planned before it. */
export function termsOnDay(day: string, data: JobSalaryData): TermsOnDay {
  const { history, jobInfo, jobs, payScales, salaryInfo } = data;
  const current: TermsOnDay = {
    job: jobs.find(({ code }) => code === jobInfo.jobCode),
    rates: salaryInfo?.rates,
    payScaleCode: jobInfo.payScaleCode?.code,
    stepNo: jobInfo.payScalesStepDetails?.stepNo,
  };
  const dayOf = ({ effectiveDate }: JobHistoryRecord) => effectiveDate.slice(0, 10);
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
