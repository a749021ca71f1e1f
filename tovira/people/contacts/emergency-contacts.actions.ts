import { withPayload } from '@frame/contracts';
import { createAction } from '@ngrx/store';
import type { EmployeeId } from '@tovira/core/people';
import type { EmergencyContact } from './contacts-api';

export const EmergencyContactsPageEntered = createAction(
  '[Emergency Contacts Page] Entered',
  withPayload<{ id: EmployeeId }>(),
);
export const EmergencyContactDetailsPageEntered = createAction(
  '[Emergency Contact Details Page] Entered',
  withPayload<{ id: EmployeeId }>(),
);

const change = () => withPayload<{ eeid: EmployeeId; contact: EmergencyContact }>();
const ofEmployee = () => withPayload<{ eeid: EmployeeId }>();
const failure = () => withPayload<{ error: unknown }>();

export const CreateEmergencyContact = createAction('[Emergency Contact Form] Create', change());
export const CreateEmergencyContactSuccess = createAction('[Emergency Contacts] Create Success', ofEmployee());
export const CreateEmergencyContactPending = createAction('[Emergency Contacts] Create Pending');
export const CreateEmergencyContactFail = createAction('[Emergency Contacts] Create Fail', failure());

export const EditEmergencyContact = createAction('[Emergency Contact Form] Edit', change());
export const EditEmergencyContactSuccess = createAction('[Emergency Contacts] Edit Success', ofEmployee());
export const EditEmergencyContactPending = createAction('[Emergency Contacts] Edit Pending');
export const EditEmergencyContactFail = createAction('[Emergency Contacts] Edit Fail', failure());

export const RemoveEmergencyContact = createAction('[Emergency Contact Details Page] Remove', change());
export const RemoveEmergencyContactSuccess = createAction('[Emergency Contacts] Remove Success', ofEmployee());
export const RemoveEmergencyContactPending = createAction('[Emergency Contacts] Remove Pending');
export const RemoveEmergencyContactFail = createAction('[Emergency Contacts] Remove Fail', failure());
