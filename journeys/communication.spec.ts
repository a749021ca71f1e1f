/*
 * Walks through the inbox, news and team pages in a browser, on the desktop and on a phone. One
 * system is started before the tests and shared by them, and each test signs in a user of its own
 * choice. Most steps prove something by waiting: a text, row or address that doesn't appear in
 * time fails the test. On the phone, `phone` is the outer page with the notifications, the
 * permission question and the footer, while `content` is the frame in which the app runs.
 */
import type { Frame, Page } from 'playwright-core';
import { open, startSystem } from './system';

const system = await startSystem();

/**
 * Hidden matches are dropped and one is picked, because Playwright refuses to act on a locator
 * that matches several elements. The search runs anew each time the locator is used.
 */
const seen = (app: Page | Frame, text: string | RegExp) => app.getByText(text).filter({ visible: true }).first();
/**
 * Takes the last match, so a button later in the document wins over an equally named one before
 * it.
 */
const button = (app: Page | Frame, name: string) =>
  app.getByRole('button', { name, exact: true }).filter({ visible: true }).last();

async function decide(page: Page, action: string): Promise<void> {
  await button(page, action).click();
  await page.locator('.confirm-inbox-action-button').click();
  // Anchored at the end, so an address that goes on after the list's route doesn't end the wait.
  await page.waitForURL(/#\/inbox$/);
}

async function tapNotification(phone: Page, data: object): Promise<void> {
  await phone.getByLabel('Data of a notification').fill(JSON.stringify(data));
  await phone.getByRole('button', { name: 'Tap it' }).click();
}

describe('the inbox, team news and team insights', () => {
  test('a manager works through them', async () => {
    const page = await system.signIn('jose.alvarez');
    await open(page, 'inbox');
    await seen(page, 'New evacuation routes').click();
    await button(page, 'Acknowledge').click();
    await page.waitForURL(/#\/inbox$/);
    await seen(page, 'Course request: Safe lifting').click();
    await decide(page, 'Deny');
    await page.getByRole('tab', { name: 'Done' }).click();
    await seen(page, 'Acknowledged').waitFor();
    await page.locator('pla-inbox-row', { hasText: 'Safe lifting' }).getByText('Denied').waitFor();

    await open(page, 'team-news');
    await seen(page, 'Joined the team').click();
    await seen(page, 'Hold a welcome meeting').click();
    await button(page, 'Create').click();
    // Anchored, as a plain string would also match longer texts that contain the word in any case.
    await seen(page, /^\s*Added\s*$/).waitFor();
    await open(page, 'inbox');
    await page.getByRole('tab', { name: 'To Do' }).click();
    await page.locator('pla-inbox-row', { hasText: 'Hold a welcome meeting' }).click();
    await seen(page, 'Introduce the team.').waitFor();
    await decide(page, 'Complete');
    await seen(page, 'The request has been completed and moved to Done.').waitFor();

    await open(page, 'team');
    await page.locator('[data-automation=TeamInsights]').click();
    await seen(page, 'Top 3 Drivers').waitFor();
    await page.getByRole('button', { name: /next/i }).click();
    await seen(page, 'The company’s median score is').waitFor();
    expect(await page.getByRole('switch', { name: 'See directs' }).isChecked()).toBe(false);
    await button(page, 'Employee insights').click();
    await page
      .locator('pell-employee-insights pla-reports-to')
      .getByText(/reports to/)
      .waitFor();
    // `url()` doesn't wait, so the employee's insights must be on screen before the address is
    // read.
    const employee = page.url();
    await page.locator('pell-employee-insights pla-reports-to').getByRole('button', { name: 'Insights' }).click();
    await page
      .getByRole('dialog')
      .getByText(/team insights/i)
      .click();
    // The comparison keeps the wait from ending on the employee's own page, should its hash have
    // the same prefix.
    await page.waitForURL(url => url.hash.startsWith('#/team-insights/') && url.href !== employee);
  });

  test('a request is denied with a comment, which its history keeps', async () => {
    const page = await system.signIn('gwen.thackeray');
    const row = page.locator('pla-inbox-row', { hasText: 'Idris Kamara' }).filter({ visible: true }).first();
    await open(page, 'inbox');
    await row.click();
    // The second tap of a double tap would close the question if it reached the backdrop.
    const reached = page.evaluate(
      () =>
        new Promise(resolve =>
          document.addEventListener('ionAlertWillPresent', () =>
            requestAnimationFrame(() => resolve(document.elementFromPoint(1, 1)!.localName)),
          ),
        ),
    );
    // `reached` is awaited only after this click, since the alert it waits for doesn't open
    // before.
    await button(page, 'Deny').click();
    // Measured in the top left corner, one frame after the alert is announced: the alert itself
    // must already lie over the page there and take the tap, not its backdrop.
    expect(await reached).toBe('ion-alert');
    await page.getByPlaceholder('Comment required').fill('We are short that week');
    await page.locator('.confirm-inbox-action-button').click();
    await page.waitForURL(/#\/inbox$/);
    await page.getByRole('tab', { name: 'Done' }).click();
    await row.getByText('Denied').click();
    await seen(page, 'We are short that week').waitFor();
  });

  test('on the phone an approval lowers the badge of the footer', async () => {
    const { phone, content } = await system.signInOnPhone('gwen.thackeray');
    const badge = phone.frameLocator('iframe[name=footer]').locator('[badge-value]');
    await open(content, 'inbox');
    await content.locator('pla-inbox-row', { hasText: 'Time off request' }).first().click();
    await button(content, 'Approve').click();
    // Read while the question is still open, before the approval counts. If it is 3, the poll
    // below waits for `'2'`.
    const before = Number(await badge.getAttribute('badge-value'));
    await content.locator('.confirm-inbox-action-button').click();
    await content.waitForURL(/#\/inbox$/);
    await expect.poll(() => badge.getAttribute('badge-value')).toBe(String(before - 1));
  });

  test('on the phone a tapped notification opens its item, and a file its preview', async () => {
    const { phone, content } = await system.signInOnPhone('zoe.marchetti');
    await open(content, 'notification-settings');
    await button(content, 'Enable notifications').click();
    await button(phone, 'Allow').click();
    await content.getByRole('switch').first().waitFor();
    await open(content, 'inbox');
    await seen(content, 'Lunch is on us').click();
    await button(content, 'Dismiss').waitFor();
    // The query lies behind the `#`, so it is cut out by hand. `get` decodes the value once, and
    // the second decoding turns what is still encoded, such as `%2F`, into `/`.
    const selfHref = decodeURIComponent(new URLSearchParams(content.url().split('?').at(-1)).get('selfHref')!);
    await open(content, 'home');
    // Otherwise the `Dismiss` button below could belong to the item opened by hand instead of the
    // one opened by the notification.
    await button(content, 'Dismiss').waitFor({ state: 'hidden' });

    await tapNotification(phone, { source: 'community.broadcast', selfHref });
    await button(content, 'Dismiss').click();
    await content.waitForURL(/#\/inbox$/);
    await seen(content, 'New evacuation routes').waitFor();
    // The list shows the old items until it has reloaded.
    await content.locator('pla-inbox-row:visible', { hasText: 'Lunch is on us' }).waitFor({ state: 'hidden' });

    await open(content, 'news');
    await seen(content, 'Benefits enrolment').click();
    await seen(content, 'plan comparison').click();
    await phone.locator('#browser-label', { hasText: 'File' }).waitFor();

    // The phone has just started, and the app isn't running yet.
    await phone.reload();
    await tapNotification(phone, { source: 'community.broadcast', selfHref });
    // The reload replaced the frame, so `content` can't be used any more and the frame is looked
    // up afresh.
    await phone.frameLocator('iframe[name=content]').getByText('Lunch is on us').first().waitFor();
  });
});

describe('news', () => {
  test('an employee reads, downloads and searches, and markup runs nothing', async () => {
    const page = await system.signIn('zoe.marchetti');
    const close = () => page.locator('ion-modal').getByRole('button', { name: /close/i }).click();
    await open(page, 'news');
    // Its address isn't at the gateway.
    await page.locator('img[src*="/kzr-cdn/pictures/"]').first().waitFor();
    await seen(page, 'The roof garden is open').click();
    await page.locator('img[src^="blob:"][alt="The hills as seen from the roof"]').waitFor();
    await close();

    await button(page, 'Policies').click();
    await page.getByRole('button', { name: /^Employee handbook/ }).click();
    // The wait starts before the click, as a download that began earlier would be missed.
    const download = page.waitForEvent('download');
    await page.locator('article').getByRole('button').click();
    expect((await download).suggestedFilename()).toBe('Employee handbook.pdf');
    await close();

    await page.route(/\/news\/items\/\d+$/, async route => {
      const response = await route.fetch();
      // Holds two ways to run a script: the image when it fails to load, and the link when it is
      // pressed. Either would set `ran` on the window.
      const text = '<img src="x" onerror="window.ran = true"><a href="javascript:window.ran = true">Press here</a>';
      await route.fulfill({ response, json: { ...(await response.json()), text } });
    });
    await open(page, 'search?q=refresher');
    await seen(page, 'First aid').click();
    await seen(page, 'Press here').click();
    expect(await page.evaluate(() => 'ran' in window)).toBe(false);
  });
});
