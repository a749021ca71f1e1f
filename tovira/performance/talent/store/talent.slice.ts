/*
 * Holds the state of the talent feature and the selectors that read it. Goals, team goals,
 * competencies and notes share one slice shape, with lists and details kept as loadable entries by
 * key. A load action changes one entry: a request marks it as loading, a success replaces it, and
 * a failure combines what was known with the error. Selectors look entries up by the same keys and
 * return a loading placeholder where there is none, so the keys for writing and reading must stay
 * alike.
 */
import { failed, loaded, loading, notLoaded, type Loadable } from '@frame/state/loadable';
import { combineReducers, createFeatureSelector, createReducer, createSelector, on } from '@ngrx/store';
import { withEntry, type ByKey } from '@tovira/core/state/by-key';
import type { Competency, Goal, Note, TeamGoal, TeamGoalDetail } from '../talent-api';
import * as Talent from './talent.actions';

/**
 * Registration and the feature selector both use this name; if they differed, the selectors would
 * find no state.
 */
export const TALENT_FEATURE = 'talent';
/** The key of the one list of team goals. */
const MY_TEAM = 'team';

/**
 * Lists and details are separate: loading a list fills no detail entry, and loading a detail
 * doesn't refresh the item in its list. The two types differ only for team goals.
 */
interface TalentSlice<Item, Detail = Item> {
  /** By employee id. */
  lists: ByKey<Loadable<Item[]>>;
  /**
   * Goals and competencies use employee and item id, such as `7/g1`; team goals and notes use
   * their own id alone. The value is null until a detail has loaded.
   */
  details: ByKey<Loadable<Detail | null>>;
}

/** The note that is being saved. Its form doesn't read this: it has a `FormSubmission`. */
interface NoteFormState {
  submitting: boolean;
  errorSubmit: unknown;
}

interface TalentState {
  goals: TalentSlice<Goal>;
  teamGoals: TalentSlice<TeamGoal, TeamGoalDetail>;
  competencies: TalentSlice<Competency>;
  notes: TalentSlice<Note>;
  noteForm: NoteFormState;
}

/** Several employees have goals and competencies with the same id. */
const itemKey = (employeeId: string, id: string): string => `${employeeId}/${id}`;

/**
 * Gets the entry as it was. Successes ignore it, and failures build on it.
 */
type Change<Value> = (known: Loadable<Value>) => Loadable<Value>;

const emptySlice = <Item, Detail = Item>(): TalentSlice<Item, Detail> => ({ lists: {}, details: {} });

/**
 * `notLoaded([])` is the entry to start from when the key has none, so a first request needs no
 * setup.
 */
function changeList<Item, Detail>(state: TalentSlice<Item, Detail>, key: string, change: Change<Item[]>) {
  return { ...state, lists: withEntry(state.lists, key, notLoaded([]), change) };
}

/**
 * `NoInfer` makes TypeScript take `Detail` from `state` alone, so a change of the wrong type is an
 * error instead of widening `Detail`.
 */
function changeDetail<Item, Detail>(
  state: TalentSlice<Item, Detail>,
  key: string,
  change: Change<NoInfer<Detail> | null>,
) {
  return { ...state, details: withEntry(state.details, key, notLoaded(null), change) };
}

/**
 * For employee 7, LoadGoals marks `lists['7']` as loading and LoadGoalsSuccess replaces that
 * entry. LoadGoalDetail for goal g1 works on `details['7/g1']` and leaves the list alone.
 */
const goals = createReducer(
  emptySlice<Goal>(),
  on(Talent.LoadGoals, (state, { payload }) => changeList(state, payload.employeeId, loading)),
  on(Talent.LoadGoalsSuccess, (state, { payload }) =>
    changeList(state, payload.employeeId, () => loaded(payload.goals)),
  ),
  on(Talent.LoadGoalsFail, (state, { payload }) =>
    changeList(state, payload.employeeId, known => failed(known, payload.error)),
  ),
  on(Talent.LoadGoalDetail, (state, { payload }) =>
    changeDetail(state, itemKey(payload.employeeId, payload.goalId), loading),
  ),
  on(Talent.LoadGoalDetailSuccess, (state, { payload }) =>
    changeDetail(state, itemKey(payload.employeeId, payload.goalId), () => loaded(payload.goal)),
  ),
  on(Talent.LoadGoalDetailFail, (state, { payload }) =>
    changeDetail(state, itemKey(payload.employeeId, payload.goalId), known => failed(known, payload.error)),
  ),
);

/**
 * Details can use the goal id alone because they are kept apart from the employees' goals, so the
 * same id in both slices doesn't clash.
 */
const teamGoals = createReducer(
  emptySlice<TeamGoal, TeamGoalDetail>(),
  on(Talent.LoadTeamGoals, state => changeList(state, MY_TEAM, loading)),
  on(Talent.LoadTeamGoalsSuccess, (state, { payload }) => changeList(state, MY_TEAM, () => loaded(payload.teamGoals))),
  on(Talent.LoadTeamGoalsFail, (state, { payload }) =>
    changeList(state, MY_TEAM, known => failed(known, payload.error)),
  ),
  on(Talent.LoadTeamGoalDetail, (state, { payload }) => changeDetail(state, payload.goalId, loading)),
  on(Talent.LoadTeamGoalDetailSuccess, (state, { payload }) =>
    changeDetail(state, payload.goalId, () => loaded(payload.teamGoal)),
  ),
  on(Talent.LoadTeamGoalDetailFail, (state, { payload }) =>
    changeDetail(state, payload.goalId, known => failed(known, payload.error)),
  ),
);

