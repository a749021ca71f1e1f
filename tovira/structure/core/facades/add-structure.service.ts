import { Injectable, inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { filter, map, type Observable } from 'rxjs';
import {
  StructureStatus,
  type DefaultOrgRules,
  type Structure,
  type StructureCreationRequest,
  type StructureSaveRecord,
} from '../structure-api';
import type { RequestError } from '../store/request-slice';
import { TreeActions } from '../store/tree.slice';
import { Requests } from '../store/requests';
import * as slices from '../store/requests.slice';

@Injectable({ providedIn: 'root' })
export class AddStructureService {
  private readonly requests = inject(Requests);
  private readonly store = inject(Store);

  getDefaultOrgRulesForCreation$(): Observable<DefaultOrgRules> {
    return this.requests.load(slices.defaultOrgRules, {});
  }

  /** Whether the default rules for a new structure are loading. @public */
  getDefaultOrgRulesLoading$(): Observable<boolean> {
    return this.requests.loading$(slices.defaultOrgRules);
  }

  getDefaultOrgRulesErrors$(): Observable<boolean> {
    return this.requests.failed$(slices.defaultOrgRules);
  }

  invalidateNewStructureCache(): void {
    this.requests.reset(slices.createStructure);
  }

  /** Creates a structure, and emits its id. @public */
  getNewStructureCreation$(
    structureRequest: StructureCreationRequest,
    localizationEnabled: boolean,
  ): Observable<{ structureId?: string }> {
    return this.requests.ask(slices.createStructure, { structureRequest, localizationEnabled });
  }

  /** Why the structure couldn't be created. @public */
  getStructureCreationErrors$(): Observable<RequestError | null> {
    return this.requests.error$(slices.createStructure);
  }

  /** Saves a structure. `getSaveStructure$` emits the response. @public */
  saveStructurePayload(data: StructureSaveRecord): void {
    this.requests.load(slices.saveStructure, { data });
  }

  /** The structure that was saved last. @public */
  getSaveStructure$(): Observable<Partial<Structure>> {
    return this.requests.data$(slices.saveStructure);
  }

  /** Why the structure couldn't be saved. @public */
  getSaveStructureErrors$(): Observable<RequestError | null> {
    return this.requests.error$(slices.saveStructure);
  }

  getDeletePositionsErrors$(): Observable<boolean> {
    return this.requests.failed$(slices.deleteStructurePositions);
  }

  // The writes of the settings form. Each resolves to its own response, or rejects with its error, even if the user has
  // opened the settings of another structure in the meantime.

  createStructure(
    structureRequest: StructureCreationRequest,
    localizationEnabled: boolean,
  ): Promise<{ structureId?: string }> {
    return this.requests.answerTo(slices.createStructure, { structureRequest, localizationEnabled });
  }

  saveStructure(data: StructureSaveRecord): Promise<Partial<Structure>> {
    return this.requests.answerTo(slices.saveStructure, { data });
  }

  deletePositions(structureId: string): Promise<unknown> {
    return this.requests.answerTo(slices.deleteStructurePositions, { structureId });
  }

  updateBsListStoreByDispatchAction(): void {
    this.requests.send(slices.structureList, {});
  }

  resetTreeCachedDataBeforeReGeneration(structureId: string): void {
    this.store.dispatch(TreeActions.dropTree({ structureId }));
  }

  /** Polling stops automatically when the generation has ended on the chosen side, and after a failure. */
  pollBsStructureListData(isOn: boolean, structureId?: string, isBsSide = true): void {
    if (isOn && structureId) this.requests.send(slices.polledStructure, { structureId, isBsSide });
    else if (this.isStructurePollingActive) this.requests.reset(slices.polledStructure);
  }

  get isStructurePollingActive(): boolean {
    const { loading, value } = this.requests.now(slices.polledStructure);
    return loading || value?.status === StructureStatus.GEN_IN_PROGRESS;
  }

  fetchStructureDetailsStatusFromStore(structureId: string, fromBothSides = true): Observable<Structure> {
    return this.requests
      .data$(slices.polledStructure)
      .pipe(filter(({ id, isBsStructure }) => id === structureId && (fromBothSides || !isBsStructure)));
  }

  getPaPollingDataAfterBsGenerationCompleted(structureId: string): Observable<Structure> {
    return this.fetchStructureDetailsStatusFromStore(structureId, false);
  }

  getStructurePollingErrors$(): Observable<boolean> {
    return this.requests.failed$(slices.polledStructure);
  }

  getStructureDataForPollingError$(): Observable<boolean> {
    return this.getStructurePollingErrors$();
  }

  getStructure$(structureId: string): Observable<Structure> {
    return this.requests.load(slices.structureDetails, { structureId });
  }

  getOrgTypeData$(structureId: string): Observable<Structure> {
    return this.getStructure$(structureId).pipe(filter(({ id }) => id === structureId));
  }

  fetchBsData(structureId: string): void {
    this.requests.send(slices.structureDetails, { structureId });
  }

  /** Whether a structure is loading. @public */
  getStructureLoading$(): Observable<boolean> {
    return this.requests.loading$(slices.structureDetails);
  }

  getStructureErrors$(): Observable<boolean> {
    return this.requests.failed$(slices.structureDetails);
  }

  /** Stops polling, and clears the results and errors of an earlier visit. */
  resetSettingsState(): void {
    this.requests.reset(
      slices.defaultOrgRules,
      slices.creationCheck,
      slices.createStructure,
      slices.saveStructure,
      slices.deleteStructurePositions,
      slices.structureDetails,
      slices.polledStructure,
      slices.treeGeneration,
      slices.notificationStatus,
    );
  }
}

@Injectable({ providedIn: 'root' })
export class TreeGenerationService {
  private readonly requests = inject(Requests);

  triggerTreeReGeneration(structureId: string): void {
    this.requests.load(slices.treeGeneration, { structureId });
  }

  getTreeStructureData(): Observable<{ data: number | null; error: RequestError | null }> {
    return this.requests.state$(slices.treeGeneration).pipe(map(({ value, error }) => ({ data: value, error })));
  }

  /** Whether the generation of a tree is being requested. @public */
  getTreeGenerationDataLoading$(): Observable<boolean> {
    return this.requests.loading$(slices.treeGeneration);
  }

  /** Whether that request has failed. @public */
  getTreeGenerationDataError$(): Observable<boolean> {
    return this.requests.failed$(slices.treeGeneration);
  }
}
