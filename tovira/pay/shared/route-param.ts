import { inject, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { map } from 'rxjs';

/** For a page's fields: a parameter of its route. */
export function routeParam(name: string): Signal<string> {
  const { params, snapshot } = inject(ActivatedRoute);
  return toSignal(params.pipe(map(all => String(all[name] ?? ''))), {
    initialValue: String(snapshot.params[name] ?? ''),
  });
}
