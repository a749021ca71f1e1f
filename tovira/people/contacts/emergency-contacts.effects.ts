/*
 * Turns the page and form actions for emergency contacts into gateway calls, follow-up loads and
 * toasts. Entering a page loads flags, contacts and pending items, or sends the user home if the
 * view right is missing. Create, edit and remove requests pass through a write queue and the
 * approval workflow, which leads to success, pending or failure actions. After a success the
 * contacts are loaded again; after a pending answer the pending inbox items are loaded instead. A
 * small service that opens the contact form is here too, for use by the components.
 */
import { Injectable, inject } from '@angular/core';
import { ShowToastLocalized, ToastType } from '@frame/contracts';
import { FeatureFlagsService } from '@frame/feature-flags';
import { NavigationDataService } from '@frame/navigation';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { InboxItemProcessed, LoadPendingInboxItemsById } from '@tovira/communication';
import { EmployeeDataService, MyselfDataService, PLEmployeeService, type EmployeeId } from '@tovira/core/people';
import { injectWriteQueue } from '@tovira/core/state/write-queue';
import { WorkflowJobCode, WorkflowService, workflowPendingToast } from '@tovira/core/workflow';
import { FormOpener } from '@tovira/ui/forms/form-opener.service';
import { filter, map, switchMap, take, tap, withLatestFrom } from 'rxjs';
import { LoadEmergencyContacts, getEmployeeEmergencyContacts } from '../people.slice';
import { RecordChangesService, removalToasts } from '../records/record-changes.service';
import { replaceWithHome } from '../records/record-page';
import type { EmergencyContact } from './contacts-api';
import { EmergencyContactsService, nameOf } from './emergency-contacts.service';
import * as Contacts from './emergency-contacts.actions';

const loadPending = (employeeId: EmployeeId) =>
  LoadPendingInboxItemsById({ employeeId, jobCode: WorkflowJobCode.Contacts });

/**
 * Describes a change to the workflow: whose record it is, which kind of job, and the changed data.
 */
const changeOf = (employeeId: EmployeeId, data: unknown) => ({ employeeId, jobCode: WorkflowJobCode.Contacts, data });

/**
 * Callers that add a contact leave `contact` out.
 */
interface ContactInputs {
  employeeId: EmployeeId;
  contact?: EmergencyContact;
}

/**
 * Provided in root, so components can open the form without depending on the effects class.
 */
@Injectable({ providedIn: 'root' })
export class EmergencyContactModal {
  private readonly forms = inject(FormOpener);

  createAddEditModal(inputs: ContactInputs | (() => ContactInputs)): Promise<unknown> {
    // The form is imported when it is first opened, which keeps its code out of the bundle of the
    // pages that offer it.
    const form = async () => (await import('./emergency-contact-form.component')).EmergencyContactFormComponent;
    return this.forms.open(form, inputs);
  }
}

/**
 * The field order matters: createEffect runs its function at once, so the injected services, the
 * write queue and the shared page stream must be set before the effects that use them.
 */
@Injectable()
export class EmergencyContactsEffects {
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly emergencyContacts = inject(EmergencyContactsService);
  private readonly employeeDataSvc = inject(EmployeeDataService);
  private readonly plEmployees = inject(PLEmployeeService);
  private readonly myself = inject(MyselfDataService);
  private readonly featureFlagsService = inject(FeatureFlagsService);
  private readonly navigationService = inject(NavigationDataService);
  private readonly workflow = inject(WorkflowService);
  private readonly changes = inject(RecordChangesService);
  private readonly queueWrites = injectWriteQueue();

  /**
   * The employee id of each entry to the list or details page. Empty ids are dropped, so the
   * effects built on this stream can rely on having one.
   */
  private readonly navigatedToECRelatedPagesActions$ = this.actions.pipe(
    ofType(Contacts.EmergencyContactsPageEntered, Contacts.EmergencyContactDetailsPageEntered),
    map(({ payload }) => payload.id),
    filter(Boolean),
  );

