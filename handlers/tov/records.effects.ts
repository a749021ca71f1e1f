import { Injectable, inject } from '@angular/core';
import { LoggerService, LumenoStorageKey, TenantActions, type LumenoTenantAttributes } from '@frame/contracts';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { EventBusService, LumenoCommonHelperService, LumenoPersistenceService } from '@shell/common/client';
import { FireEvents, Products } from '@shell/common/constants';
import type { StoredTenant } from '@shell/common/types';
import { b64DecodeText } from '@shell/common/utilities';
import { EMPTY, catchError, distinctUntilChanged, filter, map, merge, type Observable } from 'rxjs';
import { ToviraHandlerActions } from './tovira-handler.actions';

/** Keeps company, user and device in the handler's store up to date. */
@Injectable()
export class RecordsEffects {
  private readonly actions = inject(Actions);
  private readonly logger = inject(LoggerService);
  private readonly eventBusService = inject(EventBusService);
  private readonly lumenoCommonHelperService = inject(LumenoCommonHelperService);
  private readonly lumenoPersistenceService = inject(LumenoPersistenceService);

  /** The company comes with the drawer's request for the menu, and from the shell after each sign-in. */
  readonly tenantChanged$ = createEffect(() =>
    merge(
      this.eventBusService.fromMessage<StoredTenant>(FireEvents.GET_MENU_ITEMS),
      this.eventBusService.fromMessage<StoredTenant>(FireEvents.UPSERT_TENANT),
    ).pipe(
      map(({ data }) => data),
      filter(tenant => !!tenant),
      distinctUntilChanged((a, b) => JSON.stringify(a) === JSON.stringify(b)),
      map(tenant => ToviraHandlerActions.tenantChanged({ tenant })),
    ),
  );

  readonly takeOverTenant$ = createEffect(() =>
    this.actions.pipe(
      ofType(ToviraHandlerActions.tenantChanged),
      map(({ tenant }) => {
        const { tov } = this.attributesOf(tenant);
        if (!tov) return TenantActions.TenantLoadAborted();
        const { tmsTenant, companyAccessCode } = tov;
        const tovquists = tenant.products.includes(Products.VELQUIST);
        return TenantActions.LoadTenantSuccess({ tmsTenant, companyAccessCode, tovquists, timestamp: Date.now() });
      }),
    ),
  );

  readonly setProfile$ = createEffect(() =>
    this.lumenoCommonHelperService.getCurrentUserAuthToken().pipe(
      distinctUntilChanged((a, b) => a.username === b.username),
      map(profile => ToviraHandlerActions.setProfile({ profile })),
    ),
  );

  readonly setDevice$ = createEffect(() =>
    this.lumenoPersistenceService.getDeviceInfo().pipe(
      map(device => ToviraHandlerActions.setDevice({ device })),
      catchError(() => EMPTY),
    ),
  );

  readonly setCompanyInfo$ = createEffect(() =>
    (this.lumenoCommonHelperService.watchUserData(LumenoStorageKey.TOV_COMPANY_INFO) as Observable<unknown>).pipe(
      filter(companyInfo => companyInfo !== null),
      map(companyInfo => ToviraHandlerActions.setCompanyInfo({ companyInfo })),
    ),
  );

  private attributesOf(tenant: StoredTenant): LumenoTenantAttributes {
    try {
      return JSON.parse(b64DecodeText(tenant.attributes)) as LumenoTenantAttributes;
    } catch (error) {
      this.logger.error('ToviraHandler: the company’s record cannot be read.', { error });
      return {};
    }
  }
}
