/*
 * Keeps the progress of one import of positions while it is polled. A request clears the last
 * error, each answer replaces the whole state, and a failure is stored beside the progress known
 * so far. Both resetting actions return to the initial state, whereas the stop action has no case
 * in the reducer and leaves the state as it is.
 */
import { createActionGroup, createFeature, createReducer, emptyProps, on, props } from '@ngrx/store';
import type { ImportProgress } from '../structure-api';
import type { RequestError } from './request-slice';

interface OfStructure {
  structureId: string;
}

export const ImportPageActions = createActionGroup({
  source: 'PS Import Page',
  events: {
    'Resetting Positions Upload Progress State': props<OfStructure>(),
    'Poll For Positions Upload Progress Request': props<OfStructure>(),
    'Poll For Positions Upload Progress Continue': props<OfStructure & { progress: ImportProgress }>(),
    'Poll For Positions Upload Progress Failed': props<{ error: RequestError }>(),
    'Poll For Positions Upload Progress Stop': emptyProps(),
    // Forgets the progress, so that another import can begin.
    'Poll For Positions Upload Progress Reset': emptyProps(),
  },
});

/**
 * `structureId` is set together with `progress`, by an answer and not by the request, so both are
 * null until the first answer arrives.
 */
interface ImportState {
  structureId: string | null;
  progress: ImportProgress | null;
  error: RequestError | null;
}

const initialState: ImportState = { structureId: null, progress: null, error: null };

export const importPositionsFeature = createFeature({
  name: 'import-positions',
  reducer: createReducer(
    initialState,
    on(
      ImportPageActions.resettingPositionsUploadProgressState,
      ImportPageActions.pollForPositionsUploadProgressReset,
      () => initialState,
    ),
    on(ImportPageActions.pollForPositionsUploadProgressRequest, state => ({ ...state, error: null })),
    on(ImportPageActions.pollForPositionsUploadProgressContinue, (_state, { structureId, progress }) => ({
      structureId,
      progress,
      error: null,
    })),
    on(ImportPageActions.pollForPositionsUploadProgressFailed, (state, { error }) => ({ ...state, error })),
  ),
});
