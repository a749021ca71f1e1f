/*
 * Drives the app in a real browser through the things people do with employee records: looking up
 * colleagues, changing jobs and pay, browsing the org chart, and filling in forms. The tests share
 * one system, started before they are registered, and each signs in to get its own page. They open
 * a route or click by visible text, act, and wait for the result to appear. Faults are put in
 * place just before the request they should hit and ended before the retry. Checks that read a
 * count or URL once come after a wait, since they don't wait themselves.
 */
import { mkdtempSync, utimesSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { giveCredentials, loseAnswer, open, startSystem } from './system';

const system = await startSystem();

/**
 * Matches part of the text, ignoring case, when given a string. Hidden matches are skipped because
 * Ionic keeps earlier pages in the DOM, and taking the first avoids Playwright's error for several
 * matches.
 */
const shown = (page: Page, text: string | RegExp) => page.getByText(text).filter({ visible: true }).first();

/** Confirms the user's identity in the window that opens after "Continue". */
async function reauthenticate(page: Page, userName: string): Promise<void> {
  const goOn = page.getByRole('button', { name: 'Continue' });
  // The wait for the new page starts before the click. If it started afterwards, a window that
  // opens quickly would be missed and the test would hang.
  const [popup] = await Promise.all([page.context().waitForEvent('page'), goOn.click()]);
  const signIn = popup
    .locator('[name=password]')
    .waitFor()
    .then(() => giveCredentials(popup, system.user(userName)));
  // The window closes as soon as the identity server has accepted the password.
  await signIn.catch((error: unknown) => expect(popup.isClosed(), String(error)).toBe(true));
}

/**
 * The field is found by part of its text, and the first match wins. "Pay scale" therefore also
 * fits "Pay scale step", and the result depends on the shorter one coming earlier on the page.
 */
async function choose(page: Page, field: string, option: string | RegExp): Promise<void> {
  await page.locator('pla-select', { hasText: field }).first().click();
  // Options can open as an action sheet or as a filter modal, so the locator accepts either and
  // callers needn't know which.
  const overlay = page.locator('ion-action-sheet, ion-modal.tmb-filter');
  await overlay.getByText(option).click();
  // An overlay that is still closing could catch the next click, so the choice counts as finished
  // only when it has left the DOM.
  await overlay.waitFor({ state: 'detached' });
}

/**
 * Works in a session of its own, so the page of the user who sent the request stays where it was
 * and the caller can go on with it.
 */
async function approveAsAdministrator(description: string): Promise<void> {
  const page = await system.signIn('priya.raman');
  await open(page, 'inbox');
  await shown(page, description).click();
  await shown(page, 'Crew Lead').waitFor();
  // Starts listening before the clicks that lead to the request, and is awaited only after the
  // alert has been confirmed.
  const approved = page.waitForResponse(/actions\/APPROVE/);
  await page.getByRole('button', { name: 'Approve', exact: true }).click();
  await page.locator('ion-alert').getByRole('button').last().click();
  // The wait above resolves for a response with any status, so a refused approval shows up only
  // here.
  expect((await approved).status()).toBe(200);
}

describe('profiles, team and org chart', () => {
  test('an employee finds a colleague and sees only their profile; on a wide screen their own pages open beside the hub', async () => {
    const page = await system.signIn('zoe.marchetti');
    await open(page, 'directory');
    await page.locator('pla-search-bar input').fill('desh');
    await shown(page, 'Oven Operator').click();
    await shown(page, 'deshawn.whitfield@brackenvale.example').waitFor();
    // The count is read once, without waiting. It means something only because the e-mail address
    // above shows that the profile has been drawn.
    expect(await page.locator('pla-person-hub-options zuv-list-item').count()).toBe(0);
    await shown(page, 'José Álvarez Núñez').click();
    await shown(page, 'jose.alvarez@brackenvale.example').waitFor();

    // %7C is the encoded "|" between the two parts of the identifier.
    await open(page, 'employment/410135%7CBVF01');
    await reauthenticate(page, 'zoe.marchetti');
    await shown(page, /permission/i).waitFor();

    // These pages send the user home, and Back must not lead to them again.
    const toast = page.locator('ion-toast', { hasText: /permission/i });
    // Each round starts and ends on the employment page. If a refused route stayed in the history,
    // going back would reach it instead, and the last wait of the round would time out.
    for (const route of ['licenses', 'emergency-contacts']) {
      await open(page, `${route}/410135%7CBVF01`);
      await page.waitForURL(/#\/home$/);
      await toast.waitFor({ state: 'attached' });
      // The toast is dismissed and waited out, or the one from the first round could satisfy the
      // wait in the second.
      await toast.evaluate((element: HTMLElement & { dismiss(): unknown }) => element.dismiss());
      await toast.waitFor({ state: 'detached' });
      await page.goBack();
      await page.waitForURL(/#\/employment\//);
    }

    await page.setViewportSize({ width: 1280, height: 800 });
    await open(page, 'person/myself');
    // The app reacts to a new size only after a delay.
    await page.reload();
    await shown(page, 'Employment history').click();
    await page.locator('pla-split-view-page').getByText('New hire').waitFor();
    // The heading belongs to the hub, so seeing it after the history has opened shows that the two
    // are side by side.
    expect(await page.getByRole('heading', { name: 'Zoë Marchetti' }).isVisible()).toBe(true);
  });

  test('a manager changes a job and its pay step; once approved, the employment page and the history show it', async () => {
    const page = await system.signIn('jose.alvarez');
    await open(page, 'team');
    await page.locator('[data-automation=team-members]').click();
    await shown(page, 'Zoë Marchetti').click();
    await shown(page, 'Employment information').click();
    await reauthenticate(page, 'jose.alvarez');
    await page.locator('[data-automation=edit-job]').click();
    await choose(page, 'Reason', 'Promotion');

    const [rate, percent] = [page.locator('pla-currency-input input'), page.locator('pla-percent-input input')];
    await shown(page, 'Also change the salary').click();
    // The rate follows the percentage: $26.95 is 110% of a current rate of $24.50.
    await percent.fill('10');
    await expect.poll(() => rate.inputValue()).toBe('$26.95');
    // Now the other way round: 29.40 / 24.50 = 1.2, so the percentage must become 20%.
    await rate.fill('29.40');
    await expect.poll(() => percent.inputValue()).toBe('20%');
    // A new frequency converts the amount and keeps its worth: $29.40 × 2,080 hours = $61,152.00 a
    // year.
    await choose(page, 'Frequency', 'Annual');
    await expect.poll(() => rate.inputValue()).toBe('$61,152.00');
    await choose(page, 'New job', 'Crew Lead');
    await choose(page, 'Pay scale', /^\s*LEAD/);
    // Choosing a step replaces the typed amount with the rate of that step. The pattern is tied to
    // the start of the text, so a step such as "12 -" would not match.
    await choose(page, 'Pay scale step', /^\s*2 -/);
    await expect.poll(() => rate.inputValue()).toBe('$28.50');
    // Back on the old job, the typed salary returns in the frequency chosen before, and switching
    // to hourly gives $29.40 again. The step's rate must cover what the user typed without
    // destroying it.
    await choose(page, 'New job', 'Pastry Baker');
    await expect.poll(() => rate.inputValue()).toBe('$61,152.00');
    await choose(page, 'Frequency', 'Hourly');
    await expect.poll(() => rate.inputValue()).toBe('$29.40');
    // Chosen once more so that the request carries the step's rate of $28.50, which the employment
    // page has to show at the end.
    await choose(page, 'New job', 'Crew Lead');
    await choose(page, 'Pay scale', /^\s*LEAD/);
    await choose(page, 'Pay scale step', /^\s*2 -/);
    await expect.poll(() => rate.inputValue()).toBe('$28.50');

    const submit = page.locator('[data-automation=form-submit]');
    await system.letHappen({ path: '/api/v1/employees/410133/job-changes', status: 500 });
    // By key, because the app would ignore a second click on the same spot.
    await submit.press('Enter');
    await shown(page, 'The change was not saved.').waitFor();
    await system.endFaults();
    // Nothing is entered again between the two attempts, so this succeeds only if the form has
    // kept its values after the failure.
    await submit.click();
    await shown(page, 'Got it! Your request was submitted').waitFor();
    await page.locator('pla-pending-job-changes').getByText(/1/).waitFor();

    await approveAsAdministrator('Job change for Zoë Marchetti');
    // Leaves the employment page, which was loaded before the approval, so that opening it again
    // below shows the new state.
    await page.goBack();
    // The previous page's title has the same text until its transition ends.
    await expect.poll(() => page.locator('pla-pending-job-changes').count()).toBe(0);
    await shown(page, 'Employment information').click();
    await page.locator('pla-salary-detail').getByText('$28.50').first().waitFor();
    await page.locator('pla-employment-timeline').getByText('Crew Lead').click();
    await shown(page, 'Previously Pastry Baker').waitFor();
  });

  test('a large team has several pages, and the org chart can be browsed from the head of the company to its last member', async () => {
    const page = await system.signIn('ruth.abernathy');
    await open(page, 'team-members');
    const members = page.locator('pla-team-members-page pla-employee-list-item');
    // Counting starts at 0, so this scrolls to the 30th member. The 35th is there only after a
    // further page has been loaded.
    await members.nth(29).scrollIntoViewIfNeeded();
    await members.nth(34).waitFor();

    // The chart loads again by itself.
    await system.letHappen({ path: '/managers', status: 503, times: 1 });
    await open(page, 'org-chart');
    await shown(page, /Something went wrong/).waitFor();
    // Waits until the chart has stopped being busy and a focused cell contains the name. An empty
    // name fits any focused cell, which makes it a plain wait for the end of a movement.
    const focused = (name: string) =>
      page.locator('.stage:not([aria-busy=true]) .cell.focused', { hasText: name }).waitFor();
    const swipe = async (row: number, right: number, down: number) => {
      // Waits until no other page covers the chart.
      await page.locator('.stage').hover();
      // The stage is treated as three rows of equal height, numbered from 0. With a height of 600,
      // row 1 starts at 600 × 1.5 / 3 = 300, the middle. A sideways swipe is centred: for -360 it
      // runs from 180 right of the middle to 180 left of it.
      const { x, y, width, height } = (await page.locator('.stage').boundingBox())!;
      const [fromX, fromY] = [x + width / 2 - right / 2, y + (height * (row + 0.5)) / 3];
      await page.mouse.move(fromX, fromY);
      await page.mouse.down();
      // Several steps produce moves in between, so the chart sees a drag and not one jump.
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
    // The count doesn't wait, so each round ends with the chart at rest before it is read again.
    // The loop has no limit of its own: if the last member never gets the focus, the test's
    // timeout ends it.
    while (!(await last.count())) {
      await swipe(1, -360, 0);
      await focused('');
    }
    await focused('Yusuf Erdem');
    await last.click();
    await shown(page, 'yusuf.erdem@brackenvale.example').waitFor();
  });
});

describe('records and forms', () => {
  // Takes the last visible match, so that a form or page added later in the DOM wins over one
  // beneath it that has a button of the same name.
  const press = (page: Page, name: string | RegExp) =>
    page.getByRole('button', { name, exact: true }).filter({ visible: true }).last().click();
  const field = (page: Page, label: string) =>
    page.locator('pla-form-item', { hasText: label }).locator('input, textarea').filter({ visible: true }).first();
  // Held in memory, so the photo upload needs no file on disk.
  const picture = {
    name: 'me.gif',
    mimeType: 'image/gif',
    buffer: Buffer.from('R0lGODlhAQABAIAAAAUEBAAAACwAAAAAAQABAAACAkQBADs=', 'base64'),
  };

  // For forms that should be accepted, since it waits until the form is gone. Tests that expect a
  // refusal press the button themselves.
  async function submit(page: Page): Promise<void> {
    await press(page, 'Submit');
    await page.locator('ion-modal.tmb-form').waitFor({ state: 'detached' });
  }

  // The button that starts the removal has different names, but the alert confirms with "Remove"
  // in each case. The text counts as gone as soon as no visible element has it, even if a hidden
  // page still does.
  async function remove(page: Page, button: string | RegExp, text: string): Promise<void> {
    await press(page, button);
    await page.locator('ion-alert').getByRole('button', { name: 'Remove' }).click();
    await shown(page, text).waitFor({ state: 'hidden' });
  }

  test('an employee adds, changes and removes an emergency contact; if one is refused, the form keeps it', async () => {
    const page = await system.signIn('zoe.marchetti');
    await open(page, 'emergency-contacts/myself');
    await press(page, 'Add contact');
    await field(page, 'First name').fill('Ada');
    await field(page, 'Last name').fill('Moss');
    await choose(page, 'Relationship', 'Friend');
    const phone = page.locator('pla-phone-field input').first();
    await phone.fill('555');
    await press(page, 'Submit');
    await shown(page, 'Number must be 10 digits').waitFor();
    await phone.fill('(202) 555-0199');
    await system.letHappen({ path: 'emergency-contacts', method: 'POST', status: 500 });
    await press(page, 'Submit');
    await shown(page, 'The change was not saved.').waitFor();
    // The failed form must still hold the number, reduced to its ten digits: "(202) 555-0199" has
    // become "2025550199".
    expect(await phone.inputValue()).toBe('2025550199');
    await system.endFaults();
    // Set up before the form is sent, so that it applies to that request. The form must close all
    // the same and the contact must be in the list.
    await loseAnswer(page, /emergency-contacts$/);
    await submit(page);

    await shown(page, 'Ada Moss').click();
    await press(page, 'Edit');
    await field(page, 'Last name').fill('Lind');
    await submit(page);
    await page.getByRole('heading', { name: 'Ada Lind' }).waitFor();
    await remove(page, 'Delete', 'Ada Lind');
    // Looks at hidden elements too. Had the contact been stored twice, one "Ada Moss" would be
    // left after the other was renamed and deleted, and this wait would time out.
    await page.getByText('Ada Moss').first().waitFor({ state: 'detached' });
    await shown(page, 'Robin Marchetti').waitFor();
  });

  test('an employee changes personal information, an alternate number and how their name is said', async () => {
    const page = await system.signIn('zoe.marchetti');
    await open(page, 'personal/myself');
    await press(page, 'Add name pronunciation');
    await shown(page, 'ZOH-ee').click();
    await page.getByText('My own spelling').last().click();
    // Two hyphens in a row must be refused; the next spelling has one between syllables and can be
    // saved.
    await field(page, 'Phonetic spelling').fill('mar--KET-ee');
    await shown(page, 'Use only one hyphen or space').waitFor();
    await field(page, 'Phonetic spelling').fill('mar-KET-tee');
    await press(page, 'Save');
    await shown(page, 'ZOH-ee mar-KET-tee').waitFor();

    await press(page, 'Edit personal information');
    // Only the first edit asks for the password. The second one below opens its form directly.
    await reauthenticate(page, 'zoe.marchetti');
    await field(page, 'Alternate').fill('zoe@example.org');
    await submit(page);
    await shown(page, 'zoe@example.org').waitFor();
    await press(page, 'Edit personal information');
    await field(page, 'City').fill('Urbana');
    // Turns the immediate change into one with a date. It then has to wait as a pending change, so
    // the new city must not appear on the page yet, unlike the e-mail address above.
    await shown(page, 'Effective immediately').click();
    await field(page, 'Effective date').waitFor();
    await submit(page);
    await page.locator('pla-pending-record-changes button').waitFor();
    expect(await page.getByText('Urbana').count()).toBe(0);

    await press(page, 'View all (1): Alternate phone numbers');
    // By key, because the app would ignore a second click on the same spot.
    await page.getByRole('button', { name: 'Add phone number' }).press('Enter');
    await choose(page, 'Phone type', 'Fax');
    await field(page, 'Phone number').fill('2025550177');
    await loseAnswer(page, /alternate-phones/);
    await submit(page);
    // The button's name contains the number, so finding it proves that the new entry arrived and
    // is shown as formatted text.
    await press(page, 'Edit (202) 555-0177');
    await field(page, 'Phone number').fill('2025550178');
    await loseAnswer(page, /alternate-phones/);
    await submit(page);
    await remove(page, 'Remove (202) 555-0178', '(202) 555-0178');
  });

  test('an employee sees which licence expires, adds one and sends a change of another for approval', async () => {
    const page = await system.signIn('zoe.marchetti');
    await open(page, 'person/myself');
    await shown(page, '1 license expires soon').click();
    await press(page, 'Add license');
    await choose(page, 'License or Certification', 'Fire warden');
    await loseAnswer(page, /licenses/);
    await submit(page);
    await shown(page, 'Fire warden').click();
    // The first time without a change, which sends nothing.
    await press(page, 'Edit');
    await submit(page);
    await press(page, 'Edit');
    await field(page, 'License number').fill('FW-7');
    await loseAnswer(page, /licenses/);
    await submit(page);
    await shown(page, 'You submitted a license/certification update').waitFor();
    await open(page, 'pending-requests?employeeId=myself&jobCode=License');
    await shown(page, 'License of Zoë Marchetti').waitFor();
    // A change that was stored twice would give two rows here. The wait above makes sure that the
    // list has loaded before it is counted.
    expect(await page.locator('pla-inbox-row').count()).toBe(1);
    await page.goBack();
    await remove(page, 'Delete', 'Fire warden');
  });

  test('a manager edits a termination, uploads a document and sets a photo; an employee is sent home', async () => {
    const page = await system.signIn('priya.raman');
    await open(page, 'directory');
    await page.locator('pla-search-bar input').fill('colette');
    await shown(page, 'Oven Operator').click();

    await press(page, 'More');
    await press(page, 'Add document');
    // A real file in a new directory, because its modification time is moved a minute ahead after
    // it has been chosen. The upload must succeed nevertheless.
    const letter = join(mkdtempSync(join(tmpdir(), 'journey-')), 'letter.txt');
    writeFileSync(letter, 'Dear Priya,');
    await page.locator('pell-file-select input').setInputFiles(letter);
    await shown(page, 'letter.txt').waitFor();
    // Somebody saves it again before it is sent.
    utimesSync(letter, new Date(), new Date(Date.now() + 60_000));
    await choose(page, 'Document category', 'Contract');
    await field(page, 'Document title').fill('Letter of resignation');
    await submit(page);
    await shown(page, 'The document was uploaded').waitFor();

    await page.locator('pla-photo-upload input').setInputFiles(picture);
    await reauthenticate(page, 'priya.raman');
    await page.locator('pla-photo-upload .photo').waitFor();

    await shown(page, 'Termination information').click();
    await press(page, 'Edit: Termination information');
    await choose(page, 'Reason', 'Layoff');
    await submit(page);
    await shown(page, 'Involuntary').waitFor();

    const employee = await system.signIn('zoe.marchetti');
    await open(employee, 'termination-info/410119%7CBVF01');
    await shown(employee, /permission/i).waitFor();
    // The URL is read once, so the message about the permission has to be awaited first.
    expect(employee.url()).toContain('#/home');
  });

  test('the safety form can be completed from the consent to the thank-you page; tasks and opportunities open', async () => {
    const page = await system.signIn('jose.alvarez');
    await page.locator('.safety zuv-list-item').click();
    await press(page, 'I agree');
    await shown(page, 'I need help').click();
    await press(page, 'Next');
    await shown(page, 'Required').waitFor();
    // Unchecked again, so it doesn't count as an answer.
    const missing = page.getByText('Required', { exact: true }).filter({ visible: true });
    // The first click checks the option and the message goes, leaving 0. The second clears it and
    // the message returns, giving 1. A third click after the loop checks it again, so that the
    // form can go on.
    for (const count of [0, 1]) {
      await shown(page, 'Transport').click();
      await expect.poll(() => missing.count()).toBe(count);
    }
    await shown(page, 'Transport').click();
    await press(page, 'Next');
    await choose(page, 'Where can you work?', 'From home');
    await press(page, 'Submit');
    await shown(page, 'Please call your manager now.').waitFor();

    await open(page, 'life-events');
    await shown(page, 'Update your home address').click();
    await shown(page, 'so that your tax forms').click();
    await page.locator('ion-alert').getByRole('button').click();

    await open(page, 'opportunities');
    const rows = page.locator('pla-opportunities-list-page zuv-list-item');
    await rows.nth(29).scrollIntoViewIfNeeded();
    await rows.nth(30).waitFor();
    await shown(page, 'Mine').click();
    // The upper limit rules out the unfiltered list, which has more than 30 rows by now. The lower
    // one rules out a list that is empty for a moment while it loads.
    await expect.poll(() => rows.count()).toSatisfy((count: number) => count > 0 && count < 30);
  });
});
