/*
 * Runs the job mapping pages in a browser against a fake gateway and checks what the user sees and
 * which requests are sent. openJobMapping registers default answers for the endpoints, lets a test
 * replace some of them, and opens a route. Tests then act through click, pressWhenEnabled or the
 * app's own helpers, and wait with shows, since the pages load asynchronously. Many tests swap an
 * answer halfway through, so the order matters: the new answer has to be in place before the
 * action that requests it.
 */
import { page } from 'vitest/browser';
import { refusal, type TestApp, type FakeGateway, type ReceivedRequest } from '@tovira/testing';
import { firstValueFrom } from 'rxjs';
import { PositionsPermission } from '../core';
import { openStructurePage } from '../testing';
import {
  JobMappingPath,
  JobMappingProblem,
  JobMappingRight,
  TovJobValueKind,
  jobMappingRoute,
  type JobConfiguration,
  type JobImportSummary,
} from './core';
import { faultOf } from './import/import-view.component';

/**
 * The saved configuration that tests start from. A test overrides single fields, and some pass
 * autoMappingValue as a string such as 'true' instead of a boolean.
 */
const CONFIGURATION: JobConfiguration = {
  autoMappingValue: false,
  jobRelationshipValue: 'oneToOne',
  tovJobValue: TovJobValueKind.name,
  velquistJobValue: 'code',
};
const INTEGRATION = { hasIntegration: false, toviraTMSID: 'TMS-1', vexaApiUrl: 'https://people.example' };
/**
 * The id has no space but the display value does: numbered('Tov', 2) gives Tov0 with "Tov 0" and
 * Tov1 with "Tov 1". Selectors and expected texts below depend on this difference.
 */
const numbered = (name: string, length: number) =>
  Array.from({ length }, (_, index) => ({
    jobId: `${name}${index}`,
    displayValue: `${name} ${index}`,
    jobMappings: [],
  }));

/**
 * The import is unacknowledged by default, so its banner can show. The time is 23:30 UTC, which
 * the import tests expect to read as 11:30 PM on Dec 30.
 */
const anImport = (importStatus: JobImportSummary['importStatus'], failed = 0): JobImportSummary => ({
  id: 'I1',
  importStatus,
  acknowledged: false,
  mappings: { failed },
  importedOn: '2024-12-30T23:30:00Z',
  author: 'Ida Berg',
});

interface Situation {
  /**
   * The one right that the user lacks. If it is left out, all rights are active.
   */
  without?: JobMappingRight;
  /**
   * Null means that nothing has been set up, which also turns jobConfigComplete off. Undefined
   * gives the default configuration, and an object is merged over it.
   */
  configuration?: Partial<JobConfiguration> | null;
  imports?: JobImportSummary[];
  /**
   * Runs after the default answers are registered, so that it can replace them.
   */
  server?: (server: FakeGateway) => unknown;
}

function openJobMapping(route: Parameters<typeof jobMappingRoute>[0], situation: Situation = {}): Promise<TestApp> {
  const { without, configuration, imports = [], server } = situation;
  return openStructurePage(jobMappingRoute(route), {
    params: { jobId: 'Tov0' },
    // Job mapping doesn't depend on the rights for positions.
    rights: { [PositionsPermission.canViewPositions]: false },
    server: gateway => {
      // With without unset, no name equals undefined, so each right comes out active.
      const rights = Object.values(JobMappingRight).map(name => ({ name, active: name !== without }));
      gateway
        .on('GET', JobMappingPath.rights, rights)
        .on('GET', JobMappingPath.status, { jobConfigComplete: configuration !== null, apiConfigComplete: true })
        .on('GET', JobMappingPath.configuration, {
          configuration: configuration === null ? null : { ...CONFIGURATION, ...configuration },
        })
        .on('GET', JobMappingPath.integration, INTEGRATION)
        .on('GET', JobMappingPath.credentials, { canGetCredentialsFromGSM: true, credentialsExist: false })
        .on('GET', JobMappingPath.imports, imports)
        .on('GET', JobMappingPath.jobs, ({ query }: ReceivedRequest) => {
          // Query values arrive as text, and pages count from 1. Page 2 with a size of 10 gives
          // slice(10, 20), which is Tov 10 to Tov 19 on the first tab.
          const [page, size] = [Number(query['page']), Number(query['pageSize'])];
          const jobs = query['jobTypeCode'] === 'TOV' ? numbered('Tov', 35) : numbered('Pzr', 31);
          return { list: jobs.slice((page - 1) * size, page * size), totalCount: jobs.length };
        })
        .on('GET', JobMappingPath.candidates, {
          job: numbered('Tov', 1)[0],
          candidates: [...numbered('Pzr', 11), { jobId: 'nameless' }],
        });
      server?.(gateway);
    },
  });
}

