/*
 * Connects the load actions of the reference lists to the gateway clients. Each load effect takes
 * an action, calls the client with the key from its payload if it has one, logs a failure and
 * answers with a success or fail action for the reducers. The key is copied into the answer, so
 * that the result lands in the entry it was requested for. Lists that have a reset action are also
 * cleared whenever the people state is reset.
 */
import { Injectable, inject } from '@angular/core';
import { LoggerService } from '@frame/contracts';
import { injectLoadOn } from '@frame/state/settle';
import { createEffect } from '@ngrx/effects';
import { map, mergeMap, tap } from 'rxjs';
import { CommonPeopleService } from '../people.slice';
import type { GenericCodeType } from './job-api';
import {
  GenericCodesService,
  PLJobReasonsService,
  PLOrgLevelsService,
  PLPayGroupsService,
  PLPayScalesService,
  PelloraJobGroupsService,
  PelloraJobs,
} from './job-reference.clients';
import * as Reference from './job-reference.slice';

/**
 * Base class for what the effects share. Its fields are initialised before those of a subclass,
 * which is why the subclasses can already use loadOn and reset$ in their own field initialisers.
 */
abstract class ReferenceEffects {
  protected readonly reset$ = inject(CommonPeopleService).onResetPeopleState;
  protected readonly loadOn = injectLoadOn();
  private readonly logger = inject(LoggerService);

  /**
   * tap only watches the error and lets it pass, so the fail callback of loadOn still receives it
   * after it was logged.
   */
  protected readonly log = <List>(text: string) =>
    tap<List>({ error: (error: unknown) => this.logger.error(text, { error }) });
}

@Injectable()
export class JobGroupsEffects extends ReferenceEffects {
  private readonly pelloraJobGroupsService = inject(PelloraJobGroupsService);

  readonly getJobsGroupsApi$ = this.loadOn(
    Reference.LoadJobGroups,
    ({ payload: { key } }) =>
      this.pelloraJobGroupsService.getJobGroups(key).pipe(this.log('Error: Unable to get job groups')),
    (list, { payload: { key } }) => Reference.LoadJobGroupsSuccess(key, list),
    (error, { payload: { key } }) => Reference.LoadJobGroupsFail(key, error),
  );
  /**
   * Without this, lists from before the reset would still count as loaded, and getReferenceData$
   * would not request them again.
   */
  readonly resetData$ = createEffect(() => this.reset$.pipe(map(() => Reference.ResetJobGroups())));
}

@Injectable()
export class JobsEffects extends ReferenceEffects {
  private readonly pelloraJobs = inject(PelloraJobs);

  readonly getJobsByCountryApi$ = this.loadOn(
    Reference.LoadJobsByCountry,
    ({ payload: { key } }) => this.pelloraJobs.getJobs(key).pipe(this.log('Error: Unable to get jobs by country code')),
    (list, { payload: { key } }) => Reference.LoadJobsByCountrySuccess(key, list),
    (error, { payload: { key } }) => Reference.LoadJobsByCountryFail(key, error),
  );
  readonly resetData$ = createEffect(() => this.reset$.pipe(map(() => Reference.ResetJobsByCountry())));
}

@Injectable()
export class OrgLevelsEffects extends ReferenceEffects {
  private readonly pelloraOrgLevelsService = inject(PLOrgLevelsService);

  /**
   * This list has no key, so the action creators are passed as they are. They take just their
   * first argument, the list or the error, and ignore further ones.
   */
  readonly getOrgLevelsApi$ = this.loadOn(
    Reference.LoadOrgLevels,
    () => this.pelloraOrgLevelsService.getOrgLevels().pipe(this.log('Error: Unable to get org levels')),
    Reference.LoadOrgLevelsSuccess,
    Reference.LoadOrgLevelsFail,
  );
  readonly resetData$ = createEffect(() => this.reset$.pipe(map(() => Reference.ResetOrgLevels())));
}

@Injectable()
export class PayGroupsEffects extends ReferenceEffects {
  private readonly plPayGroupsService = inject(PLPayGroupsService);

  readonly getPayGroupsByCoidApi$ = this.loadOn(
    Reference.LoadPayGroups,
    ({ payload: { key } }) =>
      this.plPayGroupsService.getPayGroups(key).pipe(this.log('Error: Unable to get pay groups')),
    (list, { payload: { key } }) => Reference.LoadPayGroupsSuccess(key, list),
    (error, { payload: { key } }) => Reference.LoadPayGroupsFail(key, error),
  );
  readonly resetData$ = createEffect(() => this.reset$.pipe(map(() => Reference.ResetPayGroups())));
}

/**
 * Loads the lists that have no reset action. They stay in the store when the people state is
 * reset.
 */
@Injectable()
export class JobCodesEffects extends ReferenceEffects {
  private readonly reasons = inject(PLJobReasonsService);
  private readonly payScales = inject(PLPayScalesService);
  private readonly codes = inject(GenericCodesService);
  /**
   * mergeMap lets loads run at the same time. The form asks for several code types in a row
   * through the same action, and with switchMap, for example, the second request would cancel the
   * first, whose list would then never arrive.
   */
  private readonly loadEachOn = injectLoadOn(run => mergeMap(run));

  readonly getReasonsApi$ = this.loadOn(
    Reference.LoadJobReasons,
    () => this.reasons.getEmploymentReasons().pipe(this.log('Error: Unable to get job change reasons')),
    Reference.LoadJobReasonsSuccess,
    Reference.LoadJobReasonsFail,
  );
  readonly getPayScalesApi$ = this.loadOn(
    Reference.LoadPayScales,
    () => this.payScales.getPayScales().pipe(this.log('Error: Unable to get pay scales')),
    Reference.LoadPayScalesSuccess,
    Reference.LoadPayScalesFail,
  );
  /**
   * The action carries its key as a plain string, hence the cast. The data service dispatches it
   * with values of GenericCodeType only.
   */
  readonly getGenericCodesApi$ = this.loadEachOn(
    Reference.LoadGenericCodes,
    ({ payload: { key } }) =>
      this.codes.getGenericCodes(key as GenericCodeType).pipe(this.log('Error: Unable to get generic codes')),
    (list, { payload: { key } }) => Reference.LoadGenericCodesSuccess(key, list),
    (error, { payload: { key } }) => Reference.LoadGenericCodesFail(key, error),
  );
}

/**
 * The classes are not provided in root, so they do nothing until this array is registered with
 * NgRx. A new effects class has to be added here.
 */
export const jobReferenceEffects = [JobGroupsEffects, JobsEffects, OrgLevelsEffects, PayGroupsEffects, JobCodesEffects];
