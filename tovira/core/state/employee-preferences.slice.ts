import { withPayload } from '@frame/contracts';
import { createAction, createFeature, createReducer, createSelector, on } from '@ngrx/store';

type EmployeePreferences = Record<string, unknown>;

/** Updates the given preferences and keeps the employee's others. */
export const SetEmployeePreferences = createAction(
  '[Employee Preferences] Set',
  withPayload<{ employeeId: string; preferences: EmployeePreferences }>(),
);

/** The part of an employee id that is the same in every company of the group. */
const eeidOf = (employeeId: string) => employeeId.split('|')[0];

/** Preferences of each user of this device. */
export const employeePreferencesFeature = createFeature({
  name: 'employeePreferences',
  reducer: createReducer(
    { userPreferencesByEmployee: {} as Record<string, EmployeePreferences> },
    on(SetEmployeePreferences, ({ userPreferencesByEmployee }, { payload: { employeeId, preferences } }) => {
      const eeid = eeidOf(employeeId);
      const changed = { ...userPreferencesByEmployee[eeid], ...preferences };
      return { userPreferencesByEmployee: { ...userPreferencesByEmployee, [eeid]: changed } };
    }),
  ),
});

export const getEmployeePreferences = (employeeId: string) =>
  createSelector(
    employeePreferencesFeature.selectUserPreferencesByEmployee,
    (all): EmployeePreferences | undefined => all[eeidOf(employeeId)],
  );
