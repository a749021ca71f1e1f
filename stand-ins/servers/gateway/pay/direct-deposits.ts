/*
 * Lists the accounts into which an employee's pay goes, and accepts requests to add, change,
 * activate, inactivate or delete one. Each request is turned into a set of changes, checked by
 * `detailsIn` or `allocationIn` where it carries data, and passed to `submit`. That checks the
 * split as it would be afterwards, describes the difference in readable words and hands everything
 * to `submitChange`, with the approval that `approvalFor` demands. The split check goes along,
 * because it must hold again when a waiting request is approved.
 */
import { type Company, currencyOf, type User } from '@stand-ins/records';
import type { WithAllFields } from '@tovira/core/http/with-all-fields';
import { WorkflowJobCode } from '@tovira/core/workflow/workflow-api';
import {
  type AccountTypeOption,
  type DirectDeposit,
  DirectDepositAccountType,
  type DirectDepositAllocation,
  DirectDepositAllocationType,
  type DirectDepositDetails,
  DirectDepositPath,
  DirectDepositPaymentApp,
  type NewDirectDeposit,
} from '@tovira/pay/direct-deposit/direct-deposit-api';
import { BANK_FIELDS, BANK_NUMBERS, sumOfPercent, takesTheRest } from '@tovira/pay/direct-deposit/direct-deposit-rules';
import type { FastifyRequest } from 'fastify';
import { badRequest, notFound } from '../../problem';
import type { MakeGatewayArea } from '../area';
import { entryOf, submitChange } from '../workflow';
import { approvalFor } from './approvals';
import { payrollsOf } from './payroll';

/**
 * `sequence` is missing when an account is added, and the body is missing when a request needs no
 * data.
 */
interface Change {
  Params: { companyId: string; sequence?: string };
  Body: { data?: Partial<NewDirectDeposit>; approvers?: unknown } | undefined;
}

const ACCOUNT_TYPES: AccountTypeOption[] = [
  { id: DirectDepositAccountType.Checking, translationKey: 'mobile.pay.checking' },
  { id: DirectDepositAccountType.Savings, translationKey: 'mobile.pay.savings' },
  { id: DirectDepositAccountType.DebitCard, translationKey: 'mobile.pay.directDeposit.debitCard' },
];

/** Leaves out what is false or means nothing. */
const shownOf = ({ active, allocation: { type, value }, ...account }: DirectDeposit) => ({
  ...account,
  active: active || undefined,
  allocation: type === DirectDepositAllocationType.AvailableAmount ? { type } : { type, value },
});

/** Only companies at which the employee has an account. */
const companiesOf = ({ company, user }: { company: Company; user: User }) =>
  payrollsOf(company, user)
    .filter(({ accounts }) => accounts.length)
    .map(({ coid, companyName, accounts }) => ({
      id: coid,
      name: companyName,
      country: company.country,
      currencyCode: currencyOf(company),
      directDeposits: accounts.map(shownOf),
    }));

/**
 * Returns the payroll's own array, not a copy, as `submit` passes it on as the place of the
 * record.
 */
function accountsIn({ company, user, params }: FastifyRequest<Change>): DirectDeposit[] {
  const payroll = payrollsOf(company, user).find(({ coid }) => coid === params.companyId);
  if (!payroll) throw notFound('No such company.');
  return payroll.accounts;
}

/**
 * The sequence is a number in the account but text in the path, so it is compared as text.
 */
function accountIn(request: FastifyRequest<Change>): DirectDeposit {
  const account = accountsIn(request).find(({ sequence }) => String(sequence) === request.params.sequence);
  if (!account) throw notFound('No such account.');
  return account;
}

/** The details of a new account, or those of an `account` with the changes from the request. */
function detailsIn({ company, body }: FastifyRequest<Change>, account?: DirectDeposit): DirectDepositDetails {
  // Fields from the request win over those of the account, so a request may send just what it
  // changes.
  const { description, bankName, accountType, routingNumber, institutionNumber, accountNumber } = {
    ...account,
    ...body?.data,
  };
  const details: WithAllFields<Partial<DirectDepositDetails>> = {
    description: description ?? '',
    bankName: bankName ?? '',
    accountType,
    routingNumber: routingNumber ?? undefined,
    institutionNumber,
    accountNumber,
  };
  // Canada has its own patterns for bank numbers; every other country uses those of the USA.
  const rules = { description: /\S/, bankName: /\S/, ...BANK_NUMBERS[company.country === 'CAN' ? 'CAN' : 'USA'] };
  for (const [field, pattern] of Object.entries(rules)) {
    const value = details[field as keyof typeof details];
    // An existing account may lack some details.
    if (account && !(field in (body?.data ?? {}))) continue;
    // A field missing from a new account is undefined and is refused here just like a malformed
    // one.
    if (typeof value !== 'string' || !pattern.test(value)) throw badRequest(`"${field}" is not valid.`);
  }
  // Unlike the fields above, the account type is checked even if the request doesn't change it.
  if (!ACCOUNT_TYPES.some(({ id }) => id === accountType)) throw badRequest('No such account type.');
  return details as DirectDepositDetails;
}

function allocationIn({ body }: FastifyRequest<Change>): DirectDepositAllocation {
  const { type, value } = body?.data?.allocation ?? {};
  if (!type || !Object.values(DirectDepositAllocationType).includes(type)) throw badRequest('No such deposit type.');
  // The value must be a number for each type, including the remaining amount, where `shownOf`
  // later leaves it out.
  if (typeof value !== 'number' || value < 0) throw badRequest('The deposit amount must be 0 or more.');
  return { type, value };
}

