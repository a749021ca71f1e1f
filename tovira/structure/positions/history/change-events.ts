/*
 * Gives each type of change to a position the translation key and the icon that stand for it.
 */
import type { ChangeEventType } from '../../core';

/**
 * The Record type demands an entry for each ChangeEventType, so a new type won't compile without
 * one. The history's filter options are built from these entries in this order.
 */
export const CHANGE_EVENTS: Record<ChangeEventType, { label: string; icon: string }> = {
  CREATE_POSITION: { label: 'cxhr.positionStructure.positionHistory.events.created', icon: 'add' },
  PUBLISH_POSITION: { label: 'cxhr.positionStructure.positionHistory.events.published', icon: 'checkmark' },
  MOVE_POSITION: { label: 'cxhr.positionStructure.positionHistory.events.moved', icon: 'menu-caret-right' },
  CREATE_POSITION_VERSION: { label: 'cxhr.positionStructure.positionHistory.events.newVersion', icon: 'edit' },
  ASSIGN_EMPLOYEES: { label: 'cxhr.positionStructure.positionHistory.events.assigned', icon: 'person' },
  VACATE_EMPLOYEES: { label: 'cxhr.positionStructure.positionHistory.events.vacated', icon: 'person' },
  UPDATE_EMPLOYEES_FTE: { label: 'cxhr.positionStructure.positionHistory.events.fteChanged', icon: 'person' },
  UPDATE_EMPLOYEES_JOB_TYPE: { label: 'cxhr.positionStructure.positionHistory.events.jobTypeChanged', icon: 'person' },
};

/**
 * Has the same shape as the entries above, so it can be used in place of one.
 */
export const OTHER_CHANGE = { label: 'cxhr.positionStructure.positionHistory.events.other', icon: 'edit' };
