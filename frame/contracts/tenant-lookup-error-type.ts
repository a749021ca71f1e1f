export enum TenantLookupErrorType {
  /** Tenant management does not know the code, or the entry cannot be one. */
  INVALID = 'INVALID',
  /** A company address that must not be opened. */
  INVALID_URL = 'INVALID_URL',
  /** Anything else: network, server, time-out. */
  OTHER = 'OTHER',
}