/**
 * The queries of the job requests so far, in the order received. Tests compare the whole list, so
 * a superfluous request fails them too.
 */
const jobQueries = (app: TestApp) => app.server.requests('GET', JobMappingPath.jobs).map(({ query }) => query);
/**
 * Retries until the page text matches. A string has to occur somewhere in the text, and a regular
 * expression can also check the order of several parts.
 */
const shows = (app: TestApp, text: string | RegExp) => vi.waitFor(() => expect(app.text()).toMatch(text));

async function click(app: TestApp, selector: string): Promise<void> {
  // Looks the element up anew on each call, because a render may replace it between the wait and
  // the click.
  const find = () => app.page.querySelector<HTMLElement & { disabled?: boolean }>(selector);
  await vi.waitFor(() => expect(find() && !find()!.disabled, selector).toBe(true));
  // A paginator ignores clicks until it has loaded.
  await find()!.closest('zuv-paginator')?.componentOnReady?.();
  find()!.click();
}

async function pressWhenEnabled(app: TestApp, label: string): Promise<void> {
  // Buttons are found by their exact trimmed label. While the button is missing, disabled is
  // undefined rather than false, so the wait goes on.
  const find = () => [...app.page.querySelectorAll('zuv-button')].find(button => button.textContent.trim() === label);
  await vi.waitFor(() => expect(find()?.disabled).toBe(false));
  await app.press(label);
}

describe('the gate', () => {
  test('distinguishes a feature that is off from rights that failed to load, which can be retried', async () => {
    const app = await openJobMapping('configuration', {
      server: s => s.on('GET', JobMappingPath.rights, refusal(500)),
    });
    await shows(app, 'Something went wrong');
    // The retry now succeeds but reports the feature as off, so the message has to change from the
    // failure to the disabled notice.
    app.server.on('GET', JobMappingPath.rights, [{ name: 'isReadyForMVF', active: false }]);
    await app.press('Try again');
    await shows(app, 'This feature is currently disabled');
    expect(app.text()).not.toContain('Job Auto-sync');
  });

  test('the home page offers only what the user may view', async () => {
    const app = await openJobMapping('home', { without: 'canViewApi' });
    await shows(app, /Business Structure Configuration\s*Set up/);
    expect(app.text()).not.toContain('API settings');
  });
});

