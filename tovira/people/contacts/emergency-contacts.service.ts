/*
 * Reads and changes emergency contacts through the gateway and turns them into the views that the
 * pages show. A feature flag picks version 1 or 2 of the interface; version 1 answers are mapped
 * at once, so callers see one shape. Reading a list for display also fills in texts for codes,
 * from the same lists that the form uses. The changes use the plain list without those texts to
 * find out whether a record exists, was altered or is gone.
 */
import { Injectable, inject } from '@angular/core';
import { FeatureFlagsService } from '@frame/feature-flags';
import { GatewayClient, type GatewayPath } from '@frame/http';
import { isSame } from '@tovira/core/http/is-same';
import { changeRecord, unlessDone, type FindableChange } from '@tovira/core/http/record-writes';
import { SecondTries } from '@tovira/core/http/second-tries';
import { extractIds, type Code, type EmployeeId } from '@tovira/core/people';
import type { Approver, WorkflowAnswer } from '@tovira/core/workflow';
import { catchError, map, of, switchMap, take, type Observable } from 'rxjs';
import { EmployeeRightsService } from '../employee-rights.service';
import { formatPhoneNumber } from '@tovira/ui/formats/phone-number';
import { digitsOnly } from '../records/phone-numbers';
import {
  ContactPath,
  PhoneType,
  mapV1EmergencyContactToV2,
  mapV2EmergencyContactToV1,
  type ContactPhone,
  type EmergencyContact,
  type EmergencyContactFormData,
  type EmergencyContactV1,
} from './contacts-api';

/**
 * One phone ready for display: `number` is already formatted and is not meant to be sent back.
 */
export interface ContactPhoneEntry extends ContactPhone {
  /** A translation key, or for the other phone the description of its kind. */
  label: string;
  type: { code: PhoneType };
  /** Always empty: a work extension is part of `number`. */
  extension: '';
}

/**
 * What the pages show, next to the untouched contact. Texts added later go into the view's own
 * fields, so `contact` keeps the codes that the form needs.
 */
export interface EmergencyContactView {
  contactId: string;
  fullName: string;
  relationshipDescription: string;
  phoneList: ContactPhoneEntry[];
  /** The form's initial data. */
  contact: EmergencyContact;
}

/** The preferred phone comes first. */
export function getPhoneList({
  homePhone,
  workPhone,
  cellPhone,
  cellPhoneDescription,
  phonePreference,
}: EmergencyContact): ContactPhoneEntry[] {
  const list: ContactPhoneEntry[] = [];
  // Skips a phone without a number. The preferred one goes to the front and the rest keep the
  // order of the calls: with home, work and other present and work preferred, the result is work,
  // home, other.
  const add = (phone: ContactPhone | null | undefined, code: PhoneType, label: string, ending = '') => {
    if (!phone?.number) return;
    const number = formatPhoneNumber(String(phone.number), phone.country?.code) + ending;
    list[code === phonePreference ? 'unshift' : 'push']({
      label,
      type: { code },
      number,
      country: phone.country,
      extension: '',
    });
  };
  add(homePhone, PhoneType.HOME, 'pellora.HomePhoneShort');
  // With extension 123 the number ends in " ; 123". Without one it ends in a single space, which
  // callers trim if it matters.
  add(
    workPhone,
    PhoneType.WORK,
    'pellora.WorkPhoneShort',
    workPhone?.extension ? ` ; ${digitsOnly(workPhone.extension)}` : ' ',
  );
  add(cellPhone, PhoneType.OTHER, cellPhoneDescription ?? '');
  return list;
}

export const getPhoneListFromV1 = (contact: EmergencyContactV1) => getPhoneList(mapV1EmergencyContactToV2(contact));

/**
 * A contact that has no id yet gives an empty string. The conversion to a string lets ids be
 * compared with ===.
 */
const idOf = ({ contactId = '' }: EmergencyContact) => String(contactId);

/**
 * Leaves out the suffix, which is just a code here; withTexts adds its description for display.
 */
