/*
 * Reads and saves the two kinds of job mapping settings and keeps the latest known state for the
 * pages. `JobSettingsApiService` makes the requests and holds no state. The two services built on
 * it each put results into `Remote` objects, from which the pages take values, loading and errors.
 * After a successful save they set the new state themselves, so no further load is needed.
 */
import { Injectable, inject } from '@angular/core';
import { catchError, map, switchMap, tap, throwError, type Observable } from 'rxjs';
import { StructureClient } from '../../core/clients/structure-client';
import {
  JobMappingPath,
  JobMappingRight,
  JobMappingSecurityRightsService,
  Remote,
  isAutoMappingOn,
  type ConfigurationState,
  type CredentialCheck,
  type Integration,
  type IntegrationSettings,
  type JobConfiguration,
} from '../core';

/** The gateway may return true as "true". */
const isSame = (saved: JobConfiguration | null, entered: JobConfiguration) =>
  !!saved &&
  Object.entries(entered).every(([name, value]) => String(saved[name as keyof JobConfiguration]) === String(value));

@Injectable({ providedIn: 'root' })
export class JobSettingsApiService extends StructureClient {
  getConfiguration(): Observable<ConfigurationState> {
    return this.getIfAny<ConfigurationState>('JobSettingsApiService.getConfiguration', JobMappingPath.configuration, {
      configuration: null,
    });
  }

  saveConfiguration(body: JobConfiguration): Observable<Partial<ConfigurationState>> {
    const save$ = this.post<ConfigurationState>(
      'JobSettingsApiService.saveConfiguration',
      JobMappingPath.configuration,
      { body },
    );
    // The second stream reads the configuration back and gives it if it matches what was entered,
    // otherwise undefined. `isSame` compares just the entered fields, so additional ones from the
    // server do not matter.
    return this.orFound(
      save$,
      this.getConfiguration().pipe(map(saved => (isSame(saved.configuration, body) ? saved : undefined))),
    );
  }

  getIntegration(): Observable<Integration> {
    return this.getIfAny<Integration>('JobSettingsApiService.getIntegration', JobMappingPath.integration, {
      hasIntegration: false,
    });
  }

  saveIntegration(body: IntegrationSettings): Observable<Partial<Integration>> {
    return this.post('JobSettingsApiService.saveIntegration', JobMappingPath.integration, { body });
  }

  checkCredentials(): Observable<CredentialCheck> {
    return this.getIfAny<CredentialCheck>('JobSettingsApiService.checkCredentials', JobMappingPath.credentials, {
      canGetCredentialsFromGSM: false,
      credentialsExist: false,
    });
  }
}

/** The job relationship configuration. It can be saved only once. */
@Injectable()
export class JobMappingConfigurationService {
  private readonly api = inject(JobSettingsApiService);
  private readonly configuration = new Remote<ConfigurationState>();

  readonly configuration$ = this.configuration.value$;
  /**
   * Null stands both for a state that has not arrived and for one without a configuration.
   * `loadingConfiguration$` and `contentLoadedConfiguration$` serve to tell them apart.
   */
  readonly configurationDto$ = this.configuration$.pipe(map(state => state?.configuration ?? null));
  readonly hasConfiguration$ = this.configurationDto$.pipe(map(Boolean));
  readonly automappingValue$ = this.configurationDto$.pipe(map(isAutoMappingOn));
  readonly loadingConfiguration$ = this.configuration.loading$;
  readonly contentLoadedConfiguration$ = this.configuration.settled$;
  readonly errorConfiguration$ = this.configuration.failed$;
  readonly canEditConfiguration$ = inject(JobMappingSecurityRightsService).isOn(JobMappingRight.canEditConfiguration);

  load(): void {
    this.configuration.load(this.api.getConfiguration());
  }

  /**
   * If the answer contains no configuration, the entered one is kept as the saved one. After a 409
   * the existing configuration is fetched and published before the original error is thrown again,
   * so the caller still sees a failure. The last `tap` does not run in that case and cannot
   * overwrite it. If the fetch fails too, the caller gets the error of the fetch instead.
   */
  save(configuration: JobConfiguration): Observable<ConfigurationState> {
    return this.api.saveConfiguration(configuration).pipe(
      map((saved): ConfigurationState => ({ configuration: saved.configuration ?? configuration })),
      catchError((error: { status?: number }) =>
        // Somebody else has saved another configuration, so the page shows that.
        error.status === 409
          ? this.api.getConfiguration().pipe(
              tap(saved => this.configuration.set(saved)),
              switchMap(() => throwError(() => error)),
            )
          : throwError(() => error),
      ),
      tap(saved => this.configuration.set(saved)),
    );
  }
}

/** The settings for the workforce product's API. Credentials are sent but never kept. */
@Injectable()
export class JobMappingIntegrationService {
  private readonly api = inject(JobSettingsApiService);
  readonly integration = new Remote<Integration>();
  readonly credentials = new Remote<CredentialCheck>();

  /**
   * The two requests are independent, so one can fail while the other delivers its value.
   */
  load(): void {
    this.integration.load(this.api.getIntegration());
    this.credentials.load(this.api.checkCredentials());
  }

  /**
   * Later parts win: the known state, then the entered URL, then the server's answer. With a known
   * `toviraTMSID` of 'T1', a saved URL 'u' and an empty answer, the result keeps 'T1', has the URL
   * 'u' and sets `hasIntegration` to true. Of the entered settings just the URL is copied. A null
   * state adds nothing to the spread.
   */
  save(settings: IntegrationSettings): Observable<Integration> {
    return this.api.saveIntegration(settings).pipe(
      map(saved => ({ ...this.integration.value, hasIntegration: true, url: settings.url, ...saved })),
      tap(integration => this.integration.set(integration)),
    );
  }
}
