/*
 * Drives the pay, direct deposit, retirement, pay modelling, benefits and giving pages in a
 * browser, as users whose data differ. The tests share one started system; each signs in its own
 * users, opens a route and works through the small helpers below. These helpers find elements by
 * visible text, role or label, and the waits in them keep one step from acting on what the step
 * before left on screen. Expected values are mostly fixed texts, but some are read from one page
 * and compared with another.
 */
import { dayInWords, paidPeriods, addMonths, today } from '@stand-ins/records';
import type { DirectDepositCompany } from '@tovira/pay/direct-deposit/direct-deposit-api';
import type { Page } from 'playwright-core';
import { describe, expect, test } from 'vitest';
import { giveCredentials, open, startSystem } from './system';

/**
 * Started once while the module loads, so it is ready before any test runs. Whatever a test
 * switches on here, such as a server fault, it must switch off again.
 */
const system = await startSystem();

const ACCOUNTS = 'pay/direct-deposits/employees/myself';
/**
 * Ionic keeps earlier pages in the DOM and marks them hidden. The last page that isn't hidden is
 * the one in front, so texts that also occur on a covered page don't count.
 */
const top = (page: Page) => page.locator('ion-router-outlet > .ion-page:not(.ion-page-hidden)').last();
/**
 * Filters by visibility before taking the first match; otherwise a hidden copy that comes earlier
 * in the DOM would be waited for until the timeout.
 */
const sees = (page: Page, text: string | RegExp) => page.getByText(text).locator('visible=true').first().waitFor();
/**
 * Takes the last match because dialogs usually come after the page they cover. `exact` applies to
 * strings only; a regular expression may match part of the name.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true }).last();
const press = (page: Page, name: string | RegExp) => button(page, name).click();
const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true }).click();
/**
 * The label matches as a substring in any case. If two items match, `fill` and `choose` fail
 * instead of picking one.
 */
const field = (page: Page, label: string) =>
  page.locator('pla-form-item', { has: page.locator('zuv-label', { hasText: label }) });
const fill = (page: Page, label: string, value: string) => field(page, label).locator('input').fill(value);
/**
 * Also resolves at once if no form is open, so it belongs after a step that submits or closes one.
 */
const formClosed = (page: Page) => page.locator('pla-form').waitFor({ state: 'detached' });
/**
 * Works on amounts with two decimals: "$1,234.50" becomes 123450. A minus sign is dropped, and a
 * text without digits gives 0.
 */
const inCents = (text: string) => Number(text.replace(/\D/g, ''));

async function choose(page: Page, label: string, option: string) {
  await field(page, label).locator('pla-select').click();
  await page.getByRole('radio', { name: option }).click();
  // Until the options are gone, the next choice could find a radio of this list.
  await page.getByRole('radio', { name: option }).waitFor({ state: 'detached' });
}

/**
 * Expects the confirming button to have the same name as the menu option. Pass `confirm: false`
 * for options that act at once, or the click waits in vain for an alert.
 */
async function fromMenu(page: Page, option: string, { confirm = true } = {}) {
  await press(page, 'More');
  const menu = page.locator('ion-popover, ion-action-sheet');
  await menu.getByText(option).click();
  await menu.waitFor({ state: 'detached' });
  if (confirm) await page.locator('ion-alert').getByRole('button', { name: option }).click();
}

