import type { User } from '@stand-ins/records';
import type { ChangePasswordFailure, ChangePasswordRequest } from '@tovira/core/account/change-password-api';

const SHORTEST = 8;
const LONGEST = 64;
/** Maximum length of a sequence of the same character, or of consecutive ones such as "abc" or "321". */
const LONGEST_RUN = 3;
const REMEMBERED = 5;
const UNAVAILABLE = ['password', 'welcome', 'letmein', 'qwerty'];

export class PasswordHistory {
  private readonly passwords = new Map<string, string[]>();

  of(user: User): string[] {
    return this.passwords.get(user.eeid) ?? [];
  }

  remember(user: User): void {
    this.passwords.set(user.eeid, [user.account.password, ...this.of(user)].slice(0, REMEMBERED));
  }
}

/** The reason why a new password is refused, or undefined if it is accepted. */
export function refusePassword(
  user: User,
  { oldPassword = '', newPassword = '' }: ChangePasswordRequest,
  history: PasswordHistory,
): ChangePasswordFailure | undefined {
  const lowerCase = newPassword.toLowerCase();
  const rules: [boolean, ChangePasswordFailure][] = [
    [oldPassword !== user.account.password, { code: 118035 }],
    [newPassword === oldPassword, { code: 118036 }],
    [newPassword.length < SHORTEST, { code: 118039, token: String(SHORTEST) }],
    [newPassword.length > LONGEST, { code: 118050, token: String(LONGEST) }],
    [/\s/.test(newPassword), { code: 118045 }],
    [lowerCase.includes(user.account.userName), { code: 118042 }],
    [UNAVAILABLE.some(word => lowerCase.includes(word)), { code: 118041 }],
    [longestRun(lowerCase, 0) > LONGEST_RUN, { code: 118040, token: String(LONGEST_RUN) }],
    [
      Math.max(longestRun(lowerCase, 1), longestRun(lowerCase, -1)) > LONGEST_RUN,
      { code: 118047, token: String(LONGEST_RUN) },
    ],
    [!/[0-9]/.test(newPassword), { code: 118043, token: '1', param: '0-9' }],
    [!/[^\p{L}\p{N}]/u.test(newPassword), { code: 118046, token: '1' }],
    [history.of(user).includes(newPassword), { code: 118044 }],
  ];
  return rules.find(([broken]) => broken)?.[1];
}

/** Length of the longest sequence of letters or digits in which each character is `step` after the previous one. */
function longestRun(text: string, step: number): number {
  let longest = 0;
  let run = 0;
  for (let index = 0; index < text.length; index++) {
    const follows = index > 0 && text.charCodeAt(index) - text.charCodeAt(index - 1) === step;
    run = follows && (step === 0 || /[a-z0-9]/.test(text[index]!)) ? run + 1 : 1;
    longest = Math.max(longest, run);
  }
  return longest;
}
