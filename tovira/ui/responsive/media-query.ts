import { inject, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { pageWindow } from '@frame/contracts';
import { fromEvent, map } from 'rxjs';

/** Whether a media query applies. Take the same one as in the CSS, so that both always agree. */
export function injectMediaQuery(query: string): Signal<boolean> {
  const media = inject(pageWindow).matchMedia(query);
  return toSignal(fromEvent(media, 'change').pipe(map(() => media.matches)), { initialValue: media.matches });
}
