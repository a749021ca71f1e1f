import type { Address } from '@tovira/core/people';

/** An address on one line; empty for none. */
export function formatAddress(address: Address | null | undefined): string {
  if (!address) return '';
  const { addressLine1, addressLine2, city, stateCode, zip } = address;
  return [addressLine1, addressLine2, city, [stateCode, zip].filter(Boolean).join(' ')].filter(Boolean).join(', ');
}
