/*
 * Runs the direct deposit pages in a browser against a scripted server and checks what users see
 * and what is sent. Tests open a route, replace single server answers with `app.server.on`, act
 * through the page or the store, and then read toasts, recorded actions and recorded requests. As
 * an answer can be replaced while a page is open, a test can let the stored account change behind
 * an open form. Two tests mount a form component in a small host instead. Outcomes arrive
 * asynchronously, so they are polled for.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ReactiveFormsModule, UntypedFormGroup } from '@angular/forms';
import { isOutcomeOf } from '@frame/contracts';
import { AuthManagementService } from '@session/auth/auth-management.service';
import { INBOX_PENDING_PATH, WorkflowJobCode, type PendingRequest } from '@tovira/core/workflow';
import { ME, openPage, refusal } from '@tovira/testing';
import { expect, test, vi } from 'vitest';
import * as area from '../pay.area';
import {
  DirectDepositAccountType,
  DirectDepositAllocationType,
  DirectDepositPath,
  type DirectDeposit,
} from './direct-deposit-api';
import {
  AddDirectDeposit,
  DeleteDirectDeposit,
  DirectDepositChangeFail,
  DirectDepositChangeSuccess,
  InactivateDirectDeposit,
} from './direct-deposit.actions';
import { DirectDepositEditAmountFormComponent } from './forms/edit-amount-form.component';
import { DirectDepositEditDetailsFormComponent } from './forms/edit-details-form.component';

/**
 * Tests of a single account append `/companies/C1/sequence/1` to this route, which must match the
 * key of `account`.
 */
const LIST = 'pay/direct-deposits/employees/myself';
/**
 * This account takes the remaining pay. Its numbers satisfy the rules for the USA (9 routing
 * digits, 4 to 17 account digits), and its masked number is `***6789`.
 */
const account: DirectDeposit = {
  companyId: 'C1',
  sequence: 1,
  active: true,
  inPrenote: false,
  countryCode: 'USA',
  description: 'Everyday',
  bankName: 'Millrace',
  accountType: DirectDepositAccountType.Checking,
  routingNumber: '990000013',
  accountNumber: '123456789',
  allocation: { type: DirectDepositAllocationType.AvailableAmount, value: 0 },
};
/**
 * An addition has no `sequence`; the company and the entered details are all that is known of the
 * account.
 */
const newAccount = {
  companyId: 'C1',
  description: 'College',
  bankName: 'Harbour',
  accountType: DirectDepositAccountType.Savings,
  routingNumber: '990000013',
  accountNumber: '111111111',
  allocation: { type: DirectDepositAllocationType.Percent, value: 5 },
};
/**
 * Shares name, bank and number with `account`; the sequence tells the two apart, and 7 percent
 * leaves a rest for the other.
 */
const savings = { ...account, sequence: 2, allocation: { type: DirectDepositAllocationType.Percent, value: 7 } };

/**
 * Pass `performHighRiskTask` to take control of the high-risk check; without it, no provider is
 * overridden.
 */
const open = (route: string, directDeposits: DirectDeposit[], performHighRiskTask?: (task: () => void) => void) =>
  openPage(route, {
    area,
    flags: ['CORE_MYSELF_PAY_DIRECT_DEPOSIT_VIEW'],
    providers: performHighRiskTask ? [{ provide: AuthManagementService, useValue: { performHighRiskTask } }] : [],
    server: server => {
      server.on('GET', DirectDepositPath.all, [{ id: 'C1', name: 'Bracken', country: 'USA', directDeposits }]);
      server.on('GET', DirectDepositPath.accountTypes, []);
    },
  });

// The texts depend on who takes the rest: a lone `AvailableAmount` account gets everything, beside
// 7 percent it gets what remains, and with only the 7 percent account nobody takes the rest, so a
// check is announced.
test.each([
  ['one account', [account], /Entire amount/],
  ['two accounts', [account, savings], /7\.00%.*Remaining amount/],
  ['no account for the rest', [savings], /excess funds will be distributed in a check/],
  ['no account', [], /No accounts set up/],
])('the list with %s', async (_, accounts, text) => {
  const app = await open(LIST, accounts);
  await app.shows(text);
  // The markup is searched, not just the visible text, so a full number in an attribute would fail
  // as well.
  expect(app.page.innerHTML).not.toContain('123456789');
});

