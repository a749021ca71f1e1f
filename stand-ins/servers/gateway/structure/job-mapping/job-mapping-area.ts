/*
 * Serves the settings, the relationships and the CSV imports that map one product's jobs to
 * another's. Each company has one Mapping, seeded on first use and shared by all three groups of
 * routes. Handlers get it through mappingFor, which checks the caller's right, or through
 * setUpFor, which also requires a finished setup. The configuration and the API settings therefore
 * come first, and the job lists, relationships and uploads after them.
 */
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import { strToU8, zipSync } from 'fflate';
import {
  API_URL_PATTERN,
  DISPLAY_VALUE,
  IMPORT_COLUMNS,
  JobMappingPath,
  JobMappingProblem,
  JobMappingRight,
  JobRelationshipType,
  JobTypeCode,
  MAX_IMPORT_SIZE,
  TovJobValueKind,
  UNMAPPED_FILTER,
  VelquistJobValueKind,
  type ConfigurationState,
  type CredentialCheck,
  type Integration,
  type IntegrationSettings,
  type Job,
  type JobCandidates,
  type JobConfiguration,
  type JobsPage,
  type RelationshipRequest,
  type SetupStatus,
} from '@tovira/structure/job-mapping/core/job-mapping-api';
import { fullName, type Company, type User } from '@stand-ins/records';
import { forbidden } from '../../../problem';
import type { MakeGatewayArea } from '../../area';
import { partsOf, withUploads } from '../../people/record-rules';
import { readCsv, writeCsv } from '../csv';
import { pageOf, sorted } from '../lists';
import { READER, check, conflict, found } from '../tenant';
import { seedMapping, type Mapping } from './mapping';

interface Shape<Body = unknown> {
  Params: Record<string, string>;
  Querystring: Partial<Record<string, string>>;
  Body?: Partial<Body>;
}

const MIN_PASSWORD_LENGTH = 8;

/**
 * The right for development is refused to everyone, administrators included. The READER account
 * gets the others unless their name starts with canEdit, so canViewMapping is granted and
 * canEditMapping is not. A new editing right has to keep that prefix.
 */
function hasRight({ account }: User, right: JobMappingRight): boolean {
  if (right === JobMappingRight.canOnlyAccessFeatureInDev) return false;
  return account.role === 'administrator' || (account.userName === READER && !right.startsWith('canEdit'));
}

const isOneOf = (kinds: Record<string, string>, value: unknown) => Object.values(kinds).includes(value as string);

/**
 * The search ignores case. A job without a display value counts as empty text, so it is found only
 * when there is no search term.
 */
function listed<Row extends Job>(jobs: Row[], query: Shape['Querystring']): Row[] {
  const search = query['search']?.toLowerCase() ?? '';
  const hits = jobs.filter(({ displayValue = '' }) => displayValue.toLowerCase().includes(search));
  return sorted(hits, query, { [DISPLAY_VALUE]: job => job.displayValue ?? '' });
}

const sendCsv = (reply: FastifyReply, rows: string[][]) => reply.type('text/csv; charset=utf-8').send(writeCsv(rows));

/**
 * The report and the import template share these rows, which keeps both in the column order of an
 * import. Only the first mapping of a job is written, and an unmapped job gets an empty second
 * cell.
 */
const relationshipRows = (mapping: Mapping) => [
  IMPORT_COLUMNS,
  ...mapping.tovJobs
    .map(job => mapping.tovRecord(job))
    .map(({ displayValue = '', jobMappings }) => [displayValue, jobMappings?.[0]?.displayValue ?? '']),
];

