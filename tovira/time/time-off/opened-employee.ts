import { computed, type Signal } from '@angular/core';
import { injectQuery } from '@frame/navigation';

/**
 * The employee whose time off a manager opened, from the page's query; undefined on the user's own pages. Only vaq has
 * pages about an employee.
 */
export function injectOpenedEmployee(): Signal<{ eeid: string; coid: string } | undefined> {
  const [eeid, coid] = [injectQuery('eeid'), injectQuery('coid')];
  return computed(() => {
    const ids = { eeid: eeid(), coid: coid() };
    return ids.eeid && ids.coid ? { eeid: ids.eeid, coid: ids.coid } : undefined;
  });
}
