/*
 * Edits the bank details of a new or an existing account, with fields and patterns that depend on
 * the country. Whenever an input changes, the validators are rebuilt from the country and the
 * account; the fields themselves are filled once, on init, so later store updates don't overwrite
 * what the user types. An existing account number is left out of its field, and value() puts it
 * back if the field stays empty. The parent reads value() on submit and compares it with the shown
 * snapshot.
 */
import { Component, computed, inject, input, signal, type OnChanges, type OnInit } from '@angular/core';
import { FormControl, FormGroup, Validators, type ValidatorFn } from '@angular/forms';
import { ZuvInputContainer } from '@bindings/generated/elements';
import { TranslationService } from '@frame/language';
import { AuthManagementService } from '@session/auth/auth-management.service';
import { agreeOn } from '@tovira/core/http/merge-changes';
import { PlaForms, PlaSharedModule, SelectorMode, SimpleDialogService, orAsStored } from '@tovira/ui';
import {
  DirectDepositBankInfoType,
  DirectDepositPaymentApp,
  type AccountTypeOption,
  type DirectDeposit,
  type DirectDepositAccountType,
  type DirectDepositDetails,
} from '../direct-deposit-api';
import { BANK_NUMBERS } from '../direct-deposit-rules';

/**
 * The Record type makes the compiler ask for a help text for each kind of bank information.
 */
const HELP: Record<DirectDepositBankInfoType, string> = {
  RoutingNumber: 'mobile.pay.directDeposit.routingNumberInfoDescription',
  BranchNumber: 'mobile.pay.directDeposit.branchNumberInfoDescription',
  InstitutionNumber: 'mobile.pay.directDeposit.institutionNumberInfoDescription',
  AccountNumberUSA: 'mobile.pay.directDeposit.accountNumberInfoDescription',
  AccountNumberCAN: 'mobile.pay.directDeposit.canadaAccountNumberInfoDescription',
};

/** The numbers that identify a bank, by country. */
const ROUTING_FIELDS = {
  USA: [
    {
      name: 'routingNumber',
      label: 'pellora.RoutingNumber',
      invalid: 'mobile.pay.directDeposit.validation.invalidRoutingNumber',
      help: DirectDepositBankInfoType.RoutingNumber,
      helpLabel: 'mobile.pay.directDeposit.routingNumberInfoIconAria',
    },
  ],
  CAN: [
    {
      name: 'routingNumber',
      label: 'pellora.BranchNumber',
      invalid: 'mobile.pay.directDeposit.validation.invalidBranchNumber',
      help: DirectDepositBankInfoType.BranchNumber,
      helpLabel: 'mobile.pay.directDeposit.branchNumberInfoIconAria',
    },
    {
      name: 'institutionNumber',
      label: 'pellora.BankingInstitutionNumber',
      invalid: 'mobile.pay.directDeposit.validation.invalidInstitutionNumber',
      help: DirectDepositBankInfoType.InstitutionNumber,
      helpLabel: 'mobile.pay.directDeposit.institutionNumberInfoIconAria',
    },
  ],
};

/**
 * Non-nullable, so that trim() and replace() can be called on the value without a test for null.
 */
const text = () => new FormControl('', { nonNullable: true });
/** Numbers are often pasted with blanks, or with dashes of any kind. */
const digitsOf = (entered: string) => entered.replace(/[\s\p{Pd}]/gu, '');
/**
 * Tests the number without its blanks and dashes, in the same form in which value() returns an
 * edited one: '123-45 6' is tested as '123456'. An empty field passes, because whether a number is
 * needed is a separate question.
 */
const matches =
  (pattern: RegExp): ValidatorFn =>
  ({ value }) =>
    !value || pattern.test(digitsOf(value)) ? null : { pattern: true };
/**
 * Unlike Validators.required, this also rejects a text of nothing but blanks, which value() would
 * trim to nothing.
 */
const filled: ValidatorFn = ({ value }) => (value.trim() ? null : { required: true });

/** The bank details of a new or an existing account. Its group joins the enclosing form. */
@Component({
  selector: 'pla-direct-deposit-edit-details-form',
  imports: [PlaForms, PlaSharedModule, ZuvInputContainer],
  templateUrl: './edit-details-form.component.html',
})
export class DirectDepositEditDetailsFormComponent implements OnInit, OnChanges {
  private readonly auth = inject(AuthManagementService);
  private readonly dialogs = inject(SimpleDialogService);
  private readonly translation = inject(TranslationService);

  readonly accountTypes = input.required<readonly AccountTypeOption[]>();
  readonly directDeposit = input<DirectDeposit>();
  readonly countryCode = input<string>();

  protected readonly bankIconType = DirectDepositBankInfoType;
  /**
   * Any other country, or none, is treated like the USA.
   */
  protected readonly isInCanada = computed(() => this.countryCode() === 'CAN');
  protected readonly routingFields = computed(() => ROUTING_FIELDS[this.isInCanada() ? 'CAN' : 'USA']);
  protected readonly isPaypalWalletType = computed(
    () => this.directDeposit()?.paymentApp === DirectDepositPaymentApp.PayPal,
  );
  /** An existing account's number stays out of the field until the user asks for it. */
  protected readonly isNumberShown = signal(false);
  protected readonly choices = computed(() => ({
    mode: SelectorMode.SINGLE_SELECT,
    options: this.accountTypes().map(({ id, translationKey }) => ({ value: id, label: { translationKey } })),
  }));
  /** The account with which the form opened, and its values in the form. */
  stored?: DirectDeposit;
  shown?: DirectDepositDetails;
  /**
   * One set of controls serves both countries. The institution number exists outside Canada too,
   * but value() leaves it out there.
   */
  protected readonly form = new FormGroup({
    description: text(),
    bankName: text(),
    accountType: new FormControl<DirectDepositAccountType | null>(null),
    routingNumber: text(),
    institutionNumber: text(),
    accountNumber: text(),
  });