/** Maps the main product's jobs to those of the workforce product. */
export const jobMappingArea: MakeGatewayArea = () => {
  // Held in memory by this instance of the area, so changes last only as long as it does.
  const mappings = new Map<Company, Mapping>();

  function mappingFor({ company, user }: FastifyRequest, right: JobMappingRight): Mapping {
    // The right is checked before the seeding, so a refused request creates nothing.
    if (!hasRight(user, right)) throw forbidden('The user lacks the right to do this.');
    if (!mappings.has(company)) mappings.set(company, seedMapping(company));
    return mappings.get(company)!;
  }

  // For routes that make sense only after the setup. The settings routes use mappingFor directly,
  // as they are the way to get there.
  function setUpFor(request: FastifyRequest, right: JobMappingRight): Mapping {
    const mapping = mappingFor(request, right);
    if (!mapping.isSetUp) throw conflict('Job mapping has not been set up.');
    return mapping;
  }

  function settingsRoutes(app: FastifyInstance): void {
    const integrationOf = ({ alias }: Company, { apiUrl }: Mapping): Integration => ({
      hasIntegration: !!apiUrl,
      url: apiUrl,
      toviraTMSID: `TMS-${alias.toUpperCase()}`,
      vexaApiUrl: `https://people.example/${alias}`,
    });

    app.get(JobMappingPath.rights, ({ user }) =>
      Object.values(JobMappingRight).map(name => ({ name, active: hasRight(user, name) })),
    );
    app.get(JobMappingPath.status, (request): SetupStatus => {
      const { configuration, hasApi } = mappingFor(request, 'isReadyForMVF');
      return { jobConfigComplete: !!configuration, apiConfigComplete: hasApi };
    });
    app.get(JobMappingPath.configuration, (request, reply) => {
      const { configuration } = mappingFor(request, 'canViewConfiguration');
      // Without a configuration the answer is an empty 204, not an error, as this is the normal
      // state before the setup.
      return configuration ? ({ configuration } satisfies ConfigurationState) : reply.code(204).send();
    });
    app.post<Shape<JobConfiguration>>(JobMappingPath.configuration, (request, reply) => {
      const mapping = mappingFor(request, 'canEditConfiguration');
      // The configuration can be stored once. A second attempt is a conflict, even with the same
      // values.
      if (mapping.configuration) throw conflict('The configuration cannot be changed.');
      const { autoMappingValue, jobRelationshipValue, tovJobValue, velquistJobValue } = request.body ?? {};
      check(
        typeof autoMappingValue === 'boolean' &&
          isOneOf(JobRelationshipType, jobRelationshipValue) &&
          isOneOf(TovJobValueKind, tovJobValue) &&
          isOneOf(VelquistJobValueKind, velquistJobValue),
        'The configuration is incomplete.',
      );
      // Auto-sync demands a one-to-one relationship, while without it each of the relationship
      // types passes.
      check(!autoMappingValue || jobRelationshipValue === JobRelationshipType.oneToOne, 'Auto-sync is only 1 to 1.');
      mapping.configure({ autoMappingValue, jobRelationshipValue, tovJobValue, velquistJobValue } as JobConfiguration);
      return reply.code(204).send();
    });
    app.get(JobMappingPath.credentials, (request, reply) => {
      const credentialsExist = mappingFor(request, 'canViewApi').hasStoredCredentials;
      return credentialsExist
        ? ({ canGetCredentialsFromGSM: true, credentialsExist } satisfies CredentialCheck)
        : reply.code(204).send();
    });
    app.get(JobMappingPath.integration, request => integrationOf(request.company, mappingFor(request, 'canViewApi')));
    app.post<Shape<IntegrationSettings>>(JobMappingPath.integration, (request, reply) => {
      const mapping = mappingFor(request, 'canEditApi');
      const { url = '', appKey, clientId, clientSecret, username, password = '' } = request.body ?? {};
      check(
        API_URL_PATTERN.test(url) && appKey && clientId && clientSecret && username,
        'The settings are incomplete.',
      );
      // The password's length decides whether the credentials are accepted: 7 characters are
      // refused, 8 pass.
      check(password.length >= MIN_PASSWORD_LENGTH, 'The workforce product has refused the credentials.');
      // Only the address is kept. The keys and the login are checked above and then dropped.
      mapping.apiUrl = url;
      return reply.code(204).send();
    });
  }

  function relationshipRoutes(app: FastifyInstance): void {
    const jobOf = ({ tovJobs }: Mapping, id: string) =>
      found(
        tovJobs.find(({ jobId }) => jobId === id),
        'job',
      );

    app.get<Shape>(JobMappingPath.jobs, (request): JobsPage => {
      const mapping = setUpFor(request, 'canViewMapping');
      const { jobTypeCode, filter } = request.query;
      check(isOneOf(JobTypeCode, jobTypeCode), 'No such job type.');
      // The filter for unmapped jobs exists only for the PZR list. Asking for it with the other
      // type is an error, so it isn't silently ignored.
      check(!filter || (filter === UNMAPPED_FILTER && jobTypeCode === JobTypeCode.PZR), 'No such filter.');
      const jobs =
        jobTypeCode === JobTypeCode.TOV
          ? mapping.tovJobs.map(job => mapping.tovRecord(job))
          : mapping.workforceJobs
              .filter(job => !filter || mapping.isUnrelated(job))
              .map(job => mapping.workforceRecord(job));
      // The total counts the hits after the search but before paging, so 45 hits in pages of 20
      // report 45 with the first 20 jobs.
      const hits = listed(jobs, request.query);
      return { list: pageOf(hits, request.query), totalCount: hits.length };
    });
    app.get<Shape>(JobMappingPath.candidates, (request): JobCandidates => {
      const mapping = setUpFor(request, 'canViewMapping');
      const job = jobOf(mapping, request.params['jobId']);
      const candidates = mapping.candidatesOf(job).map(candidate => mapping.workforceRecord(candidate));
      return { job: mapping.tovRecord(job), candidates: listed(candidates, request.query) };
    });
    app.post<Shape<RelationshipRequest>>(JobMappingPath.relationship, (request, reply) => {
      const mapping = setUpFor(request, 'canEditMapping');
      const job = jobOf(mapping, request.params['jobId']);
      mapping.checkChangeable();
      // The choice is looked up among the current candidates, not among all workforce jobs. A job
      // that has stopped being a candidate since the client loaded its list is refused with a
      // problem code of its own.
      const related = mapping.candidatesOf(job).find(({ jobId }) => jobId === request.body?.mappedJobId);
      if (!related) throw conflict('The job is not available.', JobMappingProblem.jobNotAvailable);
      // Setting the entry replaces an earlier relationship of the same job.
      mapping.related.set(job, related);
      return reply.code(204).send();
    });
    app.get(JobMappingPath.report, (request, reply) =>
      sendCsv(reply, relationshipRows(setUpFor(request, 'canViewMapping'))),
    );
  }

  function importRoutes(app: FastifyInstance): void {
    const importOf = (request: FastifyRequest<Shape>, right: JobMappingRight) =>
      found(
        mappingFor(request, right).imports.find(({ id }) => id === request.params['id']),
        'import',
      );

    app.get(JobMappingPath.imports, request => {
      const mapping = mappingFor(request, 'canViewMapping');
      return mapping.imports.map(stored => mapping.summaryOf(stored));
    });
    // The body is allowed twice the file limit, because the upload has parts around the file. A
    // file slightly over the limit thus still reaches the check below and gets its message.
    app.post(JobMappingPath.imports, { bodyLimit: 2 * MAX_IMPORT_SIZE }, async request => {
      const mapping = setUpFor(request, 'canEditConfiguration');
      const { file } = partsOf(request);
      check(file.size < MAX_IMPORT_SIZE, 'The file is too large.');
      const rows = readCsv(await file.text());
      // Checked after the file has been read, since the mapping may have changed during that wait.
      mapping.checkChangeable();
      return mapping.summaryOf(mapping.import(rows, fullName(request.user)));
    });
    app.post<Shape>(JobMappingPath.acknowledgeImport, (request, reply) => {
      // Acknowledging changes the stored import, yet the right to view is enough.
      importOf(request, 'canViewMapping').acknowledged = true;
      return reply.code(204).send();
    });
    app.get<Shape>(JobMappingPath.importResults, (request, reply) =>
      sendCsv(reply, [[...IMPORT_COLUMNS, 'Error'], ...importOf(request, 'canEditConfiguration').errors]),
    );
    app.get(JobMappingPath.importTemplate, (request, reply) => {
      const mapping = setUpFor(request, 'canEditConfiguration');
      const workforceJobs = mapping.workforceJobs.map(job => [mapping.workforceRecord(job).displayValue ?? '']);
      // The first file has the columns of an import, with the present relationships filled in. The
      // second lists the workforce jobs by the display values that belong in the second column,
      // and so has only that column's heading.
      const archive = zipSync({
        'Job relationships.csv': strToU8(writeCsv(relationshipRows(mapping))),
        'Velquist jobs.csv': strToU8(writeCsv([IMPORT_COLUMNS.slice(1), ...workforceJobs])),
      });
      return reply.type('application/zip').send(Buffer.from(archive));
    });
  }

  return {
    // The routes are registered on the inner `app` that withUploads provides, not on the gateway,
    // because the import route reads its file through partsOf.
    routes: gateway =>
      withUploads(gateway, app => {
        settingsRoutes(app);
        relationshipRoutes(app);
        importRoutes(app);
      }),
  };
};
