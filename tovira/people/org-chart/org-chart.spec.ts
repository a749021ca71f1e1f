/*
 * Drives the chart through its gestures, with the effects running against a fake server that knows
 * one small tree of teams. `openChart` builds the DOM that the chart expects, starts the load and
 * hands out helpers. Between moves, a test has to await `rests`, because the chart ignores
 * gestures until it has come to rest.
 */
import { EmployeePath, type EmployeeSummary } from '@tovira/core/people';
import { LoggerService } from '@frame/contracts';
import { refusal, startApp } from '@tovira/testing';
import { provideEffects } from '@ngrx/effects';
import { OrgChart } from './org-chart';
import { OrgChartDataService } from './org-chart-data';
import { OrgChartEffects } from './org-chart.effects';
import { OrgChartGestures } from './org-chart-gestures';
import { POOL_LENGTH, measureStage } from './org-chart-model';

/** The head has the reports "a" and "b"; "b" has 35. */
const TEAMS: Record<string, string[]> = {
  head: ['a', 'b'],
  b: Array.from({ length: 35 }, (_, index) => `b${index}`),
  b1: ['c', 'd'],
  b2: ['e', 'f', 'g'],
};
/**
 * Somebody without an entry in TEAMS has 0 direct reports, which is why "a" ends in the row state
 * 'no-reports'.
 */
const summary = (eeid: string): EmployeeSummary => ({
  eeid,
  coid: 'C',
  firstName: eeid,
  lastName: '',
  jobTitle: '',
  photoId: null,
  directReports: TEAMS[eeid]?.length ?? 0,
});

async function openChart(eeid: string) {
  // The server looks into this set at every request, so a test can refuse a person halfway through
  // and admit them again.
  const refused = new Set<string>();
  const app = await startApp({ providers: [provideEffects(OrgChartEffects)] });
  app.server.on('GET', EmployeePath.relation, ({ params: { eeid, relation }, query }) => {
    if (refused.has(eeid)) return refusal(403);
    const all =
      relation === 'managers'
        ? Object.keys(TEAMS).filter(manager => TEAMS[manager].includes(eeid))
        : (TEAMS[eeid] ?? []);
    // A request with a focused person gets the page that holds them: b30 has index 30, so floor(30
    // / 30) + 1 gives page 2, with the people from b30 to b34.
    const page = query['focusEeid'] ? Math.floor(all.indexOf(query['focusEeid']) / 30) + 1 : Number(query['page']);
    return { employees: all.slice((page - 1) * 30, page * 30).map(summary), page, limit: 30, totalCount: all.length };
  });
  app.server.on('GET', EmployeePath.profile, ({ params }) => ({ ...summary(params['eeid']), companyId: 'C' }));

  const host = document.createElement('div');
  // Cell ids run on from row to row: the first cell of row 1 has the id POOL_LENGTH.
  const cells = (row: number) =>
    Array.from(
      { length: POOL_LENGTH },
      (_, index) => `<p data-cell-id="${row * POOL_LENGTH + index}"><i class="avatar"></i><i class="label"></i></p>`,
    ).join('');
  host.innerHTML = `<b class="ghost-manager"></b><b class="ghost-reports"></b>${[0, 1, 2].map(row => `<div data-row-id="${row}"><div class="slider">${cells(row)}</div></div>`).join('')}`;
  const chart = new OrgChart({
    host,
    geometry: measureStage(300, 600),
    data: app.get(OrgChartDataService),
    logger: app.get(LoggerService),
    pageSize: 30,
    // The tests read the state of rows and cells, so nobody has to be drawn.
    drawPerson: () => undefined,
  });
  onTestFinished(() => chart.destroy());
  const openProfile = vi.fn();
  const gestures = new OrgChartGestures(chart, openProfile, () => true);

  /** The person in the middle of each row, from the top. */
  const rests = (...expected: string[]) =>
    vi.waitFor(() => {
      // A row with nobody in the middle is compared by its state, such as 'no-manager'.
      expect(Object.values(chart.refs).map(row => row.centerCell?.data?.firstName ?? row.state)).toEqual(expected);
      expect(chart.readyForGestures).toBe(true);
    }, 10_000);
  const drag = (row: keyof typeof chart.refs, deltaX: number, deltaY: number) => {
    const event = {
      target: chart.refs[row].elementRef,
      deltaX,
      deltaY,
      velocityX: 0,
      velocityY: 0,
      additionalEvent: deltaX ? 'panleft' : 'panup',
    };
    gestures.handleDragStart(event);
    gestures.handleDrag(event);
    // The release is left to the caller, so that a test can look at the rows while the finger is
    // still down.
    return () => gestures.handleDragRelease(event);
  };
  chart.loadOrgChartForEmployee(`${eeid}|C`);
  return { chart, gestures, rests, drag, refused, openProfile };
}