test('on the pay page, a company with only an inactive account has no active ones', async () => {
  const company = { id: 'C1', name: 'Bracken', country: 'USA', directDeposits: [account] };
  // Only C2 can cause the expected text, since C1 has an active account.
  const inactive = { ...account, companyId: 'C2', active: false };
  const app = await openPage('pay', {
    area,
    flags: ['CORE_MYSELF_PAY_DIRECT_DEPOSIT_VIEW'],
    server: server =>
      server.on('GET', DirectDepositPath.all, [company, { ...company, id: 'C2', directDeposits: [inactive] }]),
  });
  await app.shows('no active accounts for this company');
});

test('the whole number shows only once the high-risk check is passed', async () => {
  // The mock records the task without running it, which leaves the check open until the test calls
  // the task itself.
  const check = vi.fn<(task: () => void) => void>();
  const app = await open(`${LIST}/companies/C1/sequence/1`, [account], check);
  const eye = await app.find('pla-direct-deposit-detail zuv-button');
  // The click needs the inner button, which is rendered later, either in the shadow root or
  // directly in the element.
  await vi.waitFor(() => expect(eye.shadowRoot?.querySelector('button') ?? eye.querySelector('button')).toBeTruthy());
  eye.click();
  await vi.waitFor(() => expect(check).toHaveBeenCalled());
  expect(app.text()).toContain('***6789');
  // Running the recorded task stands for a passed check.
  check.mock.calls[0][0]();
  await app.shows('123456789');
  // Hiding must work without a second check: the mock would not run another task, and the number
  // would stay visible.
  eye.click();
  await app.shows('***6789');
});

test.each([
  // After a failure, the app also loads the accounts to see whether the change was made.
  ['its refusal is told', refusal(500), 'Everyday: Your change wasn’t saved. Please try again.', 2],
  // The server may have accepted it: a second request would create the account twice.
  ['without an answer the accounts are loaded anew', refusal(0), expect.stringContaining('couldn’t confirm'), 3],
])('a change that fails is not repeated, and the number is not logged; %s', async (_, failure, notice, loads) => {
  const app = await open(LIST, [account]);
  await app.shows('Everyday');
  app.server.on('POST', DirectDepositPath.inactivate, failure);
  app.store.dispatch(InactivateDirectDeposit(account));
  await vi.waitFor(() => expect(app.toasts).toEqual([notice]));
  // The first load comes from entering the list. So 2 means one further load after the refusal,
  // and 3 means two further loads after the missing answer.
  await vi.waitFor(() => expect(app.server.requests('GET', DirectDepositPath.all)).toHaveLength(loads));
  expect(app.server.requests('POST', DirectDepositPath.inactivate)).toHaveLength(1);
  // The dispatched action carries the whole account, number included, so this fails if the payload
  // reaches the log.
  expect(JSON.stringify(app.logger)).not.toContain(account.accountNumber);
});

test('on a slow server, the changes of two accounts are both sent, and each has its own outcome', async () => {
  const app = await open(LIST, [account, savings]);
  await app.shows('Everyday');
  const answers: ((reply: unknown) => void)[] = [];
  // Each request stays open until the test calls its `resolve`, which imitates the slow server.
  app.server.on('POST', DirectDepositPath.inactivate, () => new Promise(resolve => answers.push(resolve)));
  const writes = [account, savings].map(one => InactivateDirectDeposit(one));
  for (const write of writes) app.store.dispatch(write);
  for (const reply of [refusal(409), { workflowStatus: 'applied', result: [] }]) {
    // Exactly one request may be open at a time. If both changes were sent at once, there would be
    // two entries here; the second request may come only after the first is answered.
    await vi.waitFor(() => expect(answers).toHaveLength(1));
    answers.pop()!(reply);
  }
  // Both writes have the same action type, so the outcome has to be matched to its write, not
  // found by type.
  const outcomeOf = (write: (typeof writes)[0]) => app.actions.find(action => isOutcomeOf(write, action))?.type;
  // The order follows the replies: the 409 belongs to the first account and the applied change to
  // the second. A refusal must not drop or fail the change queued behind it.
  await vi.waitFor(() =>
    expect(writes.map(outcomeOf)).toEqual([DirectDepositChangeFail.type, DirectDepositChangeSuccess.type]),
  );
});

