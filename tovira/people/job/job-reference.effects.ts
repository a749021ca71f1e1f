import { Injectable, inject } from '@angular/core';
import { LoggerService } from '@frame/contracts';
import { injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import type { Action } from '@ngrx/store';
import { map, mergeMap, switchMap, tap, type Observable } from 'rxjs';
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

abstract class ReferenceEffects {
  protected readonly actions = inject(Actions);
  protected readonly reset$ = inject(CommonPeopleService).onResetPeopleState;
  private readonly logger = inject(LoggerService);
  private readonly settle = injectSettle();

  protected load<List>(
    request: Observable<List>,
    logText: string,
    success: (list: List) => Action,
    failure: (error: unknown) => Action,
  ): Observable<Action> {
    return this.settle(
      request.pipe(tap({ error: (error: unknown) => this.logger.error(logText, { error }) })),
      success,
      failure,
    );
  }
}

@Injectable()
export class JobGroupsEffects extends ReferenceEffects {
  private readonly pelloraJobGroupsService = inject(PelloraJobGroupsService);

  readonly getJobsGroupsApi$ = createEffect(() =>
    this.actions.pipe(
      ofType(Reference.LoadJobGroups),
      switchMap(({ payload: { key } }) =>
        this.load(
          this.pelloraJobGroupsService.getJobGroups(key),
          'Error: Unable to get job groups',
          list => Reference.LoadJobGroupsSuccess(key, list),
          error => Reference.LoadJobGroupsFail(key, error),
        ),
      ),
    ),
  );
  readonly resetData$ = createEffect(() => this.reset$.pipe(map(() => Reference.ResetJobGroups())));
}

@Injectable()
export class JobsEffects extends ReferenceEffects {
  private readonly pelloraJobs = inject(PelloraJobs);

  readonly getJobsByCountryApi$ = createEffect(() =>
    this.actions.pipe(
      ofType(Reference.LoadJobsByCountry),
      switchMap(({ payload: { key } }) =>
        this.load(
          this.pelloraJobs.getJobs(key),
          'Error: Unable to get jobs by country code',
          list => Reference.LoadJobsByCountrySuccess(key, list),
          error => Reference.LoadJobsByCountryFail(key, error),
        ),
      ),
    ),
  );
  readonly resetData$ = createEffect(() => this.reset$.pipe(map(() => Reference.ResetJobsByCountry())));
}

@Injectable()
export class OrgLevelsEffects extends ReferenceEffects {
  private readonly pelloraOrgLevelsService = inject(PLOrgLevelsService);

  readonly getOrgLevelsApi$ = createEffect(() =>
    this.actions.pipe(
      ofType(Reference.LoadOrgLevels),
      switchMap(() =>
        this.load(
          this.pelloraOrgLevelsService.getOrgLevels(),
          'Error: Unable to get org levels',
          Reference.LoadOrgLevelsSuccess,
          Reference.LoadOrgLevelsFail,
        ),
      ),
    ),
  );
  readonly resetData$ = createEffect(() => this.reset$.pipe(map(() => Reference.ResetOrgLevels())));
}

@Injectable()
export class PayGroupsEffects extends ReferenceEffects {
  private readonly plPayGroupsService = inject(PLPayGroupsService);

  readonly getPayGroupsByCoidApi$ = createEffect(() =>
    this.actions.pipe(
      ofType(Reference.LoadPayGroups),
      switchMap(({ payload: { key } }) =>
        this.load(
          this.plPayGroupsService.getPayGroups(key),
          'Error: Unable to get pay groups',
          list => Reference.LoadPayGroupsSuccess(key, list),
          error => Reference.LoadPayGroupsFail(key, error),
        ),
      ),
    ),
  );
  readonly resetData$ = createEffect(() => this.reset$.pipe(map(() => Reference.ResetPayGroups())));
}

@Injectable()
export class JobCodesEffects extends ReferenceEffects {
  private readonly reasons = inject(PLJobReasonsService);
  private readonly payScales = inject(PLPayScalesService);
  private readonly codes = inject(GenericCodesService);

  readonly getReasonsApi$ = createEffect(() =>
    this.actions.pipe(
      ofType(Reference.LoadJobReasons),
      switchMap(() =>
        this.load(
          this.reasons.getEmploymentReasons(),
          'Error: Unable to get job change reasons',
          Reference.LoadJobReasonsSuccess,
          Reference.LoadJobReasonsFail,
        ),
      ),
    ),
  );
  readonly getPayScalesApi$ = createEffect(() =>
    this.actions.pipe(
      ofType(Reference.LoadPayScales),
      switchMap(() =>
        this.load(
          this.payScales.getPayScales(),
          'Error: Unable to get pay scales',
          Reference.LoadPayScalesSuccess,
          Reference.LoadPayScalesFail,
        ),
      ),
    ),
  );
  readonly getGenericCodesApi$ = createEffect(() =>
    this.actions.pipe(
      ofType(Reference.LoadGenericCodes),
      mergeMap(({ payload: { key } }) =>
        this.load(
          this.codes.getGenericCodes(key as GenericCodeType),
          'Error: Unable to get generic codes',
          list => Reference.LoadGenericCodesSuccess(key, list),
          error => Reference.LoadGenericCodesFail(key, error),
        ),
      ),
    ),
  );
}

export const jobReferenceEffects = [JobGroupsEffects, JobsEffects, OrgLevelsEffects, PayGroupsEffects, JobCodesEffects];
