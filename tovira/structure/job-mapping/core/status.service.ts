/*
 * Fetches the setup status of job mapping and holds it in a `Remote`, where readers find the
 * value, the loading state and a failure. The service requests nothing until `load` is called.
 */
import { Injectable, inject } from '@angular/core';
import { of, type Observable } from 'rxjs';
import { StructureClient } from '../../core/clients/structure-client';
import { JobMappingPath, type SetupStatus } from './job-mapping-api';
import { Remote } from './remote';

@Injectable({ providedIn: 'root' })
export class StatusApiService extends StructureClient {
  getStatus(): Observable<SetupStatus> {
    return this.getIfAny<SetupStatus>('StatusApiService.getStatus', JobMappingPath.status, {
      jobConfigComplete: false,
      apiConfigComplete: false,
    });
  }

  /** A company without its job configuration, for tests. @public */
  getStatusMock(): Observable<SetupStatus> {
    return of({ jobConfigComplete: false, apiConfigComplete: true });
  }
}

/** How far job mapping has been set up. */
@Injectable()
export class JobMappingStatusService {
  private readonly api = inject(StatusApiService);
  readonly status = new Remote<SetupStatus>();

  load(): void {
    // `Remote.load` keeps the last value while loading. Clearing it first prevents an outdated
    // status from being shown until the answer comes, or after a failure.
    this.status.clear();
    this.status.load(this.api.getStatus());
  }
}
