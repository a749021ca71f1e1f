import type { StatusTone } from '@tovira/ui';
import type { StaffingStatus } from '../../core';

export const POSITION_STATUSES: Record<StaffingStatus, { label: string; tone: StatusTone }> = {
  FILLED: { label: 'cxhr.positionStructure.positionStatus.filterOptions.filled', tone: 'success' },
  OPEN: { label: 'cxhr.positionStructure.positionStatus.filterOptions.open', tone: 'info' },
  OVERSTAFFED: { label: 'cxhr.positionStructure.positionStatus.filterOptions.overstaffed', tone: 'danger' },
  PARTIALLY_FILLED: { label: 'cxhr.positionStructure.positionStatus.filterOptions.partiallyFilled', tone: 'warning' },
  PROPOSED: { label: 'cxhr.positionStructure.proposedStatus', tone: 'neutral' },
  INACTIVE: { label: 'cxhr.positionStructure.positionStatus.inactive', tone: 'neutral' },
};
