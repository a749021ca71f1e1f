import { ContactPriority, type EmployeeProfile } from '@tovira/core/people';
import { localDay } from '@tovira/ui/formats/local-days';

/** The parts of a person's profile. */
export enum ProfileSectionId {
  PROFILE = 'profile',
  PROFILE_PAY_RATE = 'pay-rate',
  PROFILE_EMPLOYEE_NUMBER = 'employee-number',
  PROFILE_TITLE = 'title',
  PROFILE_RESIDENCE = 'residence',
  PROFILE_PRIMARY_EMAIL = 'primary-e-mail',
  PROFILE_ALTERNATE_EMAIL = 'alternate-e-mail',
  PROFILE_WORKADDRESS = 'work-address',
  PROFILE_COMPANY = 'company',
  PROFILE_MANAGER = 'manager',
  PROFILE_PERSONALINFO = 'personal-info',
  PROFILE_EMPLOYMENTINFO = 'employment-info',
}

/** The section that the hub scrolls to, by the key of the search word. All other words lead to the top of the page. */
export const SECTION_OF_KEYWORD: Record<string, ProfileSectionId> = {
  'pellora.EmployeeNumber': ProfileSectionId.PROFILE_EMPLOYEE_NUMBER,
  'pellora.EmployeeID': ProfileSectionId.PROFILE_EMPLOYEE_NUMBER,
  'pellora.Primaryemailnodash': ProfileSectionId.PROFILE_PRIMARY_EMAIL,
  'pellora.WorkPhone': ProfileSectionId.PROFILE_PRIMARY_EMAIL,
  'pellora.WorkAddress': ProfileSectionId.PROFILE_WORKADDRESS,
  'pellora.Company': ProfileSectionId.PROFILE_COMPANY,
  'pellora.Manager': ProfileSectionId.PROFILE_MANAGER,
};

const isOfType = (type: string) => (entry: { type: string }) => entry.type.toLowerCase() === type.toLowerCase();

/** Never the alternate address, which is private. */
export const primaryEmailOf = (profile: EmployeeProfile | null | undefined) =>
  (
    profile?.emails?.find(isOfType(ContactPriority.PRIMARY)) ??
    profile?.emails?.find(email => !isOfType(ContactPriority.ALTERNATE)(email))
  )?.address;

/** The official number, or else another one that isn't private. */
export function workPhoneOf(profile: EmployeeProfile | null | undefined) {
  const phones = profile?.phoneNumbers?.filter(isOfType('Work'));
  return phones?.find(phone => phone.primary) ?? phones?.find(phone => !phone.private);
}

/** Whole years and months since the day of hire; null before it and in the first month. */
export function seniorityOf(
  hireDate: string | undefined,
  today = localDay(),
): { years: number; months: number } | null {
  if (!hireDate) return null;
  const hired = localDay(hireDate);
  const months =
    (today.getFullYear() - hired.getFullYear()) * 12 +
    today.getMonth() -
    hired.getMonth() -
    Number(today.getDate() < hired.getDate());
  return months < 1 ? null : { years: Math.floor(months / 12), months: months % 12 };
}
