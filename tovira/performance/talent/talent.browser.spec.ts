import { AuthActions } from '@frame/contracts';
import { FeatureFlagDirectory, type FeatureFlagId } from '@frame/feature-flags';
import { COMPANIES, demoUser } from '@stand-ins/records';
import { actionItemsArea } from '@stand-ins/servers/gateway/performance/action-items';
import { checkinsArea } from '@stand-ins/servers/gateway/performance/checkins';
import { talentArea } from '@stand-ins/servers/gateway/performance/talent';
import { EmployeePath } from '@tovira/core/people';
import { ME, openPage, refusal } from '@tovira/testing';
import { userEvent } from 'vitest/browser';
import * as area from '../performance.area';
import { StandInGateway, pressIn } from '../testing/stand-in-gateway';
import { selectNotes } from './store/talent.slice';

/**
 * Keeps the flags whose names begin with TALENT_ or PERFORMANCE_, so a new flag with either prefix
 * is on in these tests without being listed.
 */
const FLAGS = (Object.keys(FeatureFlagDirectory) as FeatureFlagId[]).filter(flag =>
  /^(TALENT|PERFORMANCE)_/.test(flag),
);

/**
 * Lays a sample user over the default profile. The eeid doubles as employeeId, and the company's
 * coid as both company and home company.
 */
function profileOf(userName: string) {
  const { company, user } = demoUser(COMPANIES, userName);
  const { eeid, firstName, lastName } = user;
  return { ...ME, eeid, employeeId: eeid, companyId: company.coid, homeCompanyId: company.coid, firstName, lastName };
}

const zoe = profileOf('zoe.marchetti');
/**
 * The complete employee id, eeid and company joined by a bar, as the routes and the requests use
 * it.
 */
const ZOE = `${zoe.eeid}|${zoe.companyId}`;

/**
 * The refusal is in place before the page opens, so even the first request meets it. It lasts
 * until the test calls endRefusal.
 */
async function open(userName: string, route: string, { without = [] as FeatureFlagId[], refused = '' } = {}) {
  const world = { companies: COMPANIES };
  const gateway = new StandInGateway([talentArea(), checkinsArea(world), actionItemsArea(world)], userName);
  const endRefusal = gateway.refuse(refused);
  const app = await openPage(route, {
    area,
    flags: FLAGS.filter(flag => !without.includes(flag)),
    myself: profileOf(userName),
    // This address belongs to Zoë alone and gives her profile, whoever is signed in.
    server: server => gateway.connect(server).on('GET', EmployeePath.profile.replace(':eeid', zoe.eeid), zoe),
  });
  return { app, gateway, endRefusal };
}

// Each row holds a route, the operation that fails there, and a text that can appear only once the
// operation succeeds.
it.each([
  ['goals/myself', 'goals', 'Learn a second role'],
  ['competencies/myself', 'competencies', 'Teamwork'],
  ['notes/myself', 'notes', 'Shadowed two full days'],
  ['team-goals', 'teamGoals', 'People who share this goal: '],
  [`career-development/${ZOE}`, 'checkIns', 'Last met'],
])('%s shows that %s failed, and tries again', async (route, refused, content) => {
  const { app, endRefusal } = await open('jose.alvarez', route, { refused });
  await app.shows('Try again');
  // A failed request must not read like an empty list.
  expect(app.text()).not.toMatch(/There are no|has no|haven’t met/);
  // Has to come before the button is pressed, or the second attempt would be refused as well.
  endRefusal();
  await app.press('Try again');
  await app.shows(content);
});

it.each([
  ['goals', 'There are no current goals'],
  ['competencies', 'There are no current competencies'],
  ['notes', 'There are no notes yet'],
])('%s are empty if the gateway sends null', async (name, message) => {
  const app = await openPage(`${name}/myself`, {
    area,
    flags: FLAGS,
    myself: zoe,
    // Answers the operation by hand instead of through the gateway, with the list itself null and
    // no error.
    server: server => server.onGraphQl(name, { [name]: null }),
  });
  await app.shows(message);
});

