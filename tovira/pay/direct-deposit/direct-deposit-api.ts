const ACCOUNT = '/api/v1/employees/myself/direct-deposits/companies/:companyId/accounts/:sequence';

/** Changes take {`data`, `approvers`} and are answered with a `WorkflowAnswer`. */
export const DirectDepositPath = {
  all: '/api/v1/employees/myself/direct-deposits',
  accountTypes: '/api/v1/direct-deposits/account-types',
  add: '/api/v1/employees/myself/direct-deposits/companies/:companyId/accounts',
  details: `${ACCOUNT}/details`,
  allocation: `${ACCOUNT}/allocation`,
  activate: `${ACCOUNT}/activate`,
  inactivate: `${ACCOUNT}/inactivate`,
  delete: `${ACCOUNT}/delete`,
} as const;

export enum DirectDepositAllocationType {
  DollarAmount = 'DollarAmount',
  Percent = 'Percent',
  AvailableAmount = 'AvailableAmount',
}

export enum DirectDepositAccountType {
  Checking = 'Checking',
  Savings = 'Savings',
  DebitCard = 'DebitCard',
}

export enum DirectDepositPaymentApp {
  ApplePay = 'A',
  CashApp = 'C',
  GooglePay = 'G',
  PayPal = 'P',
  Venmo = 'V',
  None = 'Z',
}

export enum DirectDepositBankInfoType {
  RoutingNumber = 'RoutingNumber',
  BranchNumber = 'BranchNumber',
  InstitutionNumber = 'InstitutionNumber',
  AccountNumberUSA = 'AccountNumberUSA',
  AccountNumberCAN = 'AccountNumberCAN',
}

export interface DirectDepositAllocation {
  type: DirectDepositAllocationType;
  /** An amount, or a percent from 0 to 100. Not used for the remaining amount. */
  value: number;
}

/** What the user enters for an account. */
export interface DirectDepositDetails {
  /** The nickname. */
  description: string;
  bankName: string;
  /** Missing if the server doesn't say which types there are. */
  accountType?: DirectDepositAccountType;
  /** In Canada, the branch number. */
  routingNumber: string;
  /** Only in Canada. */
  institutionNumber?: string;
  accountNumber: string;
}

export interface DirectDeposit extends Omit<DirectDepositDetails, 'description' | 'bankName' | 'routingNumber'> {
  accountType: DirectDepositAccountType;
  description?: string | null;
  bankName?: string | null;
  /** Wallets have none. */
  routingNumber?: string | null;
  companyId: string;
  sequence: number;
  active: boolean;
  /** The bank has not confirmed the account yet. */
  inPrenote: boolean;
  countryCode: string;
  currencyCode?: string;
  paymentApp?: DirectDepositPaymentApp;
  allocation: DirectDepositAllocation;
}

export interface NewDirectDeposit extends DirectDepositDetails {
  allocation: DirectDepositAllocation;
}

/** A company that pays the user, with all of their accounts there. */
export interface DirectDepositCompany {
  id: string;
  name: string;
  country: string;
  currencyCode?: string;
  directDeposits: DirectDeposit[];
}

export interface AccountTypeOption {
  id: DirectDepositAccountType;
  translationKey: string;
}
