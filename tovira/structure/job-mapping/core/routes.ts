import { inject } from '@angular/core';
import type { PathParams } from '@frame/http';
import { injectPage } from '@frame/navigation';
import { bsUrl } from '../../core/route-names';
import { StructureNavigation } from '../../core/structure-navigation';

/** Below the hub of business structures. */
export const JOB_MAPPING = 'job-mapping';

export const JobMappingRoute = {
  home: '',
  relationships: 'relationships',
  candidates: 'relationships/:jobId',
  import: 'import',
  configuration: 'configuration',
  apiSettings: 'api-settings',
} as const;
type RouteName = keyof typeof JobMappingRoute;

export const jobMappingRoute = (name: RouteName): string =>
  [JOB_MAPPING, JobMappingRoute[name]].filter(Boolean).join('/');

export function injectJobMappingNavigation() {
  const navigation = inject(StructureNavigation);
  const page = injectPage();
  return {
    go: (name: RouteName, params?: PathParams) => navigation.go(jobMappingRoute(name), params),
    /** Goes to the previous page, or to this one if there is none. */
    back: (name: RouteName) => navigation.back(jobMappingRoute(name)),
    /** After a save: does nothing if the user has left the page. */
    leaveFinished: (name: RouteName) => page.leave(bsUrl(jobMappingRoute(name))),
  };
}
