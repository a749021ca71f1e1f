/*
 * Drives a mounted stepper by keyboard, clicks and method calls, and checks which step is open,
 * completed and reachable. Each test builds its own stepper with `setup`, whose helpers query the
 * steps anew at each call, so they also see steps added or removed later. Open bodies are polled,
 * because they open and close asynchronously.
 */
import { inner, mount, settled, userEvent } from '../../testing';

const step = (title: string) =>
  `<zuv-step>${title}<div slot="content"><zuv-button zuv-stepper-next-button>Next</zuv-button></div></zuv-step>`;

async function setup(markup = step('A') + step('B') + step('C')) {
  const stepper = await mount<HTMLZuvStepperElement>(`<zuv-stepper>${markup}</zuv-stepper>`);
  const steps = () => Array.from(stepper.querySelectorAll('zuv-step'));
  const expectOpen = (...expected: boolean[]) =>
    expect.poll(() => Promise.all(steps().map(step => step.isOpen()))).toEqual(expected);
  return { stepper, steps, expectOpen };
}

test('the next button completes a step, opens the next and takes the focus along', async () => {
  const { steps, expectOpen } = await setup();
  await expectOpen(true, false, false);
  // The first Tab reaches step A, the only tab stop among the steps, and the second the button in
  // its open body. With the focus inside A, `goTo` moves it to B before A's body closes.
  await userEvent.keyboard('{Tab}{Tab}{Enter}');
  await expectOpen(false, true, false);
  expect(steps().map(step => step.isCompleted)).toEqual([true, false, false]);
  expect(document.activeElement).toBe(steps()[1]);
  expect(steps().map(step => [step.role, step.ariaLabel, step.ariaCurrent])).toEqual([
    ['listitem', 'A', null],
    ['listitem', 'B', 'step'],
    ['listitem', 'C', null],
  ]);
});

test('the next button of a long step leads to the beginning of the next one', async () => {
  const longStep = step('A').replace('<zuv-button', '<div style="height: 2000px"></div><zuv-button');
  const { steps, expectOpen } = await setup(longStep.repeat(2));
  await expectOpen(true, false);
  await userEvent.click(inner(steps()[0], 'zuv-button'));
  await expectOpen(false, true);
  // A negative top would mean that closing the 2000px body left the next step's beginning above
  // the window.
  expect(steps()[1].getBoundingClientRect().top).toBeGreaterThanOrEqual(0);
});

test('clicks and arrow keys lead only to steps that were reached', async () => {
  const { stepper, steps, expectOpen } = await setup();
  await stepper.setStep(2);
  await expectOpen(false, true, false);
  // C isn't active, so ArrowDown leaves the focus on B; ArrowUp takes it to A, and Enter opens A.
  await userEvent.keyboard('{Tab}{ArrowDown}{ArrowUp}{Enter}');
  await expectOpen(true, false, false);
  await userEvent.click(inner(steps()[2], '.step-header'));
  expect(await stepper.getCurrentStep()).toBe(steps()[0]);
  // B can still be chosen from A, since `farthest` depends on the steps reached, not on the
  // current one.
  await userEvent.click(inner(steps()[1], '.step-header'));
  await expectOpen(false, true, false);
  await stepper.clear();
  expect(await stepper.getActiveSteps()).toEqual([steps()[0]]);
});

test('steps are renumbered when they are wrapped, added later or removed', async () => {
  const { stepper, steps, expectOpen } = await setup(`<div>${step('B')}</div><div>${step('C')}</div>`);
  inner(stepper, 'div').insertAdjacentHTML('beforebegin', `<div>${step('A')}</div>`);
  await settled();
  // B was current, but the stepper hasn't moved yet, so A takes over as the new first step.
  await expectOpen(true, false, false);
  steps()[2].remove();
  await settled();
  expect(steps().map(({ step, isFinal }) => [step, isFinal])).toEqual([
    [1, false],
    [2, true],
  ]);
});