describe('settings', () => {
  // The texts 'true' and 'false' have to read as On and Off. In the second case the unknown value
  // Grade is shown as it is, while x leaves nothing after the last "by", hence the $ at the end of
  // the pattern.
  test.each([
    [{ autoMappingValue: 'true' }, /Auto-sync\s*On.*by\s*Job Title.*by\s*Job Code/],
    [{ autoMappingValue: 'false', tovJobValue: 'Grade', velquistJobValue: 'x' }, /Auto-sync\s*Off.*by\s*Grade.*by$/],
  ])('the saved configuration %o is shown in words', async (configuration, text) => {
    await shows(await openJobMapping('configuration', { configuration }), text);
  });

  // Both cases get a 409 for the save and then find a configuration on the gateway. If it equals
  // what the form sent, the save counts as done and the refusal is hidden; if it differs, the
  // refusal is shown beside it.
  test.each([
    { saved: 'Job Title', title: 'a configuration whose response was lost is shown as saved', isRefused: false },
    { saved: 'Job Code', title: 'another administrator’s configuration is shown with the refusal', isRefused: true },
  ])('$title', async ({ saved, isRefused }) => {
    const app = await openJobMapping('configuration', {
      configuration: null,
      server: s =>
        s.on('POST', JobMappingPath.configuration, refusal(409, { type: 'x', title: 'It can’t be changed.' })),
    });
    await shows(app, 'Job Relationship Settings');
    // Replaced after the form is shown, so the page first finds no configuration and meets this
    // one when it loads again after the refused save.
    app.server.on('GET', JobMappingPath.configuration, {
      configuration: {
        jobRelationshipValue: 'oneToOne',
        autoMappingValue: 'false',
        tovJobValue: saved,
        velquistJobValue: 'fullName',
      },
    });
    await pressWhenEnabled(app, 'Save');
    await app.press('Continue');
    await shows(app, new RegExp(`Auto-sync\\s*Off.*by\\s*${saved}`));
    expect(app.text().includes('It can’t be changed.')).toBe(isRefused);
  });

  test('after a failed save, the configuration can be sent again', async () => {
    const app = await openJobMapping('configuration', {
      configuration: null,
      server: s => s.on('POST', JobMappingPath.configuration, refusal(500)),
    });
    await pressWhenEnabled(app, 'Save');
    await app.press('Continue');
    await shows(app, 'return to this screen to retry the form');
  });

  test.each([
    ['configuration', 'canEditConfiguration'],
    ['apiSettings', 'canEditApi'],
    ['import', 'canEditConfiguration'],
  ] as const)('%s has nothing to send without %s', async (route, without) => {
    const app = await openJobMapping(route, { without, configuration: null });
    await shows(app, 'you don’t have permission to edit it');
    // The selector covers the submit button of the two forms and the upload element of the import
    // page, so one check serves all three routes.
    expect(app.page.querySelector('.form-submit-button, zuv-upload')).toBeNull();
  });

  test('credentials stay in the form after a refusal, are removed once saved, and are neither stored nor logged', async () => {
    const app = await openJobMapping('apiSettings', {
      server: s => s.on('POST', JobMappingPath.integration, refusal(503)),
    });
    await app.fill('pla-form-item:nth-of-type(1)', 'https://workforce.example');
    // The sixth field is left empty on purpose, so the first Save has to stop at "Required"
    // without sending anything.
    for (const place of [2, 3, 4, 5]) await app.fill(`pla-form-item:nth-of-type(${place})`, 'Quiet-Harbour');
    await pressWhenEnabled(app, 'Save');
    await shows(app, 'Required');
    await app.fill('pla-form-item:nth-of-type(6)', 'Quiet-Harbour');
    await pressWhenEnabled(app, 'Save');
    await shows(app, 'Please verify that the information entered is correct');
    app.server.on('POST', JobMappingPath.integration, {
      ...INTEGRATION,
      hasIntegration: true,
      url: 'https://w.example',
    });
    await pressWhenEnabled(app, 'Save');
    await shows(app, 'You have successfully completed');

    // Three presses of Save yield two requests: the incomplete form sent none, the 503 was the
    // first and the success the second. Equal bodies prove that the refusal didn't clear or change
    // the fields.
    const [first, second, ...more] = app.server.requests('POST', JobMappingPath.integration);
    expect([second.body, more]).toEqual([first.body, []]);
    await click(app, 'zuv-checkbox');
    expect((await app.find<HTMLInputElement>('pla-form-item:nth-of-type(6) input')).value).toBe('');
    // Searches the dispatched actions, the store and the log for a part of the typed credential,
    // so a leak inside a longer string is found as well.
    expect(JSON.stringify([app.actions, await firstValueFrom(app.store), app.logger.entries])).not.toContain('Harbour');
  });

  test('the notice about stored credentials shows the gateway after five clicks', async () => {
    const app = await openJobMapping('apiSettings', {
      server: s => s.on('GET', JobMappingPath.credentials, { canGetCredentialsFromGSM: true, credentialsExist: true }),
    });
    // Four clicks must not reveal the address yet; the fifth one, after the page has been opened
    // again, does.
    for (let count = 0; count < 4; count++) await click(app, 'bss-info-banner');
    await app.open(app.url);
    expect(app.text()).not.toContain('people.example');
    await click(app, 'bss-info-banner');
    await shows(app, '"https://people.example"');
  });
});

