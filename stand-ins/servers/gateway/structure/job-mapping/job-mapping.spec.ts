/*
 * Tests the job mapping over HTTP against a running server that both tests share. Each test signs
 * a user in and gets back a function that posts with that user's token, so the tests themselves
 * deal just with paths, bodies and expected answers. Relationships saved by one request stay in
 * the server for the next, and the second test relies on this order.
 */
import { fillPath } from '@frame/http/paths';
import { COMPANIES, demoUser } from '@stand-ins/records';
import { JobMappingPath, JobMappingProblem } from '@tovira/structure/job-mapping/core/job-mapping-api';
import { createServer, type RunningServer } from '../../../server';
import { TestClient } from '../../../testing';

let server: RunningServer;
beforeAll(async () => void (server = await createServer()));
afterAll(() => server.close());

/**
 * Looks up the company of the user, signs in with its access code and returns a post function that
 * keeps the token. The raw response comes back, so a test can look at either the status or the
 * body.
 */
async function signIn(userName: string) {
  const { company, user } = demoUser(COMPANIES, userName);
  const app = await TestClient.of(server.origin, company.accessCode);
  const authorization = `Bearer ${(await app.signIn(userName, user.account.password)).access_token}`;
  return (path: string, body: object, jobId = 'tov-JOB101') =>
    fetch(app.gateway + fillPath(path, { jobId }), {
      method: 'POST',
      headers: { authorization, 'content-type': 'application/json' },
      body: JSON.stringify(body),
    });
}

// Empty bodies suffice here, because 403 is expected whatever the body contains.
test('a user with read-only access can’t change anything', async () => {
  const post = await signIn('ruth.abernathy');
  const { configuration, integration, relationship, imports } = JobMappingPath;
  for (const path of [configuration, integration, relationship, imports])
    expect((await post(path, {})).status, path).toBe(403);
});

// The first relationship must succeed, since it is what makes pzr-501 unavailable for tov-JOB102.
test('the configuration can be saved only once, and with "1 to 1", a workforce job can have only one relationship', async () => {
  const post = await signIn('priya.raman');
  expect((await post(JobMappingPath.configuration, {})).status).toBe(409);
  expect((await post(JobMappingPath.relationship, { mappedJobId: 'pzr-501' })).status).toBe(204);
  const second = await post(JobMappingPath.relationship, { mappedJobId: 'pzr-501' }, 'tov-JOB102');
  expect(await second.json()).toMatchObject({ type: JobMappingProblem.jobNotAvailable });
});
