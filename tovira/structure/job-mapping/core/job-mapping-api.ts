export const JobMappingPath = {
  rights: '/api/v1/jobsservice/featureflags',
  status: '/api/v1/check-setup',
  configuration: '/api/v1/jobsservice/configuration',
  integration: '/api/v1/jobsservice/integration',
  credentials: '/api/v1/jobsservice/integration/credentials',
  jobs: '/api/v1/jobsservice/jobs',
  candidates: '/api/v1/jobsservice/jobs/:jobId/candidates',
  relationship: '/api/v1/jobsservice/jobs/:jobId/relationship',
  report: '/api/v1/jobsservice/relationships/report',
  imports: '/api/v1/jobsservice/imports',
  importTemplate: '/api/v1/jobsservice/import-template',
  importResults: '/api/v1/jobsservice/imports/:id/results',
  acknowledgeImport: '/api/v1/jobsservice/imports/:id/acknowledge',
} as const;

export const JobMappingRight = {
  /** Opens the whole feature. */
  isReadyForMVF: 'isReadyForMVF',
  canViewApi: 'canViewApi',
  canEditApi: 'canEditApi',
  canViewConfiguration: 'canViewConfiguration',
  canEditConfiguration: 'canEditConfiguration',
  canViewMapping: 'canViewMapping',
  canEditMapping: 'canEditMapping',
  canOnlyAccessFeatureInDev: 'canOnlyAccessFeatureInDev',
} as const;
export type JobMappingRight = keyof typeof JobMappingRight;

export interface RightRecord {
  name: JobMappingRight;
  active: boolean;
}

export interface SetupStatus {
  jobConfigComplete: boolean;
  apiConfigComplete: boolean;
}

export const JobRelationshipType = { oneToOne: 'oneToOne', manyToOne: 'manyToOne' } as const;
export type JobRelationshipType = keyof typeof JobRelationshipType;

/** The gateway's own terms. Those without a translation are shown unchanged. */
export const TovJobValueKind = { name: 'Job Title', code: 'Job Code' } as const;
export const VelquistJobValueKind = { fullName: 'fullName', name: 'name', code: 'code' } as const;

export interface JobConfiguration {
  autoMappingValue?: boolean | string;
  jobRelationshipValue: JobRelationshipType;
  tovJobValue: string;
  velquistJobValue: string;
}

export interface ConfigurationState {
  /** Null until it has been saved. */
  configuration: JobConfiguration | null;
}

export const isAutoMappingOn = (configuration?: JobConfiguration | null): boolean =>
  configuration?.autoMappingValue === true || configuration?.autoMappingValue === 'true';

/** Only sent. The gateway returns only the `url`. */
export interface IntegrationSettings {
  url: string;
  appKey: string;
  clientId: string;
  clientSecret: string;
  username: string;
  password: string;
}

export const API_URL_PATTERN = /^https:\/\/[^\s/]\S*$/i;

export interface Integration {
  hasIntegration: boolean;
  url?: string;
  toviraTMSID?: string;
  vexaApiUrl?: string;
}

/** GSM is the credentials store. */
export interface CredentialCheck {
  canGetCredentialsFromGSM: boolean;
  credentialsExist: boolean;
}

/** Jobs of the main product, and those of the workforce product. */
export const JobTypeCode = { TOV: 'TOV', PZR: 'PZR' } as const;
export type JobTypeCode = keyof typeof JobTypeCode;

export const DISPLAY_VALUE = 'displayValue';
export const ASC = 'asc';
export const DESC = 'desc';
/** Workforce jobs to which no job of the main product is related. */
export const UNMAPPED_FILTER = 'mappedJobId(null)';

export interface Job {
  jobId: string;
  /** The value that the configuration has chosen. May be empty. */
  displayValue?: string;
}

export interface MappedJob extends Job {
  jobMappings?: Job[];
}

export interface JobsPage {
  list: MappedJob[];
  totalCount: number;
}

export interface JobCandidates {
  job: MappedJob;
  candidates: Job[];
}

export interface RelationshipRequest {
  mappedJobId: string;
}

/** The `type` of the gateway's problem documents. */
export const JobMappingProblem = {
  jobNotAvailable: '/error.job-not-available',
  importRunning: '/error.import-running',
} as const;

export const JobImportStatus = { COMPLETED: 'completed', ERROR: 'error', IN_PROGRESS: 'inProgress' } as const;
export type JobImportStatus = (typeof JobImportStatus)[keyof typeof JobImportStatus];

export interface JobImportSummary {
  id: string;
  importStatus: JobImportStatus;
  /** Its banner was dismissed. */
  acknowledged: boolean;
  mappings: { failed: number };
  /** An ISO instant. */
  importedOn?: string;
  author?: string;
}

/** The first line of a file to import. */
export const IMPORT_COLUMNS = ['Tov Job', 'Velquist Job'];
export const MAX_IMPORT_SIZE = 2 * 1024 * 1024;
