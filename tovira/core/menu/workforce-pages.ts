import { inject } from '@angular/core';
import { dynamicPages$ } from '@frame/navigation';
import { filter, map, merge, startWith, type Observable } from 'rxjs';

/** The ids come from the workforce product's menu; those of the app's own pages end in "Page". */
export const isWorkforceFeature = (id: string) => id.startsWith('Pzr') && !id.endsWith('Page');

/** The pages in the workforce product's menu, and its web site. Empty until the product has responded. */
export const injectWorkforceFeatures = (): Observable<string[]> =>
  merge(...(inject(dynamicPages$, { optional: true }) ?? [])).pipe(
    map(pages => pages.map(({ id }) => id).filter(isWorkforceFeature)),
    filter(ids => ids.length > 0),
    startWith([]),
  );