describe('the talent summary', () => {
  it('counts the open action items of both, and shows three of each list', async () => {
    const { app } = await open('jose.alvarez', `career-development/${ZOE}`);
    // The \D before 0% demands a goal with no progress: in "40%" the 0 follows a digit, so that
    // text can't match twice.
    await app.shows(/Me — 2, Zoë — 3.*Goals\s*View all.*40%.*\D0%.*Teamwork/);
    // This entry lies beyond the limit of three per section.
    expect(app.text()).not.toContain('Mentor a new colleague');
  });

  it('says that there is no such employee, and offers no actions for them', async () => {
    // %7C is the encoded bar, so the page receives the id GONE|BRK.
    const { app } = await open('jose.alvarez', 'career-development/GONE%7CBRK');
    await app.shows('gone off the grid');
    expect(app.text()).not.toMatch(/Try again|Goals/);
  });

  it('leaves out the lists that the gateway refuses, but still offers to add a note', async () => {
    const { app } = await open('jose.alvarez', 'team-goals');
    // Set while another page is open, so that both refusals are ready before the summary asks for
    // its lists. Competencies still load, which keeps the page from treating the employee as gone.
    for (const list of ['goals', 'notes']) app.server.onGraphQl(list, refusal(403));
    await app.open(`/career-development/${ZOE}`);
    await app.shows(/Teamwork.*Notes\s*Add Note/);
    await vi.waitFor(() => expect(app.text()).not.toMatch(/Try again|Goals/));
  });

  it('does not request the meeting while check-ins are off', async () => {
    const { app } = await open('jose.alvarez', `career-development/${ZOE}`, { without: ['PERFORMANCE_CHECKINS'] });
    await app.shows('Teamwork');
    expect(app.text()).not.toContain('meeting');
    // That lookup is needed before any check-ins can be fetched, so its absence shows that
    // followMeeting() did not get going.
    expect(app.server.graphQlRequests('userByEeidAndCoid')).toEqual([]);
  });
});

it('hides restricted notes from the employee, and everything from the next user', async () => {
  const { app } = await open('zoe.marchetti', 'notes/myself');
  await app.shows('Ask about the training budget');
  expect(app.text()).not.toContain('more responsibility');
  app.store.dispatch({ type: AuthActions.Logout.type, payload: {} });
  // Looks into the store, not at the page: no employee's list may remain for whoever signs in
  // next.
  expect(app.store.selectSignal(selectNotes)().lists).toEqual({});
});

it('shows what a note is linked to', async () => {
  const { app } = await open('zoe.marchetti', 'notes/myself');
  await app.press('Stayed on to help');
  await app.shows(/Written by José.*This note is linked to\s*Teamwork/);
  // Compares the whole list of requests, so a second fetch of the same competency would fail the
  // test too.
  expect(app.server.graphQlRequests('competency')).toEqual([{ employeeId: ZOE, id: 'teamwork' }]);
});

it('offers no note on a goal without the right to it', async () => {
  const { app } = await open('zoe.marchetti', 'goal-detail/myself/cross-training', {
    without: ['TALENT_GOALS_NOTES_READ'],
  });
  // Waits for the goal's progress first, so that the missing buttons are judged on a loaded page.
  await app.shows('40%');
  expect(app.text()).not.toMatch(/Update progress|Add Note/);
});

it('opens an assignee’s goal, also while the team has not been loaded', async () => {
  const { app } = await open('jose.alvarez', 'team-goals');
  await app.press('Complete the safety refresher');
  await app.shows('1 without progress');
  await app.press('Marchetti');
  await app.shows('Update progress');
  // The bar in the id may be encoded in the address, so it is decoded before comparing.
  expect(decodeURIComponent(app.url)).toContain(`/goal-detail/${ZOE}/safety-course`);
});

