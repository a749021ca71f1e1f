/*
 * Combines the gateway's feature flags with those that the build's settings turn on or off, so
 * that a local value wins over the server's. The answers to all three requests run through one
 * merge, which also drops duplicates and flags that the directory doesn't know. The settings are
 * read at the first merge, and the resulting list is kept for later ones. Errors of the gateway
 * aren't caught here, so subscribers must handle them.
 */
import { inject, Injectable } from '@angular/core';
import { environment } from '@frame/contracts/injection-tokens';
import { LoggerService } from '@frame/contracts/logger';
import { map, throwError, type Observable } from 'rxjs';
import {
  extractIds,
  FeatureFlagSource,
  isKnownFlag,
  isValidEmployeeId,
  type FeatureFlag,
  type UncheckedFeatureFlag,
} from './feature-flag';
import type { FeatureFlagId } from './feature-flag-directory';
import { PlFeatureFlagsService } from './pl-feature-flags.service';

/** Merges the gateway's flags with those of the build's settings. */
@Injectable({ providedIn: 'root' })
export class FeatureFlagsApiService {
  private readonly logger = inject(LoggerService);
  private readonly gatewayFlags = inject(PlFeatureFlagsService);
  private readonly environment = inject(environment);
  private localFlags?: UncheckedFeatureFlag[];

  /** The same as the function. @public */
  readonly isValidEmployeeId = isValidEmployeeId;
  /** The same as the function. @public */
  readonly extractIds = extractIds;

  get(): Observable<FeatureFlag[]> {
    return this.gatewayFlags.get().pipe(map(flags => this.withLocalFlags(flags)));
  }

  getPreLogin(): Observable<FeatureFlag[]> {
    return this.gatewayFlags.getPreLogin().pipe(
      map(flags => {
        // Thrown inside `map`, this reaches the subscriber as an error of the stream. A missing
        // answer thus isn't mistaken for an empty list, which would pass as a success with local
        // flags alone.
        if (!flags) throw new Error('There are no pre-login feature flags to merge.');
        return this.withLocalFlags(flags);
      }),
    );
  }

  /** The requested flags. Those that the server leaves out are off. */
  getQualifiedFeatureFlags(employeeId: string, ids: readonly FeatureFlagId[]): Observable<FeatureFlag[]> {
    const { eeid, coid } = extractIds(employeeId);
    // "E1|C1" passes, but "E1" has no company and is refused. The error arrives on subscription,
    // not as an exception from the call, and no request is sent.
    if (!eeid || !coid || !ids.length) {
      const problem = 'Incorrect parameter received in call to getQualifiedFeatureFlags method.';
      this.logger.error(problem);
      return throwError(() => new Error(problem));
    }
    // These fill gaps only, because the second merge takes them as the server's side. If A and B
    // are requested and only A is answered, as on, the result is A on and B off. The filter by
    // `ids` is needed because the first merge adds every local flag, requested or not.
    const defaults = ids.map(id => ({ id, value: false }));
    return this.gatewayFlags.getQualifiedFeatureFlags(eeid, coid, ids).pipe(
      map(flags => this.withLocalFlags(flags).filter(({ id }) => ids.includes(id))),
      map(flags => this.mergeFeatureFlags(defaults, flags)),
    );
  }

  /** Prefers local flags to the server's and earlier ones to later ones. Sorted by id. */
  mergeFeatureFlags(
    serverFlags: readonly UncheckedFeatureFlag[],
    localFlags: readonly UncheckedFeatureFlag[],
  ): FeatureFlag[] {
    // Local flags are visited first and the first entry of an id stays, so a local "off" beats a
    // server's "on".
    const firstById = new Map<string, UncheckedFeatureFlag>();
    for (const flag of [...localFlags, ...serverFlags]) {
      if (!firstById.has(flag.id)) firstById.set(flag.id, flag);
    }
    return [...firstById.values()]
      .filter(flag => {
        if (!isKnownFlag(flag)) {
          this.logger.debug(`Trying to import "${flag.id}" Feature Flag not listed in the directory.`);
        }
        return isKnownFlag(flag);
      })
      .sort((a, b) => (a.id < b.id ? -1 : 1));
  }

  getLocalFlagsFromEnvironment(): UncheckedFeatureFlag[] {
    // An empty list is kept, too, so the settings are read and their contradictions logged only
    // once.
    return (this.localFlags ??= this.readLocalFlags());
  }

  private withLocalFlags(serverFlags: UncheckedFeatureFlag[]) {
    return this.mergeFeatureFlags(serverFlags, this.getLocalFlagsFromEnvironment());
  }

  private readLocalFlags(): UncheckedFeatureFlag[] {
    const { enabledFeatureFlags = [], disabledFeatureFlags = [] } = this.environment;
    // A flag in both lists ends up off: it is dropped here but stays among the disabled ones.
    const enabled = enabledFeatureFlags.filter(id => {
      const contradiction = disabledFeatureFlags.includes(id);
      if (contradiction) {
        this.logger.warn(`Check environment file. Flag "${id}" is enabled & disabled at the same time.`);
      }
      return !contradiction;
    });
    const source = FeatureFlagSource.LOCAL;
    return [
      ...enabled.map(id => ({ id, value: true, source })),
      ...disabledFeatureFlags.map(id => ({ id, value: false, source })),
    ];
  }
}
