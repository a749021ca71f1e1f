/** Keys under which the main product's apps keep values in the shell's stores. */
export const LumenoStorageKey = {
  LOCAL_AUTH_ENABLED: 'tov.auth.localAuthEnabled',
  LOCAL_AUTH_SKIPPED: 'tov.auth.localAuthSkipped',
  TOV_AUTH_TOKENS: 'tov.auth.tokens',
  TOV_FEATURE_FLAGS: 'tov.featureFlags',
  TOV_PROFILE: 'tov.profile',
  TOV_COMPANY_INFO: 'tov.companyInfo',
  TOV_COMPANY_SETTINGS: 'tov.cache.companySettingsPreLogin',
  FCM_TOKEN: 'appFCMToken',
  APNS_TOKEN: 'appAPNSToken',
  COMMON_ZUV_AUTHN_TOKENS: 'common.zuvAuthN.tokens',
} as const;
export type LumenoStorageKey = (typeof LumenoStorageKey)[keyof typeof LumenoStorageKey];

/** User-data key: when a decision in the product app last changed the inbox. The footer then counts its items again. */
export const INBOX_CHANGED_KEY = 'tov.inboxChanged';
