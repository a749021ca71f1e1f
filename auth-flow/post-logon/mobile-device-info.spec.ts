/*
 * Checks the phone's registration data for a filled and an empty answer of the shell.
 */
import { toMobileDeviceInfo } from './mobile-device-info';

test('prefers the shell’s description of the phone, and leaves out missing values', () => {
  const app = { appInstanceId: 'a1', isEMMManaged: true, versions: { App: '1.0' }, name: 'Lumeno' };
  // The description is spread last, so '2.0' replaces the '1.0' from `versions.App`.
  const description = { appVersion: '2.0', os: { platform: 'androidWear-os' } };
  const info = toMobileDeviceInfo({ app, device: { description, permissions: { push: true } } }, 7);
  // `toEqual` ignores `undefined` members, such as `appReviewRequested` here.
  expect(info).toEqual({
    personId: 7,
    appInstanceId: 'a1',
    mobileDevice: { description: { isEMMManaged: true, ...description }, permissions: { push: true } },
    mobileDeviceType: 'ANDROID WEAR OS',
    mobileAppName: 'Lumeno',
  });
  expect(toMobileDeviceInfo({}, 7).mobileDeviceType).toBe('');
});
