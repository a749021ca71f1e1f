/*
 * Lets the user change the password and then signs them out. `save()` checks the form and hands
 * the request to `submission`, which turns an error into text through `reasonOf()`. After a
 * success, the sign-out follows a delay if the page is still shown, or a dialog if the user has
 * moved on. A request without a response is settled by asking the server whether the session still
 * exists, and `mayHaveChanged` carries that doubt over to later attempts.
 */
import { HttpClient, HttpContext, HttpErrorResponse } from '@angular/common/http';
import { Component, inject, signal } from '@angular/core';
import { FormBuilder, Validators, type AbstractControl } from '@angular/forms';
import { ZuvBanner, ZuvButton, ZuvIcon, ZuvInputContainer } from '@bindings/generated/elements';
import { LoggerService } from '@frame/contracts';
import { ASKS_FOR_SESSION, GatewayClient, UnconfirmedError } from '@frame/http';
import { TranslatePipe, TranslationService } from '@frame/language';
import { injectPage } from '@frame/navigation';
import { DialogService } from '@frame/ui/dialog.service';
import { AuthDataService } from '@session/auth';
import { FormSubmission, PlaForms, refusalOf } from '@tovira/ui/forms';
import { firstValueFrom } from 'rxjs';
import { USER_PREFERENCES_PATH } from '../settings/user-preferences-api';
import { CHANGE_PASSWORD_PATH, type ChangePasswordFailure, type ChangePasswordRequest } from './change-password-api';

/** How long the user has to read that they will be signed out, in ms. */
const SIGN_OUT_DELAY = 5000;

const UNKNOWN = 'mobile.changePassword.errorInfo.unKnown';

/** Why the server refuses a password, by its code. */
const REFUSALS: Record<number, string> = {
  16: 'mobile.changePassword.errorInfo.16',
  118035: 'mobile.changePassword.errorInfo.118035',
  118036: 'mobile.changePassword.errorInfo.118036',
  118039: 'mobile.changePassword.errorInfo.118039',
  118040: 'mobile.changePassword.errorInfo.118040',
  118041: 'mobile.changePassword.errorInfo.118041',
  118042: 'mobile.changePassword.errorInfo.118042',
  118043: 'mobile.changePassword.errorInfo.118043',
  118044: 'mobile.changePassword.errorInfo.118044',
  118045: 'mobile.changePassword.errorInfo.118045',
  118046: 'mobile.changePassword.errorInfo.118046',
  118047: 'mobile.changePassword.errorInfo.118047',
  118050: 'mobile.changePassword.errorInfo.118050',
};

const FIELDS = [
  {
    name: 'oldPassword',
    label: 'mobile.changePassword.oldPassword',
    show: 'mobile.changePassword.currentPassword.show',
    hide: 'mobile.changePassword.currentPassword.hide',
    autocomplete: 'current-password',
  },
  {
    name: 'newPassword',
    label: 'mobile.changePassword.newPassword',
    show: 'mobile.changePassword.newPassword.show',
    hide: 'mobile.changePassword.newPassword.hide',
    autocomplete: 'new-password',
  },
  {
    name: 'verifyPassword',
    label: 'mobile.changePassword.verifyPassword',
    show: 'mobile.changePassword.verifyPassword.show',
    hide: 'mobile.changePassword.verifyPassword.hide',
    autocomplete: 'new-password',
  },
] as const;

/**
 * The form's listener recognises this message by identity, so `save()` has to set this very object
 * and not a copy. That way typing removes this message but not a reason from the server.
 */
const INCOMPLETE = {
  mode: 'error',
  messageTranslations: [{ id: 'mobile.changePassword.verifyAllFields.errorMsg' }],
};

/**
 * An empty field passes here because `Validators.required` reports it already. With the new
 * password "abc", a repeated "abd" gives an error and "abc" gives null.
 */
const isRepeated = ({ value, parent }: AbstractControl<string>) =>
  !value || value === parent?.get('newPassword')?.value ? null : { isRepeated: false };

@Component({
  selector: 'pla-change-password-page',
  imports: [PlaForms, TranslatePipe, ZuvBanner, ZuvButton, ZuvIcon, ZuvInputContainer],
  templateUrl: './change-password.page.html',
})
export class ChangePasswordPage {
  private readonly page = injectPage();
  private readonly gateway = inject(GatewayClient);
  private readonly http = inject(HttpClient);
  private readonly dialogs = inject(DialogService);
  private readonly authDataService = inject(AuthDataService);
  private readonly translation = inject(TranslationService);
  private readonly logger = inject(LoggerService);
  private signOutTimer?: ReturnType<typeof setTimeout>;
  /** Whether an attempt got no response. */
  private mayHaveChanged = false;

  protected readonly fields = FIELDS;
  protected readonly form = inject(FormBuilder).nonNullable.group({
    oldPassword: ['', Validators.required],
    newPassword: ['', Validators.required],
    verifyPassword: ['', [Validators.required, isRepeated]],
  });
  protected readonly shown = signal<Record<string, boolean>>({});
  protected readonly submission = new FormSubmission(error => this.reasonOf(error));
  protected readonly isChanged = signal(false);