test.each([
  ['addition', AddDirectDeposit(newAccount), DirectDepositPath.add, [account, { ...account, ...newAccount }]],
  ['deletion', DeleteDirectDeposit(account), DirectDepositPath.delete, []],
])('an %s whose response was lost is a success if the server has made it', async (_, change, path, directDeposits) => {
  const app = await open(LIST, [account]);
  await app.shows('Everyday');
  // The handler first changes what the next load returns and only then answers with 504: the
  // change is made, but its response is lost. After the deletion the list is empty, so the account
  // is no longer found.
  app.server.on('POST', path, () => {
    app.server.on('GET', DirectDepositPath.all, [{ id: 'C1', name: 'Bracken', country: 'USA', directDeposits }]);
    return refusal(504);
  });
  app.store.dispatch(change);
  // Waits for an outcome of either kind, so that a failure shows up below as a wrong type instead
  // of a timeout.
  await vi.waitFor(() => expect(app.actions.find(action => isOutcomeOf(change, action))).toBeTruthy());
  expect(app.actions.find(action => isOutcomeOf(change, action))?.type).toBe(DirectDepositChangeSuccess.type);
});

test('the second of two accounts is sent, although the response to the first one was lost', async () => {
  const app = await open(LIST, [account]);
  await app.shows('Everyday');
  // Here the accounts stay the same after an addition; only this list of requests waiting for
  // approval tells that the server took it.
  const waiting: PendingRequest[] = [];
  app.server.on('GET', INBOX_PENDING_PATH, () => waiting);
  app.server.on('POST', DirectDepositPath.add, () => {
    // The link differs for each request ('0', then '1'), so the two can be told apart although job
    // code and employee are the same.
    const request = { _links: { self: { href: String(waiting.length) } }, byEmployeeId: ME.eeid };
    waiting.push({ ...request, jobCode: WorkflowJobCode.DirectDeposit });
    return refusal(504);
  });
  // Only the account number differs. The first addition's waiting request must not be taken as
  // proof that this one was made too.
  const second = { ...newAccount, accountNumber: '222222222' };
  for (const one of [newAccount, second]) app.store.dispatch(AddDirectDeposit(one));
  // One toast per addition means that both are finished before the requests are counted.
  await vi.waitFor(() => expect(app.toasts).toHaveLength(2));
  const sent = app.server.requests<{ data: DirectDeposit }>('POST', DirectDepositPath.add);
  // Compares the full list, so a repeated or a swapped request fails too.
  expect(sent.map(({ body }) => body.data.accountNumber)).toEqual(['111111111', '222222222']);
});

test('an account whose stored routing number breaks the rules can be renamed', async () => {
  // Eight digits, where the rule for the USA asks for nine. The user changes only the nickname, so
  // the untouched number must not block the form.
  const app = await open(`${LIST}/companies/C1/sequence/1`, [{ ...account, routingNumber: '99000013' }]);
  app.server.on('POST', DirectDepositPath.details, { workflowStatus: 'applied', result: [] });
  await app.find('[data-automation="edit-details"]').then(button => button.click());
  await app.fill('[formControlName="description"]', 'Holidays');
  (await app.find('pla-direct-deposit-edit-account-details-page form')).dispatchEvent(new Event('submit'));
  await vi.waitFor(() => expect(app.server.requests('POST', DirectDepositPath.details)).toHaveLength(1));
});