describe('statements', () => {
  test('from the hub to a statement that adds up, its PDF, and back through the years', async () => {
    const page = await system.signIn('zoe.marchetti');
    await open(page, 'pay');
    // The date is computed from today, so the test doesn't depend on the day it runs.
    await sees(page, `Paid on ${dayInWords(paidPeriods(addMonths(today(), -2))[0].payDay)}`);
    await page.locator('[data-automation=next-pay-date]').waitFor();
    // Kept from the hub to compare with the sums on the statement itself.
    const netPay = inCents(await page.locator('pla-pay-summary pla-figure strong').innerText());

    await page.getByRole('button', { name: /hours/ }).first().click();
    await tab(page, 'Details');
    const sumOf = async (kind: string) => {
      const amounts = page.locator(`#statement-panel1 [data-automation^=pay-${kind}-item-] .amount`);
      // `allInnerTexts` doesn't wait. Without this line, a panel that is still loading would give
      // an empty list and the sum 0.
      await amounts.first().waitFor();
      // Adds whole cents, so no rounding error creeps in: "$1,200.00" and "$50.25" give 120000 +
      // 5025 = 125025.
      return (await amounts.allInnerTexts()).reduce((sum, text) => sum + inCents(text), 0);
    };
    // As `inCents` drops signs, taxes and deductions are subtracted here, whether or not the page
    // shows them with a minus.
    expect((await sumOf('earning')) - (await sumOf('tax')) - (await sumOf('deduction'))).toBe(netPay);
    await tab(page, 'Time off');
    await sees(page, 'Vacation');
    // The viewer must not have transferred the stored buffer.
    for (let times = 0; times < 2; times++) {
      await press(page, 'View pay statement as PDF');
      await page.locator('pla-pdf-viewer canvas').first().waitFor();
      await press(page, 'Close');
      // Otherwise the canvas of the closing viewer could pass for that of the second round.
      await page.locator('pla-pdf-viewer').waitFor({ state: 'detached' });
    }

    await open(page, 'pay/statements');
    const rows = page.locator('pla-pay-statements-list zuv-list-item');
    // Scrolls to the 20th, 40th and 60th row in turn. Each call waits for its row to exist, so the
    // list has to load further rows as the user scrolls.
    for (const count of [20, 40, 60]) await rows.nth(count - 1).scrollIntoViewIfNeeded();
    await rows
      .filter({ hasText: /pay insight/ })
      .first()
      .click();
    await press(page, 'View');
    await page.locator('.insight-message').first().waitFor();
  });

  test('on the phone a PDF is shared under its date', async () => {
    const { phone, content } = await system.signInOnPhone('lukasz.wisniewski');
    await open(content, 'pay');
    await content.getByRole('button', { name: /hours/ }).first().click();
    await content.getByRole('button', { name: 'View pay statement as PDF' }).click();
    // By key, because the app would ignore a second click on the same spot.
    await content.getByRole('button', { name: 'Share' }).press('Enter');
    // The share sheet is looked up on the phone, not in the app's content. The file name must have
    // a four-digit group, such as the year, right before "-Pay statement.pdf".
    await sees(phone, /\d{4}-Pay statement\.pdf/);
  });

  test('two companies, none at all, and a failing server', async () => {
    const owen = await system.signIn('owen.castellanos');
    await open(owen, 'pay');
    await owen.locator('pla-pay-summary').getByText('Bracken Vale Markets').waitFor();

    const nia = await system.signIn('nia.lindqvist');
    // Set after signing in and before opening the hub, so that the hub's own request meets the
    // error.
    await system.letHappen({ path: '/api/v1/pay', status: 403 });
    await open(nia, 'pay');
    await sees(nia, 'Your pay statements didn’t load.');
    // Has to come before the retry, which would otherwise run into the same fault. Only a
    // successful answer can show that there is no pay history, as opposed to a failure to load it.
    await system.endFaults();
    await press(nia, 'Try again');
    await sees(nia, 'You have no pay history yet');
    await sees(nia, 'You have no direct deposit accounts');
  });
});