export const nameOf = ({ firstName, middleName, lastName }: EmergencyContact) =>
  [firstName, middleName, lastName].filter(Boolean).join(' ');

export const mapToEmergencyContactView = (contact: EmergencyContact): EmergencyContactView => ({
  contactId: idOf(contact),
  fullName: nameOf(contact),
  relationshipDescription: contact.relationshipDescription ?? '',
  phoneList: getPhoneList(contact),
  contact,
});

export const mapEmergencyContactViewV1ToV2 = (contact: EmergencyContactV1) =>
  mapToEmergencyContactView(mapV1EmergencyContactToV2(contact));

/** The gateway's code for "none". */
const NONE = 'Z';

/**
 * Moves the "none" entry to the front and keeps the order of the others: A, Z, B becomes Z, A, B.
 * A list without that entry comes back as it is.
 */
function noneFirst(list: Code[]): Code[] {
  const none = list.find(({ code }) => code === NONE);
  return none ? [none, ...list.filter(item => item !== none)] : list;
}

/** Requests contain only the codes. */
const withoutDescriptions = ({ relationshipDescription: _, cellPhoneDescription: __, ...contact }: EmergencyContact) =>
  contact;

@Injectable({ providedIn: 'root' })
export class EmergencyContactsService {
  private readonly gateway = inject(GatewayClient);
  private readonly rights = inject(EmployeeRightsService);
  private readonly tries = new SecondTries<EmergencyContactView[]>();
  /**
   * take(1) makes each call settle on one version; a flag that changes during a request cannot
   * send it a second time through switchMap.
   */
  private readonly version$ = inject(FeatureFlagsService)
    .isOn('EMERGENCY_CONTACTS_V2')
    .pipe(
      take(1),
      map(isOn => (isOn ? 'v2' : 'v1')),
    );

  // For code that gets this service injected.
  readonly getPhoneList = getPhoneList;
  readonly getPhoneListFromV1 = getPhoneListFromV1;

  /**
   * The list for display. Code that compares contacts uses readList, which spares the extra
   * request for texts.
   */
  getList(id: EmployeeId): Observable<EmergencyContactView[]> {
    return this.readList(id).pipe(switchMap(list => this.withTexts(list)));
  }

  private readList(id: EmployeeId): Observable<EmergencyContactView[]> {
    return this.version$.pipe(
      switchMap(version => {
        // The gateway wants just the `eeid` part of the employee id.
        const options = { params: { version, eeid: extractIds(id).eeid } };
        return version === 'v2'
          ? this.gateway
              .getList<EmergencyContact>(ContactPath.list, options)
              .pipe(map(list => list.map(mapToEmergencyContactView)))
          : this.gateway
              .getList<EmergencyContactV1>(ContactPath.list, options)
              .pipe(map(list => list.map(mapEmergencyContactViewV1ToV2)));
      }),
    );
  }

  /** The gateway sends only the codes of suffixes, and perhaps of relationships. */
  private withTexts(list: EmergencyContactView[]): Observable<EmergencyContactView[]> {
    // Complete means that a relationship code, if there is one, has its text, and that the suffix
    // is missing or "none".
    const isComplete = ({ contact, relationshipDescription }: EmergencyContactView) =>
      (relationshipDescription || !contact.relationship) && (contact.suffix || NONE) === NONE;
    // Spares the request for the form data when no text is missing; an empty list ends here too.
    if (list.every(isComplete)) return of(list);
    return this.getFormData().pipe(
      map(({ relationships, suffixes }) => {
        // Gives an empty string for "none", for an unknown code and for a missing list, and the
        // filter below then drops it. If the suffix JR is described as "Jr.", "Ann Lee" becomes
        // "Ann Lee Jr.".
        const textOf = (codes: Code[] | undefined, code = '') =>
          (code !== NONE && codes?.find(item => item.code === code)?.description) || '';
        return list.map(view => ({
          ...view,
          fullName: [view.fullName, textOf(suffixes, view.contact.suffix)].filter(Boolean).join(' '),
          relationshipDescription: view.relationshipDescription || textOf(relationships, view.contact.relationship),
        }));
      }),
      catchError(() => of(list)),
    );
  }