test('numbers that were pasted with blanks and dashes are accepted, and sent without', async () => {
  const app = await open(`${LIST}/companies/C1/sequence/1`, [account]);
  app.server.on('POST', DirectDepositPath.details, { workflowStatus: 'applied', result: [] });
  await app.find('[data-automation="edit-details"]').then(button => button.click());
  // The third item of the form is the routing number; `990-000-021 ` has to arrive as 990000021.
  await app.fill('[nestedForm] > pla-form-item:nth-of-type(3)', '990-000-021 ');
  // Contains an en dash and a blank, not a plain hyphen, and has to arrive as 1234567890.
  await app.fill('[formControlName="accountNumber"]', '1234–5678 90');
  (await app.find('pla-direct-deposit-edit-account-details-page form')).dispatchEvent(new Event('submit'));
  const sent = () => app.server.requests('POST', DirectDepositPath.details).map(({ body }) => JSON.stringify(body));
  // The pattern also relies on the routing number coming before the account number in the body.
  await vi.waitFor(() => expect(sent()).toEqual([expect.stringMatching(/"990000021".*"1234567890"/)]));
});

test('a corrected account number goes with its bank, and replaces a newer bank only once the user has seen that', async () => {
  // The blanks around the bank name test trimming: the request further down must contain
  // `Millrace` without them.
  const app = await open(`${LIST}/companies/C1/sequence/1`, [{ ...account, bankName: ' Millrace ' }]);
  app.server.on('POST', DirectDepositPath.details, { workflowStatus: 'applied', result: [] });
  await app.find('[data-automation="edit-details"]').then(button => button.click());
  await app.fill('[formControlName="accountNumber"]', '123456780');
  const directDeposits = [{ ...account, bankName: 'Harbour', routingNumber: '990000026', accountNumber: '555006789' }];
  // From here on the server has another bank and number, while the form still holds what it opened
  // with.
  app.server.on('GET', DirectDepositPath.all, [{ id: 'C1', name: 'Bracken', country: 'USA', directDeposits }]);
  const form = await app.find('pla-direct-deposit-edit-account-details-page form');
  form.dispatchEvent(new Event('submit'));
  await app.shows('It’s now: Harbour, 990000026, ***6789');
  // The first submit only reveals the newer bank; nothing may have been sent yet.
  expect(app.server.requests('POST', DirectDepositPath.details)).toEqual([]);
  // Submitting again, now that the newer values are on screen, counts as consent to replace them.
  form.dispatchEvent(new Event('submit'));
  // Only the account number was corrected, yet the bank fields go along. Sent alone, 123456780
  // would be combined with the routing number 990000026 of Harbour.
  const { bankName, accountType, routingNumber } = account;
  await expect
    .poll(() => app.server.requests<{ data: object }>('POST', DirectDepositPath.details).map(({ body }) => body.data))
    .toEqual([{ bankName, accountType, routingNumber, accountNumber: '123456780' }]);
});

// In the second case the user types the very number with which the form opened. It still counts as
// entered, unlike an empty field, and so it replaces 555006789.
test.each([
  ['left empty keeps the number that was corrected meanwhile', '', '555006789'],
  ['filled in replaces the number that was corrected meanwhile', '123456789', '123456789'],
])('an account number that is %s', async (_, entered, accountNumber) => {
  const app = await open(`${LIST}/companies/C1/sequence/1`, [account]);
  app.server.on('POST', DirectDepositPath.details, { workflowStatus: 'applied', result: [] });
  await app.find('[data-automation="edit-details"]').then(button => button.click());
  await app.fill('[formControlName="bankName"]', 'Millrace Bank');
  await app.fill('[formControlName="accountNumber"]', entered);
  const directDeposits = [{ ...account, accountNumber: '555006789' }];
  // The number changes on the server after the form was filled in, so the first submit reveals it
  // and the second one sends.
  app.server.on('GET', DirectDepositPath.all, [{ id: 'C1', name: 'Bracken', country: 'USA', directDeposits }]);
  const form = await app.find('pla-direct-deposit-edit-account-details-page form');
  form.dispatchEvent(new Event('submit'));
  await app.shows('It’s now: Millrace, 990000013, ***6789');
  // The number that an empty field keeps is shown masked, as a placeholder.
  await app.find('[formControlName="accountNumber"] [placeholder="***6789"]');
  form.dispatchEvent(new Event('submit'));
  // The bank name was edited, so the account number goes with it: the stored one if the field was
  // empty, otherwise the entered one.
  await expect
    .poll(() => app.server.requests<{ data: object }>('POST', DirectDepositPath.details).map(({ body }) => body.data))
    .toEqual([expect.objectContaining({ bankName: 'Millrace Bank', accountNumber })]);
});