describe('direct deposit', () => {
  // Each row has a user, the bank numbers that user's form asks for, and the complaint about the
  // first of them. The order of the keys matters, because only the first field gets a wrong value.
  test.each([
    ['jose.alvarez', { 'Routing number': '990000013' }, 'Invalid routing number.'],
    ['mathis.tremblay', { 'Branch number': '30512', 'Institution number': '899' }, 'Invalid branch number.'],
  ])('%s adds, changes, inactivates, activates and deletes an account', async (user, bankNumbers, complaint) => {
    const page = await system.signIn(user);
    await open(page, ACCOUNTS);
    await press(page, 'Add account');
    await fill(page, 'Account nickname', 'College');
    await fill(page, 'Bank name', 'Harbour Bank');
    await choose(page, 'Account type', 'Savings');
    await fill(page, Object.keys(bankNumbers)[0], '12');
    await fill(page, 'Account number', '555006789');
    await choose(page, 'Deposit type', 'Percent');
    // Just above what the other accounts leave free: 90.01 is refused here, while 90 is accepted
    // below.
    await fill(page, 'Percent', '90.01');
    await press(page, 'Submit');
    await sees(page, complaint);
    await sees(page, 'Sum of accounts cannot exceed 100%.');

    for (const [label, value] of Object.entries(bankNumbers)) await fill(page, label, value);
    await fill(page, 'Percent', '90');
    // The second click must not create a second account. The count below checks this, and it is
    // taken after the form has closed because `count` doesn't wait.
    await button(page, 'Submit').dblclick();
    await sees(page, 'You created an account - College');
    await formClosed(page);
    expect(await top(page).getByText('College').count()).toBe(1);

    await press(page, /College/);
    await top(page).locator('[data-automation=edit-amount]').click();
    await choose(page, 'Deposit type', 'Amount');
    await fill(page, 'Amount', '75');
    await press(page, 'Submit');
    await formClosed(page);
    await top(page).getByText('$75.00').waitFor();

    await top(page).locator('[data-automation=edit-details]').click();
    await fill(page, 'Bank name', 'Quay Bank');
    // The stored number isn't filled in for editing. Submitting the field empty must keep it,
    // which the ending ***6789 of 555006789 shows afterwards.
    expect(await field(page, 'Account number').locator('input').inputValue()).toBe('');
    await press(page, 'Submit');
    await formClosed(page);
    await sees(page, 'Quay Bank');
    await sees(page, '***6789');

    await fromMenu(page, 'Inactivate account');
    await sees(page, 'You inactivated an account: College');
    await fromMenu(page, 'Activate account', { confirm: false });
    await sees(page, 'You activated an account: College');
    await fromMenu(page, 'Delete account');
    // Deleting leads back to the list. The nickname may still be there for a moment, hence the
    // wait for it to disappear.
    await page.waitForURL(/myself$/);
    await top(page).getByText('College').waitFor({ state: 'detached' });
  });

  test('on the phone, the full account number is visible after signing in again', async () => {
    const { phone, content } = await system.signInOnPhone('lukasz.wisniewski');
    await open(content, `${ACCOUNTS}/companies/AHR01/sequence/1`);
    await content.getByRole('button', { name: 'Show account number' }).click();
    await content.getByRole('button', { name: 'Continue' }).click();
    // The sign-in page opens in a frame of the phone, outside the app's content.
    await giveCredentials(phone.frameLocator('iframe[name=browser]'), system.user('lukasz.wisniewski'));
    // Nine digits starting with 7 and nothing else but white space, so a masked number doesn't
    // match.
    await content.getByText(/^\s*7\d{8}\s*$/).waitFor();
  });

  test('a change that needs approval shows as pending and changes nothing yet', async () => {
    const page = await system.signIn('idris.kamara');
    await open(page, ACCOUNTS);
    await press(page, /Rainy day fund/);
    await fromMenu(page, 'Delete account');
    // The deletion only becomes a pending item on the account's page, whereas the account in the
    // test above disappears.
    await top(page).locator('pla-pending-items-list-item button').click();
    await sees(page, 'Delete direct deposit account');
  });

  test('two changes of one account, approved one after the other, both hold', async () => {
    const page = await system.signIn('idris.kamara');
    await open(page, ACCOUNTS);
    await press(page, /Everyday/);
    // The approver gets no request for a form that was submitted without a change.
    for (const form of ['edit-details', 'edit-amount']) {
      await top(page).locator(`[data-automation=${form}]`).click();
      await press(page, 'Submit');
      await formClosed(page);
    }
    // Two separate submissions, so that the approver gets two requests for the same account.
    for (const [label, value] of [
      ['Account number', '555006789'],
      ['Account nickname', 'Household'],
    ]) {
      await top(page).locator('[data-automation=edit-details]').click();
      await fill(page, label, value);
      await press(page, 'Submit');
      await formClosed(page);
      await top(page).locator('pla-pending-items-list-item').waitFor();
    }

    const manager = await system.signIn('gwen.thackeray');
    await open(manager, 'inbox');
    // This text doesn't match requests to delete an account, such as the one the previous test
    // submits.
    const requests = top(manager).getByText('Change direct deposit account');
    // `left` is the number of requests that remain after each approval. Had the unchanged forms
    // above produced a request as well, at least 2 would remain after the first approval instead
    // of 1.
    for (const left of [1, 0]) {
      await requests.last().click();
      await press(manager, 'Approve');
      await manager.locator('ion-alert').getByRole('button').last().click();
      await expect.poll(() => requests.count()).toBe(left);
    }

    // Listening starts before the page opens, and the promise is awaited later; otherwise the
    // response could arrive unnoticed.
    const stored = page.waitForResponse(/direct-deposits$/);
    await open(page, ACCOUNTS);
    const [{ directDeposits }] = (await (await stored).json()) as DirectDepositCompany[];
    // Approving one request must not bring back the old value of the field that the other one
    // changed. The response is checked because it has the full account number.
    expect(directDeposits[0]).toMatchObject({ description: 'Household', accountNumber: '555006789' });
  });
});

