/*
 * Defines the actions that the emergency contact pages, the form and the effects exchange. Each
 * change starts with one request action and ends in a success, pending or fail action that carries
 * the request as `write`. Pending means that the change waits for approval, so the stored contacts
 * are not yet different.
 */
import { withPayload } from '@frame/contracts';
import { createAction, type Action } from '@ngrx/store';
import type { EmployeeId } from '@tovira/core/people';
import type { EmergencyContact } from './contacts-api';

/**
 * The id may still be incomplete here; the effects complete it before they load contacts.
 */
export const EmergencyContactsPageEntered = createAction(
  '[Emergency Contacts Page] Entered',
  withPayload<{ id: EmployeeId }>(),
);
export const EmergencyContactDetailsPageEntered = createAction(
  '[Emergency Contact Details Page] Entered',
  withPayload<{ id: EmployeeId }>(),
);

const change = () => withPayload<{ eeid: EmployeeId; contact: EmergencyContact }>();
/**
 * `write` is the very action that asked for the change, so a listener can tell which of several
 * requests has ended. It is typed as a plain Action, hence the separate `eeid`.
 */
const success = () => withPayload<{ write: Action; eeid: EmployeeId }>();
const pending = () => withPayload<{ write: Action }>();
const failure = () => withPayload<{ write: Action; error: unknown }>();

export const CreateEmergencyContact = createAction('[Emergency Contact Form] Create', change());
export const CreateEmergencyContactSuccess = createAction('[Emergency Contacts] Create Success', success());
export const CreateEmergencyContactPending = createAction('[Emergency Contacts] Create Pending', pending());
export const CreateEmergencyContactFail = createAction('[Emergency Contacts] Create Fail', failure());

export const EditEmergencyContact = createAction(
  '[Emergency Contact Form] Edit',
  // `shown` has the values with which the form opened.
  withPayload<{ eeid: EmployeeId; contact: EmergencyContact; shown: EmergencyContact }>(),
);
export const EditEmergencyContactSuccess = createAction('[Emergency Contacts] Edit Success', success());
export const EditEmergencyContactPending = createAction('[Emergency Contacts] Edit Pending', pending());
export const EditEmergencyContactFail = createAction('[Emergency Contacts] Edit Fail', failure());

/**
 * Takes the whole contact, not just its id, because the toasts need the name and the request sends
 * the contact as data.
 */
export const RemoveEmergencyContact = createAction('[Emergency Contact Details Page] Remove', change());
export const RemoveEmergencyContactSuccess = createAction('[Emergency Contacts] Remove Success', success());
export const RemoveEmergencyContactPending = createAction('[Emergency Contacts] Remove Pending', pending());
export const RemoveEmergencyContactFail = createAction('[Emergency Contacts] Remove Fail', failure());
