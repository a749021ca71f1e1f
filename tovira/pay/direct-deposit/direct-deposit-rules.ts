import { roundDecimal } from '@tovira/ui/formats/round-decimal';
import { type DirectDeposit, DirectDepositAllocationType, type DirectDepositDetails } from './direct-deposit-api';

export interface DirectDepositTypeOption {
  id: DirectDepositAllocationType;
  translationKey: string;
}

const DEPOSIT_TYPES: DirectDepositTypeOption[] = [
  { id: DirectDepositAllocationType.AvailableAmount, translationKey: 'mobile.pay.directDeposit.availableAmount' },
  { id: DirectDepositAllocationType.DollarAmount, translationKey: 'pellora.Amount' },
  { id: DirectDepositAllocationType.Percent, translationKey: 'pellora.Percent' },
];

/** How many digits the numbers of banks, branches and accounts have. */
export const BANK_NUMBERS = {
  USA: { routingNumber: /^\d{9}$/, accountNumber: /^\d{4,17}$/ },
  CAN: { routingNumber: /^\d{5}$/, institutionNumber: /^\d{3}$/, accountNumber: /^\d{5,12}$/ },
};

/** All details but the nickname. */
type BankField = Exclude<keyof DirectDepositDetails, 'description'>;

/** What belongs together: nobody's pay may go to one bank with the account number of another. */
export const BANK_FIELDS = Object.keys({
  bankName: true,
  accountType: true,
  routingNumber: true,
  institutionNumber: true,
  accountNumber: true,
} satisfies Record<BankField, true>) as BankField[];

/** How messages name an account. */
export const nameOf = ({ description, accountNumber }: Pick<DirectDeposit, 'description' | 'accountNumber'>) =>
  description || `***${accountNumber.slice(-4)}`;

export const takesTheRest = ({ active, allocation }: DirectDeposit) =>
  active && allocation.type === DirectDepositAllocationType.AvailableAmount;

/**
 * The allocation types that an account can have beside the company's others: only one can take the remaining amount.
 */
export const depositTypesBeside = (others: readonly DirectDeposit[]) =>
  others.some(takesTheRest) ? DEPOSIT_TYPES.slice(1) : DEPOSIT_TYPES;

export function sumOfPercent(accounts: readonly DirectDeposit[]): number {
  const shares = accounts.filter(
    ({ active, allocation }) => active && allocation.type === DirectDepositAllocationType.Percent,
  );
  return roundDecimal(
    shares.reduce((sum, { allocation }) => sum + allocation.value, 0),
    2,
  );
}