test('after another deposit type was tried, the stored one has its amount again', async () => {
  const { Percent, DollarAmount } = DirectDepositAllocationType;
  @Component({
    imports: [ReactiveFormsModule, DirectDepositEditAmountFormComponent],
    template: `
      <form [formGroup]="form">
        <pla-direct-deposit-edit-amount-form [directDeposits]="[]" [depositTypes]="types" [allocation]="allocation" />
      </form>
    `,
  })
  class AccountForm {
    /**
     * Starts empty; the mounted component adds its own group, `directDepositAmountForm`, to the
     * surrounding form.
     */
    readonly form = new UntypedFormGroup({});
    readonly types = [Percent, DollarAmount].map(id => ({ id, translationKey: id }));
    readonly allocation = savings.allocation;
  }
  // Opens the app for its setup; the component under test is created separately below.
  await open(LIST, [savings]);
  const page = TestBed.createComponent(AccountForm);
  page.detectChanges();
  const { form } = page.componentInstance;
  // The control exists only once the component has registered its group.
  const type = await vi.waitUntil(() => form.get('directDepositAmountForm.depositType'));
  type.setValue(DollarAmount);
  // The stored 7 is a percent. Keeping it after the switch would turn it into an amount of 7, so
  // the field is emptied.
  expect(form.value).toEqual({ directDepositAmountForm: { depositType: DollarAmount, amountOrPercent: null } });
  type.setValue(Percent);
  // Back on the stored type, the 7 is offered again.
  expect(form.value).toEqual({ directDepositAmountForm: { depositType: Percent, amountOrPercent: 7 } });
});

test('an incomplete Canadian institution number doesn’t count after a change to a company in the USA', async () => {
  @Component({
    imports: [ReactiveFormsModule, DirectDepositEditDetailsFormComponent],
    template: `
      <form [formGroup]="form">
        <pla-direct-deposit-edit-details-form [accountTypes]="[]" [countryCode]="country()" />
      </form>
    `,
  })
  class AccountForm {
    readonly form = new UntypedFormGroup({});
    /**
     * A signal, so that the country can change while the form stays mounted.
     */
    readonly country = signal('CAN');
  }
  await open(LIST, []);
  const page = TestBed.createComponent(AccountForm);
  page.detectChanges();
  const { form, country } = page.componentInstance;
  const number = await vi.waitUntil(() => form.get('directDepositDetailsForm.institutionNumber'));
  // Two digits, where Canada's rule asks for three.
  number.setValue('12');
  expect(number.valid).toBe(false);
  // The field keeps its '12', but in the USA an institution number is not asked for, so it must no
  // longer make the form invalid.
  country.set('USA');
  await vi.waitFor(() => expect(number.valid).toBe(true));
});

test('before deleting the account for the remaining pay, users read that a check will replace it', async () => {
  // Without `account`, only the 7 percent of `savings` is assigned, and nobody takes the other 93.
  const app = await open(`${LIST}/companies/C1/sequence/1`, [account, savings]);
  await app.press('More');
  await app.press('Delete account');
  await app.shows('excess funds will be distributed in a check');
});

test('after the last account was deleted, the server may leave out the empty list', async () => {
  const app = await open(LIST, [account]);
  await app.shows('Everyday');
  // The company comes without `directDeposits`, although its type requires the list; the page must
  // treat that as no accounts.
  const result = [{ id: 'C1', name: 'Bracken', country: 'USA' }];
  app.server.on('POST', DirectDepositPath.delete, { workflowStatus: 'applied', result });
  app.store.dispatch(DeleteDirectDeposit(account));
  await app.shows('No accounts set up');
});