describe('a new note', () => {
  it('keeps its text after a refusal, and sends it as text', async () => {
    const { app, endRefusal } = await open('zoe.marchetti', 'goal-detail/myself/cross-training', {
      refused: 'createNote',
    });
    await app.press('Update progress');
    // Above the range on purpose: 250 has to end up as the 100% expected below.
    await app.fill('.progress', '250');
    await app.fill('pla-form-item', '<b>Done</b>');
    await app.press('Save');
    await app.shows('Something went wrong');
    endRefusal();
    // The form is not filled again, so the save succeeds with the right text only if the dialog
    // kept it.
    await app.press('Save');
    // The tags must be visible as characters. Had they been taken as markup, the text would read
    // just "Done".
    await app.shows(/100%.*<b>Done<\/b>\s*Progress set to 100%/);
  });

  it('is not created twice if the first response was lost', async () => {
    const { app, gateway } = await open('zoe.marchetti', 'goal-detail/myself/cross-training');
    // The gateway creates the note and then drops the response, so the app sees a failure although
    // the note exists.
    gateway.loseAnswer('createNote');
    await app.press('Update progress');
    await app.fill('pla-form-item', 'Asked for a <mentor>');
    await app.press('Save');
    await vi.waitFor(() => expect(app.toasts).toEqual(['The note was saved']));
    // A single request shows that the success message was not reached by sending the note again.
    expect(app.server.graphQlRequests('createNote')).toHaveLength(1);
  });

  it('is sent after another one that has no response yet', async () => {
    const { app, gateway } = await open('zoe.marchetti', 'goal-detail/myself/cross-training');
    // Both notes wait on this one promise, and releasing it lets the two through.
    const release = gateway.hold('createNote');
    for (const text of ['Learned to bake', 'Learned to pack']) {
      await app.press('Update progress');
      await app.fill('pla-form-item', text);
      await app.press('Save');
      // The second dialog stays open; only the first is dismissed, while its request is still
      // pending.
      if (text === 'Learned to pack') break;
      (await app.find('pla-create-note [data-automation=form-dismiss]')).click();
      await pressIn('ion-alert', 'Leave');
    }
    release();
    // The array fixes both number and order: the note written first must be sent first.
    await vi.waitFor(() =>
      expect(app.server.graphQlRequests('createNote')).toMatchObject([
        { note: { content: 'Learned to bake' } },
        { note: { content: 'Learned to pack' } },
      ]),
    );
  });

  it('stays open when Escape closes its second page', async () => {
    const { app } = await open('zoe.marchetti', 'goal-detail/myself/cross-training');
    await app.press('Update progress');
    await app.fill('pla-form-item', 'Helped out');
    await app.press('Link to');
    await app.shows('Safety awareness');
    await userEvent.keyboard('{Escape}');
    // Waits for the second page to go before checking that the first is still there.
    await vi.waitFor(() => expect(app.page.querySelector('pla-note-link')).toBeNull());
    expect(app.page.querySelector('pla-create-note')).not.toBeNull();
  });

  it('does not keep the progress of one goal when the user links another', async () => {
    const { app } = await open('zoe.marchetti', 'goal-detail/myself/cross-training');
    await app.press('Update progress');
    await app.fill('.progress', '70');
    await app.fill('pla-form-item', 'Helped out');
    await app.press('Link to');
    await app.shows('Safety awareness');
    // The value joins the note type and the item's id, which return below as type C and parentId
    // safety.
    const radio = [...app.page.querySelectorAll('zuv-radio-button')].find(({ value }) => value === 'C|safety');
    // The element has to be ready before the click, or the click could be lost. If no such radio
    // button exists, nothing is pressed and the wait for the new link fails.
    await radio?.componentOnReady();
    radio?.click();
    await app.press('Done');
    await app.shows('Link to: Competency');
    await app.press('Save');
    // The 70 belonged to the goal that is no longer linked, so null must be sent in its place.
    await vi.waitFor(() =>
      expect(app.server.graphQlRequests('createNote')).toMatchObject([
        { note: { type: 'C', parentId: 'safety', percentComplete: null } },
      ]),
    );
  });
});