test('the user moves down, sideways and up again, and returns to the same place in a team', async () => {
  const { chart, gestures, rests, drag, openProfile } = await openChart('head');
  // A team of two starts with its first person in the middle, so "a" is there and "b" is the right
  // cell.
  await rests('no-manager', 'head', 'a');
  gestures.handleTap({ target: chart.refs.bottomRow.rightCell!.elementRef });
  await rests('head', 'b', 'b1');
  // Cells are 100 wide here, so 200 to the left is two people further: from b1 to b3.
  drag('bottomRow', -200, 0)();
  await rests('head', 'b', 'b3');
  drag('centerRow', 100, 0)();
  await rests('head', 'a', 'no-reports');
  drag('centerRow', -100, 0)();
  // The row of b's reports comes back at b3, where it was left, and not at b1, where a team of
  // this size starts.
  await rests('head', 'b', 'b3');
  drag('topRow', 0, 120)();
  await rests('no-manager', 'head', 'b');

  gestures.handleTap({ target: chart.refs.centerRow.centerCell!.elementRef });
  expect(openProfile).toHaveBeenCalledWith(expect.objectContaining({ id: 'head|C' }));
});

test('after a team of two, everybody’s picture in a larger team stands above their name', async () => {
  const { chart, rests, drag } = await openChart('b1');
  await rests('b', 'b1', 'c');
  drag('centerRow', -100, 0)();
  await rests('b', 'b2', 'f');
  const { leftCell, centerCell, rightCell } = chart.refs.bottomRow;
  // The offsets belong to pooled cells, which the larger team uses again after the team of two.
  expect([leftCell, centerCell, rightCell].map(cell => cell?.avatarOffsetX)).toEqual([0, 0, 0]);
});

test('rows follow the finger by one row at most, and only if there is somebody to move to', async () => {
  const { chart, rests, drag } = await openChart('a');
  await rests('head', 'a', 'no-reports');
  drag('centerRow', 0, -90);
  // Nobody reports to "a", so the row stays at its resting place of 200 despite the upward drag.
  expect(chart.refs.centerRow.y).toBe(200);
  const release = drag('centerRow', 0, 400);
  // The finger moves 400, but the row stops one row height of 200 further down.
  expect(chart.refs.centerRow.y).toBe(400);
  release();
  await rests('no-manager', 'head', 'a');
});

test('half a cell sideways half shrinks the focused avatar and half fades the reports', async () => {
  const { chart, rests, drag } = await openChart('b');
  await rests('head', 'b', 'b1');
  // 50 is half of a cell's width of 100, so the scale is midway between the focused size and 1.
  drag('centerRow', 50, 0);
  expect(chart.refs.centerRow.centerCell?.avatarScale).toBeCloseTo((1 + chart.stage.focusedAvatarScale) / 2);
  expect(chart.refs.bottomRow.opacity).toBe(0.5);
});

test('somebody on the second page is shown among their peers, and the first page loads when it comes into view', async () => {
  const { chart, rests } = await openChart('b30');
  await rests('b', 'b30', 'no-reports');
  // b29 has index 29 and so belongs to page 1, while the chart opened with page 2.
  await vi.waitFor(() => expect(chart.refs.centerRow.leftCell?.data?.firstName).toBe('b29'));
});

test('a load that fails after a move shows an error and leaves the chart usable', async () => {
  const { chart, rests, drag, refused } = await openChart('a');
  await rests('head', 'a', 'no-reports');
  // "b" is already on show as a peer of "a"; what the move still has to load is b's reports.
  refused.add('b');
  drag('centerRow', -100, 0)();
  await vi.waitFor(() => expect([!!chart.error$.value, chart.readyForGestures]).toEqual([true, true]));
  refused.clear();
  chart.retry();
  await rests('head', 'b', 'b1');
});

test('the chart goes to another person before the first one has loaded, and isn’t rebuilt for the one in its middle', async () => {
  const { chart, rests, drag } = await openChart('a');
  // The first load is still under way here; its answer must no longer reach the rows.
  chart.show('b|C');
  await rests('head', 'b', 'b1');
  drag('bottomRow', -200, 0)();
  await rests('head', 'b', 'b3');
  // "b" is still the wanted person, as only the row of their reports has moved, so this call
  // returns at once.
  chart.show('b|C');
  await rests('head', 'b', 'b3');
});
