import { inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FeatureFlagsService, type FeatureFlagId } from '@frame/feature-flags';
import { distinctUntilChanged, map } from 'rxjs';

export interface ScheduleFlags {
  pta: FeatureFlagId;
  /** Any of them. */
  vaq: FeatureFlagId[];
}

export const productFlagsOf = (flags: FeatureFlagsService, { pta, vaq }: ScheduleFlags) =>
  flags.getEnabledFlags([pta, ...vaq]).pipe(
    map(enabled => ({ vaq: enabled.some(flag => flag !== pta), pta: enabled.includes(pta) })),
    distinctUntilChanged((before, now) => before.pta === now.pta && before.vaq === now.vaq),
  );

/** Whose schedule a page shows. A user who has both products gets pta's, as on the timesheets. */
export const injectScheduleProduct = (flags: ScheduleFlags) =>
  toSignal(
    productFlagsOf(inject(FeatureFlagsService), flags).pipe(map(({ pta, vaq }) => (pta ? 'PTA' : vaq ? 'VAQ' : null))),
  );
