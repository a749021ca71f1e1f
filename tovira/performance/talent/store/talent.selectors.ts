/*
 * Reads the talent feature's state. Plain selectors pick a slice or a field, and the functions
 * taking ids build a selector for one entry of a slice. An entry that doesn't exist yet is
 * replaced by a placeholder that counts as loading, so readers needn't handle undefined.
 */
import { createFeatureSelector, createSelector } from '@ngrx/store';
import type { Loadable } from '@tovira/core/state/loadable';
import { MY_TEAM, TALENT_FEATURE, itemKey, type TalentState } from './talent.reducer';

export const selectTalentFeature = createFeatureSelector<TalentState>(TALENT_FEATURE);
export const selectGoals = createSelector(selectTalentFeature, state => state.goals);
export const selectTeamGoals = createSelector(selectTalentFeature, state => state.teamGoals);
export const selectCompetencies = createSelector(selectTalentFeature, state => state.competencies);
export const selectNotes = createSelector(selectTalentFeature, state => state.notes);
export const selectNoteForm = createSelector(selectTalentFeature, state => state.noteForm);
export const selectNoteFormSubmitting = createSelector(selectNoteForm, form => form.submitting);
export const selectNoteFormErrorSubmit = createSelector(selectNoteForm, form => form.errorSubmit);

/** What nobody has asked for yet counts as on its way: a page asks as soon as it knows whose it is. */
export const AWAITED_LIST: Loadable<never[]> = { value: [], loading: true, loaded: false, error: null };
/**
 * Keeps the flags of the list placeholder and swaps only the value, as a single item has null
 * where a list has an empty array.
 */
export const AWAITED_DETAIL: Loadable<null> = { ...AWAITED_LIST, value: null };

export const selectGoalList = (employeeId: string) =>
  createSelector(selectGoals, ({ lists }) => lists[employeeId] ?? AWAITED_LIST);
/**
 * The key is made from both ids, because a goal id alone doesn't identify an entry. Each call
 * builds a new selector with its own memory.
 */
export const selectGoalDetail = (employeeId: string, goalId: string) =>
  createSelector(selectGoals, ({ details }) => details[itemKey(employeeId, goalId)] ?? AWAITED_DETAIL);

/**
 * The team's goals sit in one list under a fixed key, so no id is needed.
 */
export const selectTeamGoalList = createSelector(selectTeamGoals, ({ lists }) => lists[MY_TEAM] ?? AWAITED_LIST);
export const selectTeamGoalDetail = (goalId: string) =>
  createSelector(selectTeamGoals, ({ details }) => details[goalId] ?? AWAITED_DETAIL);

export const selectCompetencyList = (employeeId: string) =>
  createSelector(selectCompetencies, ({ lists }) => lists[employeeId] ?? AWAITED_LIST);
export const selectCompetencyDetail = (employeeId: string, competencyId: string) =>
  createSelector(selectCompetencies, ({ details }) => details[itemKey(employeeId, competencyId)] ?? AWAITED_DETAIL);

export const selectNoteList = (employeeId: string) =>
  createSelector(selectNotes, ({ lists }) => lists[employeeId] ?? AWAITED_LIST);
export const selectNoteDetail = (noteId: string) =>
  createSelector(selectNotes, ({ details }) => details[noteId] ?? AWAITED_DETAIL);
/**
 * Drops the loading flags, so a null from here doesn't tell whether the note is still on its way.
 */
export const selectNoteById = ({ noteId }: { noteId: string }) =>
  createSelector(selectNoteDetail(noteId), ({ value }) => value);