/** Called for each request, and again when it is approved: others may have been approved in the meantime. */
function checkSplit(accounts: DirectDeposit[]): true {
  if (accounts.filter(takesTheRest).length > 1) {
    throw badRequest('Only one active account can receive the remaining amount.');
  }
  // Exactly 100 is allowed: 60 and 40 pass, 60 and 60 don't.
  if (sumOfPercent(accounts) > 100) throw badRequest('Sum of accounts cannot exceed 100%.');
  return true;
}

/** The description for the approver, who never sees a full account number. */
function readable(account?: DirectDeposit): Record<string, string | null | undefined> {
  // A missing side has no fields, so an added account shows all its values as new, and a deleted
  // one shows them as old.
  if (!account) return {};
  const { type, value } = account.allocation;
  const amounts = {
    DollarAmount: `${value.toFixed(2)} ${account.currencyCode}`,
    Percent: `${value}%`,
    AvailableAmount: 'Remaining amount',
  };
  // The keys are the labels that the approver reads, and `submit` compares both sides by them.
  // Only the last four characters of the account number are kept, so two numbers with the same
  // ending look unchanged.
  return {
    Nickname: account.description,
    Bank: account.bankName,
    'Account type': account.accountType,
    [account.countryCode === 'CAN' ? 'Branch number' : 'Routing number']: account.routingNumber,
    'Institution number': account.institutionNumber,
    'Account number': `***${account.accountNumber.slice(-4)}`,
    'Deposit amount': amounts[type],
    Status: account.active ? 'Active' : 'Inactive',
  };
}

export const directDepositsArea: MakeGatewayArea = ({ inbox }) => ({
  routes(gateway) {
    // Shared by all users and companies of this area, so a new account gets a number from 101 that
    // no other addition has. A request refused by the split check still uses one up, which leaves
    // a gap.
    let lastSequence = 100;

    /** Adds (no `account`), changes or deletes (no `changes`) an account. */
    function submit(
      request: FastifyRequest<Change>,
      description: string,
      account?: DirectDeposit,
      changes?: Partial<DirectDeposit>,
    ) {
      const accounts = accountsIn(request);
      // Stays undefined for a deletion; otherwise the changes are laid over the existing account,
      // or form the whole account if there is none.
      const changed = changes && ({ ...account, ...changes } as DirectDeposit);
      // Checks the split as it will be, with the old version of the account taken out. It is
      // recognised by identity, so `payrollsOf` must return the same account objects each time it
      // is called within a request.
      checkSplit([...accounts.filter(one => one !== account), ...(changed ? [changed] : [])]);
      const [before, after] = [readable(account), readable(changed)];
      // The names of both sides are joined, so a field that only one of them has is noticed as
      // well.
      const differing = Object.keys({ ...before, ...after }).filter(name => before[name] !== after[name]);
      return submitChange(inbox, request, {
        jobCode: WorkflowJobCode.DirectDeposit,
        approvers: request.body?.approvers,
        approval: approvalFor(request.user),
        description,
        changeGroups: [
          {
            name: (account ?? changes)!.description!,
            changes: differing.map(name => ({ name, oldValue: before[name] ?? '', newValue: after[name] ?? '' })),
          },
        ],
        record: entryOf(accounts, account, checkSplit),
        after: changed,
        together: BANK_FIELDS,
        // A function rather than a value, so the list is read when it is called and not while the
        // request is being prepared.
        apply: () => companiesOf(request),
      });
    }

    gateway.get(DirectDepositPath.all, companiesOf);
    gateway.get(DirectDepositPath.accountTypes, () => ACCOUNT_TYPES);
    // The details and the allocation are checked before the sequence is counted up. Fields such as
    // `active` and `currencyCode` are set here and can't come from the request.
    gateway.post<Change>(DirectDepositPath.add, request =>
      submit(request, 'Add direct deposit account', undefined, {
        ...detailsIn(request),
        allocation: allocationIn(request),
        companyId: request.params.companyId,
        sequence: ++lastSequence,
        active: true,
        inPrenote: request.company.country === 'USA',
        countryCode: request.company.country,
        currencyCode: currencyOf(request.company),
        paymentApp: DirectDepositPaymentApp.None,
      }),
    );
    // The details leave out allocation and status, so these stay as they are in the account.
    gateway.post<Change>(DirectDepositPath.details, request =>
      submit(request, 'Change direct deposit account', accountIn(request), detailsIn(request, accountIn(request))),
    );
    gateway.post<Change>(DirectDepositPath.allocation, request =>
      submit(request, 'Change direct deposit amount', accountIn(request), { allocation: allocationIn(request) }),
    );
    gateway.post<Change>(DirectDepositPath.activate, request =>
      submit(request, 'Activate direct deposit account', accountIn(request), { active: true }),
    );
    // The allocation is kept, so activating the account later brings it back and has the split
    // checked with it.
    gateway.post<Change>(DirectDepositPath.inactivate, request =>
      submit(request, 'Inactivate direct deposit account', accountIn(request), { active: false }),
    );
    // Without changes, `submit` takes the request as a deletion.
    gateway.post<Change>(DirectDepositPath.delete, request =>
      submit(request, 'Delete direct deposit account', accountIn(request)),
    );
  },
});
