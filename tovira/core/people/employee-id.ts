/** "<eeid>|<coid>", or "myself" for the signed-in employee. */
export type EmployeeId = string;

export const MYSELF = 'myself';

export function extractIds(id: EmployeeId): { eeid: string; coid: string } {
  const [eeid, coid = ''] = id.split('|');
  return { eeid, coid };
}

export const makeUniqueId = (eeid: string, coid: string): EmployeeId => `${eeid}|${coid}`;

export function validateIdFormat(id: EmployeeId): boolean {
  const { eeid, coid } = extractIds(id);
  return !!eeid && !!coid;
}

/** A person who works for several companies has an id in each of them. */
export function isSamePersonById(a: EmployeeId | null | undefined, b: EmployeeId | null | undefined): boolean {
  return !!a && !!b && extractIds(a).eeid === extractIds(b).eeid;
}

type HasId = { id: EmployeeId } | null | undefined;

export const isSamePerson = (a: HasId, b: HasId): boolean => isSamePersonById(a?.id, b?.id);
