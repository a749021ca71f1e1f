/*
 * Checks how the choices made in a form limit the levels below them, and which cascade answers a
 * change.
 */
import { cascadeChoicesByLevel, findCascadeChoicesForChange } from './labor-metric-cascade';
import type { VaqCascadeDetail } from './labor-metrics-api';

const choice = (id: string) => ({ id, code: id, description: id });
const held = (id: string) => ({ label: id, value: choice(id) });
const detail = (lmCode: string, id: string, cascadeDetails?: VaqCascadeDetail[]) => ({
  lmCode,
  laborMetricChoice: choice(id),
  cascadeDetails,
});
const levels = ['JOB', 'LOCATION', 'PROJECT'];
/**
 * Job A allows locations X and Y. X allows only project P, and Y has no details.
 */
const details = [detail('JOB', 'A', [detail('LOCATION', 'X', [detail('PROJECT', 'P')]), detail('LOCATION', 'Y')])];
const locations = [choice('X'), choice('Y')];

// Location Z matches no detail, so the walk ends before PROJECT. Job B already fails at the first
// level, which leaves no limits.
test.each([
  ['A', 'X', { LOCATION: locations, PROJECT: [choice('P')] }],
  ['A', 'Z', { LOCATION: locations }],
  ['B', 'X', {}],
])('job %s at location %s limits the levels below', (job, location, limits) => {
  expect(cascadeChoicesByLevel({ JOB: held(job), LOCATION: held(location) }, details, levels, 1)).toEqual(limits);
});

test('only a cascade that contains the changed metric returns limits', () => {
  const find = (id: string) =>
    findCascadeChoicesForChange({ JOB: held('A'), SHIFT: held('S') }, held(id), [{ id: 'c', levels }], { c: details });
  // SHIFT isn't among the cascade's levels, so its change finds nothing.
  expect([find('A'), find('S')]).toEqual([{ LOCATION: locations }, {}]);
});
