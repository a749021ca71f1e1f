import type { InputTypes } from '../core/input-types';
import type { ListedPerson, PageInfo } from '../core/performance-api';

export const CHECKIN_TITLE_MAX_LENGTH = 100;
export const CHECKIN_TOPIC_TITLE_MAX_LENGTH = 200;
export const CHECKIN_TOPIC_NOTES_MAX_LENGTH = 5000;

export const NEWEST_FIRST = 'schedule.startAt,desc';

export interface CheckinTopic {
  title?: string | null;
  notes?: string | null;
}

export const CHECKIN_TOPIC_TYPES: InputTypes<CheckinTopic> = { title: 'String', notes: 'String' };

interface CheckinSchedule {
  startAt: string;
  endAt?: string | null;
}

/** A one-on-one meeting. */
export interface Checkin {
  id: string;
  title?: string | null;
  participants?: string[] | null;
  schedule?: Partial<CheckinSchedule> | null;
  topics?: CheckinTopic[] | null;
  templateId?: string | null;
  erasure?: { type: number; category?: string | null } | null;
  createdAt: string;
  createdBy: string;
  /** The version, which an update has to name. */
  updatedAt: string;
  updatedBy: string;
}

export interface CheckinValues {
  title: string;
  participants: string[];
  schedule: CheckinSchedule;
  topics: CheckinTopic[];
}

export const CHECKIN_VALUE_TYPES: InputTypes<CheckinValues> = {
  title: 'String',
  participants: '[String]',
  schedule: 'CheckInScheduleInput!',
  topics: '[CheckInTopicInput]',
};

/** The variables of a creation or, with `id` and `updatedAtOrBefore`, of an update. */
export interface CheckinInput extends CheckinValues {
  id?: string;
  templateId?: string;
  updatedAtOrBefore?: string;
}

export interface CheckinLock {
  id?: string;
  /** False while somebody else is editing. */
  available: boolean;
  /** In UTC, even if the text names no time zone. */
  lockUntil?: string | null;
}

/** Every save renews the writer's lock. */
export interface CheckinSaveResult extends CheckinLock {
  id: string;
  createdAt: string;
  updatedAt: string;
}

export interface EmbeddedCheckins {
  checkInList?: Checkin[] | null;
  people?: ListedPerson[] | null;
  activeCheckinLocks?: string[] | null;
}

export interface CheckinList {
  _embedded?: EmbeddedCheckins | null;
  page?: PageInfo | null;
}

export type CheckinsViewType = 'MY_MANAGER' | 'MY_SUBORDINATES' | 'EVERYONE_ELSE';
