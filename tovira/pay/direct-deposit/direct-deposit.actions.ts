import { withPayload } from '@frame/contracts';
import { createAction, props, type Action } from '@ngrx/store';
import type {
  AccountTypeOption,
  DirectDeposit,
  DirectDepositAllocationType,
  DirectDepositCompany,
  DirectDepositDetails,
  NewDirectDeposit,
} from './direct-deposit-api';

export const LoadDirectDeposits = createAction('[Direct Deposit] Load');
export const LoadDirectDepositsSuccess = createAction(
  '[Direct Deposit] Load Success',
  props<{ companies: DirectDepositCompany[]; accountTypes: AccountTypeOption[] }>(),
);
export const LoadDirectDepositsFail = createAction('[Direct Deposit] Load Fail', props<{ error: unknown }>());

export const AddDirectDeposit = createAction(
  '[Direct Deposit] Add',
  withPayload<NewDirectDeposit & { companyId: string }>(),
);
interface EditedFields<Fields> {
  /** The values with which the form opened. Only those that differ in `entered` are sent. */
  shown: Fields;
  entered: Fields;
}

export const EditDirectDepositAccountDetails = createAction(
  '[Direct Deposit] Edit Account Details',
  withPayload<
    DirectDeposit &
      EditedFields<DirectDepositDetails> & {
        /** The account with which the form opened. */
        stored: DirectDeposit;
        previousAllocationType: DirectDepositAllocationType;
      }
  >(),
);
export const EditDirectDepositAmount = createAction(
  '[Direct Deposit] Edit Amount',
  withPayload<DirectDeposit & EditedFields<Pick<DirectDeposit, 'allocation'>>>(),
);
export const ActivateDirectDeposit = createAction('[Direct Deposit] Activate', withPayload<DirectDeposit>());
export const InactivateDirectDeposit = createAction('[Direct Deposit] Inactivate', withPayload<DirectDeposit>());
export const DeleteDirectDeposit = createAction('[Direct Deposit] Delete', withPayload<DirectDeposit>());

export const CHANGES = [
  AddDirectDeposit,
  EditDirectDepositAccountDetails,
  EditDirectDepositAmount,
  ActivateDirectDeposit,
  InactivateDirectDeposit,
  DeleteDirectDeposit,
] as const;
/** Sent by forms, which show a refusal themselves. For the others, `refusalNotices` shows it. */
export const FORM_CHANGES: readonly string[] = [
  AddDirectDeposit.type,
  EditDirectDepositAccountDetails.type,
  EditDirectDepositAmount.type,
];
export type DirectDepositChange = ReturnType<(typeof CHANGES)[number]>;

/** The change was made, and these are the accounts now; without accounts, the change waits for approval. */
export const DirectDepositChangeSuccess = createAction(
  '[Direct Deposit] Change Success',
  props<{ write: Action; companies?: DirectDepositCompany[] }>(),
);
export const DirectDepositChangeFail = createAction(
  '[Direct Deposit] Change Fail',
  withPayload<{ write: Action; error: unknown }>(),
);
