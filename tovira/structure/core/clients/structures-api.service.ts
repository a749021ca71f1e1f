/*
 * Handles structures as a whole: activating the company, listing, creating and saving structures,
 * publishing or deleting their trees, and importing positions from files. The requests go through
 * the helpers of StructureClient. Several changes don't trust a failed response and read the state
 * of the server afterwards, which decides whether the failure is passed on. Saving merges the
 * texts with the latest version, but takes status and levels by rules of its own. Creating needs
 * the tries that the service keeps between calls.
 */
import { Injectable } from '@angular/core';
import { ExplainedError } from '@frame/http/explained-error';
import { changeRecord } from '@tovira/core/http/record-writes';
import { SecondTries } from '@tovira/core/http/second-tries';
import { map, of, switchMap, type Observable } from 'rxjs';
import {
  ACTIVE,
  PENDING,
  StructurePath,
  StructureStatus,
  type AccessRights,
  type ActivationAnswer,
  type ActivationRequest,
  type DefaultOrgRules,
  type ImportProgress,
  type NotificationStatus,
  type Structure,
  type StructureCreationRequest,
  type StructureSaveRecord,
  type StructureUpdate,
  type SupportedLocale,
  type TenantStatus,
} from '../structure-api';
import { StructureClient } from './structure-client';

/** The positions side may report a draft as generated. */
const withDraftStatus = (structure: Structure): Structure =>
  !structure.isBsStructure && structure.status === StructureStatus.GENERATIONCOMPLETED
    ? { ...structure, status: StructureStatus.DRAFT }
    : structure;

/** It may have no name in the user's language. */
const withTitle = (structure: Structure): Structure => ({
  ...withDraftStatus(structure),
  title: structure.title || (structure.translations?.find(({ title }) => title)?.title ?? ''),
});

@Injectable({ providedIn: 'root' })
export class BsPaTenantApiService extends StructureClient {
  getAccessRights(): Observable<AccessRights> {
    return this.get('BsPaTenantApiService.getAccessRights', StructurePath.rights);
  }

  /**
   * A company without a record gives an empty object, so its statusCode is undefined and fits
   * neither ACTIVE nor PENDING below.
   */
  getTenantStatus(): Observable<TenantStatus> {
    return this.getIfAny<TenantStatus>('BsPaTenantApiService.getTenantStatus', StructurePath.tenant, {});
  }

  /**
   * If the request fails, the status of the company decides what is emitted: the status itself,
   * the answer to a second request, or the error.
   */
  activateTenant(request: ActivationRequest, isPaSide: boolean): Observable<Partial<ActivationAnswer>> {
    const path = isPaSide ? StructurePath.activatePaSide : StructurePath.activateBsSide;
    // Used for the first request and for the repeated one, so that both go to the same side.
    const send = (body: ActivationRequest) =>
      this.post<ActivationAnswer>('BsPaTenantApiService.activateTenant', path, { body });
    // The company is pending once the positions side has the request, which can be repeated to learn its status.
    const find$ = this.getTenantStatus().pipe(
      switchMap(({ statusCode }) => {
        // The activation is complete, so the answer is built from the status.
        if (statusCode === ACTIVE) return of({ data: { statusCode } });
        // Pending is a sign of success on the positions side alone. If that response is lost, the
        // request is repeated with ACTIVE, and its answer becomes the result. On the other side,
        // or with any other status, undefined leaves the activation failed.
        return isPaSide && statusCode === PENDING ? send({ data: { statusCode: ACTIVE } }) : of(undefined);
      }),
    );
    return this.orFound(send(request), find$);
  }

  getLocales(): Observable<SupportedLocale[]> {
    return this.getList('BsPaTenantApiService.getLocales', StructurePath.locales);
  }

  /**
   * Titles are filled in here: a structure with an empty title and the translations "" and
   * "Hospital" is listed as "Hospital". If no translation has a title either, it is an empty text.
   */
  getStructureList(isPaSide = true): Observable<Structure[]> {
    return this.getList<Structure>(
      'BsPaTenantApiService.getStructureList',
      isPaSide ? StructurePath.paStructures : StructurePath.bsStructures,
    ).pipe(map(structures => structures.map(withTitle)));
  }
}

/**
 * Finds structures that may be the one just created. The list has one title for each, so it may be
 * that of any entered language: with "Hospital" and "Klinik" entered, a listed "Klinik" matches.
 * Titles must be exactly equal, including spaces and case.
 */