  constructor() {
    // Angular doesn't validate a sibling field when this one changes. Without this, changing "abc"
    // to "abcd" after repeating "abc" would leave the repeated field valid.
    this.form.controls.newPassword.valueChanges.subscribe(() =>
      this.form.controls.verifyPassword.updateValueAndValidity(),
    );
    this.form.valueChanges.subscribe(() => {
      if (this.submission.refusal() === INCOMPLETE && !this.isIncomplete()) this.submission.refusal.set(null);
    });
  }

  protected async save(): Promise<void> {
    // This also clears the previous reason before a new attempt. If all fields are filled but the
    // passwords differ, no message is set here and the next line stops the attempt.
    this.submission.refusal.set(this.isIncomplete() ? INCOMPLETE : null);
    if (this.form.invalid) return;
    const { oldPassword, newPassword } = this.form.getRawValue();
    const request: ChangePasswordRequest = { oldPassword, newPassword };
    if (!(await this.submission.run(() => this.change(request), { saved: null }))) return;
    this.isChanged.set(true);
    // The user may be filling in another form by now, which can't be sent any more: they have to know why.
    if (!this.page.isShown()) return this.tellAndSignOut();
    // The timer is kept so that leaving the page or signing in at once can replace the wait.
    this.signOutTimer = setTimeout(() => this.signInNow(), SIGN_OUT_DELAY);
  }

  private isIncomplete(): boolean {
    // Reads the controls themselves, so spaces count as input, as they do for
    // `Validators.required`.
    return Object.values(this.form.getRawValue()).includes('');
  }

  /** If there is no response, the password has changed if the session has ended. */
  private async change(request: ChangePasswordRequest): Promise<void> {
    // After an attempt without a response, the old password may no longer be valid. If the session
    // has ended, that attempt worked, and sending the request again could only be refused.
    if (this.mayHaveChanged && (await this.hasSessionEnded())) return;
    try {
      await firstValueFrom(this.gateway.post(CHANGE_PASSWORD_PATH, request));
    } catch (error) {
      // Once true, this stays true for the life of the page: a clear refusal of a later attempt
      // doesn't tell what happened to the earlier one.
      this.mayHaveChanged ||= error instanceof UnconfirmedError;
      // For example, a 504 followed by a 401 for the session counts as changed, while a 504
      // followed by another 504 passes the first error on. A refusal with no doubt before it is
      // passed on without asking about the session.
      if (!this.mayHaveChanged || !(await this.hasSessionEnded())) throw error;
    }
  }

  private async hasSessionEnded(): Promise<boolean> {
    const url = await firstValueFrom(this.gateway.url(USER_PREFERENCES_PATH));
    const context = new HttpContext().set(ASKS_FOR_SESSION, true);
    // Only a 401 means that the session has ended. Other failures, such as a lost connection, give
    // false, so that an unclear answer isn't taken for a success.
    return firstValueFrom(this.http.get(url, { context })).then(
      () => false,
      (error: unknown) => error instanceof HttpErrorResponse && error.status === 401,
    );
  }

  private tellAndSignOut(): void {
    this.dialogs
      .show$(
        this.translation.instant('mobile.changePassword.successInfo.detail'),
        this.translation.instant('mobile.changePassword.successInfo'),
      )
      .subscribe(() => this.signInNow());
  }

  /** The server has ended all of the user's sessions, including this one. */
  signInNow(): void {
    // Without this, a sign-in before the delay is over would be followed by a second logout.
    // Clearing the field also keeps `ionViewDidLeave()` from logging out again.
    clearTimeout(this.signOutTimer);
    this.signOutTimer = undefined;
    this.authDataService.logout();
  }

  /**
   * Ionic may keep a page alive after the user leaves it, so this hook ends the wait instead of
   * the component's destruction. A response that comes after leaving is handled in `save()`.
   */
  ionViewDidLeave(): void {
    if (this.signOutTimer) this.signInNow();
  }

  protected toggle(field: string): void {
    // A field that hasn't been toggled yet is undefined, so the first call makes it true. The
    // signal needs a new object to notice the change.
    this.shown.update(shown => ({ ...shown, [field]: !shown[field] }));
  }

  private reasonOf(error: unknown): string {
    const failure = error instanceof HttpErrorResponse ? (error.error as Partial<ChangePasswordFailure> | null) : null;
    // A missing body or code becomes 0, which has no entry. Such an error, like one with an
    // unlisted code, is logged and gets a general text, while code 16 gets its own text with
    // `token` and `param` filled in.
    const text = REFUSALS[failure?.code ?? 0];
    if (!text) {
      this.logger.warn('ChangePasswordPage: the password could not be changed', { error });
      return refusalOf(error) ?? this.translation.instant(UNKNOWN);
    }
    return this.translation.instant(text, { token: failure?.token, param: failure?.param });
  }
}