describe('relationships', () => {
  test('a tab opens on its first page, and only the workforce tab sends the filter', async () => {
    const app = await openJobMapping('relationships');
    await shows(app, '1-10 of 35');
    await click(app, '#paginate-next-page-btn');
    await shows(app, 'Tov 10');
    await click(app, 'zuv-tab:nth-of-type(2)');
    await shows(app, /Pzr 0.*1-10 of 31/);
    await click(app, 'zuv-tab:nth-of-type(1)');
    await shows(app, /Tov 0.*1-10 of 35/);
    await click(app, 'zuv-th');
    await vi.waitFor(() => expect(app.page.querySelector('zuv-th')!.ariaSort).toBe('descending'));
    // One request is expected per step: the opening, the next page, the second tab, the return to
    // the first tab and the sort. The fourth asks for page 1 although the user had left that tab
    // on page 2.
    await vi.waitFor(() =>
      expect(jobQueries(app).map(({ jobTypeCode, page, sort, filter }) => [jobTypeCode, page, sort, filter])).toEqual([
        ['TOV', '1', '+displayValue', undefined],
        ['TOV', '2', '+displayValue', undefined],
        ['PZR', '1', '+displayValue', 'mappedJobId(null)'],
        ['TOV', '1', '+displayValue', undefined],
        ['TOV', '1', '-displayValue', undefined],
      ]),
    );
  });

  // Of these three values, the boolean false alone brings up the actions column; the text 'false'
  // and a missing value don't.
  test.each([
    [false, true],
    ['false', false],
    [undefined, false],
  ])('on a wide screen with auto-sync %o the actions column shows: %o', async (autoMappingValue, hasActions) => {
    // Registered before the resize, so the narrow viewport comes back for later tests even if this
    // one fails.
    onTestFinished(() => page.viewport(390, 844));
    await page.viewport(1000, 844);
    const app = await openJobMapping('relationships', { configuration: { autoMappingValue } });
    await app.find('[id="velquist-displayvalue-No Relationship-for-TOV-Tov 0"]');
    expect(!!app.page.querySelector('[id="actions-for-TOV-Tov 0"]')).toBe(hasActions);
  });

  test('no jobs are requested until the setup is complete', async () => {
    const app = await openJobMapping('relationships', { configuration: null });
    await shows(app, 'The job relationships have not been set up yet');
    expect(jobQueries(app)).toEqual([]);
  });

  test('the jobs are shown to users who may not view the configuration', async () => {
    const app = await openJobMapping('relationships', {
      without: 'canViewConfiguration',
      // The gateway refuses the configuration to this user, and that 403 must not keep the jobs
      // from loading.
      server: s => s.on('GET', JobMappingPath.configuration, refusal(403)),
    });
    await shows(app, '1-10 of 35');
  });

  test('if the rights and the configuration fail to load, the jobs wait for both', async () => {
    const app = await openJobMapping('relationships', {
      server: s =>
        s.on('GET', JobMappingPath.rights, refusal(500)).on('GET', JobMappingPath.configuration, refusal(500)),
    });
    await shows(app, 'Something went wrong');
    // The rights recover but the configuration still answers 500. The gate therefore opens on the
    // retry, while the jobs must stay unrequested.
    app.server.on('GET', JobMappingPath.rights, [
      { name: 'isReadyForMVF', active: true },
      { name: 'canViewConfiguration', active: true },
      { name: 'canViewMapping', active: true },
    ]);
    await app.press('Try again');
    await shows(app, 'We were unable to retrieve any data');
    expect(jobQueries(app)).toEqual([]);
  });

  test('jobs that failed to load can be retried', async () => {
    const app = await openJobMapping('relationships', { server: s => s.on('GET', JobMappingPath.jobs, refusal(500)) });
    await shows(app, 'There is an application error');
    // This answer has no list at all, which has to be shown as an empty table rather than as an
    // error.
    app.server.on('GET', JobMappingPath.jobs, { totalCount: 0 });
    await app.press('Try again');
    await shows(app, 'There are no jobs to display at this current time');
  });

  test('a refused save stays on the candidates page; a successful one returns to the page of jobs the user came from', async () => {
    const app = await openJobMapping('relationships', {
      server: s =>
        s.on(
          'POST',
          JobMappingPath.relationship,
          refusal(409, { type: JobMappingProblem.jobNotAvailable, title: 'Taken' }),
        ),
    });
    await shows(app, '1-10 of 35');
    await click(app, '#paginate-next-page-btn');
    await click(app, '[id="velquist-displayvalue-No Relationship-for-TOV-Tov 12"]');
    await shows(app, '1-5 of 12');
    // There are 12 candidates at 5 a page, so the last page holds Pzr 10 and the nameless job,
    // which is shown as "Not Specified" because it has no display value.
    await click(app, '#paginate-last-page-btn');
    await shows(app, /Pzr 10.*Not Specified/);
    await click(app, '#candidatejob-label-nameless');
    await pressWhenEnabled(app, 'Save');
    await shows(app, 'is not available to create a relationship');

    app.server.on('POST', JobMappingPath.relationship, numbered('Tov', 1)[0]);
    await pressWhenEnabled(app, 'Save');
    await shows(app, /Tov 12.*11-20 of 35/);
    const saves = app.server.requests('POST', JobMappingPath.relationship);
    // The refused save and the repeated one must be identical, which shows that the selection
    // survived the refusal.
    expect(saves.map(({ params, body }) => [params['jobId'], body])).toEqual(
      Array(2).fill(['Tov12', { mappedJobId: 'nameless' }]),
    );
    // Page 1, page 2, then page 2 again after the save: Tov 12 is among rows 11 to 20, and the
    // user returns there instead of to the start.
    expect(jobQueries(app).map(({ page }) => page)).toEqual(['1', '2', '2']);
  });

  test('if the user has gone to another page, a late response to a save doesn’t move them', async () => {
    let answer!: (body: object) => void;
    // Holds the save's response back until answer() is called, so the test can leave the page
    // while the request is still open.
    const late = new Promise<object>(resolve => (answer = resolve));
    const app = await openJobMapping('relationships', {
      server: s => s.on('POST', JobMappingPath.relationship, () => late),
    });
    await click(app, '[id="velquist-displayvalue-No Relationship-for-TOV-Tov 2"]');
    await click(app, '#candidatejob-label-Pzr1');
    await pressWhenEnabled(app, 'Save');
    await click(app, '[data-automation=form-dismiss]');
    await app.press('Leave');
    await shows(app, '1-10 of 35');
    const list = app.url;
    await click(app, '[id="velquist-displayvalue-No Relationship-for-TOV-Tov 3"]');
    await shows(app, '1-5 of 12');
    const next = app.url;
    answer(numbered('Tov', 1)[0]);
    // The toast shows that the late response has been handled. Without waiting for it, the check
    // of the address could pass before any navigation had a chance to happen.
    await expect.poll(() => app.toasts).toHaveLength(1);
    await shows(app, '1-5 of 12');
    expect([list, app.url]).toEqual(['/bss-hub/job-mapping/relationships', next]);
  });

  test('a running import disables the rows and is polled until it ends, which reloads them', async () => {
    let answers = 0;
    const app = await openJobMapping('relationships', {
      // The first request finds the import running, and later ones find it completed with 10
      // errors, because answers++ yields 0 just once.
      server: s =>
        s.on('GET', JobMappingPath.imports, () => [answers++ ? anImport('completed', 10) : anImport('inProgress')]),
    });
    await shows(app, 'Your upload is in progress');
    const related = '[id="velquist-displayvalue-No Relationship-for-TOV-Tov 0"]';
    expect((await app.find<HTMLZuvButtonElement>(related)).disabled).toBe(true);
    await shows(app, 'There were 10 imported job relationships that had errors');
    // One request came from opening the page and one from the end of the import; the polling
    // itself must not reload the jobs.
    expect(jobQueries(app)).toHaveLength(2);

    app.server.on('POST', JobMappingPath.acknowledgeImport, {});
    await app.press('Dismiss');
    await vi.waitFor(() => expect(app.text()).not.toContain('had errors'));
    expect(app.server.requests('POST', JobMappingPath.acknowledgeImport)).toHaveLength(1);
  });
});

