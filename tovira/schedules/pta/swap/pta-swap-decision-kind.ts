/** Positions among the workflow's branches. */
export const PtaShiftSwapDecisionKind = { Deny: 0, Approve: 1 } as const;
export type PtaShiftSwapDecisionKind = (typeof PtaShiftSwapDecisionKind)[keyof typeof PtaShiftSwapDecisionKind];
