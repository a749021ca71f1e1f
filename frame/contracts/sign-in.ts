/**
 * How the apps identify themselves to the identity servers.
 * Plain data without framework imports, because the stand-in server uses this file, too.
 */
export const OAUTH_CLIENT_ID = '7c0e1f5a-52d4-4b8e-9a36-1d8f0c2b64e7';
/** The mobile gateway's client name in the identity realm; the default `realmClientId` of a company. */
export const GATEWAY_CLIENT_NAME = 'pellora-mobile-gateway';
export const OAUTH_SCOPES =
  'read:userinfo hrms_data read:vaq write:vaq read:vocora write:vocora offline_access openid profile email';
export const FORM_CONTENT_TYPE = 'application/x-www-form-urlencoded';

/** Where the identity server returns to on a phone: an address that opens the app. */
export const appReturnAddress = (scheme: 'lumeno' | 'tovira', page: 'oauth-callback' | 'authn-callback') =>
  `${scheme}://${page}`;
export const APP_RETURN_ADDRESSES = /^(lumeno|tovira):\/\/(oauth|authn)-callback\/?(?=[?#]|$)/;