describe('import', () => {
  // Each case gives the import, a text that must appear and one that must not. In the last case
  // the import has been acknowledged: the error banner is gone, but the errors can still be
  // downloaded.
  test.each([
    [
      anImport('completed'),
      /successfully imported.*no errors.*Dec 30, 2024 Time: 11:30 PM By: Ida Berg/,
      'Import Errors',
    ],
    [anImport('completed', 3), /There were 3 imported.*Download Import Errors/, 'no errors'],
    [anImport('error'), /system error uploading your file/, 'Date of import'],
    [{ ...anImport('completed', 3), acknowledged: true }, /Download Import Errors/, 'There were'],
  ])('shows how the last import ended: %#', async (summary, text, absent) => {
    const app = await openJobMapping('import', { imports: [summary] });
    await shows(app, text);
    expect(app.text()).not.toContain(absent);
  });

  test('is closed while auto-sync is on', async () => {
    const app = await openJobMapping('import', { configuration: { autoMappingValue: true } });
    await shows(app, 'can’t be imported while job auto-sync is on');
    expect(app.page.querySelector('zuv-upload')).toBeNull();
  });

  // Null means that the file is accepted. The first file passes despite its upper-case extension,
  // byte order mark, quoted heading and extra column. The others each break one rule: the
  // extension, the order of the columns, and the size, where a valid heading is padded to
  // 2,097,152 characters of one byte each.
  test.each([
    ['jobs.CSV', '\uFEFF"Tov Job",Velquist Job,Error\r\na,b', null],
    ['jobs.zip', 'Tov Job,Velquist Job', 'cxhr.job.import.fileTypeError'],
    ['jobs.csv', 'Velquist Job,Tov Job', 'cxhr.job.import.templateErrorsInFile'],
    ['large.csv', 'Tov Job,Velquist Job\n'.padEnd(2 * 1024 * 1024), 'cxhr.job.import.fileSizeError'],
  ])('checks the file %s before it is sent', async (name, content, fault) => {
    expect(await faultOf(new File([content], name))).toBe(fault);
  });
});
