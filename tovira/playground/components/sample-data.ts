/*
 * Holds made-up data that several sample pages share.
 */
import type { EmployeeRecord } from '@tovira/core/people';

export const SQUARE_PICTURE = './assets/images/playground-images/image-placeholder-1_1.png';

/**
 * The lists page copies these rows and adds display fields to them.
 */
export const TAX_ROWS = [
  { name: 'W2 (Federal)', description: '2017 Form W-2 Wage & Tax Statement' },
  { name: 'W4 (Federal)', description: "2017 Employee's Withholding Allowance Certificate" },
  { name: 'NJ-W4 (state)', description: "2017 Employee's Withholding Allowance Certificate" },
];

/**
 * The part of the id after the bar equals companyId. The progress page passes this id through
 * extractIds, so change the two together.
 */
export const TEST_PERSON: EmployeeRecord = {
  id: 'sample|SAMPLE',
  fullName: 'Robin Example',
  initials: 'RE',
  firstName: 'Robin',
  lastName: 'Example',
  preferredName: 'Robin',
  preferredNameOrEmpty: '',
  photoUrl: SQUARE_PICTURE,
  jobTitle: 'Shift Lead',
  directReports: 2,
  companyId: 'SAMPLE',
  employmentStatus: 'A',
  terminationInfo: null,
  loadedOn: 0,
};
