import { Injectable, InjectionToken, inject } from '@angular/core';
import { FeatureFlagsDataService, type FeatureFlagId, type FeatureFlagValues } from '@frame/feature-flags';
import { combineLatest, map, of, switchMap, type Observable } from 'rxjs';
import { NEWS_RER_ID, WebPermissionType, type PermissionEntry } from './permissions-api';
import { WebPermissionsFacade } from './web-permissions.facade';

type FlagMapping = ReadonlyMap<{ rerId: number; type: WebPermissionType }, FeatureFlagId>;

/** The flags that depend on a web permission instead of the gateway's own list. */
export const rerIdMapping$ = new InjectionToken<Observable<FlagMapping>>('rerIdMapping$', {
  providedIn: 'root',
  factory: () =>
    of(new Map([[{ rerId: NEWS_RER_ID, type: WebPermissionType.read }, 'CORE_NEWS_INFORMATION_VIEW']] as const)),
});

/** Only has the flags in `rerIdMapping$`. */
@Injectable({ providedIn: 'root' })
export class NewsInformationFeatureFlagsDataService extends FeatureFlagsDataService {
  private readonly webPermissions = inject(WebPermissionsFacade);
  private readonly rerIdMapping$ = inject(rerIdMapping$);

  override getFeatureFlagValues$(): Observable<FeatureFlagValues> {
    return this.rerIdMapping$.pipe(
      switchMap(mapping =>
        this.webPermissions
          .getPermissions$()
          .pipe(
            map(list =>
              Object.fromEntries(
                [...mapping].map(([{ rerId, type }, id]) => [id, this.getPermission(list, rerId, type)]),
              ),
            ),
          ),
      ),
    );
  }

  /** Permissions are the signed-in user's, so the employee makes no difference. */
  override getQualifiedFeatureFlagValueByEmployeeId$(_employeeId: string, id: FeatureFlagId): Observable<boolean> {
    return this.getFeatureFlagValues$().pipe(map(values => values[id] === true));
  }

  getPermission(list: readonly PermissionEntry[] | undefined, rerId: number, type: WebPermissionType): boolean {
    return list?.find(entry => entry.rerId === rerId)?.permissions?.[type] === true;
  }
}

/** The app's source of feature flags: the values in the store, overridden by those that depend on permissions. */
@Injectable()
export class AppFeatureFlagsDataService extends FeatureFlagsDataService {
  private readonly mapped = inject(NewsInformationFeatureFlagsDataService);

  override getFeatureFlagValues$(): Observable<FeatureFlagValues | null> {
    return combineLatest([super.getFeatureFlagValues$(), this.mapped.getFeatureFlagValues$()]).pipe(
      map(([stored, mapped]) => stored && { ...stored, ...mapped }),
    );
  }
}
