import type { Page } from 'playwright-core';
import { giveCredentials, open, startSystem } from './system';

const system = await startSystem();

const shown = (page: Page, text: string | RegExp) => page.getByText(text).filter({ visible: true }).first();

/** Does what opens the window in which the user confirms who they are. */
async function reauthenticate(page: Page, userName: string, ask: () => Promise<unknown>): Promise<void> {
  const [popup] = await Promise.all([page.context().waitForEvent('page'), ask()]);
  const signIn = popup
    .locator('[name=password]')
    .waitFor()
    .then(() => giveCredentials(popup, system.user(userName)));
  // The window closes as soon as the identity server is content.
  await signIn.catch((error: unknown) => expect(popup.isClosed(), String(error)).toBe(true));
}

async function choose(page: Page, field: string, option: string | RegExp): Promise<void> {
  await page.locator('pla-select', { hasText: field }).first().click();
  const overlay = page.locator('ion-alert, ion-modal.tmb-filter');
  await overlay.getByText(option).click();
  await overlay.getByRole('button', { name: /^(Apply|Done)$/i }).click();
  await overlay.waitFor({ state: 'detached' });
}

async function approveAsAdministrator(description: string): Promise<void> {
  const page = await system.signIn('priya.raman');
  await open(page, 'inbox');
  await shown(page, description).click();
  await shown(page, 'Crew Lead').waitFor();
  const approved = page.waitForResponse(/actions\/APPROVE/);
  await page.getByRole('button', { name: 'Approve', exact: true }).click();
  await page.locator('ion-alert').getByRole('button').last().click();
  expect((await approved).status()).toBe(200);
}

describe('profiles, team and org chart', () => {
  test('an employee finds a colleague and sees only their profile; on a wide screen their own pages open beside the hub', async () => {
    const page = await system.signIn('zoe.marchetti');
    await open(page, 'directory');
    await page.locator('pla-search-bar input').fill('desh');
    await shown(page, 'Oven Operator').click();
    await shown(page, 'deshawn.whitfield@brackenvale.example').waitFor();
    expect(await page.locator('pla-person-hub-options zuv-list-item').count()).toBe(0);
    await shown(page, 'José Álvarez Núñez').click();
    await shown(page, 'jose.alvarez@brackenvale.example').waitFor();

    await open(page, 'employment/410135%7CBVF01');
    await shown(page, /permission/i).waitFor();

    await page.setViewportSize({ width: 1280, height: 800 });
    await open(page, 'person/myself');
    await shown(page, 'Employment history').click();
    await page.locator('pla-split-view-page').getByText('New hire').waitFor();
    expect(await page.getByRole('heading', { name: 'Zoë Marchetti' }).isVisible()).toBe(true);
  });

  test('a manager changes a job and its pay step; once approved, the employment page and the history show it', async () => {
    const page = await system.signIn('jose.alvarez');
    await open(page, 'team');
    await page.locator('[data-automation=team-members]').click();
    await shown(page, 'Zoë Marchetti').click();
    await reauthenticate(page, 'jose.alvarez', () => shown(page, 'Employment information').click());
    await page.locator('[data-automation=edit-job]').click();
    await choose(page, 'Reason', 'Promotion');

    const [rate, percent] = [page.locator('pla-currency-input input'), page.locator('pla-percent-input input')];
    await shown(page, 'Also change the salary').click();
    await percent.fill('10');
    await expect.poll(() => rate.inputValue()).toBe('$26.95');
    await rate.fill('29.40');
    await expect.poll(() => percent.inputValue()).toBe('20%');
    await choose(page, 'Frequency', 'Annual');
    await expect.poll(() => rate.inputValue()).toBe('$61,152.00');
    await choose(page, 'New job', 'Crew Lead');
    await choose(page, 'Pay scale', /^\s*LEAD/);
    await choose(page, 'Pay scale step', /^\s*2 -/);
    await expect.poll(() => rate.inputValue()).toBe('$28.50');

    const submit = page.locator('[data-automation=form-submit]');
    await system.letHappen({ path: '/api/v1/employees/410133/job-changes', status: 500 });
    await submit.click();
    await shown(page, 'The change was not saved.').waitFor();
    await system.endFaults();
    await submit.click();
    await shown(page, 'Got it! Your request was submitted').waitFor();
    await page.locator('pla-pending-job-changes').getByText(/1/).waitFor();

    await approveAsAdministrator('Job change for Zoë Marchetti');
    await page.goBack();
    await shown(page, 'Employment information').click();
    await page.locator('pla-salary-detail').getByText('$28.50').first().waitFor();
    await page.locator('pla-employment-timeline').getByText('Crew Lead').click();
    await shown(page, 'Previously Pastry Baker').waitFor();
  });

  test('a large team pages, and the org chart is walked from the head of the company to its last member', async () => {
    const page = await system.signIn('ruth.abernathy');
    await open(page, 'team-members');
    const members = page.locator('pla-team-members-page pla-employee-list-item');
    await members.nth(29).scrollIntoViewIfNeeded();
    await members.nth(34).waitFor();

    await open(page, 'org-chart');
    const focused = (name: string) =>
      page.locator('.stage:not([aria-busy=true]) .cell.focused', { hasText: name }).waitFor();
    const swipe = async (row: number, right: number, down: number) => {
      // Waits until no other page lies over the chart.
      await page.locator('.stage').hover();
      const { x, y, width, height } = (await page.locator('.stage').boundingBox())!;
      const [fromX, fromY] = [x + width / 2 - right / 2, y + (height * (row + 0.5)) / 3];
      await page.mouse.move(fromX, fromY);
      await page.mouse.down();
      await page.mouse.move(fromX + right, fromY + down, { steps: 8 });
      await page.mouse.up();
    };
    await focused('Ruth Abernathy');
    await swipe(1, 0, 150);
    await focused('Harriet Osei-Blackwood');
    await swipe(1, 0, -150);
    await focused('Ruth Abernathy');
    await page.getByRole('button', { name: /^Aaron Bellamy/ }).click();
    await focused('Aaron Bellamy');

    const last = page.locator('.cell.focused', { hasText: 'Yusuf Erdem' });
    while (!(await last.count())) {
      await swipe(1, -360, 0);
      await focused('');
    }
    await focused('Yusuf Erdem');
    await last.click();
    await shown(page, 'yusuf.erdem@brackenvale.example').waitFor();
  });
});
