import { Injectable, inject } from '@angular/core';
import { FeatureFlagsDataService, type FeatureFlagValues } from '@frame/feature-flags';
import { Subject, distinctUntilChanged, map, of, startWith, type Observable } from 'rxjs';
import { StructureClient } from '../../core/clients/structure-client';
import { JobMappingPath, JobMappingRight, type RightRecord } from './job-mapping-api';
import { Remote } from './remote';

@Injectable({ providedIn: 'root' })
export class SecurityRightsApiService extends StructureClient {
  getSecurityRights(): Observable<RightRecord[]> {
    return this.get('SecurityRightsApiService.getSecurityRights', JobMappingPath.rights);
  }

  /** Grants every right, for tests. @public */
  getSecurityRightsMock(): Observable<RightRecord[]> {
    return of(Object.values(JobMappingRight).map(name => ({ name, active: true })));
  }
}

/** Job mapping has rights instead of feature flags. There are no flags, and asking for them reloads the rights. */
@Injectable()
export class JobMappingFeatureFlagsDataService extends FeatureFlagsDataService {
  readonly refreshFFsSubject$ = new Subject<number>();
  readonly featureFlagValues$: Observable<FeatureFlagValues> = of({});

  override getFeatureFlagValues$(): Observable<FeatureFlagValues> {
    this.refreshFFsSubject$.next(0);
    return this.featureFlagValues$;
  }

  override getQualifiedFeatureFlagValueByEmployeeId$(): Observable<boolean> {
    return of(false);
  }
}

@Injectable()
export class JobMappingSecurityRightsService {
  private readonly api = inject(SecurityRightsApiService);
  private readonly rights = new Remote<RightRecord[]>();

  /** False while there is neither an answer nor a failure, as during another try. */
  readonly areKnown$ = this.rights.settled$;

  constructor() {
    inject(JobMappingFeatureFlagsDataService)
      .refreshFFsSubject$.pipe(startWith(0))
      .subscribe(() => this.refresh());
  }

  /** Waits for the rights; false when they could not be loaded. */
  isOn(right: JobMappingRight): Observable<boolean> {
    return this.rights.outcome$.pipe(
      map(rights => !!rights?.some(({ name, active }) => name === right && active === true)),
      distinctUntilChanged(),
    );
  }

  hasErrorGettingSecurityRights(): Observable<boolean> {
    return this.rights.failed$;
  }

  refresh(): void {
    this.rights.load(this.api.getSecurityRights());
  }
}