const isLike = (body: StructureCreationRequest) => {
  const titles = (body.translations ?? [body]).map(({ title }) => title);
  return (structures: Structure[]) => structures.filter(({ title }) => titles.includes(title));
};

@Injectable({ providedIn: 'root' })
export class AddStructureApiService extends StructureClient {
  /**
   * isCreated and createNewStructure must share this object, since the first asks about tries that
   * the second has made.
   */
  private readonly tries = new SecondTries<Structure[]>();
  /**
   * Nothing is requested here. Each subscription sends a new request, so a search after a failed
   * creation sees the current list.
   */
  private readonly structures$ = this.getList<Structure>(
    'AddStructureApiService.getStructures',
    StructurePath.bsStructures,
  );

  getDefaultOrgRules(): Observable<DefaultOrgRules> {
    return this.get('AddStructureApiService.getDefaultOrgRules', StructurePath.defaultOrgRules);
  }

  /** Whether an earlier try has created the structure although its response was lost. */
  isCreated(body: StructureCreationRequest): Observable<boolean> {
    // The same body and the same comparison as in createNewStructure are needed, or the earlier
    // try wouldn't be recognised.
    return this.tries.madeBefore(body, isLike(body), this.structures$).pipe(map(made => !!made));
  }

  createNewStructure(body: StructureCreationRequest, isLocalised: boolean): Observable<{ structureId?: string }> {
    const create$ = this.post<{ structureId: string }>(
      'AddStructureApiService.createNewStructure',
      isLocalised ? StructurePath.localisedStructures : StructurePath.bsStructures,
      { body },
    );
    // The id may be missing from the response. create() then searches the list, and if that
    // doesn't help, structureId is undefined although the structure exists.
    const id$ = create$.pipe(map(({ structureId }) => structureId));
    return this.create(this.tries, body, id$, isLike(body), this.structures$).pipe(
      map(structureId => ({ structureId })),
    );
  }

  getStructure(structureId: string, isBsSide = false): Observable<Structure> {
    return this.get(
      'AddStructureApiService.getStructure',
      isBsSide ? StructurePath.bsStructure : StructurePath.paStructure,
      { params: { structureId } },
    );
  }

  /** Sends all settings. What somebody else has changed since the form opened stays. */
  saveStructure({ structureId, data, shown }: StructureSaveRecord): Observable<Partial<Structure>> {
    // Both ways of saving end here: directly with the data of the form, or with the merged data.
    const send = (body: StructureUpdate) =>
      this.post<Structure>('AddStructureApiService.saveStructure', StructurePath.update, {
        params: { structureId },
        body,
      });
    // Without the state that the form showed, there is nothing to compare, so the data goes out as
    // entered.
    if (!shown) return send(data);
    // A structure without translations gets a list with one entry, which borrows its other fields
    // from the first entered text. With "en" entered, the title "A" becomes an "en" entry with the
    // title "A". Both sides then have a localeCode by which they can be matched.
    const textsOf = ({ title, description, translations }: Structure) => ({
      translations: translations ?? [{ ...data.translations[0], title, description }],
    });
    // Asks for translations just if the form had them, so that both versions have the same form.
    // The status must pass through withDraftStatus, because it is sent back below.
    const latest$ = this.get<Structure>('AddStructureApiService.getStructure', StructurePath.paStructure, {
      params: { structureId },
      query: { localized: !!shown.translations },
    }).pipe(map(withDraftStatus));
    // Only the texts are compared and merged. Status and levels are settled in the callback, from
    // the latest version.
    return changeRecord(
      latest$,
      shown,
      { translations: data.translations },
      ({ translations }, latest) => {
        // If there is no latest version, the one from the form takes its place.
        const { status, orgTypeRules } = latest ?? shown;
        // Somebody else has published or deactivated it since. A new tree would delete its positions.
        const isFinal = status === StructureStatus.PUBLISHED || status === StructureStatus.DEACTIVATED;
        // This stops nothing but the request for a new tree. Texts of a published structure can
        // still be saved.
        if (data.status === StructureStatus.GEN_IN_PROGRESS && isFinal)
          throw new ExplainedError('The structure is no draft any more', 'cxhr.positionStructure.settingsPage.noDraft');
        // The form's status counts only when it asks for a new tree. If somebody publishes the
        // structure while a draft is open in the form, saving a new title sends PUBLISHED, and not
        // the outdated draft status.
        return send({
          ...data,
          status: data.status === StructureStatus.GEN_IN_PROGRESS ? data.status : status,
          // Chosen levels replace all others, since they make a new tree.
          orgTypeRules: data.rulesModified ? data.orgTypeRules : orgTypeRules,
          translations,
        });
      },
      textsOf,
      [],
      { translations: 'localeCode' },
    ).pipe(map(answer => answer ?? {}));
  }

