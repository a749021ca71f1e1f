/*
 * Keeps a company's job mapping in memory: which job of the main product corresponds to which job
 * of the workforce product. The constructor derives both job lists from the company's
 * organisation, and relationships are then made automatically, by an import or directly in the
 * map. The configuration decides which field of a job is displayed, and imports match their rows
 * by that same displayed value. It must therefore be set before records, candidates or import rows
 * are processed.
 */
import { JOB } from '@tovira/structure/core/structure-api';
import {
  IMPORT_COLUMNS,
  JobImportStatus,
  JobMappingProblem,
  JobRelationshipType,
  TovJobValueKind,
  VelquistJobValueKind,
  isAutoMappingOn,
  type Job,
  type JobConfiguration,
  type JobImportSummary,
  type MappedJob,
} from '@tovira/structure/job-mapping/core/job-mapping-api';
import { fullName, type Company } from '@stand-ins/records';
import { organisationOf } from '../org-units';
import { PACE, conflict } from '../tenant';

interface TovJob {
  jobId: string;
  title: string;
  code: string;
}

interface WorkforceJob {
  jobId: string;
  fullName: string;
  name: string;
  code: string;
}

/**
 * The number of failures isn't stored but counted from the errors when a summary is made.
 */
interface StoredImport extends Omit<JobImportSummary, 'mappings'> {
  endsAt: number;
  /** The rows that failed, with the reasons. */
  errors: string[][];
}

/** Jobs that exist only in the workforce product. */
const OWN_JOBS = ['Agency Worker', 'Floater', 'On-call Cover', 'Seasonal Helper', 'Trainee', 'Weekend Cover'];

/** A company's job mapping. */
export class Mapping {
  /**
   * Null until configure is called. The methods that build records or candidates assume it is set
   * and would throw otherwise.
   */
  configuration: JobConfiguration | null = null;
  /** The stored part of the API settings. */
  apiUrl?: string;
  hasStoredCredentials = false;
  /** The newest first. */
  readonly imports: StoredImport[] = [];
  readonly tovJobs: TovJob[];
  readonly workforceJobs: WorkforceJob[];
  /**
   * Keyed by the job objects of tovJobs, so a Tov job has at most one workforce job, while several
   * Tov jobs may share one.
   */
  readonly related = new Map<TovJob, WorkforceJob>();

  constructor(company: Company) {
    this.tovJobs = organisationOf(company)
      .units.filter(({ level }) => level === JOB)
      .map(({ orgUnitCode: code, orgUnitName: title }) => ({ jobId: `tov-${code}`, title, code }));
    // The workforce jobs repeat the Tov titles in the same order, then add their own. Equal
    // indexes therefore mean equal titles, on which relateAlike depends. "On-call Cover" gets the
    // name "OncallCover".
    this.workforceJobs = [...this.tovJobs.map(({ title }) => title), ...OWN_JOBS].map((fullName, index) => ({
      jobId: `pzr-${501 + index}`,
      fullName,
      name: fullName.replace(/[^\p{L}\d]/gu, ''),
      code: `W${501 + index}`,
    }));
  }

  get isSetUp(): boolean {
    return !!this.configuration && this.hasApi;
  }

  get hasApi(): boolean {
    return !!this.apiUrl || this.hasStoredCredentials;
  }

  configure(configuration: JobConfiguration): void {
    this.configuration = configuration;
    if (isAutoMappingOn(configuration)) this.relateAlike(() => true);
  }

  /**
   * Replaces an earlier relationship of a chosen job and doesn't check whether the workforce job
   * is taken.
   */
  relateAlike(isChosen: (index: number) => boolean): void {
    for (const [index, job] of this.tovJobs.entries())
      if (isChosen(index)) this.related.set(job, this.workforceJobs[index]);
  }

  tovRecord(job: TovJob): MappedJob {
    const related = this.related.get(job);
    return {
      jobId: job.jobId,
      displayValue: this.configuration!.tovJobValue === TovJobValueKind.name ? job.title : job.code,
      jobMappings: related ? [this.workforceRecord(related)] : [],
    };
  }