  /**
   * Loads the team flags just for somebody else's contacts; for the user's own id the inner stream
   * ends without a value. take(1) settles that question once per entry. With dispatch false the
   * ids that come out are not sent to the store as actions.
   */
  readonly loadEmployeeFeatureFlags$ = createEffect(
    () =>
      this.navigatedToECRelatedPagesActions$.pipe(
        switchMap(id =>
          this.myself.isMyself(id).pipe(
            take(1),
            filter(isMyself => !isMyself),
            map(() => id),
          ),
        ),
        tap(id =>
          this.featureFlagsService.loadEmployeeFeatureFlags(id, [
            'CORE_TEAM_EMERGENCY_CONTACTS_VIEW',
            'CORE_TEAM_EMERGENCY_CONTACTS_CREATE',
            'CORE_TEAM_EMERGENCY_CONTACTS_UPDATE',
            'CORE_TEAM_TERMINATION_VIEW',
          ]),
        ),
      ),
    { dispatch: false },
  );

  /**
   * Passes on the complete id from ifViewable, not the one from the route. Without the right
   * nothing is emitted, and so nothing is loaded.
   */
  readonly loadContacts$ = createEffect(() =>
    this.navigatedToECRelatedPagesActions$.pipe(
      switchMap(id => this.ifViewable(id)),
      map(eeid => LoadEmergencyContacts({ eeid })),
    ),
  );

  /** The user may have approved a change to the contacts that they saw last. */
  readonly reloadAfterDecision$ = createEffect(() =>
    this.actions.pipe(
      ofType(InboxItemProcessed),
      withLatestFrom(this.navigatedToECRelatedPagesActions$, (_decision, eeid) => eeid),
      filter(eeid => !!this.store.selectSignal(getEmployeeEmergencyContacts({ eeid }))()),
      map(eeid => LoadEmergencyContacts({ eeid })),
    ),
  );

  /**
   * On the person hub this runs for the user's own record alone, the reverse of the filter for the
   * team flags. For other employees the pending items are loaded on entry to the contacts page.
   */
  readonly loadMyselfPendingContactWorkflowItemsCount$ = createEffect(() =>
    this.employeeDataSvc.onNavigatedToPersonHub().pipe(
      switchMap(({ payload: { id } }) =>
        this.myself.isMyself(id).pipe(
          take(1),
          filter(Boolean),
          switchMap(() => this.ifViewable(id)),
        ),
      ),
      map(loadPending),
    ),
  );

  readonly loadPendingContactWorkflowItemsCount$ = createEffect(() =>
    this.actions.pipe(
      ofType(Contacts.EmergencyContactsPageEntered),
      switchMap(({ payload }) => this.ifViewable(payload.id)),
      map(loadPending),
    ),
  );

  /**
   * Success first reports the end of the write and then reloads, so that the list shows what the
   * server stored. Pending loads the inbox items instead, since the contacts have not changed yet.
   * The second argument of queueWrites names the record by employee, not by contact.
   */
  readonly createEmergencyContact$ = createEffect(() =>
    this.actions.pipe(
      ofType(Contacts.CreateEmergencyContact),
      this.queueWrites(
        write => {
          const { eeid, contact } = write.payload;
          return this.workflow.submit(
            approvers => this.emergencyContacts.create(eeid, contact, approvers),
            {
              onSuccess: () => [
                Contacts.CreateEmergencyContactSuccess({ write, eeid }),
                LoadEmergencyContacts({ eeid }),
              ],
              onPending: () => [
                Contacts.CreateEmergencyContactPending({ write }),
                loadPending(eeid),
                workflowPendingToast(
                  'CreateEmergencyContactRequestPending',
                  this.changes.headerOf(eeid, nameOf(contact)),
                ),
              ],
              // Lets the workflow ask for fresh contacts without reporting a success, a pending
              // change or a failure.
              reload: () => [LoadEmergencyContacts({ eeid })],
              onFail: error => Contacts.CreateEmergencyContactFail({ write, error }),
            },
            changeOf(eeid, contact),
          );
        },
        ({ payload }) => this.changes.recordOf(payload.eeid),
      ),
    ),
  );