  /**
   * Nothing is looked up after a failure here, so the error reaches the caller even if the server
   * has deleted the positions.
   */
  deletePositionsFromStructure(structureId: string): Observable<object> {
    return this.post('AddStructureApiService.deletePositionsFromStructure', StructurePath.deletePositions, {
      params: { structureId },
    });
  }
}

@Injectable({ providedIn: 'root' })
export class BusinessStructureListApiService extends StructureClient {
  getBsTree(structureId: string, isLocalised: boolean): Observable<Structure> {
    return this.get<Structure>('BusinessStructureListApiService.getBsTree', StructurePath.paStructure, {
      params: { structureId },
      query: { localized: isLocalised },
    }).pipe(map(withDraftStatus));
  }

  validateStructureCreation(): Observable<{ isValid: boolean }> {
    return this.get('BusinessStructureListApiService.validateStructureCreation', StructurePath.creationCheck);
  }

  /**
   * Without a record, this emits an empty object instead of failing.
   */
  getNotificationStatus(structureId: string): Observable<NotificationStatus> {
    return this.getIfAny<NotificationStatus>(
      'BusinessStructureListApiService.getNotificationStatus',
      StructurePath.notificationStatus,
      {},
      { params: { structureId } },
    );
  }

  /**
   * If the request fails but the structure is published by then, the structure is emitted as the
   * answer.
   */
  publishTree(structureId: string): Observable<object> {
    return this.orFound(
      this.post('BusinessStructureListApiService.publishTree', StructurePath.publish, { params: { structureId } }),
      this.withStatus(structureId, StructureStatus.PUBLISHED),
    );
  }

  deactivateTree(structureId: string): Observable<object> {
    return this.orFound(
      this.post('BusinessStructureListApiService.deactivateTree', StructurePath.deactivate, {
        params: { structureId },
      }),
      this.withStatus(structureId, StructureStatus.DEACTIVATED),
    );
  }

  /**
   * For orFound: any other status gives undefined, and the change then counts as not made.
   */
  private withStatus(structureId: string, wanted: StructureStatus): Observable<object | undefined> {
    return this.getBsTree(structureId, false).pipe(
      map(structure => (structure.status === wanted ? structure : undefined)),
    );
  }

  /**
   * A structure that can't be found after a failed request counts as deleted. If it can still be
   * read, the failure stands.
   */
  deleteTree(structureId: string): Observable<object> {
    return this.orFound(
      this.post('BusinessStructureListApiService.deleteTree', StructurePath.delete, { params: { structureId } }),
      this.ifGone(this.getBsTree(structureId, false), { structureId }),
    );
  }
}

@Injectable({ providedIn: 'root' })
export class ImportPositionsApiService extends StructureClient {
  getUploadProgress(structureId: string): Observable<ImportProgress> {
    return this.getIfAny<ImportProgress>(
      'ImportPositionsApiService.getUploadProgress',
      StructurePath.import,
      {},
      { params: { structureId } },
    );
  }

  uploadPositions(structureId: string, file: File): Observable<unknown> {
    // As the body is FormData, send() sets no Content-Type. The browser has to write that header
    // itself, because it contains the boundary between the parts.
    const body = new FormData();
    body.append('file', file);
    return this.post('ImportPositionsApiService.uploadPositions', StructurePath.import, {
      params: { structureId },
      body,
    });
  }

  /**
   * Signing out ends this without a value, so a caller that waits for exactly one must expect
   * none. The same holds for the two downloads below.
   */
  downloadTemplate(structureId: string): Observable<Blob> {
    return this.getFile('ImportPositionsApiService.downloadTemplate', StructurePath.importTemplate, {
      params: { structureId },
    });
  }

  downloadInstructions(): Observable<Blob> {
    return this.getFile('ImportPositionsApiService.downloadInstructions', StructurePath.importInstructions);
  }

  downloadResult(structureId: string): Observable<Blob> {
    return this.getFile('ImportPositionsApiService.downloadResult', StructurePath.importResult, {
      params: { structureId },
    });
  }
}
