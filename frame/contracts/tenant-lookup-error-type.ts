export enum TenantLookupErrorType {
  /** The code is unknown or invalid. */
  INVALID = 'INVALID',
  /** A company address that must not be opened. */
  INVALID_URL = 'INVALID_URL',
  /** Anything else: network, server, timeout. */
  OTHER = 'OTHER',
}
