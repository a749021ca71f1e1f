/** What all clients of ptm and its server agree on. Plain data, shared with the server. */

export const PTM_BASE_PATH = '/api/v2/ptm';

export const PtmPath = {
  /** Returns `PtmAnswer<PtmManagerAccess>`. */
  managerAccess: '/api/v1/ptm/getManagerAccessSettings',
  /** Query `eeid` and `coid`; returns {`empId`}. */
  empIdByEeid: '/api/v1/ptm/getEmpIdByEeid',
  /** Returns `PtmAnswer<PtmGroupLinkageSettings>`. */
  groupLinkage: `${PTM_BASE_PATH}/group-linkage-settings`,
  /** POST `PtmEmployeeGroupsRequest`; returns `PtmAnswer<PtmEmployeeGroup[]>`. */
  employeeGroups: `${PTM_BASE_PATH}/employee-groups`,
} as const;

/** The envelope of all responses from this product. */
export interface PtmAnswer<T> {
  responses: T;
}

/** That there are such settings says that the user is a manager. */
export type PtmManagerAccess = object;

export interface PtmGroupLinkageSettings {
  /** The choice in one group limits the options of the next. */
  isGroupLinkageEnabled: boolean;
  /** Which group's options depend on the choice in which other. */
  links?: { primaryGroupNumber: number; groupNumber: number }[] | null;
}

export interface PtmEmployeeGroupsRequest {
  /** If undefined, the groups of the signed-in employee. */
  empId?: number;
  /**
   * Option ids by group id. For linked groups, the response has only the options that go with these, or with the default
   * option of a group that is missing here.
   */
  selected?: Record<number, number>;
}

/** A labor metric, such as the department, with what can be chosen for it. */
export interface PtmEmployeeGroup {
  groupId: number;
  groupName: string;
  /** Where the employee normally works; null for a group that may stay empty. */
  defaultOptionId: number | null;
  options: PtmGroupOption[];
}

export interface PtmGroupOption {
  id: number;
  code: string;
  description: string;
}
