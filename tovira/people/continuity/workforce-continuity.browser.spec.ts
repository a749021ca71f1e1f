import { openPage } from '@tovira/testing';
import * as area from '../people.area';
import { ChoiceType, ContinuityPath, type ContinuityForm } from './continuity-api';

const FORM: ContinuityForm['formData'] = {
  id: 'storm',
  steps: [
    {
      text: 'Your safety',
      questionGroups: [
        {
          id: 'status',
          text: 'Are you safe?',
          choiceType: ChoiceType.SINGLE,
          required: true,
          choices: [
            { code: 'SAFE', description: 'I am safe' },
            { code: 'HELP', description: 'I need help' },
          ],
        },
        {
          id: 'needs',
          text: 'What do you need?',
          choiceType: ChoiceType.MULTI,
          required: true,
          askedAfter: { questionId: 'status', choice: 'HELP' },
          choices: [{ code: 'MED', description: 'Medical care' }],
        },
      ],
    },
  ],
};

test('a required question waits for the user’s own answer, and is sent with its codes', async () => {
  const app = await openPage('workforce-continuity', {
    area,
    server: server => server.on('GET', ContinuityPath.form, { formData: FORM }),
  });
  app.server.on('POST', ContinuityPath.responses, { feedbackType: 'thanks' });
  await app.shows('I am safe');
  await app.press('Submit');
  await app.shows('Required');
  (await app.find('zuv-radio-button.hydrated:nth-of-type(2)')).click();
  await app.shows('Medical care');
  expect(app.text()).not.toContain('Required');
  await app.press('Submit');
  await app.shows('Required');
  (await app.find('zuv-checkbox.hydrated')).click();
  await vi.waitFor(() => expect(app.text()).not.toContain('Required'));
  await app.press('Submit');
  await vi.waitFor(() =>
    expect(app.server.requests('POST', ContinuityPath.responses).map(({ body }) => body)).toEqual([
      { answers: { status: 'HELP', needs: ['MED'] } },
    ]),
  );
});
