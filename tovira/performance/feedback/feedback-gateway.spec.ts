import { COMPANIES } from '@stand-ins/records';
import { feedbackArea } from '@stand-ins/servers/gateway/performance/feedback';
import { StandInGateway, idOf } from '../testing/stand-in-gateway';

it('the stand-in shows anonymous answers without their author, and only to the person who asked', async () => {
  const gateway = new StandInGateway([feedbackArea({ companies: COMPANIES })], 'jose.alvarez');
  // Finds the field's first non-empty string value at any depth of the answer, so it reads error
  // messages as well as data. Null and numbers don't match and give undefined.
  const first = async (user: string, source: string, field: string) =>
    new RegExp(`"${field}":"(.+?)"`).exec(JSON.stringify(await gateway.ask(user, source)))?.[1];
  const input = `{ topicId: "leadership", authorIds: ["${idOf('zoe.marchetti')}"], dueAt: "2999-01-01" }`;
  const id = await first('jose.alvarez', `mutation { createFeedback(input: ${input}) { id } }`, 'id');
  const requestId = await first(
    'zoe.marchetti',
    '{ feedbackAttention(page: 0, size: 1) { items { requestId } } }',
    'requestId',
  );
  const answers = '[{ promptId: "listens", selectionIndex: 0 }, { promptId: "support", unstructured: "Listen." }]';
  const answer = `mutation { answerFeedbackRequest(requestId: "${requestId}", answers: ${answers}) { status } }`;
  // Somebody who wasn't asked tries first, while the request is still open.
  expect(await first('idris.kamara', answer, 'message')).toMatch(/no such request/);
  expect(await first('zoe.marchetti', answer, 'status')).toBe('COMPLETED');
  expect(await first('zoe.marchetti', answer, 'message')).toMatch(/no more answers/);

  const read = `{ feedbackById(id: "${id}") { requests { author { id } } responses { author { id } } } }`;
  // Two responses for one request, because two questions were answered.
  expect((await gateway.ask('jose.alvarez', read)).data).toEqual({
    feedbackById: { requests: [{ author: null }], responses: [{ author: null }, { author: null }] },
  });
  expect(await first('zoe.marchetti', read, 'message')).toMatch(/no such feedback/);
});
