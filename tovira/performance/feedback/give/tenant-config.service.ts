/*
 * Reads from the gateway, without a cache, which levels of the word check are on for the user's
 * company, and turns absent settings into false.
 */
import { Injectable, inject } from '@angular/core';
import { firstValueFrom, map, switchMap, take, type Observable } from 'rxjs';
import { PerformanceGraphQlClient, PerformanceUserService, safeGet } from '../../core';
import type { TenantConfigRecord } from '../feedback-api';
import { getTenantConfig } from '../feedback.documents';

/** Which levels of the check for unacceptable words the company has switched on. */
export class TenantConfig {
  readonly warnEnabled: boolean;
  readonly blockEnabled: boolean;

  /**
   * A null record, and one without toxicWordsConfig, leave both levels off.
   */
  constructor(record?: TenantConfigRecord | null) {
    this.warnEnabled = !!record?.toxicWordsConfig?.warnEnabled;
    this.blockEnabled = !!record?.toxicWordsConfig?.blockEnabled;
  }

  get toxicWordsEnabled(): boolean {
    return this.warnEnabled || this.blockEnabled;
  }
}

@Injectable({ providedIn: 'root' })
export class TenantConfigService {
  private readonly client = inject(PerformanceGraphQlClient);
  private readonly userService = inject(PerformanceUserService);

  getTenantConfig$(): Observable<TenantConfig> {
    // take(1) ends the stream after the first answer. The answer form joins it by forkJoin, which
    // emits only when its sources have completed.
    return this.userService.getBusinessId().pipe(
      switchMap(id => this.client.query({ query: getTenantConfig, variables: { id }, fetchPolicy: 'no-cache' })),
      map(({ data }) => new TenantConfig(safeGet(() => data!.getTenantConfig, {}))),
      take(1),
    );
  }

  /** The settings, once. @public */
  getTenantConfig(): Promise<TenantConfig> {
    return firstValueFrom(this.getTenantConfig$());
  }
}
