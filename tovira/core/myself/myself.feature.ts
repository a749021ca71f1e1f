/*
 * Holds the signed-in employee's record in the store, with the actions that request it and the
 * selectors that read it. The load actions don't change the state themselves; the reducer reacts
 * only to a success, so a failed reload keeps the record that is there.
 */
import { withPayload, type EmployeeSummary } from '@frame/contracts';
import { createAction, createFeature, createReducer, createSelector, on } from '@ngrx/store';

/** Who is signed in, as the company's records know him. */
export interface Myself extends Omit<EmployeeSummary, 'coid'> {
  companyId: string;
  emails?: { type: string; address: string }[];
}

export const PostLoginLoadMyself = createAction('[Post-Login] Load Myself');
export const LoadMyself = createAction('[Myself] Load');
export const LoadMyselfSuccess = createAction('[Myself] Load Success', withPayload<Myself>());
export const LoadMyselfFail = createAction('[Myself] Load Fail', withPayload<unknown>());

export const myselfFeature = createFeature({
  name: 'myself',
  reducer: createReducer(
    { employee: null as Myself | null },
    on(LoadMyselfSuccess, (_state, { payload: employee }) => ({ employee })),
  ),
  // For `eeid` "E1" and `companyId` "C9", the default id is "E1|C9".
  extraSelectors: ({ selectEmployee }) => ({
    /** Person and company, "<eeid>|<coid>"; empty until the record is there. */
    selectDefaultId: createSelector(selectEmployee, employee =>
      employee ? `${employee.eeid}|${employee.companyId}` : '',
    ),
    selectEeid: createSelector(selectEmployee, employee => employee?.eeid ?? ''),
  }),
});