  /**
   * Follows the same path as a create, but also hands over `shown`, against which the service
   * compares the latest stored contact and the new values.
   */
  readonly editEmergencyContact$ = createEffect(() =>
    this.actions.pipe(
      ofType(Contacts.EditEmergencyContact),
      this.queueWrites(
        write => {
          const { eeid, contact, shown } = write.payload;
          return this.workflow.submit(
            approvers => this.emergencyContacts.edit(eeid, contact, shown, approvers),
            {
              onSuccess: () => [Contacts.EditEmergencyContactSuccess({ write, eeid }), LoadEmergencyContacts({ eeid })],
              onPending: () => [
                Contacts.EditEmergencyContactPending({ write }),
                loadPending(eeid),
                workflowPendingToast(
                  'EditEmergencyContactRequestPending',
                  this.changes.headerOf(eeid, nameOf(contact)),
                ),
              ],
              reload: () => [LoadEmergencyContacts({ eeid })],
              // Create and edit hand the error on in their fail action and raise no message here,
              // unlike a removal.
              onFail: error => Contacts.EditEmergencyContactFail({ write, error }),
            },
            changeOf(eeid, contact),
          );
        },
        ({ payload }) => this.changes.recordOf(payload.eeid),
      ),
    ),
  );

  /**
   * Unlike create and edit, a removal shows a toast on success as well, and reports its own
   * failure to the user.
   */
  readonly removeEmergencyContact$ = createEffect(() =>
    this.actions.pipe(
      ofType(Contacts.RemoveEmergencyContact),
      this.queueWrites(
        write => {
          const { eeid, contact } = write.payload;
          // The name is taken from the request before the call, because the contact may be gone
          // from the store by the time the toast is built.
          const fullName = nameOf(contact);
          const { saved, pending } = removalToasts(fullName);
          // Both toasts share this header and type. The texts from removalToasts are spread last,
          // so they would win over a shared property with the same name.
          const toast = { header: this.changes.headerOf(eeid), type: ToastType.Success };
          return this.workflow.submit(
            approvers => this.emergencyContacts.remove(eeid, contact, approvers),
            {
              onSuccess: () => [
                Contacts.RemoveEmergencyContactSuccess({ write, eeid }),
                ShowToastLocalized({ id: 'EmergencyContactRemoved', ...toast, ...saved }),
                LoadEmergencyContacts({ eeid }),
              ],
              onPending: () => [
                Contacts.RemoveEmergencyContactPending({ write }),
                loadPending(eeid),
                ShowToastLocalized({ id: 'EmergencyContactRemovalPending', ...toast, ...pending }),
              ],
              reload: () => [LoadEmergencyContacts({ eeid })],
              onFail: error => {
                // Tells the user about the failure before the fail action goes out, with the name
                // of the contact concerned.
                this.changes.tellFailure(eeid, error, fullName);
                return Contacts.RemoveEmergencyContactFail({ write, error });
              },
            },
            changeOf(eeid, { removed: contact.contactId }),
          );
        },
        ({ payload }) => this.changes.recordOf(payload.eeid),
      ),
    ),
  );

  /**
   * Only the first answer about the right counts for each entry, so a later change does not move
   * the user off the page. Home replaces the page, and the toast then says why.
   */
  readonly navigateToHomePageWhenForbidden$ = createEffect(() =>
    this.navigatedToECRelatedPagesActions$.pipe(
      switchMap(id => this.emergencyContacts.canIViewEmergencyContacts(id).pipe(take(1))),
      filter(mayView => !mayView),
      tap(() => replaceWithHome(this.navigationService)),
      map(() =>
        ShowToastLocalized({
          id: 'EmergencyContactForbidden',
          translationKey: 'mobile.http.noPermission',
          type: ToastType.Danger,
        }),
      ),
    ),
  );

  /** The complete id, if the user may see that employee's contacts. */
  private ifViewable(id: EmployeeId) {
    // Completes the id first, since the rights are asked for the complete one. A refusal ends the
    // inner stream without a value or an error, so callers need no branch for it.
    return this.plEmployees.getCompleteEmployeeId(id).pipe(
      switchMap(completeId =>
        this.emergencyContacts.canIViewEmergencyContacts(completeId).pipe(
          take(1),
          filter(Boolean),
          map(() => completeId),
        ),
      ),
    );
  }
}