const competencies = createReducer(
  emptySlice<Competency>(),
  on(Talent.LoadCompetencies, (state, { payload }) => changeList(state, payload.employeeId, loading)),
  on(Talent.LoadCompetenciesSuccess, (state, { payload }) =>
    changeList(state, payload.employeeId, () => loaded(payload.competencies)),
  ),
  on(Talent.LoadCompetenciesFail, (state, { payload }) =>
    changeList(state, payload.employeeId, known => failed(known, payload.error)),
  ),
  on(Talent.LoadCompetencyDetail, (state, { payload }) =>
    changeDetail(state, itemKey(payload.employeeId, payload.competencyId), loading),
  ),
  on(Talent.LoadCompetencyDetailSuccess, (state, { payload }) =>
    changeDetail(state, itemKey(payload.employeeId, payload.competencyId), () => loaded(payload.competency)),
  ),
  on(Talent.LoadCompetencyDetailFail, (state, { payload }) =>
    changeDetail(state, itemKey(payload.employeeId, payload.competencyId), known => failed(known, payload.error)),
  ),
);

/**
 * Details go by note id alone, which lets `selectNoteDetail` find a note without knowing whose it
 * is. Saving a note changes nothing here; the new one arrives with the LoadNotes that follows.
 */
const notes = createReducer(
  emptySlice<Note>(),
  on(Talent.LoadNotes, (state, { payload }) => changeList(state, payload.employeeId, loading)),
  on(Talent.LoadNotesSuccess, (state, { payload }) =>
    changeList(state, payload.employeeId, () => loaded(payload.notes)),
  ),
  on(Talent.LoadNotesFail, (state, { payload }) =>
    changeList(state, payload.employeeId, known => failed(known, payload.error)),
  ),
  on(Talent.LoadNoteDetail, (state, { payload }) => changeDetail(state, payload.noteId, loading)),
  on(Talent.LoadNoteDetailSuccess, (state, { payload }) =>
    changeDetail(state, payload.noteId, () => loaded(payload.note)),
  ),
  on(Talent.LoadNoteDetailFail, (state, { payload }) =>
    changeDetail(state, payload.noteId, known => failed(known, payload.error)),
  ),
);

/**
 * Each action replaces the whole state, so a new attempt clears the previous error at once.
 */
const noteForm = createReducer<NoteFormState>(
  { submitting: false, errorSubmit: null },
  on(Talent.CreateNote, () => ({ submitting: true, errorSubmit: null })),
  on(Talent.CreateNoteSuccess, () => ({ submitting: false, errorSubmit: null })),
  on(Talent.CreateNoteFail, (_state, { payload }) => ({ submitting: false, errorSubmit: payload.error })),
);

export const talentReducer = combineReducers<TalentState>({ goals, teamGoals, competencies, notes, noteForm });

/**
 * Gives undefined until `provideTalentStore` has registered the reducer, and the slice selectors
 * would then throw on reading a property.
 */
export const selectTalentFeature = createFeatureSelector<TalentState>(TALENT_FEATURE);
const selectGoals = createSelector(selectTalentFeature, state => state.goals);
const selectTeamGoals = createSelector(selectTalentFeature, state => state.teamGoals);
const selectCompetencies = createSelector(selectTalentFeature, state => state.competencies);
export const selectNotes = createSelector(selectTalentFeature, state => state.notes);
const selectNoteForm = createSelector(selectTalentFeature, state => state.noteForm);

/** Whether the note is being saved. @public */
export const selectNoteFormSubmitting = createSelector(selectNoteForm, form => form.submitting);
/** Why the note couldn't be saved. @public */
export const selectNoteFormErrorSubmit = createSelector(selectNoteForm, form => form.errorSubmit);

/** Used before the first load: pages load as soon as they know the employee, and show the placeholder until then. */
export const AWAITED_LIST: Loadable<never[]> = loading(notLoaded([]));
/**
 * As a constant it is the same object every time, so selectors that fall back to it don't signal a
 * change.
 */
export const AWAITED_DETAIL: Loadable<null> = loading(notLoaded(null));

export const selectGoalList = (employeeId: string) =>
  createSelector(selectGoals, ({ lists }) => lists[employeeId] ?? AWAITED_LIST);
/**
 * Must build the key with `itemKey`, as the reducer does; a bare goal id would find no entry and
 * give the placeholder.
 */
export const selectGoalDetail = (employeeId: string, goalId: string) =>
  createSelector(selectGoals, ({ details }) => details[itemKey(employeeId, goalId)] ?? AWAITED_DETAIL);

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
 * Gives the note without its loading flags. It follows the note's entry, so NoteEffects can wait
 * on it.
 */
export const selectNoteById = ({ noteId }: { noteId: string }) =>
  createSelector(selectNoteDetail(noteId), ({ value }) => value);
