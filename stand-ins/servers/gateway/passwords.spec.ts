/*
 * Tries `refusePassword` with an example for each rule and expects the code of the first broken
 * one, or undefined for an acceptable password.
 */
import { COMPANIES, isUser } from '@stand-ins/records';
import { PasswordHistory, refusePassword } from './passwords';

const user = structuredClone(COMPANIES[0]!.people.find(isUser)!);

test.each([
  ['', 118039],
  [user.account.password, 118036],
  ['Aa1-'.repeat(17), 118050],
  ['two words 1-', 118045],
  [`${user.account.userName}-1`, 118042],
  ['My-Password-1', 118041],
  ['Baaaalk-1', 118040],
  ['Wx-1234-rt', 118047],
  ['Wx-4321-rt', 118047],
  ['No-Digits-Here', 118043],
  ['NoSignsHere1', 118046],
  ['Old-Favourite-1', 118044],
  ['Birch-Teapot-19', undefined],
])('"%s" as a new password gives %s', (newPassword, code) => {
  // Each case starts with a history that holds just one earlier password.
  const history = new PasswordHistory();
  history.remember({ ...user, account: { ...user.account, password: 'Old-Favourite-1' } });
  const oldPassword = user.account.password;
  expect(refusePassword(user, { oldPassword, newPassword }, history)?.code).toBe(code);
  // The old password is checked first, so a wrong one decides the result whatever the new one is
  // like.
  expect(refusePassword(user, { oldPassword: 'guessed', newPassword }, history)?.code).toBe(118035);
});