  /**
   * Puts "none" first in each list of choices. Object.fromEntries loses the names of the lists
   * from the type, hence the cast.
   */
  getFormData(): Observable<EmergencyContactFormData> {
    return this.gateway
      .get<EmergencyContactFormData>(ContactPath.formData)
      .pipe(
        map(
          lists =>
            Object.fromEntries(
              Object.entries(lists).map(([name, list]) => [name, noneFirst(list)]),
            ) as EmergencyContactFormData,
        ),
      );
  }

  create(id: EmployeeId, contact: EmergencyContact, approvers: Approver[]): FindableChange<WorkflowAnswer> {
    // Servers write phone numbers in their own way.
    const { firstName, middleName, lastName, suffix } = contact;
    // The finder treats a listed contact as the created one if all three names and the suffix are
    // the same, and answers with its id as an applied change. Phones are left out of the
    // comparison, since the same number may come back in another format.
    return this.tries.make(
      { id, contact },
      this.write('post', ContactPath.create, id, contact, approvers),
      list =>
        list
          .filter(known => isSame({ firstName, middleName, lastName, suffix }, known.contact))
          .map(({ contactId }) => ({ id: contactId, workflowStatus: 'applied' as const })),
      this.readList(id),
    );
  }

  /** @param shown the values with which the form opened */
  edit(
    id: EmployeeId,
    contact: EmergencyContact,
    shown: EmergencyContact,
    approvers: Approver[],
  ): FindableChange<WorkflowAnswer | undefined> {
    // The contact as the server has it now, or undefined if it is no longer in the list. The
    // descriptions are removed because they are display texts and not part of a request.
    const latest$ = this.readList(id).pipe(
      map(list => list.find(({ contactId }) => contactId === idOf(contact))),
      map(latest => latest && withoutDescriptions(latest.contact)),
    );
    // The write sends the contact that changeRecord hands over, which need not be the form's own
    // object.
    return changeRecord(latest$, shown, contact, changed => this.write('put', ContactPath.one, id, changed, approvers));
  }

  remove(id: EmployeeId, contact: EmergencyContact, approvers: Approver[]): FindableChange<WorkflowAnswer | undefined> {
    const removal$ = this.gateway.delete<WorkflowAnswer>(ContactPath.one, {
      params: { version: 'v1', eeid: extractIds(id).eeid, contactId: idOf(contact) },
      body: { data: contact, approvers },
    });
    // The removal counts as done once no contact in a fresh list has this id, which also holds for
    // an empty list.
    const isGone$ = this.readList(id).pipe(map(list => !list.some(({ contactId }) => contactId === idOf(contact))));
    return unlessDone(removal$, isGone$);
  }

  /**
   * The one rule for viewing, used by the summary card and by the effects alike, so that they
   * cannot disagree.
   */
  canIViewEmergencyContacts(id: EmployeeId): Observable<boolean> {
    return this.rights.mayView(id, {
      own: ['CORE_MYSELF_EMERGENCY_CONTACTS_VIEW'],
      team: 'CORE_TEAM_EMERGENCY_CONTACTS_VIEW',
    });
  }

  /**
   * Shared by create and edit: converts the contact back for version 1, so callers can stay with
   * the version 2 shape. A new contact without an id sends an empty `contactId`.
   */
  private write(
    method: 'post' | 'put',
    path: GatewayPath,
    id: EmployeeId,
    contact: EmergencyContact,
    approvers: Approver[],
  ) {
    return this.version$.pipe(
      switchMap(version =>
        this.gateway[method]<WorkflowAnswer>(
          path,
          { data: version === 'v2' ? contact : mapV2EmergencyContactToV1(contact), approvers },
          { params: { version, eeid: extractIds(id).eeid, contactId: idOf(contact) } },
        ),
      ),
    );
  }
}