describe('retirement and third-party pay', () => {
  test('a contribution and its goal are changed', async () => {
    const page = await system.signIn('zoe.marchetti');
    await open(page, 'retirement-plans');
    await press(page, /^401\(k\)/);
    await press(page, 'Edit');
    await press(page, 'More about how your contribution is calculated');
    await sees(page, 'You receive a paycheck every two weeks.');
    await press(page, 'OK');
    await page.locator('ion-alert').waitFor({ state: 'detached' });
    await fill(page, 'Contribution amount per pay', '5.25');
    // With a goal of 0, the confirmation names the federal limit as the point where contributions
    // stop.
    await fill(page, 'My contribution goal', '0');
    await press(page, 'Submit');
    await sees(page, /until they reach the federal limit/);
    // Exact names are case-sensitive, so this isn't the "OK" of the explanation above.
    await press(page, 'Ok');
    await sees(page, '5.25% per paycheck');
  });

  test('third-party pay has a history, a year’s summary and PDFs', async () => {
    const page = await system.signIn('zoe.marchetti');
    await open(page, 'pay');
    await press(page, 'View all third-party pay statements');
    await tab(page, 'Year summary');
    await top(page).getByText('Net pay').waitFor();
    await tab(page, 'Statements');
    await page.locator('[data-automation=pay-statement-1-0]').click();
    await press(page, 'Show employer deductions');
    await sees(page, 'Share purchase match');
    await press(page, 'View pay statement as PDF');
    await page.locator('pla-pdf-viewer canvas').first().waitFor();
  });
});

describe('model my pay', () => {
  // Several questions offer the same replies, so the reply is looked up within its question.
  const answer = (page: Page, question: string, reply: string) =>
    page.locator('pla-model-my-pay-question', { hasText: question }).getByText(reply, { exact: true }).click();

  // Unlike `choose`, this takes the last field with the label, so the label may occur more than
  // once on the page.
  async function select(page: Page, label: string, option: string) {
    await field(page, label).last().locator('pla-select').click();
    await page.getByRole('radio', { name: option }).click();
    await page.getByRole('radio', { name: option }).waitFor({ state: 'detached' });
  }

  // An earlier result that is still on screen would satisfy this wait, so consecutive calls in a
  // test should expect different amounts.
  async function calculates(page: Page, change: string | RegExp) {
    await press(page, 'Calculate');
    await page.locator('pla-model-my-pay-amount-change', { hasText: change }).waitFor();
  }

  test('the result follows the new W-4, the new state form and a local tax', async () => {
    const page = await system.signIn('jose.alvarez');
    await open(page, 'model-my-pay');
    // With nothing changed, the model must arrive at the actual pay.
    await calculates(page, '+ $0.00');

    await page.locator('pla-model-my-pay-federal-taxes').getByRole('button', { name: 'Try new form' }).click();
    await sees(page, 'New W-4 form');
    // Pressed directly instead of through `calculates`, because the incomplete form must give an
    // error and no result.
    await press(page, 'Calculate');
    await sees(page, 'There are one or more errors');
    await answer(page, 'subject to federal', 'Yes');
    await select(page, 'Federal filing status', 'Single');
    await answer(page, 'more than one job', 'No');
    await fill(page, 'Additional withholding', '25');
    // The other answers don't move the result, so the additional 25 comes off the pay in full.
    await calculates(page, '- $25.00');
    await press(page, 'View full instructions');
    await page.locator('pla-pdf-viewer canvas').first().waitFor();
    await page.locator('pla-model-my-pay-pdf-viewer ion-button').click();
    await press(page, 'Go back to my current elections');
    await sees(page, 'There is a new W-4 form.');
    // Going back must discard the answers to the new form, including the 25.
    await calculates(page, '+ $0.00');

    // Not limited to the federal section this time: `button` takes the last one on the page. The
    // result is 10 less, not 35, so the discarded 25 stays out of it.
    await press(page, 'Try new form');
    await fill(page, 'Additional withholding', '10');
    await calculates(page, '- $10.00');

    await press(page, 'Add Local Tax');
    await page.locator('pla-search-modal input').fill('millrace');
    // The search has to narrow the list to one item, as a click on several matches fails.
    await page.locator('pla-search-modal zuv-list-item').click();
    await select(page, 'County tax', 'Frederick County');
    await press(page, 'Save');
    await formClosed(page);
    // The amount isn't checked here, only that the county's tax appears in the result and its
    // details.
    await press(page, 'Calculate');
    await page.locator('pla-model-my-pay-results', { hasText: 'Frederick County' }).waitFor();
    await press(page, 'View details');
    expect(await page.locator('pla-model-my-pay-pay-details').innerText()).toContain('Frederick County');
  });

  test('the employee of two companies models each of them', async () => {
    const page = await system.signIn('owen.castellanos');
    await open(page, 'model-my-pay');
    await sees(page, 'Medical');
    await page.locator('pla-company-selector button').click();
    // The radio that isn't checked is the other company, whichever order they are listed in.
    await page.locator('ion-action-sheet').getByRole('radio', { checked: false }).click();
    // Medical belongs to the first company only. Once it is gone, the calculation and the list
    // below are about the second.
    await page.locator('summary', { hasText: 'Medical' }).waitFor({ state: 'detached' });
    await calculates(page, '+ $0.00');
    // The whole list is compared, so any further deduction fails the test.
    expect(await page.locator('pla-model-my-pay-deductions-form summary').allInnerTexts()).toEqual([
      expect.stringContaining('401(k)'),
    ]);
  });

  // One user is told about the country, the other that a first regular pay has to come before
  // there is anything to model.
  test.each([
    ['camille.roy', /United States|U\.?S/],
    ['nia.lindqvist', /After your first regular pay/],
  ])('%s is told why there is nothing to model', async (user, reason) => {
    const page = await system.signIn(user);
    await open(page, 'model-my-pay');
    expect(await top(page).locator('pla-model-my-pay-detail pla-list-placeholder').innerText()).toMatch(reason);
  });
});

