/*
 * Keeps the lists that the termination form offers in the store, so that they needn't be fetched
 * again. One action brings all lists for a country, the reducer stores them, and the selectors
 * give undefined for what hasn't been loaded.
 */
import { withPayload } from '@frame/contracts';
import { createAction, createReducer, createSelector, on } from '@ngrx/store';
import type { Code } from '@tovira/core/people';
import type { TerminationTypes } from './termination-api';

/** What the termination form offers. */
export interface TerminationLists {
  types: TerminationTypes;
  cobraQualifyingReasons: Code[];
  roeReasons: Code[];
}

interface EditTerminationState extends Partial<Omit<TerminationLists, 'types'>> {
  terminationTypes?: Record<string, TerminationTypes | undefined>;
}

export const TerminationListsLoaded = createAction(
  '[Termination API] Lists Loaded',
  withPayload<TerminationLists & { countryCode: string }>(),
);

/**
 * Types are kept by country, while the two reason lists are replaced by each answer. After CA and
 * then US, the types of both are there, with the reasons that came with US.
 */
export const editTerminationReducer = createReducer<EditTerminationState>(
  {},
  on(TerminationListsLoaded, (state, { payload: { countryCode, types, ...reasons } }) => ({
    ...reasons,
    terminationTypes: { ...state.terminationTypes, [countryCode]: types },
  })),
);

/**
 * Gives undefined instead of failing when the people state isn't registered.
 */
const selectEdit = (state: object) =>
  (state as { people?: { editTermination: EditTerminationState } }).people?.editTermination;
/**
 * Each call creates a selector with its own memory, so keep the result if it is used repeatedly.
 */
export const selectTerminationTypes = ({ countryCode }: { countryCode: string }) =>
  createSelector(selectEdit, edit => edit?.terminationTypes?.[countryCode]);
export const selectCobraQualifyingReasons = createSelector(selectEdit, edit => edit?.cobraQualifyingReasons);
export const selectRoeReasons = createSelector(selectEdit, edit => edit?.roeReasons);
