/*
 * Pairs position statuses with translation keys, not with texts, so users of it must translate
 * them.
 */
import type { PositionStatusCode } from '../core';

export const POSITION_STATUS_LABELS: Record<PositionStatusCode, string> = {
  ACTIVE: 'cxhr.positionStructure.addPosition.activeStatus',
  PROPOSED: 'cxhr.positionStructure.proposedStatus',
  INACTIVE: 'cxhr.positionStructure.addPosition.inactiveStatus',
};
