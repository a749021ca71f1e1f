/*
 * Serves the job, pay and history of one employee, the lists that a job change can choose from,
 * the count of pending requests, and the request to change job or pay. Such a request is checked
 * by checkReason, turned into new terms by termsAfter and reduced to its changed fields by
 * differences. It ends in submitChange, whose apply callback adds those fields to the career. The
 * checks throw before submitChange is called, so a request refused by them leaves inbox and career
 * untouched.
 */
import type { FastifyRequest } from 'fastify';
import { EmployeePath } from '@tovira/core/people/employees-api';
import { WorkflowJobCode, type WorkflowRequest } from '@tovira/core/workflow/workflow-api';
import { HISTORY_PATH } from '@tovira/people/history/history-api';
import { type GenericCodeType, type JobChange, JobPath } from '@tovira/people/job/job-api';
import { badRequest, forbidden, notFound, Refusal } from '../../problem';
import type { MakeGatewayArea } from '../area';
import { submitChange } from '../workflow';
import { Career } from './career';
import { type EmployeeRequest, subjectOfRequest } from './employees';
import { catalogOf, GENERIC_CODES, REASONS } from './job-catalog';
import { checkReason, describeChange, differences, termsAfter } from './job-change';
import { ownOrManaged } from './record-rules';

/**
 * Refuses employees first, then a country other than the company's. A path without countryCode
 * falls back to company.country and so passes the second check.
 */
function catalogFor({ company, user, params }: FastifyRequest) {
  if (user.account.role === 'employee') throw forbidden('Only managers may see this.');
  const { countryCode = company.country } = params as { countryCode?: string };
  if (countryCode !== company.country) throw notFound('The company employs nobody in this country.');
  return catalogOf(company);
}

/** Jobs, pay and their history, and the changes that managers make to them. */
export const employmentArea: MakeGatewayArea = ({ inbox }) => ({
  routes(gateway) {
    gateway.get(EmployeePath.employment, (request: EmployeeRequest) => {
      const career = Career.of(ownOrManaged(request));
      // An approved change may have taken effect since the last request.
      career.publish();
      return career.employment();
    });
    gateway.get(HISTORY_PATH, (request: EmployeeRequest) => Career.of(ownOrManaged(request)).history());

    // catalogFor is called here for its refusals alone, as the reasons are the same for all
    // companies.
    gateway.get(JobPath.reasons, request => catalogFor(request) && { reasons: REASONS });
    // Each name is at once a key of JobPath, of the catalog and of the answer, so the spelling
    // must agree in all three.
    for (const list of ['jobGroups', 'orgLevels', 'payGroups', 'payScales'] as const) {
      gateway.get(JobPath[list], request => ({ [list]: catalogFor(request)[list] }));
    }
    gateway.get<{ Querystring: { jobGroupCode?: string } }>(JobPath.jobs, request => {
      const { jobGroupCode } = request.query;
      return {
        jobs: catalogFor(request).jobs.filter(job => !jobGroupCode || job.jobGroupCodes?.includes(jobGroupCode)),
      };
    });
    gateway.get<{ Params: { codeType: GenericCodeType } }>(JobPath.genericCodes, ({ params: { codeType } }) => {
      // A plain lookup would also find inherited names such as toString; hasOwn limits it to the
      // lists themselves.
      if (!Object.hasOwn(GENERIC_CODES, codeType)) throw notFound('No such list.');
      return { codes: GENERIC_CODES[codeType] };
    });

    gateway.get(JobPath.pendingCount, (request: EmployeeRequest) => {
      const { company, person, isManaged } = ownOrManaged(request);
      const pending = inbox.pending(company, person, (request.query as { jobCode?: string }).jobCode);
      // Employees can't see planned changes before they are approved.
      return { count: pending.filter(entry => isManaged || entry.request.by === person).length };
    });

    gateway.post(JobPath.change, (request: EmployeeRequest) => {
      const subject = subjectOfRequest(request);
      const { company, person } = subject;
      if (!subject.isManaged || subject.isSelf)
        throw forbidden('Only an employee’s managers may change their job or pay.');
      // Node gives header names in lower case, hence the spelling of the key.
      if (request.headers['high-risk-feature'] !== 'true') throw badRequest('The header High-Risk-Feature is missing.');
      // A missing body becomes an empty object, so that checkReason can refuse the undefined
      // change with a proper answer.
      const { data: change, approvers } = (request.body ?? {}) as WorkflowRequest<JobChange>;
      const reason = checkReason(subject, change);
      if (
        [WorkflowJobCode.JobPosition, WorkflowJobCode.Salary].some(code => inbox.pending(company, person, code).length)
      ) {
        throw new Refusal(409, {
          type: '/error.conflict',
          title: 'Another job or salary change is still waiting for approval.',
        });
      }

      const career = Career.of(subject);
      // Taken for the effective date, not for today, so the comparison starts from the terms of
      // that day.
      const before = career.termsOn(change.effectiveDate);
      const after = termsAfter(subject, before, change);
      const changes = differences(before, after);
      if (!Object.keys(changes).length) throw badRequest('Nothing would change.');
      // A request with both job and salary counts as a job change, in its code as well as in its
      // description.
      return submitChange(inbox, request, {
        jobCode: change.job ? WorkflowJobCode.JobPosition : WorkflowJobCode.Salary,
        approvers,
        approval: 'chosen',
        about: person,
        description: change.job ? 'Job change for {name}' : 'Salary change for {name}',
        comments: change.comments || undefined,
        changeGroups: describeChange(subject, before, after, change, reason),
        // Adds just the fields that differ, as computed when the request was made.
        apply: () => career.add({ effectiveDate: change.effectiveDate, reason, changes }),
      });
    });
  },
});