  /**
   * Angular calls this before ngOnInit() and again whenever an input changes, so the rules are in
   * place before the fields are filled and follow a later change of country or account.
   */
  ngOnChanges(): void {
    const { controls } = this.form;
    const account = this.directDeposit();
    for (const name of ['description', 'bankName'] as const) {
      const rule = orAsStored(Validators.maxLength(50), account?.[name]);
      // setValidators() replaces the earlier rules, so repeated calls don't pile them up.
      controls[name].setValidators(this.isNeeded(name) ? [filled, rule] : rule);
    }
    // /^/ matches any text and is the default for a country without a pattern for institution
    // numbers. It stands first, so that a country's own pattern overrides it.
    const patterns = { institutionNumber: /^/, ...(this.isInCanada() ? BANK_NUMBERS.CAN : BANK_NUMBERS.USA) };
    for (const name of ['routingNumber', 'institutionNumber', 'accountNumber'] as const)
      controls[name].setValidators(orAsStored(matches(patterns[name]), account?.[name]));
    // Setting validators doesn't run them; without this, the controls would keep the validity of
    // the old rules.
    for (const control of Object.values(controls)) control.updateValueAndValidity();
  }

  /** An existing account may lack some details: a wallet has no routing number. Nobody should have to invent them. */
  protected isNeeded(name: string): boolean {
    const account = this.directDeposit();
    // For a new account the answer is true for any name. For an existing one it is true only if
    // the account has that detail, so a missing bank name may stay empty but an existing one can't
    // be cleared.
    return !account || !!account[name as keyof DirectDeposit];
  }

  ngOnInit(): void {
    const account = this.directDeposit();
    // The type of a PayPal wallet can't be changed here. A disabled control is missing from
    // form.value, which is why value() uses getRawValue().
    if (this.isPaypalWalletType()) this.form.controls.accountType.disable();
    if (!account) return;
    // setValue() throws if a control is left out, so the account number is listed too, although
    // its field starts empty.
    this.form.setValue({
      description: account.description ?? '',
      bankName: account.bankName ?? '',
      accountType: account.accountType ?? null,
      routingNumber: account.routingNumber ?? '',
      institutionNumber: account.institutionNumber ?? '',
      accountNumber: '',
    });
    this.stored = account;
    // Taken through value(), so it is trimmed and completed just like the values on submit. A
    // stored description with a blank at its end therefore doesn't count as a change, and neither
    // does the empty account number field.
    this.shown = this.value();
  }

  /** The account number that stays if users leave it empty. It may have been corrected since the form opened. */
  protected keptNumber(): string {
    // For an existing account, opened is the one from the start and latest the one now in the
    // store. Before stored is set, both are the same; for a new account both are undefined, and no
    // number is kept.
    const [latest, opened = latest] = [this.directDeposit(), this.stored];
    // A corrected number is taken over only if the bank is still the same. Otherwise it would be
    // combined with the routing number on this form, which belongs to the bank from the time of
    // opening.
    const isSameBank = !!latest && agreeOn(['routingNumber', 'institutionNumber'], opened!, latest);
    return (isSameBank ? latest : opened)?.accountNumber ?? '';
  }

  /** The values of a valid form. An account number that was left empty stays the same. */
  value(): DirectDepositDetails {
    const { description, bankName, accountType, ...numbers } = this.form.getRawValue();
    const account = this.directDeposit();
    // A number that equals the stored one is returned character by character, even with dashes in
    // it. Only an edited number is stripped: a stored '12-34' stays as it is, while a typed
    // '12-35' becomes '1235'.
    const numberOf = (name: keyof typeof numbers) =>
      numbers[name] === account?.[name] ? numbers[name] : digitsOf(numbers[name]);
    // An account type that wasn't chosen and, outside Canada, the institution number are left out
    // altogether instead of being sent empty. An account number of only blanks or dashes is
    // stripped to nothing and so counts as left empty.
    return {
      description: description.trim(),
      bankName: bankName.trim(),
      ...(accountType && { accountType }),
      routingNumber: numberOf('routingNumber'),
      ...(this.isInCanada() && { institutionNumber: numberOf('institutionNumber') }),
      accountNumber: numberOf('accountNumber') || this.keptNumber(),
    };
  }

  showBankInfo(kind: DirectDepositBankInfoType): void {
    this.dialogs.show(this.translation.instant(HELP[kind]));
  }

  protected toggleNumber(): void {
    const [control, accountNumber] = [this.form.controls.accountNumber, this.keptNumber()];
    // Hiding clears the field if it holds the number now kept or the one from the time of opening.
    // The second is needed because the kept number may have changed while the old one was on
    // display.
    if (this.isNumberShown()) {
      // Don't replace a number that the user has typed.
      if ([accountNumber, this.stored?.accountNumber].includes(control.value)) control.setValue('');
      this.isNumberShown.set(false);
    } else {
      // Both the number and the flag are set inside the callback, so the number stays hidden
      // unless the authentication service runs it.
      this.auth.performHighRiskTask(() => {
        // A number that the user has already typed isn't replaced by the stored one. Filling in
        // the kept number makes no change by itself, since value() would return the same number
        // for an empty field.
        if (!control.value) control.setValue(accountNumber);
        this.isNumberShown.set(true);
      });
    }
  }
}
