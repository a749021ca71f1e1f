/*
 * Runs the wizard in a real browser page: `present` opens a modal, and the tests press the buttons
 * of its steps. Each step's callbacks push a label to the shared `ran`, so the array shows what
 * was called and in which order. `leave` presses the button of the visible step, and `isShown`
 * asks the service for the wizard's status.
 */
import { Component, EventEmitter, Input } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { provideIonic } from './provide-ionic';
import type { WizardStep } from './wizard.component';
import { WizardService } from './wizard.service';

@Component({ selector: 'test-step', template: '<button (click)="dismiss$.emit({ closeAll })">{{ name }}</button>' })
class StepComponent {
  @Input() name = '';
  @Input() closeAll = false;
  @Input() dismiss$!: EventEmitter<{ closeAll: boolean }>;
}

const ran: string[] = [];
let wizards: WizardService;

const step = (number: number, closeAll = false): WizardStep => ({
  step: number,
  component: StepComponent,
  componentProps: { name: `Step ${number}`, closeAll },
  callbacks: { afterStep: () => ran.push(`after ${number}`), afterAll: () => ran.push(`all ${number}`) },
});
/**
 * Settles at once, as the service's stream starts with the current status: false for an id that
 * isn't open.
 */
const isShown = () => firstValueFrom(wizards.getWizardPresentedStatus('test'));

/** Presses a button of the current step. */
async function leave(name: string): Promise<void> {
  const button = await vi.waitFor(() => {
    // While pages change there may be no match. `page` is then undefined, the check below fails,
    // and `waitFor` tries again.
    const [page] = [...document.querySelectorAll('test-step:not(.ion-page-hidden, .ion-page-invisible)')];
    expect(page?.textContent).toBe(name);
    return page!.querySelector('button')!;
  });
  button.click();
}

beforeEach(() => {
  ran.length = 0;
  TestBed.configureTestingModule({ providers: [provideIonic({ animated: false })] });
  wizards = TestBed.inject(WizardService);
});

test('a wizard shows its steps in order, and can’t be opened twice', async () => {
  expect(await wizards.present('test', [])).toBe(false);
  expect(await isShown()).toBe(false);
  const opened = wizards.present('test', [step(3), step(1), step(2)]);
  // The first call stores the id before its first `await`, so this one is refused although no
  // modal is up yet.
  expect(await wizards.present('test', [step(1)])).toBe(false);
  expect(await opened).toBe(true);
  expect(await isShown()).toBe(true);

  await leave('Step 1');
  await leave('Step 2');
  // `afterStep` runs only once the page is popped, and `afterAll` is queued right after it.
  // Without this wait, step 3 could close the wizard before 'all 2' is queued.
  await vi.waitFor(() => expect(ran).toEqual(['after 1', 'after 2']));
  await leave('Step 3');
  await vi.waitFor(async () => expect(await isShown()).toBe(false));
  expect(ran.slice(2)).toEqual(['after 3', 'all 1', 'all 2', 'all 3']);
});

test('a step can end the wizard', async () => {
  await wizards.present('test', [step(1, true), step(2)]);
  await leave('Step 1');
  await vi.waitFor(async () => expect(await isShown()).toBe(false));
  // Step 2 was never left, so neither of its callbacks runs.
  expect(ran).toEqual(['after 1', 'all 1']);
});