describe('benefits and giving', () => {
  test('the employee of two companies finds the benefits of each', async () => {
    const page = await system.signIn('owen.castellanos');
    await open(page, 'benefits');
    await sees(page, 'Update my benefits');
    await top(page).getByText('Evergreen Health Plus').click();
    await sees(page, 'Employee and family');
    await page.goBack();
    await page.locator('pla-company-selector button').click();
    await page.locator('ion-action-sheet').getByRole('radio').last().click();
    // The texts below are read without waiting, so the first company's benefits must be gone by
    // then.
    await page.locator('pla-benefits-list').getByText('Evergreen Health Plus').waitFor({ state: 'detached' });
    expect(await page.locator('pla-benefits-list-item').allInnerTexts()).toEqual([expect.stringContaining('401(k)')]);
  });

  test('a donation is made, changed and stopped', async () => {
    const page = await system.signIn('owen.castellanos');
    // Finds the notice by its text, so one left from an earlier step can't be taken for it, then
    // makes sure the form has closed too.
    const closeNotice = async (text: string) => {
      await page.locator('ion-toast', { hasText: text }).getByRole('button').click();
      await formClosed(page);
    };
    await open(page, 'giving');
    await page.getByRole('button', { name: /Community food bank/ }).click();
    await page.locator('zuv-chip', { hasText: 'Other' }).click();
    // Empty, zero and above the limit. The form stays open after each refusal, so the next amount
    // goes into the same field.
    for (const [amount, message] of [
      ['', 'Donation amount is required.'],
      ['0', 'must be greater than 0'],
      ['20000', 'cannot be greater than $10,000.00'],
    ]) {
      await page.locator('pla-currency-input input').fill(amount);
      await press(page, 'Authorize donation');
      await sees(page, message);
    }
    await page.locator('pla-currency-input input').fill('17.5');

    // The second company doesn't offer the first one's earliest pay date.
    await field(page, 'Company').locator('pla-select').click();
    await page.getByRole('radio').last().click();
    // Changing the company clears the date with some delay. A date chosen before that could be
    // lost again.
    await expect.poll(() => field(page, 'Donation date').locator('textarea').inputValue()).toBe('');
    // Otherwise the first radio below could still be a company instead of a date.
    await page.getByRole('radio').first().waitFor({ state: 'detached' });
    await field(page, 'Donation date').locator('pla-select').click();
    await page.getByRole('radio').first().click();
    await page.getByText('Donate this amount from each regular pay').click();
    await press(page, 'Authorize donation');
    await closeNotice('Thank you for making a difference!');
    await sees(page, '$14,337.50');

    await tab(page, 'My donations');
    await page.locator('pla-donations-list').getByText('Community food bank').first().click();
    await sees(page, 'Recurring donation');
    await press(page, 'Edit: Scheduled');
    // This preset is the $25.00 by which the donation is found in the list below.
    await page.locator('[data-automation=preset-amount-2]').click();
    await press(page, 'Authorize');
    await closeNotice('Donation details updated');
    await page.locator('pla-scheduled-donations').getByText('$25.00').first().click();
    await press(page, 'Stop donation');
    // The page's own button has the same name, so this one is looked up in the alert.
    await page.locator('ion-alert').getByRole('button', { name: 'Stop donation' }).click();
    await closeNotice('Donation has been stopped');
    // Shows as well that the change above replaced the donation: a second one beside it would
    // still be scheduled.
    await sees(page, 'No scheduled donations');
  });
});
