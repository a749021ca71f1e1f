import type { Address, EmployeeProfile } from '@tovira/core/people';

export const isWorkAddress = ({ type }: Address) => type?.toLowerCase() === 'work';

/** Where an employee works, on one line. */
export const workAddressOf = (profile: EmployeeProfile | null | undefined): string =>
  formatAddress(profile?.addresses?.find(isWorkAddress));

/** An address on one line; empty for none. */
export function formatAddress(address: Address | null | undefined): string {
  if (!address) return '';
  const { description, addressLine1, addressLine2, city, stateCode, zip } = address;
  const parts = [addressLine1, addressLine2, city, [stateCode, zip].filter(Boolean).join(' ')].filter(Boolean);
  return parts.join(', ') || (description ?? '');
}