  /**
   * The configured value serves directly as the name of the field to display.
   */
  workforceRecord(job: WorkforceJob): Job {
    const kind = this.configuration!.velquistJobValue as keyof typeof VelquistJobValueKind;
    return { jobId: job.jobId, displayValue: job[kind] };
  }

  isUnrelated(job: WorkforceJob): boolean {
    return ![...this.related.values()].includes(job);
  }

  /**
   * With "1 to 1", the job's own partner remains a candidate, so saving the same relationship
   * again is possible.
   */
  candidatesOf(job: TovJob): WorkforceJob[] {
    if (this.configuration!.jobRelationshipValue === JobRelationshipType.manyToOne) return this.workforceJobs;
    return this.workforceJobs.filter(other => this.isUnrelated(other) || this.related.get(job) === other);
  }

  /**
   * An import takes effect at once, but until endsAt it is reported as in progress and without
   * failures.
   */
  summaryOf({ endsAt, errors, ...summary }: StoredImport): JobImportSummary {
    return Date.now() < endsAt
      ? { ...summary, importStatus: JobImportStatus.IN_PROGRESS, mappings: { failed: 0 } }
      : { ...summary, mappings: { failed: errors.length } };
  }

  /** Throws if relationships can't be changed manually at the moment. */
  checkChangeable(): void {
    // The newest import comes first, so checking that one is enough. Without imports, the end
    // counts as 0.
    if (isAutoMappingOn(this.configuration)) throw conflict('Jobs are synced automatically.');
    if (Date.now() < (this.imports[0]?.endsAt ?? 0))
      throw conflict('Relationships are being imported.', JobMappingProblem.importRunning);
  }

  /**
   * The header must begin with the expected columns in their order, otherwise no row is processed.
   * Rows without a workforce value are skipped without an error. Rows take effect one by one: with
   * "1 to 1", if two Tov jobs name the same free workforce job, the first gets it and the second
   * is listed as failed.
   */
  import([header = [], ...rows]: string[][], author: string, at = Date.now()): StoredImport {
    const isReadable = IMPORT_COLUMNS.every((name, index) => header[index] === name);
    const errors = (isReadable ? rows : []).flatMap(([tovValue = '', workforceValue = '']) => {
      const fault = workforceValue && this.relateByValues(tovValue, workforceValue);
      return fault ? [[tovValue, workforceValue, fault]] : [];
    });
    this.imports.unshift({
      id: `import-${this.imports.length + 1}`,
      importStatus: isReadable ? JobImportStatus.COMPLETED : JobImportStatus.ERROR,
      acknowledged: false,
      importedOn: new Date(at).toISOString(),
      author,
      endsAt: at + PACE.import,
      errors,
    });
    return this.imports[0];
  }

  /** Returns the reason if it isn't possible. */
  private relateByValues(tovValue: string, workforceValue: string): string | undefined {
    const job = this.tovJobs.find(other => this.tovRecord(other).displayValue === tovValue);
    const related = this.workforceJobs.find(other => this.workforceRecord(other).displayValue === workforceValue);
    if (!job) return 'There is no such Tov job.';
    if (!related) return 'There is no such Velquist job.';
    if (!this.candidatesOf(job).includes(related)) return 'The Velquist job is related to another Tov job.';
    this.related.set(job, related);
    return undefined;
  }
}

/** One company is already set up, including its credentials; the others haven't started. */
export function seedMapping(company: Company): Mapping {
  const mapping = new Mapping(company);
  if (company.country !== 'USA') return mapping;
  mapping.hasStoredCredentials = true;
  mapping.configure({
    autoMappingValue: false,
    jobRelationshipValue: JobRelationshipType.oneToOne,
    tovJobValue: TovJobValueKind.name,
    velquistJobValue: VelquistJobValueKind.fullName,
  });
  // Leaves the jobs with index 0, 3, 6 and so on unrelated, so there is something left to map.
  mapping.relateAlike(index => index % 3 > 0);
  const administrator = company.people.find(({ account }) => account?.role === 'administrator')!;
  const twoWeeksAgo = Date.now() - 14 * 24 * 3600_000;
  mapping.import([IMPORT_COLUMNS], fullName(administrator), twoWeeksAgo).acknowledged = true;
  return mapping;
}
