/*
 * Maps a staffing status to the translation key of its label and the tone it is shown in.
 */
import { STATUS_TONES, type StatusTone } from '@tovira/ui';
import type { StaffingStatus } from '../../core';

/**
 * The `Record` type makes the compiler demand an entry for every `StaffingStatus`, so a status
 * added there must get a label and tone here.
 */
export const POSITION_STATUSES: Record<StaffingStatus, { label: string; tone: StatusTone }> = {
  FILLED: { label: 'cxhr.positionStructure.positionStatus.filterOptions.filled', tone: STATUS_TONES.done },
  OPEN: { label: 'cxhr.positionStructure.positionStatus.filterOptions.open', tone: STATUS_TONES.open },
  OVERSTAFFED: { label: 'cxhr.positionStructure.positionStatus.filterOptions.overstaffed', tone: 'danger' },
  PARTIALLY_FILLED: { label: 'cxhr.positionStructure.positionStatus.filterOptions.partiallyFilled', tone: 'warning' },
  PROPOSED: { label: 'cxhr.positionStructure.proposedStatus', tone: STATUS_TONES.draft },
  INACTIVE: { label: 'cxhr.positionStructure.positionStatus.inactive', tone: STATUS_TONES.inactive },
};
